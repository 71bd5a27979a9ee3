// A player with region 1 of the world map. All its points have one layout, which is won with 2 stars.
//
//   TestWorldMap world;
//   world.AddPoint(3).m_unlockPlayerLevel = 5;
//   world.Load(R"({"RegionsData":[{"TID":1}]})");
#pragma once

#include "foundation/types/TypeInfo.h"
#include "simulation/economy/TestEconomy.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/ports/PlayerSetUpPort.h"
#include "simulation/state/GameDataContainer.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapInstance.h"

namespace qorv {

class TestWorldMap : public TestEconomy, public PlayerSetUpPort {
 public:
  Ref<GameDataContainer> gameData = New<GameDataContainer>();
  Ref<RegionManifestContainer> regions = New<RegionManifestContainer>();
  Ref<MapPOIManifestContainer> points = New<MapPOIManifestContainer>();
  Ref<PeriodicPOIControllerManifestContainer> controllers = New<PeriodicPOIControllerManifestContainer>();
  std::vector<Ref<POITemplate>> layouts;

  TestWorldMap() {
    PlayerSetUpPort::Install(this);
    game->Player->Town = game->PlayerTown = town;
    regions->RegionTemplates = {New<RegionTemplate>()};
    regions->RegionTemplates[0]->m_regionID = 1;
    AddLayout("Fort");
  }
  ~TestWorldMap() override {
    PlayerSetUpPort::Install(nullptr);
    regions->RegionTemplates.clear();
    points->m_templates.clear();
    controllers->PeriodicPOIControllerTemplates.clear();
  }
  GameDataContainer* GameData() const override { return gameData.Get(); }

  void AddLayout(const std::string& a_name) {
    layouts.push_back(New<POITemplate>());
    layouts.back()->POIInfo()->m_keyName = a_name;
  }
  MapPOITemplate& AddPoint(int32_t a_id, int32_t a_group = 0) {
    MapPOITemplate& point = *points->m_templates.emplace_back(New<MapPOITemplate>());
    point.m_templateID = point.m_poiNode = a_id;
    point.m_regionID = 1;
    point.m_poiLocation = "Fort";
    point.m_periodicPOIControllerGroupID = a_group;
    return point;
  }
  void Load(const std::string& a_record) {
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
  WorldMapInstance& Map() const { return *game->Player->Map; }
  void SetTownLevel(int32_t a_level) { data->XP = New<Experience>(a_level); }
};

}  // namespace qorv
