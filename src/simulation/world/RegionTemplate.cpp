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
  type.Add("m_regionID", &Self::m_regionID);
  type.Add("m_regionPrefabTID", &Self::m_regionPrefabTID);
  type.Add("m_worldMapNode", &Self::m_worldMapNode);
  type.Add("m_faction", &Self::m_faction);
  type.Add("m_type", &Self::m_type);
  type.Add("m_regionName", &Self::m_regionName);
  type.Add("m_description", &Self::m_description);
  type.Add("m_regionNameplateTID", &Self::m_regionNameplateTID);
  type.Add("m_unlockPlayerLevel", &Self::m_unlockPlayerLevel);
  type.Add("m_unlockPOICompleted", &Self::m_unlockPOICompleted);
  type.Add("m_mustMatchWeeklyFaction", &Self::m_mustMatchWeeklyFaction);
}

RegionTemplate::RegionTemplate() = default;
RegionTemplate::~RegionTemplate() = default;

}  // namespace qorv
