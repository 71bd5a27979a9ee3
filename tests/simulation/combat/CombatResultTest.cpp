#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "net/QVWWW.h"
#include "simulation/combat/CombatResults.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/world/MapPOITemplate.h"
#include "tests/simulation/combat/TestPlayer.h"
#include "tests/simulation/economy/missions/TestMission.h"

namespace qorv {

using enum Location::LOCATIONTYPE;
using Stage = CombatManager::Stage;

namespace {

struct CombatResultTest : testing::Test {
  static constexpr const char* c_registerPvP = "AttackLedger/RegisterPvPBattle";
  static constexpr const char* c_registerPvE = "AttackLedger/RegisterPvEBattle";

  // Adds the point of interest that the player attacks.
  Ref<MapPOIData> AddPoint() {
    const auto kind = New<MapPOITemplate>();
    kind->m_templateID = fight.location.POITemplateId = 77;
    Ref<MapPOIData> point = New<MapPOIData>(*kind, std::nullopt);
    const auto region = New<RegionData>();
    region->m_pois = {point};
    fight.player->MapData->RegionsData = {region};
    return point;
  }

  TestClock clock;
  TestPlayer fight;
  TestMission mission{*fight.player};
  CombatManager& combat = *fight.game->Combat;
};

}  // namespace

TEST_F(CombatResultTest, RatesSupplyRunByStarsAndDamage) {
  // The buildings have 10000 hit points in total.
  fight.manager->FindBuilding(TestTown::House2)->HealthProgression = {1000};
  fight.manager->FindBuilding(TestTown::House3)->HealthProgression = {7000};
  const Ref<BuildingData> house = fight.Record(TestTown::House3, {5, 8});
  fight.Load();
  const Ref<MapPOIData> known = AddPoint();

  fight.Start(SUPPLYRUN);
  fight.Ticks(810);
  fight.DestroyStar(0);
  fight.DestroyStar(1);
  fight.Town().GetBuildingById(house->m_buildingId)->ApplyDamage(nullptr, 3555, nullptr);
  ASSERT_EQ(combat.CombatTime(), -90);
  const Ref<PendingCombatResult> pending = combat.HandleCombatConclusion(combat.SecondsLeft());
  const auto record = TestPlayer::Sent<BattleRecordSupplyRun>(c_registerPvE);
  ASSERT_TRUE(record);
  EXPECT_EQ(record->m_newDamageRating, 8589940147);
  EXPECT_EQ(record->m_newTimeRemaining, 5490);
  EXPECT_EQ(record->m_timeRemaining, 183);
  EXPECT_EQ(record->m_damageDone, 56);
  EXPECT_FALSE(record->m_towersDestroyed);
  EXPECT_EQ(record->m_replayData->m_otherInputRecords.size(), 1u);  // only the EndOfBattleRecord

  EXPECT_TRUE(pending->Waits());
  bool isCompleted = false;
  known->OnStateChanged.Add(nullptr, [&] { isCompleted = true; });
  TestServer::Answer(c_registerPvE, R"({"m_won":true,"m_highestCollectedReward":2,"m_percentDamage":55})");
  EXPECT_TRUE(isCompleted);
  EXPECT_EQ(known->HighestRewardCollected(), 2);
  CombatCompletionState state;
  EXPECT_FALSE(pending->Waits());
  ASSERT_TRUE(pending->TryGetCompletionState(state));
  EXPECT_EQ(std::tuple(state.Win, state.StarCount, state.Time, state.Damage), std::tuple(true, 2, 183, 55));
}

TEST_F(CombatResultTest, LostAttackAddsStarsWithoutCompletingPoint) {
  fight.Load();
  const Ref<MapPOIData> point = AddPoint();
  point->OnStateChanged.Add(nullptr, [] { ADD_FAILURE(); });
  fight.Start(SUPPLYRUN);
  combat.HandleCombatConclusion(0);
  TestServer::Answer(c_registerPvE, R"({"m_won":false,"m_highestCollectedReward":1})");
  EXPECT_EQ(point->HighestRewardCollected(), 1);
}

TEST_F(CombatResultTest, AwardsAllStarsAtZeroPercentHealth) {
  fight.manager->FindBuilding(TestTown::House3)->HealthProgression = {100000};
  const Ref<BuildingData> house = fight.Record(TestTown::House3, {5, 8});
  fight.Load();
  fight.Start(SUPPLYRUN);
  fight.Town().GetBuildingById(house->m_buildingId)->ApplyDamage(nullptr, 99900, nullptr);
  combat.HandleCombatConclusion(0);
  EXPECT_EQ(combat.StarsAwarded, 3);
}

TEST_F(CombatResultTest, UploadsInterruptedBattleAfterRestart) {
  fight.Load();
  fight.Visit(fight.TownText());
  combat.DefendingPlayer = New<PvPTarget>("them");
  const auto placeholder = New<BattleRecordPvP>();
  placeholder->m_defender = combat.DefendingPlayer;
  fight.local->SetLastActivePvPBattle(placeholder);
  fight.location.Type = PVPTOWNS;
  combat.SetLocation(fight.location);
  combat.DeclareAttack();
  TestServer::Answer("AttackLedger/DeclarePvPAttack", R"({"IsValid":true})");
  const std::string battle = combat.BattleGUID()->ID();

  // Simulates a restart of the program.
  fight.local = SerializerBridge::FromJson(SerializerBridge::ToJson(fight.local)).GetObject<LocalData>();
  const auto later = New<CombatManager>();
  later->Game = fight.game.Get();
  fight.game->Combat = later;
  later->StarsAwarded = 3;  // from a later fight
  later->UploadDelayedPvPBattleResults(fight.local->LastActivePvPBattle(), nullptr, false);
  const auto record = TestPlayer::Sent<BattleRecordPvP>(c_registerPvP);
  ASSERT_TRUE(record);
  EXPECT_EQ(record->m_guid, battle);
  EXPECT_EQ(record->m_defender->m_id, "them");
  EXPECT_EQ(record->m_starsAwarded, 0);
  EXPECT_EQ(record->m_citizenIDs, (std::vector<int32_t>{0, 1}));
  EXPECT_EQ(record->m_citizenLevels, (std::vector<int32_t>{0, 1}));
  EXPECT_EQ(record->m_citizensKilled, (std::vector<int32_t>{0, 0}));
  EXPECT_TRUE(record->m_attackTime);
  EXPECT_EQ(TestServer::Count(c_registerPvP), 1u);
  EXPECT_TRUE(later->WaitingOnPvPBattleResponse);
  EXPECT_EQ(later->StarsAwarded, 3);
  TestServer::Refuse(c_registerPvP);
  EXPECT_FALSE(fight.local->LastActivePvPBattle());
  EXPECT_FALSE(later->WaitingOnPvPBattleResponse);
}

TEST_F(CombatResultTest, KeepsDuelUntilServerResponds) {
  fight.Load();
  const auto duel = New<BattleRecordPvP>();
  duel->m_guid = "3a6c5a2e-8ee2-4b4c-9f0b-0f4f3ad9a001";
  duel->m_defender = New<PvPTarget>("them");
  fight.local->SetLastActivePvPBattle(duel);
  const Ref<PendingCombatResult> pending = combat.UploadPvPBattleResults(duel, nullptr);
  TestServer::Find(c_registerPvP)->Drop();
  EXPECT_TRUE(fight.local->LastActivePvPBattle());
  EXPECT_TRUE(pending->IsUndelivered());
  EXPECT_FALSE(combat.WaitingOnPvPBattleResponse);

  const auto respond = [&](int32_t a_status) {
    combat.UploadPvPBattleResults(duel, nullptr);
    const Ref<VTSRequest> request = TestServer::Find(c_registerPvP);
    request->OnSuccess(New<QVServiceClient::ServiceResponse>(a_status, std::nullopt).Get());
  };
  respond(QVServiceClient::SERVICE_UNLOADED);
  EXPECT_TRUE(fight.local->LastActivePvPBattle());
  respond(QVServiceClient::EXCEPTION);
  EXPECT_FALSE(fight.local->LastActivePvPBattle());
}

TEST_F(CombatResultTest, LateResultDoesNotAffectNextBattle) {
  struct Reports : AnalyticsPort {
    void PvPOffenseAggregate(const PvPBattleReport& a_report) override { duels.push_back(a_report); }
    std::vector<PvPBattleReport> duels;
  } reports;
  const AnalyticsPort::Installation installed(reports);
  fight.Load();
  const auto duel = New<BattleRecordPvP>();
  duel->m_guid = "3a6c5a2e-8ee2-4b4c-9f0b-0f4f3ad9a001";
  duel->m_defender = New<PvPTarget>("them");
  duel->m_starsAwarded = 2;
  duel->m_timeRemaining = 40;
  duel->m_towersDestroyed = {7, 8};
  duel->m_citizenIDs = {5, 0};
  combat.UploadDelayedPvPBattleResults(duel, nullptr, false);
  fight.location.MapRegionId = 4;
  fight.Start(SUPPLYRUN);
  fight.DestroyStar(0);
  const std::string next = combat.BattleGUID()->ID();
  const std::string state = fight.State();
  TestServer::Answer(c_registerPvP, R"({"m_won":true})");

  const auto fights = mission.AllHeard<CombatActivityData>();
  ASSERT_EQ(fights.size(), 1u);
  const CombatActivityData& told = *fights[0];
  EXPECT_EQ(std::tuple(told.m_location, told.m_starsEarned, told.m_regionID), std::tuple(PVPTOWNS, 2, 0));
  EXPECT_EQ(told.m_towersDestroyed, (std::vector<int32_t>{7, 8}));
  EXPECT_EQ(told.m_unitsUsed, (std::vector<int32_t>{5, 0}));
  ASSERT_EQ(reports.duels.size(), 1u);
  const PvPBattleReport& report = reports.duels[0];
  EXPECT_EQ(std::tuple(report.battleID, report.defenderID, report.stars, report.secondsLeft),
            std::tuple(duel->m_guid, "them", 2, 40));
  EXPECT_EQ(combat.StarsAwarded, 1);
  EXPECT_EQ(combat.BattleGUID()->ID(), next);
  EXPECT_FALSE(combat.DefendingPlayer);
  EXPECT_EQ(fight.State(), state);
}

// Counters and lists of a fight must not continue in the next one.
TEST_F(CombatResultTest, RecordsSecondFightLikeFirst) {
  constexpr int32_t c_tower = 50;
  fight.AddTowerKind(c_tower);
  fight.RecordTower(c_tower, {5, 8});
  fight.Load();
  const std::string town = fight.TownText();
  std::vector<std::string> records;
  for (int i = 0; i < 2; ++i) {
    fight.Visit(town);
    fight.game->Random->ResetSequence(5);
    fight.game->Input->ResetUnitIDs();
    combat.DefendingPlayer = New<PvPTarget>("them");
    fight.Start(PVPTOWNS);
    fight.Deploy({100, 0, 0});
    fight.Ticks(30);
    ASSERT_FALSE(fight.Town().Attackers().empty());
    fight.Town().Attackers()[0]->ApplyDamage(nullptr, 1000, nullptr);
    fight.BuildingAt({5, 8})->Destroy(true, nullptr);
    fight.DestroyStar(0);
    fight.Tick();
    combat.HandleCombatConclusion(combat.SecondsLeft());
    const auto record = TestPlayer::Sent<BattleRecordPvP>(c_registerPvP);
    ASSERT_TRUE(record);
    EXPECT_THAT(record->m_towersDestroyed, testing::Optional(testing::ElementsAre(c_tower)));
    EXPECT_THAT(record->m_citizensKilled, testing::ElementsAre(0, 1));
    record->m_guid.clear();
    record->m_attackTime = std::nullopt;
    records.push_back(SerializerBridge::ToJson(record));
    TestServer::Refuse(c_registerPvP);
    combat.FinalCombatCleanup();
  }
  EXPECT_EQ(records[0], records[1]);
}

// The result of a fight arrives while the player already scouts the next location.
TEST_F(CombatResultTest, ReportsOwnLocationWhileNextIsScouted) {
  fight.Load();
  fight.location.MapRegionId = 4;
  fight.Start(SUPPLYRUN);
  fight.DestroyStar(0);
  fight.DestroyStar(1);
  const Ref<PendingCombatResult> pending = combat.HandleCombatConclusion(10);
  fight.location.MapRegionId = 5;
  fight.location.Type = OWNTOWN;
  combat.SetLocation(fight.location);
  combat.DeclareAttack();
  TestServer::Answer(c_registerPvE, R"({"m_won":true})");
  const auto fights = mission.AllHeard<CombatActivityData>();
  ASSERT_EQ(fights.size(), 1u);
  const CombatActivityData& told = *fights[0];
  EXPECT_EQ(std::tuple(told.m_location, told.m_starsEarned, told.m_regionID), std::tuple(SUPPLYRUN, 2, 4));
  CombatCompletionState state;
  ASSERT_TRUE(pending->TryGetCompletionState(state));
  EXPECT_EQ(state.StarCount, 2);
}

TEST_F(CombatResultTest, FullLocksmithReceivesNoSafes) {
  struct Reports : AnalyticsPort {
    void SafeAcquired(int32_t a_safeID, const std::string&) override { safes.push_back(a_safeID); }
    std::vector<int32_t> safes;
  } reports;
  const AnalyticsPort::Installation installed(reports);
  const auto safes = New<SafeManager>();
  safes->Manifest = New<SafeManager::SafeManifest>();
  const auto kind = New<SafeTemplate>();
  kind->TemplateID = 9;
  safes->Manifest->SafeTemplates = {kind};
  safes->Manifest->OnPostLoad();
  fight.Load();
  fight.Start(PVPTOWNS);
  combat.StarsAwarded = 2;

  const auto answer = New<BattleResultPvP>();
  answer->m_won = true;
  answer->m_rewards = New<LootTableRewards>();
  answer->m_rewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, 50), New<SafeReward>(9)};
  const QVServiceClient::ServiceResponse reply(0, QVServiceClient::ToJson(answer));
  const Ref<BattleResultPvP> result = reply.Get<Ref<BattleResultPvP>>();
  ASSERT_TRUE(result);
  for (const int32_t slots : {0, 1}) {
    fight.player->Info->Locksmith = New<Locksmith>(slots);
    const auto pending = New<PendingCombatResult>();
    combat.ProcessPvPResults(*result, 12, pending.Get());
    CombatCompletionState state;
    ASSERT_TRUE(pending->TryGetCompletionState(state));
    EXPECT_EQ(std::tuple(state.Win, state.StarCount, state.Time, state.LocksmithFull), std::tuple(true, 2, 12, !slots));
    EXPECT_EQ(fight.player->Info->Locksmith->SafeCount(), slots);
    EXPECT_EQ(fight.player->Info->GetResourceBalance(Enums::RTYPE::GOLD), 50 * (slots + 1));
  }
  EXPECT_EQ(reports.safes, std::vector<int32_t>{9});
}

