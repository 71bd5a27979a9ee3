// Fights in this process, whose recordings are checked by the server's program.
#include "server/FightCheck.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/FightAverages.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "tests/server/Journey.h"

namespace qorv {
namespace {

struct FightCheckTest : testing::Test {
  FightCheckTest() { Battle::StartManagers("content"); }

  const std::vector<int32_t> alone{1};  // an army with one kind of unit

  static Ref<BattleRecord> AtPoint(int32_t a_point) {
    const auto record = New<BattleRecordSupplyRun>();
    record->m_poiTemplateID = a_point;
    return record;
  }

  // Ends the fight. Returns the reason why the server rejects it, or an empty text if it is accepted.
  static std::string Check(Battle& a_battle, BattleRecord& a_record, int32_t a_stars, const Json& a_town = {},
                           const std::string& a_content = "content") {
    a_battle.End();
    a_record.m_starsAwarded = a_stars;
    a_record.m_replayData = a_battle.Received("");
    const std::string file = Folders::Files() + "/fight.json";
    const Json record = Json::Parse(SerializerBridge::ToJson(Ref<BattleRecord>(&a_record)));
    Files::Replace(file, Json::Object({{"record", record["Obj"]}, {"town", a_town}}).ToText());
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "server/qorv_server";
    const std::string command = program.string() + " --content '" + a_content + "' --verify '" + file + "'";
    if (std::system(command.c_str()) != 0) return "The check has failed.";
    return Json::Parse(Files::Read(file))["reason"].AsText().value_or("There is no result.");
  }
};

// If several buildings fall in the last tick, the attacker's client may not have counted all of them.
TEST_F(FightCheckTest, AcceptsResultThatAttackerSaw) {
  constexpr int32_t c_hamlet = 1;
  const TownDefinition town = TownDefinition::Load("content", "Hamlet");
  // Fights until the given tick. If `a_falls` is given, stores the ticks in which buildings fall.
  const auto fight = [&](int32_t a_end, std::vector<int32_t>* a_falls) {
    Battle battle(town, Battle::Place::Point, {1, 3});
    battle.Visit(5);
    battle.Start();
    IntVector2 edge(0, 3);
    while (!battle.IsOpen(edge)) ++edge.X;
    for (int32_t tick = 0; battle.IsRunning(); ++tick) {
      const int32_t before = battle.Combat().SurvivingBuildings;
      battle.Combat().BailOutOfCombat = tick == a_end;
      for (const int32_t unit : {1, 3}) {
        if (tick % 30 == 0 && battle.CanPay(unit)) {
          battle.Deploy(unit, GridData::GridToWorldCoordinatesCentered(edge));
        }
      }
      battle.Tick();
      if (a_falls && battle.Combat().SurvivingBuildings < before) a_falls->push_back(tick);
    }
    return a_falls ? "" : Check(battle, *AtPoint(c_hamlet), battle.Combat().StarsAwarded);
  };
  std::vector<int32_t> falls;
  fight(-1, &falls);
  constexpr size_t c_tried = 6;
  ASSERT_GT(falls.size(), c_tried);
  for (const int32_t tick : std::vector(falls.begin() + 4, falls.begin() + 4 + c_tried)) {
    SCOPED_TRACE(tick);
    EXPECT_EQ(fight(tick, nullptr), "");
  }
}

// The client rounds the town's health down, and awards all stars at 0 %.
TEST_F(FightCheckTest, AcceptsAllStarsIfNoHealthIsLeft) {
  constexpr size_t c_few = 3;  // their single hits take less than 1 % of the town's health
  const TownDefinition town = CreateTestTown(0);
  Battle battle(town, Battle::Place::PlayerTown, alone);
  const CombatManager& combat = battle.Combat();
  battle.Visit(5);
  battle.Start();
  while (battle.IsRunning() && combat.RemainingTownHealthPercent() > 0) {
    if (battle.Town().Attackers().size() < c_few && battle.CanPay(1)) battle.Deploy(1, {0, 0, 170});
    battle.Tick();
  }
  ASSERT_TRUE(battle.IsRunning() && combat.StarsAwarded < combat.MaxStars);
  EXPECT_EQ(Check(battle, *New<BattleRecordPvP>(), combat.MaxStars, town.PlayerTown()), "");
}

TEST_F(FightCheckTest, RejectsStarsThatReplayDoesNotReach) {
  constexpr int32_t c_hamlet = 1;
  const TownDefinition town = TownDefinition::Load("content", "Hamlet");
  Battle battle(town, Battle::Place::Point, alone);
  battle.Visit(5);
  battle.Start();
  battle.Ticks(30);
  EXPECT_EQ(Check(battle, *AtPoint(c_hamlet), battle.Combat().MaxStars), "The replay ends with 0 stars instead of 3.");
}

// The zones around the Fortress open when star buildings are destroyed. They contain walls whose corners are free.
TEST_F(FightCheckTest, AcceptsUnitsInZonesOpenedDuringFight) {
  constexpr int32_t c_fortress = 84;
  constexpr int32_t c_level = 8;
  constexpr int32_t c_unit = 1;
  const TownDefinition town = TownDefinition::Load("content", "Fortress");
  Battle battle(town, Battle::Place::Point, {1, 2, 3, 4}, c_level);
  battle.Visit(5);
  battle.Start();
  ScriptedAttacker attacker(battle, {}, 5);
  const IntVector2 wall(5, 4), road(7, 0);
  const auto isClosed = [&] {
    return battle.Town().DeploymentGrid->GetDeploymentType(wall.X, wall.Y) != DeploymentType::Deployable;
  };
  for (; battle.IsRunning() && isClosed(); battle.Tick()) attacker.Act();
  const FixedVector3 corner(wall.X * 11 + 1, 0, wall.Y * 11 + 1);
  for (const FixedVector3 place : {GridData::GridToWorldCoordinatesCentered(road), corner}) {
    while (battle.IsRunning() && !battle.CanPay(c_unit)) battle.Tick();
    battle.Deploy(c_unit, place);
  }
  const NodePassageRules rules = UnitManager::Get().FindUnit(c_unit)->BaseNodePassageRules();
  EXPECT_TRUE(battle.Town().Data->Grid->IsNodeClear(corner, rules));
  EXPECT_TRUE(battle.Town().Data->Grid->IsWall(wall));
  battle.Tick();
  ASSERT_TRUE(battle.IsRunning());
  EXPECT_EQ(Check(battle, *AtPoint(c_fortress), battle.Combat().StarsAwarded), "");
}

// The client chooses the tile before it rounds the position.
TEST_F(FightCheckTest, AcceptsUnitsAtEdgeOfDeploymentZone) {
  const TownDefinition town = TownDefinition::Load("content", "Home");
  constexpr int32_t c_edge = -12 * 11;  // between the open tile -13 and the closed tile -12
  const std::pair<FixedValue, std::string> cases[] = {
      {FixedValue::FromRaw(c_edge * FixedValue::c_one - 5), ""},
      {FixedValue(static_cast<float>(c_edge)), ""},
      {FixedValue::FromRaw(c_edge * FixedValue::c_one + 5), "A unit was deployed outside of the open zones."}};
  for (const auto& [x, reason] : cases) {
    SCOPED_TRACE(x.m_rawValue);
    Battle battle(town, Battle::Place::PlayerTown, alone);
    battle.Visit(5);
    battle.Start();
    battle.Deploy(1, {x, FixedValue(), FixedValue()});
    battle.Tick();
    EXPECT_EQ(Check(battle, *New<BattleRecordPvP>(), 0, town.PlayerTown()), reason);
  }
}

TEST_F(FightCheckTest, StartsWithEnergyOfPoint) {
  constexpr int32_t c_orchard = 2;
  const std::string content = Journey::ContentWith({});
  std::filesystem::remove(content + "/towns");
  std::filesystem::copy("content/towns", content + "/towns");
  std::string picture = Files::Read("content/towns/Orchard.town");
  const std::string rules = "\"rules\": ";
  picture.replace(picture.find(rules) + rules.size(), 1, "3");  // twice the usual energy
  Files::Replace(content + "/towns/Orchard.town", picture);

  const TownDefinition town = TownDefinition::Load(content, "Orchard");
  Battle battle(town, Battle::Place::Point, alone);
  battle.Visit(5);
  battle.Start();
  IntVector2 edge(0, 13);
  while (!battle.IsOpen(edge)) ++edge.X;
  while (battle.CanPay(1)) battle.Deploy(1, GridData::GridToWorldCoordinatesCentered(edge));
  battle.Tick();
  EXPECT_EQ(Check(battle, *AtPoint(c_orchard), 0, {}, content), "");
}

}  // namespace
}  // namespace qorv
