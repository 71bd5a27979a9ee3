// Gives the input focus to a screen that does not derive from QorvBaseUI. The back key only raises
// OnFocusLostThroughKeypress; the .tree file binds this event to the method that closes the screen.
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