TEST_F(CombatResultTest, DestroysRemainingBuildingsBeforeSummary) {
  struct Screens : CombatHudPort {
    std::optional<std::vector<Ref<CitizenData>>> BattleSquad() const override { return squad; }
    void DisplayCombatResults(const CombatCompletionState& a_state) override {
      shown = a_state.StarCount;
      isActive = true;
    }
    bool IsSummaryActive() const override { return isActive; }
    std::vector<Ref<CitizenData>> squad;
    int32_t shown = -1;
    bool isActive = false;
  } screens;
  const CombatHudPort::Installation installed(screens);
  std::vector<Ref<BuildingData>> houses;
  for (const int32_t x : {-8, 0, 8}) houses.push_back(fight.Record(TestTown::House1, {x, 8}));
  fight.Load();
  fight.Start(PVPTOWNS);
  const auto standing = [&] {
    return std::ranges::count_if(houses, [&](const Ref<BuildingData>& a_house) {
      return fight.Town().GetBuildingById(a_house->m_buildingId)->HP > 0;
    });
  };
  for (size_t i = 0; i < 3; ++i) fight.DestroyStar(i);
  fight.Tick();
  EXPECT_EQ(combat.CurrentStage, Stage::PostCombat);
  std::vector<int64_t> falls = {standing()};
  for (int i = 0; i < 4; ++i) {
    TestClock::Frames(1, 0.11f);
    falls.push_back(standing());
  }
  EXPECT_EQ(falls, (std::vector<int64_t>{2, 2, 1, 1, 0}));

  TestClock::Frames(60);
  EXPECT_EQ(screens.shown, -1);
  TestServer::Answer(c_registerPvP, R"({"m_won":true})");
  TestClock::Frames(10);
  EXPECT_EQ(screens.shown, 3);
  EXPECT_EQ(combat.CurrentStage, Stage::PostCombat);
  screens.isActive = false;
  TestClock::Frames(10);
  EXPECT_EQ(combat.CurrentStage, Stage::OutOfCombat);
}

