// The map of a running live event: a region of its own with points of interest.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class MapPOIData;
class QorvEventInstanceIdentifier;
class RegionData;

class QorvEventMapComponentInstance : public Object {
  QORV_TYPE(QorvEventMapComponentInstance, Object)
 public:
  QorvEventMapComponentInstance();
  ~QorvEventMapComponentInstance() override;
  MapPOIData* LookupPOIByID(int32_t a_poiID) const;  // may be none

  Ref<QorvEventInstanceIdentifier> m_instanceIdentifier;
  int32_t m_componentId = 0;
  Ref<RegionData> m_regionData;
};

}  // namespace qorv
