// Interface for screens that the back key closes. A screen takes the focus when it opens and gives it up when it
// closes. See InputManager::GiveFocus and UIClosed.
#pragma once

#include "foundation/Object.h"

namespace qorv {

class IQorvUIFocus {
  QORV_INTERFACE(IQorvUIFocus)
  virtual ~IQorvUIFocus() = default;
  // a_force: close without asking the player.
  virtual void CloseUI(bool a_force) = 0;
};

}  // namespace qorv