TEST_F(CombatResultTest, ShowsSpinnerWhileResultIsLate) {
  struct Screens : CombatHudPort {
    std::shared_ptr<void> ShowSpinner() override {
      ++shown;
      return {nullptr, [this](void*) { ++hidden; }};
    }
    void DisplayCombatResults(const CombatCompletionState&) override { EXPECT_EQ(hidden, shown); }
    int shown = 0;
    int hidden = 0;
  };
  struct End {
    const char* name;
    std::function<void()> happen;
  };
  const End ends[] = {
      {"response", [] { TestServer::Answer(c_registerPvE, R"({"m_won":true})"); }},
      {"refusal", [] { TestServer::Refuse(c_registerPvE); }},
      {"dropped request", [] { TestServer::Find(c_registerPvE)->Drop(); }},
      {"reload of the player", [&] { fight.Visit(fight.TownText()); }},
  };
  fight.Load();
  for (const auto& [name, happen] : ends) {
    SCOPED_TRACE(name);
    Screens screens;
    const CombatHudPort::Installation installed(screens);
    fight.Start(SUPPLYRUN);
    combat.EndCombat(true);
    TestClock::Frames(7);
    EXPECT_EQ(screens.shown, 0);
    TestClock::Frames(2);
    EXPECT_EQ(std::pair(screens.shown, screens.hidden), std::pair(1, 0));
    happen();
    TestClock::Frames(10);
    EXPECT_EQ(std::pair(screens.shown, screens.hidden), std::pair(1, 1));
  }
}

