// The small spinner over everything while the server answers, but for the boxes that open meanwhile: the answer may
// wait for the player's own. There is one at most.
#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace qorv {

class LoadingPopupUI final : public Component {
  QORV_TYPE(LoadingPopupUI, Component)
 public:
  static LoadingPopupUI* Instance();
  static void ShowLoadingPopup();
  static void HideLoadingPopup();
  // Also hides it when nobody holds the result any more: a question that was dropped may call nobody back.
  static std::shared_ptr<void> ShowWhileHeld();
};

}  // namespace qorv
