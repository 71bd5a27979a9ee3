#include "server/battle/TownDefinition.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "foundation/files/Files.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/world/POIData.h"

namespace qorv {
namespace {

struct TownDefinitionTest : testing::Test, TownViewPort {
  TownDefinitionTest() { Battle::StartManagers("content"); }
  ~TownDefinitionTest() override {
    if (game->CurrentTown) game->CurrentTown->RemoveBattleUnits();
  }

  // Loads the player and goes to the player's town.
  Ref<PlayerData> Load(const std::string& a_name) {
    const Ref<PlayerData> player = ReadPlayer("content", a_name);
    game->Player = New<PlayerInstance>(player, game.Get(), a_name);
    game->CurrentTown = game->PlayerTown = game->Player->Town;
    game->CurrentTown->PostConstructInit();
    return player;
  }

  // Draws the town as text, with the characters of the legend.
  static std::string Draw(const GridData& a_grid, const Json& a_legend) {
    std::map<int32_t, char> buildings;
    for (const JsonMember& entry : a_legend.Members()) {
      for (const char* kind : {"building", "tower"}) {
        if (const Json* id = entry.value.Find(kind)) buildings[id->AsInt().value()] = entry.name[0];
      }
    }
    std::string signs;
    for (int32_t row = 31; row >= 0; --row) {
      for (int32_t column = 0; column < 32; ++column) {
        const TileOccupant* tile = a_grid.Cell(column, row);
        const auto* building = dynamic_cast<const BuildingTileOccupant*>(tile);
        const bool isRoad = POIData::IsNonEmptyRoad(tile);
        signs += dynamic_cast<const GateTileOccupant*>(tile)   ? '+'
                 : dynamic_cast<const WallTileOccupant*>(tile) ? '#'
                 : building                                    ? buildings.at(building->Template()->TemplateID)
                 : isRoad                                      ? '='
                                                               : '.';
      }
      signs += '\n';
    }
    return signs;
  }

  TownMode Mode() const override { return mode; }

  TownMode mode = TownMode::Home;
  Ref<GameInstance> game = BattleHud::NewGame();
  const TownViewPort::Installation townViewPort{*this};
};

}  // namespace

TEST_F(TownDefinitionTest, PointsOfInterestMatchTownFiles) {
  for (const std::string& name : TownDefinition::Names("content")) {
    const TownDefinition town = TownDefinition::Load("content", name);
    if (!town.IsPoint()) continue;
    EXPECT_EQ(Files::Read("content" + TownDefinition::PointPath(name)), town.PointFile())
        << "outdated; run qorv_battle --layouts";
  }
}

TEST_F(TownDefinitionTest, NewPlayersTownIsComplete) {
  const Ref<PlayerData> player = Load("Trained");
  const GridData& grid = *player->Town->Grid;
  EXPECT_EQ(grid.GetBuildings(false).size(), 11u);  // towers outside of their area would be missing
  EXPECT_EQ(player->Info->Army->OccupantCount(), 2);
  const std::string once = SerializerBridge::ToJson(player->Town);
  const auto again = SerializerBridge::FromJson(once).GetObject<TownData>();
  ASSERT_TRUE(again);
  EXPECT_EQ(SerializerBridge::ToJson(again), once);
}

// In players' towns, roads are connected automatically and create the gates. Use qorv_battle --streets to display them.
TEST_F(TownDefinitionTest, PlayersTownsMatchTownFiles) {
  for (const auto& [player, town] : {std::pair{"Trained", "Home"}, {"Rival", "Rival"}, {"Baron", "Baron"}}) {
    const Json definition = Json::Parse(Files::Read("content/towns/" + std::string(town) + ".town"));
    std::string drawn;
    for (const Json& line : definition["map"].Items()) drawn += *line.AsText() + '\n';
    mode = town == std::string("Home") ? TownMode::Home : TownMode::PvP;  // at home, towers must stay in their area
    EXPECT_EQ(Draw(*Load(player)->Town->Grid, definition["legend"]), drawn) << town;
  }
}

TEST_F(TownDefinitionTest, FindsMistakes) {
  const auto load = [](const char* a_from, const char* a_to) {
    std::string text = Files::Read("content/towns/Home.town");
    text.replace(text.find(a_from), std::string_view(a_from).size(), a_to);
    return TownDefinition(Json::Parse(text));
  };
  EXPECT_NO_THROW(load("TTT", "TTT"));
  EXPECT_THROW(load("TTT", "TT."), std::runtime_error);   // a part of the town hall is missing
  EXPECT_THROW(load("TTT", "TTTT"), std::runtime_error);  // the line is too long
  EXPECT_THROW(load("TTT", "??T"), std::runtime_error);   // not in the legend
  EXPECT_THROW(load("1201", "77"), std::runtime_error);   // no such building
  EXPECT_THROW(load("attackers", "atackers"), std::runtime_error);
  EXPECT_THROW(load("[0, 28, 32, 4]", "[0, 287, 32, 4]"), std::runtime_error);  // the zone is not on the map
}

}  // namespace qorv
