// A badge on the map. It is visible if the player's town has enough experience for the next level.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class ArsenalUI;

class HomeButtonAlert final : public Component {
  QORV_TYPE(HomeButtonAlert, Component)
 public:
  void CheckAlertStatus(ArsenalUI* a_arsenalUI);
  void EnableAlert(bool a_enable);

  void OnCreated() override;
  void OnEnabled() override;

 private:
  Ref<SceneObject> m_alertAnchor;  // set by the .tree file
};

}  // namespace qorv
