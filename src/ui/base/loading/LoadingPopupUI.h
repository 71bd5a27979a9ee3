// The small spinner over everything while the server answers, but for the boxes that open meanwhile: the answer may
// wait for the player's own. There is one at most.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LoadingPopupUI final : public Component {
  QORV_TYPE(LoadingPopupUI, Component)
 public:
  static LoadingPopupUI* Instance();
  static void ShowLoadingPopup();
  static void HideLoadingPopup();
  static void GiveWayTo(const SceneObject& a_box);
};

}  // namespace qorv
