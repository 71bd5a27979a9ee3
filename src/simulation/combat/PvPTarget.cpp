/*
 * Registers the fields of PvPTarget and PvPTargetData for reflection. The names are plain strings
 * beside the member pointers, so renaming a member does not change the name it is registered
 * under.
 */
#include "simulation/combat/PvPTarget.h"

#include "foundation/types/Describe.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"

namespace qorv {

QORV_DESCRIBE(PvPTarget) {
  type.Add("m_player", &Self::m_player);
  type.Add("m_isChallenge", &Self::m_isChallenge);
  type.Add("m_id", &Self::m_id);
  type.Add("m_elo", &Self::m_elo);
  type.Add("m_pvpBand", &Self::m_pvpBand);
  type.Add("m_debug", &Self::m_debug);
}
QORV_DESCRIBE(PvPTargetData) {
  type.Add("m_pvpTown", &Self::m_pvpTown);
  type.Add("m_targetInfo", &Self::m_targetInfo);
  type.Add("m_matchData", &Self::m_matchData);
}

}  // namespace qorv
