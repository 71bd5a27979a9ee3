#include "client/world/WorldMapPOI.h"

#include "client/NotBuilt.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(WorldMapPOI) {}

LogSubSystem& WorldMapPOI::SubSys = LogSubSystem::Create("WorldMapPOI", LogLevel::All);

WorldMapPOI::WorldMapPOI() = default;
WorldMapPOI::~WorldMapPOI() = default;

POITemplate* WorldMapPOI::Template() const {
  NotBuilt("WorldMapPOI::Template");
}
LocalizationText* WorldMapPOI::PlaceName() const {
  NotBuilt("WorldMapPOI::PlaceName");
}
int32_t WorldMapPOI::Level() const {
  NotBuilt("WorldMapPOI::Level");
}
int32_t WorldMapPOI::RegionID() const {
  NotBuilt("WorldMapPOI::RegionID");
}
POIData* WorldMapPOI::TemplatePOIData() const {
  NotBuilt("WorldMapPOI::TemplatePOIData");
}
void WorldMapPOI::Initialize(int32_t /*a_regionID*/, bool /*a_initSupplyRun*/, const std::string& /*a_fileName*/,
                             MapPOITemplate* /*a_poiData*/) {
  NotBuilt("WorldMapPOI::Initialize");
}
void WorldMapPOI::FindSupplyRun(int32_t /*a_regionID*/) {
  NotBuilt("WorldMapPOI::FindSupplyRun");
}
void WorldMapPOI::FindSupplyRun(const std::string& /*a_fileName*/, int32_t /*a_regionID*/,
                                MapPOITemplate* /*a_poiData*/) {
  NotBuilt("WorldMapPOI::FindSupplyRun");
}
void WorldMapPOI::ResetTownData() {
  NotBuilt("WorldMapPOI::ResetTownData");
}
void WorldMapPOI::OnClickedLocation(bool /*a_show*/, bool /*a_isPvE*/) {
  NotBuilt("WorldMapPOI::OnClickedLocation");
}
POITemplate* WorldMapPOI::SearchForFileByName(const std::string& /*a_fileName*/, int32_t /*a_regionID*/) {
  NotBuilt("WorldMapPOI::SearchForFileByName");
}
POITemplate* WorldMapPOI::SearchForFileByName(int32_t /*a_regionID*/) {
  NotBuilt("WorldMapPOI::SearchForFileByName");
}
POITemplate* WorldMapPOI::LoadPOIWithRegionID(int32_t /*a_regionID*/) {
  NotBuilt("WorldMapPOI::LoadPOIWithRegionID");
}

}  // namespace qorv
