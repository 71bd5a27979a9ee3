/*
 * Describes the fields of a matchmaking target and of the matchmaker's response, and checks
 * whether the response is complete.
 */
#include "simulation/combat/reports/PvPTarget.h"

#include "foundation/types/Describe.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"

namespace qorv {

QORV_DESCRIBE(PvPTarget) {
  QORV_FIELDS(m_player, m_isChallenge, m_id, m_elo, m_pvpBand, m_debug);
}
QORV_DESCRIBE(PvPTargetData) {
  QORV_FIELDS(m_pvpTown, m_targetInfo, m_matchData);
}

// m_pvpTown is tested before Grid and XP are read through it, so the order matters. m_matchData is
// not required.
bool PvPTargetData::IsWhole() const {
  return m_targetInfo && m_pvpTown && m_pvpTown->Grid && m_pvpTown->XP;
}

}  // namespace qorv