TEST_F(CombatResultTest, RestoresOwnTownAfterVictory) {
  // With this many buildings, some are still collapsing when the town is restored.
  for (int32_t i = 0; i < 40; ++i) fight.Record(TestTown::House1, {i % 14 * 2 - 14, 5 + i / 14 * 2});
  fight.Load();
  combat.IsRetrying = true;  // still set from an earlier fight that was left while scouting
  fight.Start(OWNTOWN);
  for (size_t i = 0; i < 3; ++i) fight.DestroyStar(i);
  fight.Tick();
  ASSERT_EQ(combat.CurrentStage, Stage::PostCombat);
  TestClock::Frames(400);
  ASSERT_EQ(combat.CurrentStage, Stage::OutOfCombat);
  for (const Ref<BuildingInstance>& building : fight.Town().Buildings()) EXPECT_EQ(building->HP, building->MaxHP());
}

TEST_F(CombatResultTest, EndsBattleIfResultCannotBeApplied) {
  fight.Load();
  AddPoint()->OnStateChanged.Add(nullptr, [] { throw std::runtime_error("broken"); });
  fight.Start(SUPPLYRUN);
  const Ref<PendingCombatResult> pending = combat.HandleCombatConclusion(0);
  TestServer::Answer(c_registerPvE, R"({"m_won":true,"m_highestCollectedReward":2,"m_percentDamage":55})");
  CombatCompletionState state;
  EXPECT_FALSE(pending->Waits());
  EXPECT_TRUE(pending->TryGetCompletionState(state));
}

