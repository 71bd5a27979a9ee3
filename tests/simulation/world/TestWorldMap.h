// Sets up a player and region 1 of the world map. All points have the same layout, in which 2 stars are needed to win.
//
//   TestWorldMap world;
//   world.AddPoint(3).m_unlockPlayerLevel = 5;
//   world.Load(R"({"RegionsData":[{"TID":1}]})");
#pragma once

#include "foundation/types/TypeInfo.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/ports/PlayerSetUpPort.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {

class TestWorldMap : public TestEconomy, public PlayerSetUpPort {
 public:
  Ref<GameDataContainer> gameData;
  Ref<RegionManifestContainer> regions;
  Ref<MapPOIManifestContainer> points;
  Ref<PeriodicPOIControllerManifestContainer> controllers;
  std::vector<Ref<POITemplate>> layouts;

  TestWorldMap();
  ~TestWorldMap() override;
  GameDataContainer* GameData() const override;

  void AddLayout(const std::string& a_name);
  MapPOITemplate& AddPoint(int32_t a_id, int32_t a_group = 0);
  void Load(const std::string& a_record);
  WorldMapInstance& Map() const { return *game->Player->Map; }
  void SetTownLevel(int32_t a_level);
  const PlayerSetUpPort::Installation playerSetUpPort{*this};
};

}  // namespace qorv
