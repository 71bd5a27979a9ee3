// The player's progress on the world map, as part of the player's data.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class MapPOIData;
class QSJsonReader;
class RegionData;

class PlayerMapData : public Object {
  QORV_TYPE(PlayerMapData, Object)
 public:
  PlayerMapData();
  explicit PlayerMapData(QSJsonReader& a_reader);
  ~PlayerMapData() override;

  virtual MapPOIData* LookupPOIByID(int32_t a_poiID) const;
  RegionData* LookupRegionByID(int32_t a_regionID) const;
  // Whether the first point whose m_debugName ends with a_mapName is completed.
  bool IsMapCompleted(std::string_view a_mapName) const;

  std::vector<Ref<RegionData>> RegionsData;
};

}  // namespace qorv