TEST_F(CombatResultTest, IgnoresDamagedRankData) {
  const auto damaged = New<PvPData>();
  damaged->Shared = nullptr;
  fight.player->SetNewPvPRankData(damaged);
  EXPECT_NE(fight.player->PvP, damaged);
  const auto sound = New<PvPData>();
  fight.player->SetNewPvPRankData(sound);
  EXPECT_EQ(fight.player->PvP, sound);
}

TEST_F(CombatResultTest, GuildLosesNoStarsAfterWeakerFight) {
  const auto points = New<WorldMapManager>();
  MapPOITemplate point;
  const Ref<MapPOIData> known = New<MapPOIData>(point, std::nullopt);
  EXPECT_EQ(CombatManager::GetGuildStarsEarned(known.Get(), true, 1, -2), 0);
}

TEST_F(CombatResultTest, RetreatWhileScoutingIsDefeatWithoutReplay) {
  fight.soldier.DeploymentCost = 3;
  fight.Load();
  fight.Start(OWNTOWN);
  fight.Deploy({100, 0, 0});
  fight.Tick();
  EXPECT_EQ(combat.UsedEnergy(), 3);
  combat.ShutdownCombat(true);
  fight.Visit(fight.TownText());
  combat.DefendingPlayer = New<PvPTarget>("them");
  fight.location.Type = PVPTOWNS;
  combat.SetLocation(fight.location);
  combat.DeclareAttack();
  const GUID before = *combat.BattleGUID();
  fight.game->Random->ResetSequence(5);
  combat.RetreatWhileScouting = true;
  combat.HandlePvPScoutingConceded(fight.location);
  EXPECT_EQ(fight.game->Random->Seed, 5);
  const auto record = TestPlayer::Sent<BattleRecordPvP>(c_registerPvP);
  ASSERT_TRUE(record);
  EXPECT_FALSE(record->ReplayAvailable());
  EXPECT_EQ(std::tuple(record->m_damageDone, record->m_starsAwarded, record->m_energyUsed), std::tuple(0, 0, 0));
  EXPECT_EQ(record->GetTimeSinceAttack().TotalSeconds(), 0);
  EXPECT_NE(record->m_guid, before.ID());
}

