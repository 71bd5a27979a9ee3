// The small spinner above all screens while the server answers. Message boxes are drawn above it, because the request
// may depend on the player's answer. There is at most one instance.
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
  // Hides the popup when the last copy of the result is destroyed. Use it for requests that may be dropped without
  // calling back.
  static std::shared_ptr<void> ShowWhileHeld();
};

}  // namespace qorv
