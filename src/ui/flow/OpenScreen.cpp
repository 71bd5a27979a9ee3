#include "ui/flow/OpenScreen.h"

#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"

namespace qorv {

int32_t IdOfScreen(int32_t (QorvUISettings::*a_tid)() const) {
  return (GameSettings::Screens().*a_tid)();
}

}  // namespace qorv
