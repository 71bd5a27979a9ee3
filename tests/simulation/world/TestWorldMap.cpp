#include "tests/simulation/world/TestWorldMap.h"

namespace qorv {

TestWorldMap::TestWorldMap()
    : gameData(New<GameDataContainer>()),
      regions(New<RegionManifestContainer>()),
      points(New<MapPOIManifestContainer>()),
      controllers(New<PeriodicPOIControllerManifestContainer>()) {
  game->Player->Town = game->PlayerTown = town;
  regions->RegionTemplates = {New<RegionTemplate>()};
  regions->RegionTemplates[0]->m_regionID = 1;
  AddLayout("Fort");
}

TestWorldMap::~TestWorldMap() {
  regions->RegionTemplates.clear();
  points->m_templates.clear();
  controllers->PeriodicPOIControllerTemplates.clear();
}

GameDataContainer* TestWorldMap::GameData() const {
  return gameData.Get();
}

void TestWorldMap::AddLayout(const std::string& a_name) {
  layouts.push_back(New<POITemplate>());
  layouts.back()->POIInfo()->m_keyName = a_name;
}

MapPOITemplate& TestWorldMap::AddPoint(int32_t a_id, int32_t a_group) {
  MapPOITemplate& point = *points->m_templates.emplace_back(New<MapPOITemplate>());
  point.m_templateID = point.m_poiNode = a_id;
  point.m_regionID = 1;
  point.m_poiLocation = "Fort";
  point.m_periodicPOIControllerGroupID = a_group;
  return point;
}

void TestWorldMap::Load(const std::string& a_record) {
  const auto list = New<POIInfoListTemplate>();
  POIInfoListTemplate::StaticType().FindField("m_poiTemplates")->Set(list.Get(), Value(layouts));
  Content::Add("Points", gameData->m_poiInfoListTemplateTID = 44, list);
  Content::Add("Regions", WorldMapManager::REGION_MANIFEST_TID, regions);
  Content::Add("MapPoints", WorldMapManager::MAP_POI_MANIFEST_TID, points);
  Content::Add("Controllers", WorldMapManager::PERIODIC_POI_CONTROLLER_MANIFEST_TID, controllers);
  map = New<WorldMapManager>();
  QSJsonReader reader(a_record);
  player->MapData = New<PlayerMapData>(reader);
  game->Player->Map = New<WorldMapInstance>(player->MapData->RegionsData);
}

void TestWorldMap::SetTownLevel(int32_t a_level) {
  data->XP = New<Experience>(a_level);
}

}  // namespace qorv
