#include "simulation/world/ELOData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ELOData) {
  type.Add("m_totalPlayers", &Self::m_totalPlayers);
  type.Add("m_entries", &Self::m_entries);
}
QORV_DESCRIBE(ELORecord) {
  type.Add("m_playerAccountID", &Self::m_playerAccountID);
  type.Add("m_eloRating", &Self::m_eloRating);
}
QORV_DESCRIBE(PlayerStatusRecord) {
  type.Add("m_profileID", &Self::m_profileID);
  type.Add("m_isOnline", &Self::m_isOnline);
}

}  // namespace qorv
