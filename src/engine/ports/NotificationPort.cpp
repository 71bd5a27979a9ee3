#include "engine/ports/NotificationPort.h"

namespace qorv {

NotificationPort& NotificationPort::None() {
  static NotificationPort none;
  return none;
}

}  // namespace qorv
