#include "net/ports/MessageBoxPort.h"

namespace qorv {

MessageBoxPort& MessageBoxPort::None() {
  static MessageBoxPort none;
  return none;
}

}  // namespace qorv
