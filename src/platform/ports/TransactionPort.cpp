/*
 * Creates the shared fallback port, whose requests are null, at first use.
 */
#include "platform/ports/TransactionPort.h"

namespace qorv {

TransactionPort& TransactionPort::None() {
  static TransactionPort none;
  return none;
}

}  // namespace qorv
