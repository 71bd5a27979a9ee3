// The map of a live event: a separate region with points of interest.
#pragma once

#include "simulation/world/events/QorvEventComponentInstance.h"

namespace qorv {

class MapPOIData;
class RegionData;
class RegionTemplate;

class QorvEventMapComponentInstance : public QorvEventComponentInstance {
  QORV_TYPE(QorvEventMapComponentInstance, QorvEventComponentInstance)
 public:
  QorvEventMapComponentInstance();
  QorvEventMapComponentInstance(RegionTemplate& a_region, const QorvEventInstance& a_event);
  explicit QorvEventMapComponentInstance(QSJsonReader& a_reader);
  ~QorvEventMapComponentInstance() override;

  qorv::RegionData* RegionData() const;  // may return null
  const std::vector<Ref<MapPOIData>>& POIs() const;
  virtual MapPOIData* LookupPOIByID(int32_t a_poiID) const;  // may return null

  Ref<qorv::RegionData> m_regionData;
};

}  // namespace qorv
