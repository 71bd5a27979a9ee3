/*
 * Describes the map of one event run by its identifier, component and region, and passes point
 * lookups on to the region.
 */
#include "simulation/world/QorvEventMapComponentInstance.h"

#include "foundation/types/Describe.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/QorvEventInstanceIdentifier.h"
#include "simulation/world/RegionData.h"

namespace qorv {

QORV_DESCRIBE(QorvEventMapComponentInstance) {
  type.Add("m_instanceIdentifier", &Self::m_instanceIdentifier);
  type.Add("m_componentId", &Self::m_componentId);
  type.Add("m_regionData", &Self::m_regionData);
}

QorvEventMapComponentInstance::QorvEventMapComponentInstance() = default;
QorvEventMapComponentInstance::~QorvEventMapComponentInstance() = default;

MapPOIData* QorvEventMapComponentInstance::LookupPOIByID(int32_t a_poiID) const {
  // Missing region data gives null, just as an unknown id does, so a caller can't tell the two
  // cases apart.
  return m_regionData ? m_regionData->LookupPOIByID(a_poiID) : nullptr;
}

}  // namespace qorv
