#include "simulation/town/TownInstance.h"

#include <gmock/gmock.h>

#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/safes/Locksmith.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct TownInstanceTest : testing::Test, TestEconomy {
  static Ref<BattleRecordPvP> Report(int32_t a_id, std::vector<int32_t> a_kills) {
    const auto report = New<BattleRecordPvP>();
    report->m_id = a_id;
    report->m_citizensKilled = std::move(a_kills);
    return report;
  }
};

TEST_F(TownInstanceTest, CountsBuildings) {
  BuildingTemplate& house = *manager->FindBuilding(House2);
  house.m_placementType = PlacementType::Construction;
  house.m_placementCost = 4;
  Walls({{-10, -5}, {-9, -5}, {-8, -5}, {-7, -5}});
  data->Grid->m_autoRouteRoads = true;  // a road turns one of them into a gate
  Load();
  EXPECT_EQ(town->GetBuildingQuantity(*manager->FindBuilding(FirstWall + 5)), 4);
  EXPECT_EQ(town->GetBuildingQuantity(house), 3);
  EXPECT_EQ(town->ConstructPts(), 12);
  town->AddBuildingInstance(Star(0).Get());  // has no effect: it is already in the list
  EXPECT_EQ(town->ConstructPts(), 12);
  town->RemoveBuilding(*Star(0), true, false);
  EXPECT_EQ(town->ConstructPts(), 8);
  EXPECT_EQ(town->Buildings().size(), 2u);
  EXPECT_EQ(town->GetBuildingListByIdentifier("House").size(), 2u);
  EXPECT_TRUE(town->GetBuildingListByIdentifier("").empty());
  EXPECT_FALSE(town->GetBuildingById(0));
}

TEST_F(TownInstanceTest, ReturnsTargets) {
  Walls({{1, 6}, {2, 6}});
  Load();
  StartCombat();
  const auto attacker = Spawn(c_soldier, Side::Attacker, Center(1, 6));
  const auto defender = Spawn(c_soldier, Side::Defender, Center(1, 6));
  const auto count = [&](TargetListType a_type, bool a_walls) {
    TownInstance::Targets targets;
    town->GetTargets(a_type, a_walls, targets);
    return targets.size();
  };
  EXPECT_EQ(count(TargetListType::Attackers, true), 1u);
  EXPECT_EQ(count(TargetListType::Defenders, false), 4u);
  EXPECT_EQ(count(TargetListType::Defenders, true), 6u);
  EXPECT_EQ(count(TargetListType::Both, false), 7u);
  EXPECT_EQ(count(TargetListType::None, true), 0u);
  std::vector<TargetableInstance*> targets;
  town->GetAllTargetsOnTile({1, 6}, targets);
  EXPECT_THAT(targets, ElementsAre(BuildingAt({1, 6}).Get(), attacker.Get(), defender.Get()));
  town->GetAllTargetsOnTile({16, 0}, targets);
  EXPECT_THAT(targets, ElementsAre());
}

TEST_F(TownInstanceTest, SafeSlotIsOpenIfLocksmithHasRoom) {
  Load();
  for (const int32_t slots : {1, 0}) {
    Info().Locksmith = New<Locksmith>(slots);
    EXPECT_EQ(town->SafeSlotIsOpen(), slots == 1);
  }
}

TEST_F(TownInstanceTest, NewUnitsAreProtectedForHalfASecond) {
  Load();
  StartCombat();
  const auto unit = TownInstance::CreateCombatant(*game, c_soldier, Side::Attacker, 1, false, true, false);
  unit->AddToWorld(FixedVector3(100, 0, 100));
  town->AddCombatant(unit, true, Star(0).Get());
  EXPECT_EQ(unit->ParentTemplateID, House2);
  Ticks(15);
  EXPECT_TRUE(unit->IsInvulnerable);
  Tick();
  EXPECT_FALSE(unit->IsInvulnerable);
}

TEST_F(TownInstanceTest, ReportsAreSortedNewestFirst) {
  Load();
  const auto old = Report(5, {1});
  town->SetPendingResults({old});
  const auto added = Report(4, {2, 3}), harmless = Report(6, {0});
  added->m_clientVersion = "other";
  added->m_replayData = New<BattleRecording>();
  town->SetPendingResults({harmless, added, old});
  EXPECT_THAT(town->PendingResults, ElementsAre(old, added, harmless));
  EXPECT_FALSE(added->m_replayData);
  std::vector<int32_t> kills;
  for (const auto& killed : AllHeard<MissionDefenseFragData>()) kills.push_back(killed->Amount);
  EXPECT_THAT(kills, ElementsAre(1, 5));
  town->SetPendingResults({added});
  EXPECT_THAT(town->PendingResults, ElementsAre(added));
  EXPECT_TRUE(town->HasUnviewedBattleRecord());
}

// The reports are loaded at each start, but their kills count only once for missions.
TEST_F(TownInstanceTest, CountsNoKillsOfViewedReports) {
  Load();
  const auto viewed = Report(5, {2});
  viewed->m_hasBeenViewed = true;
  town->SetPendingResults({viewed});
  EXPECT_THAT(town->PendingResults, ElementsAre(viewed));
  EXPECT_TRUE(AllHeard<MissionDefenseFragData>().empty());
}

}  // namespace
}  // namespace qorv
