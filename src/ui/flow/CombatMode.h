// The kind of battle, which determines what the combat HUD, the army bar and the summary show.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

enum class CombatMode : int32_t { SUPPLYRUN, PVP_ATTACKER, REPLAY, OWN_TOWN, TUTORIAL };
QORV_ENUM(CombatMode)

}  // namespace qorv
