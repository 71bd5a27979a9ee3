#include "simulation/world/ELOData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ELOData) {
  QORV_FIELDS(m_totalPlayers, m_entries);
}
QORV_DESCRIBE(ELORecord) {
  QORV_FIELDS(m_playerAccountID, m_eloRating);
}
QORV_DESCRIBE(PlayerStatusRecord) {
  QORV_FIELDS(m_profileID, m_isOnline);
}

}  // namespace qorv
