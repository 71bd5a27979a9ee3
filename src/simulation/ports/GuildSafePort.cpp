#include "simulation/ports/GuildSafePort.h"

namespace qorv {

GuildSafePort& GuildSafePort::None() {
  static GuildSafePort none;
  return none;
}

}  // namespace qorv
