/*
 * Registers the region kinds and the template's fields under the type system. The constructor and
 * destructor are defined here because the header only declares LocalizationText, while this file
 * includes the full type.
 */
#include "simulation/world/RegionTemplate.h"

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RegionTemplate::RegionType) {
  using enum RegionTemplate::RegionType;
  type.In<RegionTemplate>();
  type.Members("None, Map, Event", {None, Map, Event});
}
QORV_DESCRIBE(RegionTemplate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_regionID, m_regionPrefabTID, m_worldMapNode, m_faction, m_type, m_regionName, m_description,
              m_regionNameplateTID, m_unlockPlayerLevel, m_unlockPOICompleted, m_mustMatchWeeklyFaction);
}

RegionTemplate::RegionTemplate() = default;
RegionTemplate::~RegionTemplate() = default;

}  // namespace qorv
