// The map of a live event: a region of its own with points of interest.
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

  qorv::RegionData* RegionData() const;  // may be none
  const std::vector<Ref<MapPOIData>>& POIs() const;
  virtual MapPOIData* LookupPOIByID(int32_t a_poiID) const;  // may be none

  Ref<qorv::RegionData> m_regionData;
};

}  // namespace qorv
