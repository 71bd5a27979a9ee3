// Shows the privacy policy before the game starts without downloads, if the player has to accept it first. If the
// policy's settings cannot be loaded, the game does not start.
#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class PrivacyPolicyView;

class ConsentStart final : public Component {
  QORV_TYPE(ConsentStart, Component)
 public:
  ConsentStart();
  ~ConsentStart() override;

  // Loads the scene immediately, or after the player has accepted the policy.
  static void LoadScene(const std::string& a_scene);

  void OnStarted() override;

 private:
  Ref<PrivacyPolicyView> m_policy;
};

}  // namespace qorv
