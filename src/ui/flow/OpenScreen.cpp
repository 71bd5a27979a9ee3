#include "ui/flow/OpenScreen.h"

#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"

namespace qorv {

int32_t IdOfScreen(int32_t (QorvUISettings::*a_tid)() const) {
  const QorvUISettings* screens = Screens::Settings();
  return screens ? (screens->*a_tid)() : 0;
}

}  // namespace qorv
