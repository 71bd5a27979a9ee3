// Screens that the back key closes: they take the focus when they open, and leave it when they close. The input manager
// keeps them in order.
#pragma once

#include "foundation/Object.h"

namespace qorv {

class IQorvUIFocus {
  QORV_INTERFACE(IQorvUIFocus)
  virtual ~IQorvUIFocus() = default;
  // Forced: without asking.
  virtual void CloseUI(bool a_force) = 0;
};

}  // namespace qorv