// Without a connection, the callback is called before the upload function returns.
TEST_F(CombatResultTest, EndsEventFightWithoutConnection) {
  TestGameServer server;
  const auto check = [] {
    bool isDone = false;
    Reachability::Check([&](ReachabilityStatus) { isDone = true; });
    TestGameServer::Frames([&] { return !isDone; });
  };
  server.Reply("ResetBatchCounter", R"({"status":0,"statusMessage":""})");
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  QVWWW::Instance();
  check();
  ASSERT_TRUE(IsFullConnection(Reachability::CurrentStatus()));
  fight.Load();
  ServerActionManager::Get().ResetBatchCounter();
  TestGameServer::Pass(5);
  server.Reply("qvncsi.txt", [](const Listener::Request&) { return Listener::Reply{.body = "gone"}; });
  check();
  ASSERT_FALSE(IsFullConnection(Reachability::CurrentStatus()));
  const Ref<PendingCombatResult> pending =
      New<CombatResults>(combat, FinishedBattle())->UploadEventPvEBattleResults(New<BattleRecordEvent>());
  ASSERT_TRUE(pending);
  TestGameServer::Pass(120);
  EXPECT_EQ(TestServer::Count("AttackLedger/RegisterEventPvEBattle"), 0U);
  EXPECT_FALSE(pending->Waits());
}

}  // namespace qorv
