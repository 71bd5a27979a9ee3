/*
 * Creates the shared fallback port, with its empty defaults, at first use.
 */
#include "platform/ports/LocalizedTextPort.h"

namespace qorv {

LocalizedTextPort& LocalizedTextPort::None() {
  static LocalizedTextPort none;
  return none;
}

}  // namespace qorv
