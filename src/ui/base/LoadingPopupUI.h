// The small spinner over everything while the server answers. There is one at most.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LoadingPopupUI final : public Component {
  QORV_TYPE(LoadingPopupUI, Component)
 public:
  static LoadingPopupUI* Instance();
  static void ShowLoadingPopup();
  static void HideLoadingPopup();
};

}  // namespace qorv
