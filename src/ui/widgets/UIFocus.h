// Gives a screen that is no QorvBaseUI the focus while it is open. The back key only tells it: the screen binds to the
// event what closes it.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "engine/content/BoundEvent.h"

namespace qorv {

class UIFocus final : public Component, public IQorvUIFocus {
  QORV_TYPE(UIFocus, Component)
 public:
  BoundEvent<> OnFocusLostThroughKeypress;

  void CloseUI(bool a_force) override;

  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace qorv
