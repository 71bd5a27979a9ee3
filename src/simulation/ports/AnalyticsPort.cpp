#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

AnalyticsPort& AnalyticsPort::None() {
  static AnalyticsPort none;
  return none;
}

}  // namespace qorv
