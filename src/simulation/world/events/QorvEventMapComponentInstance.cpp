/*
 * Holds the region that belongs to a live event and passes questions about points of interest on
 * to it. The region is either built from a region template and the event's start time or read from
 * JSON. It may be missing, and the accessors then answer with null or an empty list.
 */
#include "simulation/world/events/QorvEventMapComponentInstance.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/events/QorvEventInstance.h"

namespace qorv {

QORV_DESCRIBE(QorvEventMapComponentInstance) {
  type.Add("m_regionData", &Self::m_regionData).With(New<MayBeNone>());
}

QorvEventMapComponentInstance::QorvEventMapComponentInstance() = default;
QorvEventMapComponentInstance::~QorvEventMapComponentInstance() = default;

QorvEventMapComponentInstance::QorvEventMapComponentInstance(RegionTemplate& a_region,
                                                             const QorvEventInstance& a_event) {
  std::optional<DateTime> start;
  if (a_event.GMTActiveStartTime) start = a_event.GMTActiveStartTime->AsDateTime();
  // The start stays empty if the event has none. The type needs its namespace here, because inside
  // the class the plain name means the accessor RegionData().
  m_regionData = New<qorv::RegionData>(a_region, start);
}

QorvEventMapComponentInstance::QorvEventMapComponentInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

RegionData* QorvEventMapComponentInstance::RegionData() const {
  return m_regionData.Get();
}
const std::vector<Ref<MapPOIData>>& QorvEventMapComponentInstance::POIs() const {
  // Gives callers a list to refer to when there is no region, so they can loop over the result
  // without a check.
  static const std::vector<Ref<MapPOIData>> none;
  return m_regionData ? m_regionData->m_pois : none;
}
MapPOIData* QorvEventMapComponentInstance::LookupPOIByID(int32_t a_poiID) const {
  return m_regionData ? m_regionData->LookupPOIByID(a_poiID) : nullptr;
}

}  // namespace qorv
