#include "simulation/world/PlayerMapData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionData.h"

namespace qorv {

QORV_DESCRIBE(PlayerMapData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(RegionsData);
}

PlayerMapData::PlayerMapData() = default;
PlayerMapData::~PlayerMapData() = default;

PlayerMapData::PlayerMapData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

MapPOIData* PlayerMapData::LookupPOIByID(int32_t a_poiID) const {
  for (const Ref<RegionData>& region : RegionsData) {
    if (MapPOIData* poi = region->LookupPOIByID(a_poiID)) return poi;
  }
  return nullptr;
}

RegionData* PlayerMapData::LookupRegionByID(int32_t a_regionID) const {
  for (const Ref<RegionData>& region : RegionsData) {
    if (region->m_templateID == a_regionID) return region.Get();
  }
  return nullptr;
}

bool PlayerMapData::IsMapCompleted(std::string_view a_mapName) const {
  for (const Ref<RegionData>& region : RegionsData) {
    for (const Ref<MapPOIData>& poi : region->m_pois) {
      const MapPOITemplate* description = poi->Template();
      if (description && description->m_debugName.ends_with(a_mapName)) return poi->IsCompleted();
    }
  }
  return false;
}

}  // namespace qorv
