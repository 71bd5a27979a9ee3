/*
 * Builds and copies the records that tell an effect what it targets: the selected instances, the
 * one being tested, and the satellites of a tower. They hold Ref handles to the instances, not
 * copies of units or buildings.
 */
#include "simulation/effects/targets/TargetSelectionRecords.h"

#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"

namespace qorv {

QORV_DESCRIBE(TargetSelectionData) {}
QORV_DESCRIBE(TargetPositionData) {}
QORV_DESCRIBE(OriginPositionData) {}
QORV_DESCRIBE(TargetEventData) {}
QORV_DESCRIBE(TargetSelectIntervalData) {}
QORV_DESCRIBE(PositionSelectTimeData) {}
QORV_DESCRIBE(SatelliteTargetData) {}

TargetSelectionData::TargetSelectionData() {
  constexpr size_t c_usualTargets = 100;
  m_selectedTargets.reserve(c_usualTargets);
}
TargetSelectionData::~TargetSelectionData() = default;

// The copy gets its own list but refers to the same instances, so adding to one list leaves the
// other unchanged.
Ref<ServerShared::EventData> TargetSelectionData::Clone() const {
  auto clone = New<TargetSelectionData>();
  clone->m_selectedTargets = m_selectedTargets;
  return clone;
}

TargetEventData::TargetEventData() = default;
TargetEventData::TargetEventData(Ref<TargetableInstance> a_unit) : m_unit(std::move(a_unit)) {}
TargetEventData::~TargetEventData() = default;

TargetableInstance* TargetEventData::Unit() const {
  return m_unit.Get();
}
void TargetEventData::SetUnit(Ref<TargetableInstance> a_unit) {
  m_unit = std::move(a_unit);
}

SatelliteTargetData::SatelliteTargetData(std::vector<Ref<TargetableInstance>> a_satellites)
    : m_satellites(std::move(a_satellites)) {}
// Null entries of the tower are left out here, while the constructor above keeps its list exactly
// as given.
SatelliteTargetData::SatelliteTargetData(BuildingDataSatelliteTower& a_tower) {
  for (const Ref<BuildingInstance>& satellite : a_tower.GetSatelliteTowers()) {
    if (satellite) m_satellites.push_back(satellite);
  }
}
SatelliteTargetData::~SatelliteTargetData() = default;

}  // namespace qorv
