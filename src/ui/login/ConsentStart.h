// Before a game that starts without downloads: shows the privacy policy where the player has to agree to it, and goes
// on once he has. Without the settings of the policy nobody can tell, and the game does not begin.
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

  // At once, or after the consent.
  static void LoadScene(const std::string& a_scene);

  void OnStarted() override;

 private:
  Ref<PrivacyPolicyView> m_policy;
};

}  // namespace qorv
