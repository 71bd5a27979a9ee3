// A mark that tells on the map that the town at home has enough experience for its next level.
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
  Ref<SceneObject> m_alertAnchor;  // set in the tree
};

}  // namespace qorv
