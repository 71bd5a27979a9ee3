#include "simulation/combat/CombatManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "tests/simulation/combat/TestFight.h"
#include "tests/simulation/combat/TestServer.h"

namespace qorv {

using enum Location::LOCATIONTYPE;
using Stage = CombatManager::Stage;

namespace {

struct CombatManagerTest : testing::Test {
  TestFight fight;
  CombatManager& combat = *fight.game->Combat;
};

}  // namespace

TEST_F(CombatManagerTest, PreloadsForMaximumTimeAndEnergy) {
  fight.Load();
  fight.Start(OWNTOWN);
  EXPECT_EQ(fight.preloaded, std::make_pair(210, 110));
  EXPECT_EQ(combat.MaxStars, 3);
}

TEST_F(CombatManagerTest, DestroyedStarBuildingsAddTimeAndEnergy) {
  fight.Load();
  fight.Start(OWNTOWN);
  EXPECT_EQ(combat.Goo, FixedValue(5));
  fight.Ticks(61);
  EXPECT_EQ(combat.Goo, FixedValue::FromRaw(98573));
  fight.Ticks(239);
  fight.DestroyStar(0);
  EXPECT_EQ(combat.RemainingCombatTicks, 5550);
  EXPECT_EQ(combat.CombatTime(), -150);
  EXPECT_EQ(combat.Goo, FixedValue(10));
  EXPECT_EQ(combat.CombatTimer->RemainingTicks(), 5100);  // the displayed time does not include the bonus
  fight.Ticks(60);
  EXPECT_EQ(combat.CombatTime(), -90);
  EXPECT_EQ(combat.SecondsLeft(), 183);

  // The last star building adds nothing and ends the fight.
  fight.DestroyStar(1);
  fight.DestroyStar(2);
  EXPECT_EQ(combat.RemainingCombatTicks, 5490 + 450);
  fight.Tick();
  EXPECT_EQ(combat.CurrentStage, Stage::PostCombat);
}

TEST_F(CombatManagerTest, IgnoresSecondEnergyBoostWhileFirstLasts) {
  fight.rules->m_starBuildingEnergyAdded = 0;
  fight.rules->m_starBuildingEnergyRegen = New<CombatRulesTemplate::EnergyRegen>(FixedValue(2), FixedValue(1));
  fight.location.InitialGoo = 0;
  fight.Load();
  fight.Start(OWNTOWN);
  const auto gain = [&] {
    const FixedValue before = combat.Goo;
    fight.Tick();
    return (combat.Goo - before).m_rawValue;
  };
  EXPECT_EQ(gain(), 273);
  fight.DestroyStar(0);
  EXPECT_EQ(gain(), 546);
  fight.Ticks(10);
  fight.DestroyStar(1);
  EXPECT_EQ(gain(), 546);
  fight.Ticks(20);
  EXPECT_EQ(gain(), 273);
}

// The defenders' effects add such buildings again during the fight and its replay.
TEST_F(CombatManagerTest, RemovesBuildingsAddedWhileScouting) {
  fight.Load();
  combat.SetLocation(fight.location);
  combat.AddTempBuilding(fight.Place(TestFight::House1, {10, 10}));
  fight.Start(OWNTOWN);
  EXPECT_FALSE(fight.At<BuildingTileOccupant>(10, 10));
}

// Otherwise the building and its attackers would keep each other alive (reference cycle).
TEST_F(CombatManagerTest, AddedBuildingsExitCombatMode) {
  fight.Load();
  fight.Start(OWNTOWN);
  const Ref<BuildingInstance> joined = fight.Place(TestFight::House1, {10, 10});
  combat.AddTempBuilding(joined);
  joined->ReserveDamage(fight.Star(0).Get(), 5);
  combat.BailOutOfCombat = true;
  fight.Tick();
  EXPECT_FALSE(joined->HasReservedDamage(fight.Star(0).Get()));
}

TEST_F(CombatManagerTest, ReportsTownHealthEvery31Ticks) {
  fight.Record(TestFight::House3, {5, 8});
  fight.Load();
  fight.Start(OWNTOWN);
  std::vector<std::pair<int32_t, int32_t>> told;
  combat.OnDamageChange.Add(nullptr,
                            [&](int32_t a_health) { told.emplace_back(fight.game->Logic->FrameNumber(), a_health); });
  fight.Ticks(3);
  fight.Star(0)->ApplyDamage(nullptr, 30, nullptr);
  fight.Ticks(3);
  fight.Star(1)->ApplyDamage(nullptr, 31, nullptr);
  fight.Ticks(60);
  EXPECT_EQ(told, (std::vector<std::pair<int32_t, int32_t>>{{30, 84}}));
}

TEST_F(CombatManagerTest, EndsOnEachEndCondition) {
  const auto end = [&](const char* a_reason, auto a_do) {
    SCOPED_TRACE(a_reason);
    combat.SetStage(Stage::OutOfCombat);
    fight.Start(OWNTOWN);
    fight.Ticks(5);
    EXPECT_EQ(combat.CurrentStage, Stage::CombatUnderWay);
    a_do();
    fight.Tick();
    EXPECT_EQ(combat.CurrentStage, Stage::PostCombat);
    if (fight.game->Input->IsRecording()) combat.ShutdownCombat(false);  // otherwise it has been shut down already
  };
  fight.Load();
  end("conceded", [&] { combat.BailOutOfCombat = true; });
  EXPECT_FALSE(combat.BailOutOfCombat);
  end("out of time", [&] { combat.RemainingCombatTicks = 1; });
  end("all stars", [&] { combat.StarsAwarded = 3; });
  end("no building", [&] { combat.SurvivingBuildings = 0; });
}

TEST_F(CombatManagerTest, RestoresOwnTownAfterFight) {
  fight.Load();
  fight.Start(OWNTOWN);
  fight.Deploy({50, 0, 50});
  fight.Ticks(2);
  const FixedVector3 place = fight.Star(0)->Position();
  const NodePassageRules rules = fight.Town().Attackers()[0]->PassageRules();
  EXPECT_FALSE(fight.Grid().IsNodeClear(place, rules));
  fight.DestroyStar(0);
  EXPECT_TRUE(fight.Grid().IsNodeClear(place, rules));

  combat.BailOutOfCombat = true;
  fight.Tick();
  EXPECT_EQ(fight.Star(0)->HP, fight.Star(0)->MaxHP());
  EXPECT_FALSE(fight.Grid().IsNodeClear(place, rules));
  // The fight does not continue.
  const int32_t left = combat.RemainingCombatTicks;
  fight.Ticks(2);
  EXPECT_EQ(combat.RemainingCombatTicks, left);
}

TEST_F(CombatManagerTest, KeepsRuinsInTownOfAnotherPlayer) {
  fight.Load();
  fight.Start(PVPTOWNS);
  fight.Deploy({50, 0, 50});
  fight.Ticks(2);
  const NodePassageRules rules = fight.Town().Attackers()[0]->PassageRules();
  fight.DestroyStar(0);
  combat.ShutdownCombat(true);
  EXPECT_EQ(combat.CurrentStage, Stage::OutOfCombat);
  EXPECT_EQ(fight.Star(0)->HP, 0);
  EXPECT_TRUE(fight.Grid().IsNodeClear(fight.Star(0)->Position(), rules));
}

// Units return to the pool at the end of a fight, so none may stay in the town.
TEST_F(CombatManagerTest, RemovesAllUnitsAfterConcededFight) {
  const TestClock clock;
  fight.Load();
  fight.Start(EVENT);  // without event data, there is no result
  fight.Deploy({50, 0, 50});
  const Ref<UnitInstance> guard = TownInstance::CreateCombatant(
      *fight.game, TestFight::c_soldier, TargetableInstance::BattleSide::Defender, 1, false, true, false);
  guard->AddToWorld(FixedVector3(20, 0, 20));
  fight.Town().AddCombatant(guard, false, nullptr);
  fight.Tick();
  combat.EndCombat(true);
  TestClock::Frames(3);
  EXPECT_TRUE(fight.Town().Attackers().empty());
  EXPECT_TRUE(fight.Town().Defenders().empty());
}

TEST_F(CombatManagerTest, DeclaresAttackToServer) {
  using enum CombatManager::ValidationResponse;
  fight.Load();
  fight.location.Type = SUPPLYRUN;
  combat.SetLocation(fight.location);
  combat.DeclareAttack();
  EXPECT_EQ(combat.CombatDeclarationResponse, Unknown);
  EXPECT_TRUE(fight.data->AllCitizens.empty());
  const auto request = TestServer::Find("AttackLedger/DeclarePvEAttack");
  EXPECT_EQ(
      QVServiceClient::ToJson(request->Params()[0].second),
      fmt::format(R"({{"ArmyTemplateList":[1],"LocationName":"Here","m_initialTownStateJSON":null,"m_guid":"{}"}})",
                  combat.BattleGUID()->ID()));
  TestServer::Answer("AttackLedger/DeclarePvEAttack", R"({"IsValid":true})");
  EXPECT_EQ(combat.CombatDeclarationResponse, Valid);
  EXPECT_TRUE(request->IsDone());
}

TEST_F(CombatManagerTest, FailedDeclarationIsInvalid) {
  fight.Load();
  fight.location.Type = PVPTOWNS;
  combat.SetLocation(fight.location);
  combat.DeclareAttack();
  TestServer::Refuse("AttackLedger/DeclarePvPAttack");
  EXPECT_EQ(combat.CombatDeclarationResponse, CombatManager::ValidationResponse::Invalid);
  EXPECT_FALSE(combat.ProcessDeclarationResponse);
  combat.ExitWhileInScouting();
  EXPECT_EQ(combat.CurrentStage, Stage::OutOfCombat);
}

TEST_F(CombatManagerTest, KeepsEnergyBetweenZeroAndMaximum) {
  combat.Goo = FixedValue(1);
  EXPECT_TRUE(combat.DeductGoo(3));
  EXPECT_EQ(combat.Goo, FixedValue());
  EXPECT_FALSE(combat.DeductGoo(1));
  combat.Goo = FixedValue(9.9f);
  EXPECT_TRUE(combat.AddGoo(2));
  EXPECT_EQ(combat.Goo, FixedValue(10));
  EXPECT_FALSE(combat.AddGoo(1));
}

TEST_F(CombatManagerTest, CanLeaveFightThatFailedToStart) {
  const TestClock clock;
  fight.Load();
  combat.SetLocation(fight.location);
  fight.game->Random = nullptr;
  EXPECT_NO_THROW(combat.InitiateCombat());
  EXPECT_TRUE(combat.InitFailed());
  fight.game->Random = New<RandomManager>();
  combat.BailOutOfCombat = true;
  fight.Tick();
  EXPECT_EQ(combat.CurrentStage, Stage::PostCombat);
  TestClock::Frames(5);
  EXPECT_EQ(combat.CurrentStage, Stage::OutOfCombat);
}

}  // namespace qorv
