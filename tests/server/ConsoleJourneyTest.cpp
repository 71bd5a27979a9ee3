// The commands of the developer console in the whole game. The server must have the same changes as the client.
#include <gmock/gmock.h>

#include "analytics/notices/PNMessageTemplate.h"
#include "client/town/TownClientManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "console/CSRCommandProcessor.h"
#include "console/CSRManager.h"
#include "console/commands/ResourceCommands.h"
#include "engine/content/Content.h"
#include "engine/debug/DebugLines.h"
#include "engine/debug/DebugPanel.h"
#include "engine/device/NativeStandIns.h"
#include "engine/scene/Scenes.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/PlayerActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/support/LogLines.h"
#include "tests/support/NewProcess.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

using Result = CSRCommandProcessor::CommandResult;
using ConsoleJourneyTest = ConsoleJourney;
struct EveryCommandTest : ConsoleJourneyTest {
  EveryCommandTest()
      : ConsoleJourneyTest({.content = ContentWith({{"Trained", "\"m_hasAccess\": false", "\"m_hasAccess\": true"}})}) {
  }
};
struct WornCrystalTest : ConsoleJourneyTest {
  WornCrystalTest()
      : ConsoleJourneyTest({.content = ContentWith({{"Trained", R"({"TID": 3,)", R"({"TID": 3, "CSD": {"CRY": [
            null, {"AttributeData": {"S": 2, "RAR": 3, "PMN": "HealthPercent", "SMN": []}, "Level": 5}]},)"}})}) {}
};

}  // namespace

TEST_F(ConsoleJourneyTest, AddsGoldAndUnlocksFortress) {
  const int32_t gold = Info().GetResourceBalance(Enums::RTYPE::GOLD);
  Type("AddGold 500");
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 500);
  Type("unlockallpoi");
  ReloadPlayer();
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 500);

  const WorldMapClientManager& map = *WorldMapClientManager::Instance();
  TestScreen(TownHUDUI::Instance()).Press("Attack");
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(map.WorldMapObject()->GetRegion(1)->Owner().Position());
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  constexpr int32_t c_fortress = 84;
  Tap(map.CurrentRegion()->RegionMap()->GetPOINode(c_fortress)->Owner().FindChild("Touch")->Position());
  BeginFight();
  Type("forceend 99");
  EXPECT_TRUE(Game().Input->Recording()->m_adj);
  TestGameServer::Pass(15);
  EXPECT_THAT(server.Log("refused"), testing::IsEmpty());
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  int32_t stars = -1;
  for (const Json& region : record["MapData"]["RegionsData"].Items()) {
    for (const Json& point : region["POI"].Items()) {
      if (point["TID"].AsInt() == c_fortress) stars = point["RWD"].AsInt().value_or(-1);
    }
  }
  EXPECT_EQ(stars, 3);
  EXPECT_EQ(Info().Locksmith->SafeCount(), 3);
}

TEST_F(ConsoleJourneyTest, ShowsMapBadgeForNewPoints) {
  Run("SetLevel 4");
  Run("CompleteAllPOIsInRegion 1 true");
  ReloadPlayer();
  TownHUDUI::Get().ShowMapNotifcation(false);  // clears the badge
  QorvSimClient::Get().UpdatePeriodicPOIState(nullptr);
  TestGameServer::Pass(2);
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Battle/New"));
}

TEST_F(ConsoleJourneyTest, ReplaysRecordedBattleWithSameResult) {
  Run("AttackPOI Hamlet");
  const CombatManager& combat = *Game().Combat;
  BeginFight();
  Fight();
  const int32_t stars = combat.StarsAwarded;
  const int32_t ticks = combat.CombatTime();
  EXPECT_GT(stars, 0);
  EXPECT_GT(ticks, 0);
  TestGameServer::Pass(10);
  TapPixel({568, 40});
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(CSRCommandProcessor::ProcessCommand("SaveBattleRecording ../a").m_returnType, Result::ReturnType::ERROR);
  Run("SaveBattleRecording a");
  EXPECT_EQ(Files::List(InputRecorder::RecordingFolder()), std::vector<std::string>{"a.json"});
  ReloadPlayer();
  Game().Input->SetRecording(nullptr);
  EXPECT_EQ(CSRCommandProcessor::ProcessCommand("PlayBattleRecording").m_returnType, Result::ReturnType::ERROR);

  Run("AttackPOI Hamlet");
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
  Run("LoadBattleRecording a");
  Run("PlayBattleRecording");
  Wait([&] { return !combat.InCombat(); });
  ASSERT_TRUE(combat.IsReplay());
  for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) TestGameServer::Step(1.0f / 30);
  EXPECT_EQ(combat.StarsAwarded, stars);
  EXPECT_EQ(combat.CombatTime(), ticks);
}

TEST_F(ConsoleJourneyTest, AddsNoCrystalIfServerRefuses) {
  LogLines lines(LogLevel::Error);
  const int32_t before = Info().CrystalInventory->CrystalCount();
  const auto count = [&lines] { return lines.Count("] CSR: "); };
  server.Disturb({.call = "GenerateCrystal", .what = Fault::Refuse, .code = 19, .text = "CrystalFail"});
  Run("AddCrystal 1");
  TestGameServer::Pass(3);
  EXPECT_EQ(count(), 1U);
  server.Disturb({.call = "GenerateCrystal",
                  .what = Fault::Text,
                  .text = R"({"status":0,"statusMessage":"","result":"nonsense"})"});
  Run("AddCrystal 1");
  TestGameServer::Pass(3);
  EXPECT_EQ(count(), 2U);
  EXPECT_EQ(Info().CrystalInventory->CrystalCount(), before);

  server.Disturb({.call = "GenerateCrystal", .what = Fault::Ignore});
  Run("AddCrystal 1");
  for (int i = 0; i < 20; ++i) FrameLoop::Step(0.1f);
  EXPECT_EQ(count(), 2U);
  Run("AddGold 1");  // other commands still work
  EXPECT_EQ(Info().CrystalInventory->CrystalCount(), before);
}

TEST_F(ConsoleJourneyTest, OpensSixtySafesInSequence) {
  LogLines lines(LogLevel::Status);
  Run("OpenAlotOfSafes 60");
  const std::string log = Folders::Files() + "/LootLog.txt";
  for (int i = 0; i < 2000 && !Files::Exists(log); ++i) TestGameServer::Step(0.1f);
  ASSERT_TRUE(Files::Exists(log));
  const std::string text = Files::Read(log);
  EXPECT_THAT(text, testing::StartsWith("Opening 60 pvp safes at band"));
  EXPECT_THAT(text, testing::HasSubstr("|45 Common | 13 Rare | 1 BigRare | 1 Epic|\n"));
  EXPECT_EQ(lines.Count("CSR: " + text.substr(0, text.size() - 1)), 1U);
}

TEST_F(ConsoleJourneyTest, ReplaysBattleThatServerRejected) {
  LogLines lines(LogLevel::Status);
  const CombatManager& combat = *Game().Combat;
  Run("AttackPvPSeed 0");
  BeginFight();
  Run("DestroyAllBuildingsAndWin");
  TestGameServer::Pass(15);
  TapPixel({568, 40});
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_THAT(server.Log("fight rejected"), testing::SizeIs(1));
  Run("GetServerReplayLog");
  TestGameServer::Pass(2);
  EXPECT_EQ(lines.Count("1 replays loaded"), 1U);
  Run("PlayServerReplay 0");
  Wait([&] { return !combat.InCombat(); });
  EXPECT_TRUE(combat.IsReplay());
}

TEST_F(ConsoleJourneyTest, ReplaysBattleOfOtherPlayers) {
  LogLines lines(LogLevel::Status);
  Run("FetchPlayerList 5");
  TestGameServer::Pass(2);
  const std::string text = lines.Text();
  const size_t at = text.find("0. ");
  const size_t open = text.find('(', at);
  ASSERT_NE(open, std::string::npos);
  const std::string other = text.substr(open + 1, text.find(')', open) - open - 1);
  Run("VTSReplay " + QorvUserManager::LocalPlayerHandleID() + " " + other);
  TestGameServer::Pass(2);
  Run("FetchPlayerBattleRecords 0");
  TestGameServer::Pass(2);
  EXPECT_EQ(lines.Count(" vs "), 1U);
  Run("ReplayRecord 0");
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return !combat.InCombat(); });
  EXPECT_TRUE(combat.IsReplay());
}

TEST_F(ConsoleJourneyTest, KeepsMaximumLevelsOfUnitsAndTowers) {
  Run("SetMaxGoonLevel -1 true");
  Run("SetMaxTowerLevel -1 true");
  const auto check = [] {
    const TownData& town = *Game().PlayerTown->Data;
    for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
      if (!unit->IsCitizen) continue;
      const CitizenData* citizen = town.GetCitizenDataByID(unit->UnitTemplateID);
      EXPECT_TRUE(citizen && citizen->Level() == unit->GetMaxLevel()) << unit->UnitTemplateID;
    }
    for (const Ref<DefenseTowerUnitData>& tower : town.AllDefenseTowers) {
      EXPECT_EQ(tower->Level, BuildingManager::Get().FindTowerData(tower->TowerDataTemplateID)->GetMaxLevel());
    }
    return town.AllDefenseTowers.size();
  };
  const size_t towers = check();
  ReloadPlayer();
  EXPECT_EQ(check(), towers);
  EXPECT_THAT(server.Log("refused"), testing::IsEmpty());
}

// A placed tower stays, and the timer of a safe does not start by itself.
TEST_F(ConsoleJourneyTest, AppliesSameRestrictionsOnServer) {
  for (const char* line :
       {"AddSafe 21", "UnlockSafe", "RemoveDefenseTower 1101", "RemoveCitizen 3", "CompleteQuest 1"}) {
    Run(line);
  }
  ReloadPlayer();
  const TownData& town = *Game().PlayerTown->Data;
  EXPECT_FALSE(Info().Locksmith->GetSafe(0)->IsUnlocking());
  EXPECT_TRUE(town.GetTowerDataByID(1101));
  EXPECT_FALSE(town.GetCitizenDataByID(3));
  EXPECT_EQ(Info().Army->FindOccupant(3), -1);
  EXPECT_EQ(Game().Player->Data->Challenges->m_completedQuests.size(), 1U);
}

TEST_F(ConsoleJourneyTest, CompletesQuestsOnlyWithTheirSafes) {
  const auto completed = [&] { return Game().Player->Data->Challenges->m_completedQuests.size(); };
  Run("CompleteQuest 1");
  Run("CompleteQuest 1");
  ReloadPlayer();
  EXPECT_TRUE(Info().Locksmith->GetSafe(0));
  EXPECT_FALSE(Info().Locksmith->GetSafe(1));
  EXPECT_EQ(completed(), 1U);

  while (!Info().Locksmith->IsFull()) Run("AddSafe 21");
  const LogLines lines(LogLevel::Error);
  Run("AddSafe 21");
  EXPECT_EQ(lines.Count("full"), 1U);
  Run("CompleteQuest 3");
  ReloadPlayer();
  EXPECT_EQ(completed(), 1U);
}

TEST_F(ConsoleJourneyTest, KeepsTokensAtLeastZero) {
  Run("AddCitizenRewardTokens 1 5");
  Run("AddCitizenRewardTokens 1 -20");
  Run("AddDefenseRewardTokens 1101 -20");
  EXPECT_EQ(Game().PlayerTown->Data->GetCitizenDataByID(1)->RewardTokens(), 0);
  EXPECT_EQ(Game().PlayerTown->Data->GetTowerDataByID(1101)->UpgradeTokens, 0);
}

TEST_F(WornCrystalTest, ReturnsToInventoryWhenItsFighterIsRemoved) {
  Run("RemoveCitizen 3");
  EXPECT_EQ(Info().CrystalInventory->CrystalCount(), 1);
  ReloadPlayer();
  EXPECT_EQ(Info().CrystalInventory->CrystalCount(), 1);
}

TEST_F(ConsoleJourneyTest, ResetsDailyTimers) {
  const PlayerMissionData& missions = *Game().Player->Data->Challenges->m_playerMissionData;
  const Ref<MissionGroupInstance> today = missions.GetDailyMissionGroups().at(0);
  EXPECT_LE(today->ExpirationTime(), now + TimeSpan::FromDays(1));
  Run("ResetDailyMissionsTimer");
  TestGameServer::Pass(5);
  EXPECT_NE(missions.GetDailyMissionGroups().at(0), today);

  const PlayerData& player = *Game().Player->Data;
  Run("ForceRerollDustStoreData");
  TestGameServer::Pass(2);
  EXPECT_FALSE(player.DustStoreData->IsExpired(TimeUtility::Server()));
  Run("ForceDustStoreExpiration");
  // The store expires at the server's current time, which the client's clock may reach later.
  const auto isExpired = [&] { return player.DustStoreData->IsExpired(TimeUtility::Server()); };
  TestGameServer::Frames([&] { return !isExpired(); });
  EXPECT_TRUE(isExpired());
}

// A mission of another day's region may be complete, too, but its reward cannot be collected today.
TEST_F(ConsoleJourneyTest, RenewsDailyMissionsAfterTheirRewardsAreCollected) {
  const PlayerMissionData& missions = *Game().Player->Data->Challenges->m_playerMissionData;
  const auto isRenewed = [&] {
    const Ref<MissionGroupInstance> before = missions.GetDailyMissionGroups().at(0);
    Run("ResetDailyMissionsTimer");
    TestGameServer::Pass(5);
    return missions.GetDailyMissionGroups().at(0) != before;
  };
  MissionInstance* other = missions.GetDailyMissionGroups().at(0)->GetSubMission(2);
  other->SetProgress(other->Goal());
  EXPECT_TRUE(isRenewed());
  Run("CompleteDailyMissions");
  EXPECT_FALSE(isRenewed());
}

TEST_F(ConsoleJourneyTest, UnlocksEvents) {
  server.StartEvent("Meltdown", 3600, 60);
  const ServerActionManager& actions = ServerActionManager::Get();
  Wait([&] { return actions.IsWaitingOnBatch() || !actions.WaitingActions().empty(); });
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  EXPECT_FALSE(screens.IsShown("TownHUDUI/Events"));
  std::erase(Game().Player->Data->Challenges->m_completedTutorials, 302);
  Run("UnlockEvents");
  std::vector<std::string> sent;
  for (const Ref<ServerAction>& action : actions.WaitingActions()) sent.push_back(action->Type().Name());
  EXPECT_THAT(sent, testing::ElementsAre("CSRSetPlayerLevelAction", "MarkTutorialCompleteAction",
                                         "AdvanceDailyMissionRegionAction", "AdvanceDailyMissionRegionAction",
                                         "AdvanceDailyMissionRegionAction", "AdvanceDailyMissionRegionAction",
                                         "AdvanceDailyMissionRegionAction"));
  EXPECT_EQ(As<CSRSetPlayerLevelAction>(actions.WaitingActions()[0])->m_level, 4);
  EXPECT_EQ(As<MarkTutorialCompleteAction>(actions.WaitingActions()[1])->m_id, 302);
  TestGameServer::Pass(10);
  EXPECT_TRUE(screens.IsShown("TownHUDUI/Events"));
}

TEST_F(ConsoleJourneyTest, SchedulesNotifications) {
  const auto seconds = [](NotificationType a_type) {
    for (const auto& notice : NotificationStandIn::Instance().Notices()) {
      if (notice.id == static_cast<int32_t>(a_type)) return std::lround(notice.due - Clock::Real());
    }
    return -1L;
  };
  Run("RegisterPNs");
  Run("SendPushNotification 30 safeready 0");
  EXPECT_EQ(seconds(NotificationType::SafeReady), 30);
  Run("SetPushNotificationReturnTime 5");
  Run("SendPushNotification 3600 0 7");
  EXPECT_EQ(seconds(NotificationType::Inactivity), 5);
  EXPECT_EQ(CSRCommandProcessor::ProcessCommand("SendPushNotification 30 never 1").m_returnType,
            Result::ReturnType::ERROR);
}

TEST_F(ConsoleJourneyTest, DrawsGridsOnGround) {
  DebugPanel::SetRecording(true);
  const auto marks = [] {
    FrameLoop::Step(0.1f);
    TownClientManager::Get().OnFrame();  // debug lines last for one frame
    return std::pair(!DebugLines::All().empty(), !DebugPanel::Recorded().empty());
  };
  EXPECT_EQ(marks(), std::pair(false, false));
  Run("ToggleShowPathNodes");
  EXPECT_EQ(marks(), std::pair(true, false));
  Run("ToggleShowPathNodes");
  Run("ToggleDisplayGridCoords");
  EXPECT_EQ(marks(), std::pair(false, true));
}

TEST_F(ConsoleJourneyTest, BlocksRequestsInAirplaneMode) {
  Type("airplane true");
  const auto page = QVWWW::RequestContents(ClientConfig::Get().Get("FAQURL"));
  TestGameServer::Pass(1);
  EXPECT_EQ(page->Status(), QVWWW::Status::NoConnection);
  Run("AirplaneMode false");
  const auto other = QVWWW::RequestContents(ClientConfig::Get().Get("FAQURL"));
  Wait([&] { return !other->isDone(); });
  EXPECT_EQ(other->Status(), QVWWW::Status::Success);
}

// Ordered so that commands prepare later ones; attacks come last.
static constexpr const char* c_everyCommand[] = {"Help gold",
                                                 "AddGold 100000",
                                                 "AddDust 500",
                                                 "AddDust -2147483648",
                                                 "AddTP 500",
                                                 "AddXP 50",
                                                 "SetCombatSpeed 2",
                                                 "SetSuspendTimeout 300",
                                                 "LogTownVersion",
                                                 "LogCurrencies",
                                                 "ResetGuildSafeAlert true",
                                                 "UnlockAllPOI",
                                                 "CompleteAllPOIs",
                                                 "CompleteAllPOIsInRegion 1 true",
                                                 "SimulateSuspend 1",
                                                 "DestroyAllBuildingsAndWin",
                                                 "RefreshPowerCooldowns",
                                                 "StunUnits",
                                                 "StunTowers",
                                                 "StunAll 1",
                                                 "ToggleGrid",
                                                 "ToggleGrid",
                                                 "ToggleShowPathNodes",
                                                 "ForceEndCombat 3",
                                                 "UnitInstancePoolStats",
                                                 "ToggleDebugUnitPathFindingOnSpawn",
                                                 "ToggleDebugUnitLogicDriverOnSpawn",
                                                 "ToggleCombatTimerPaused",
                                                 "ToggleCombatTimerPaused",
                                                 "ToggleDisplayGridCoords",
                                                 "ToggleCombatDamage",
                                                 "ToggleCombatDamage",
                                                 "ToggleCombatFloatingText",
                                                 "ToggleAllDefenseTowersPaused",
                                                 "ToggleAllDefenseTowersPaused",
                                                 "TogglePOIUnits",
                                                 "TogglePOIUnits",
                                                 "TogglePOICinematics",
                                                 "ToggleDisplayUnitCounts",
                                                 "ModifyLocalName \"New name\"",
                                                 "AddCitizen 2",
                                                 "AddDefenseTower 1102",
                                                 "AddCitizenRewardTokens 2 5",
                                                 "AddAllCitizens 3",
                                                 "SetUnitLevel 2 3",
                                                 "ResetCitizens",
                                                 "CompleteQuest 2",
                                                 "ResetQuests 2",
                                                 "AddDefenseRewardTokens 1102 5",
                                                 "AddAllTowers 2",
                                                 "ListDefenseTowers",
                                                 "RemoveDefenseTower 1106",
                                                 "RemoveCitizen 19",
                                                 "AddCrystal 1 3",
                                                 "AddFactionCrystals 1",
                                                 "LogCrystalInventory",
                                                 "AddSafe 21",
                                                 "UnlockSafe",
                                                 "AddAndOpenSafe 21 2",
                                                 "OpenAlotOfSafes 2",
                                                 "GetSurvivalSafe",
                                                 "GetSafeReport 22 5",
                                                 "ForceResetAllPeriodicPOIControllers",
                                                 "ResetPeriodicPOIControllerRefreshTimer 1",
                                                 "ExpirePeriodicPOIControllerReplenishTimer 1",
                                                 "ForceResetPeriodicPOIController 1",
                                                 "ForcePeriodicPOIActive 4",
                                                 "LogPeriodicPOIControllerTimers 1",
                                                 "LogPOIsForPeriodicPOIControllerGroup 1",
                                                 "SetPeriodicPOIControllerReplenishTimeRemaining 1 90",
                                                 "SetPeriodicPOIControllerGroupRefreshTimeRemaining 1 90",
                                                 "ForceResetAllMissions",
                                                 "ForceResetDailyMissions",
                                                 "ResetDailyMissionsTimer",
                                                 "CompleteDailyMissions",
                                                 "RequestForceEventActive 1 60 60",
                                                 "RequestForceEventActive 3 60 60",
                                                 "RequestForceEventActive 4 60 60",
                                                 "RequestForceEventActive 5 60 60",
                                                 "RequestModifyEventActiveTime 1 90 60",
                                                 "RequestForceDecreaseStartTime 1 1",
                                                 "LogEventProgressBars",
                                                 "LogPossibleEvents",
                                                 "LogActiveEvents",
                                                 "LogActiveEventLeaderboards",
                                                 "LogActiveEventThermometers",
                                                 "LogActiveMapComponents",
                                                 "LogActiveMarketComponents",
                                                 "LogCostTableOverrides",
                                                 "LogNewQorvEvents",
                                                 "SetNewQorvEventSeen 0",
                                                 "ReportEventProgress Raid 5",
                                                 "ForceRefreshWorldEvents",
                                                 "RequestCollectEventLeaderboards 0",
                                                 "RecycleCrystalForEvent 5 0",
                                                 "CollectEventBreakpoint 1 101 0",
                                                 "AddEventCurrency 1 102 50",
                                                 "AddEventCurrencyForAll 5",
                                                 "PurchaseEventItem 1 102 1 1",
                                                 "SeedMatchmaking",
                                                 "FetchPlayerList 5",
                                                 "FetchPlayerBattleRecords 0",
                                                 "FetchPlayerBattleRecordsByName Rival",
                                                 "ListLoadedRecords",
                                                 "CheckReplays",
                                                 "ForceSeedMatch 0",
                                                 "WipeServerReplayLog",
                                                 "GetServerReplayLog",
                                                 "PlayServerReplay",
                                                 "AddVP 1",
                                                 "SetLevel 5",
                                                 "BrowseGuilds 0",
                                                 "SearchGuilds Road",
                                                 "GetGuildByName \"Road Wardens\"",
                                                 "GetGuildByID 1",
                                                 "AddGuildMember 1 {0}",
                                                 "GetPlayerGuild",
                                                 "SetGuildMemberRole 1 {0} OFFICER",
                                                 "ForceGuildMemberRole 1 {0} OFFICER",
                                                 "SetGuildMessage 1 Hello",
                                                 "SetGuildName 1 Oaks",
                                                 "SetGuildBannerImageKey 1 DefaultBanner",
                                                 "SetGuildDescription 1 Nuts",
                                                 "SetGuildRecruitmentStatus 1 INVITE",
                                                 "SetGuildScore 1 -5",
                                                 "SetGuildMinLevel 1 1",
                                                 "UsurpGuildMaster 1",
                                                 "GetAvailableGuildBannerImages",
                                                 "ChangeGuildBanner DefaultBanner",
                                                 "SecondsToNextGuildUpdate",
                                                 "StartGuildSafeEvent 60",
                                                 "SetGuildSafeTimeRemaining 30",
                                                 "AddStarsToGuildSafe 5",
                                                 "SetGuildSafeInactive 5",
                                                 "RequestTokens 1 5",
                                                 "DonateTokens 01234567-89ab-cdef-0123-456789abcdef 1",
                                                 "CompleteTokenActionDelay",
                                                 "ResetTokenRequestTime",
                                                 "DismissTokenRequest",
                                                 "GetGuildInvites 1",
                                                 "GetGuildMembershipRequests 1",
                                                 "InvitePlayerToGuild {0} 1",
                                                 "CancelGuildInvite 1 {0}",
                                                 "AcceptGuildMembershipRequest 1 {0}",
                                                 "RejectGuildMembershipRequest 1 {0}",
                                                 "RemoveGuildMaster",
                                                 "LeaveGuild",
                                                 "GetPlayerGuildInvites",
                                                 "GetPlayerGuildMembershipRequests",
                                                 "RequestGuildMembership 2",
                                                 "CancelGuildMembershipRequest 2",
                                                 "AcceptGuildInvite 2",
                                                 "RejectGuildInvite 2",
                                                 "RemoveGuildMember 2 {0}",
                                                 "CreateGuild Oaks Nuts Hello 1",
                                                 "DeleteGuild 99",
                                                 "InviteCloseFriend Rival 0 false",
                                                 "DisplayCloseFriendsData",
                                                 "DisplayCloseFriendsDataForPlayer Rival",
                                                 "AcceptCloseFriendInvite Rival 01234567-89ab-cdef-0123-456789abcdef",
                                                 "CancelCloseFriendInvite 01234567-89ab-cdef-0123-456789abcdef",
                                                 "SendCloseFriendNotification {0}",
                                                 "AdvanceCloseFriendSlotProgressBar 0 50",
                                                 "CollectCloseFriendReward 0 0",
                                                 "CollectCurrencyFromCloseFriendPool 0",
                                                 "RemoveCloseFriend Rival",
                                                 "ListAllCatalogItems",
                                                 "ForceRerollTokenStore",
                                                 "ForceRerollDustStoreData",
                                                 "ForceDustStoreExpiration",
                                                 "EnableDMPopups",
                                                 "EnableDMPopups false",
                                                 "MarkDMOffersUnseen",
                                                 "MarkDMOffersUnpurchased",
                                                 "PostMarketingEvent Login",
                                                 "ClearUnitExhaustion 1 99",
                                                 "ClearAllExhaustion 1",
                                                 "ListExhaustion",
                                                 "ResetExhaustionDataAction",
                                                 "LevelUp",
                                                 "SetPvPBand 2",
                                                 "SetELO 2500",
                                                 "SetCurrentDefenseRewardDuration 5",
                                                 "UnlockArtifactAccess",
                                                 "SetActiveTutorialComplete",
                                                 "MarkTutorialComplete 301",
                                                 "ResetTutorial 301",
                                                 "SkipTutorial",
                                                 "SkipToCrystalTutorials",
                                                 "SkipToMeteors",
                                                 "ClearResources",
                                                 "FPS",
                                                 "SystemInfo",
                                                 "Version",
                                                 "ReportMemoryUsage",
                                                 "DumpMemory",
                                                 "CameraReport",
                                                 "LogLoadTimeData",
                                                 "PrintSystemStatus",
                                                 "AirplaneMode false",
                                                 "TestSummaryRead",
                                                 "TestSummaryWrite",
                                                 "TestJSON",
                                                 "MMInfo",
                                                 "GetLoginIDs",
                                                 "ListAuthenticators",
                                                 "PurchaseSku none",
                                                 "AdjustDMOfferTime 60",
                                                 "AdjustDMOfferTime -60",
                                                 "GetPNToken",
                                                 "RegisterPNs",
                                                 "SendLocalPN Town \"All is well\" 5 90 more",
                                                 "SendPushNotification 30 safeready 0",
                                                 "SetPushNotificationReturnTime 5",
                                                 "TestNotifications",
                                                 "SetMaxGoonLevel -1 true",
                                                 "SetMaxTowerLevel -1 true",
                                                 "SellAllCrystals",
                                                 "EnergyAlwaysFull true",
                                                 "PurchaseEventBooster 1",
                                                 "UnlockEvents",
                                                 "AttackPOI Hamlet",
                                                 "BuildingDamageFactor 2",
                                                 "BuildingDamageFactor",
                                                 "SaveBattleRecording",
                                                 "LoadBattleRecording",
                                                 "PlayBattleRecording",
                                                 "ServerVerifyRecording",
                                                 "VTSReplay {0} {0}",
                                                 "ReplayRecord 0",
                                                 "AttackEventPOI 4 401 0",
                                                 "AttackPvP Rival",
                                                 "AttackPvPSeed 1",
                                                 "AttackChallengeMap 1",
                                                 "InitiatePvP",
                                                 "AttackSelf"};
// Commands that open screens which stay open, or that end the session.
static constexpr const char* c_lastCommands[] = {"ShowEventsUI",
                                                 "RatePrompt",
                                                 "ShowPrivacyPolicy 0",
                                                 "ShowPrivacyPolicy 1",
                                                 "ShowPrivacyPolicy 2",
                                                 "ClearPrivacySettings",
                                                 "RemoveAuthenticator Facebook",
                                                 "RemoveAllAuthenticators",
                                                 "ResetCID",
                                                 "Desync"};

TEST_F(EveryCommandTest, KeepsPlayerLoadable) {
  std::set<std::string> unused;
  for (const CSRCommandProcessor::Entry& entry : CSRCommandProcessor::CommandMap()) unused.insert(entry.key);
  const auto use = [&unused](const std::string& a_line) { unused.erase(ToLower(a_line.substr(0, a_line.find(' ')))); };
  for (const std::string text : c_everyCommand) {
    const std::string line = Fill(text, QorvUserManager::LocalPlayerHandleID());
    use(line);
    const Result result = CSRCommandProcessor::ProcessCommand(line);
    // Fails if there is no new event.
    if (!line.starts_with("SetNewQorvEventSeen")) {
      EXPECT_EQ(result.m_returnType, Result::ReturnType::SUCCESS) << line << ": " << result.m_result;
    }
    TestGameServer::Pass(line.starts_with("Attack") ? 4 : 0.5f);
    if (line.starts_with("AttackPOI")) BeginFight();
  }
  TestGameServer::Pass(35);
  EXPECT_THAT(server.Log("failed"), testing::IsEmpty());
  // The player is in no guild and has no close friends, so the server refuses these calls.
  EXPECT_EQ(server.Log("refused").size(),
            server.Log("refused QorvGuildAPI").size() + server.Log("refused CloseFriendsAPI").size())
      << testing::PrintToString(server.Log("refused"));
  EXPECT_THAT(server.Log("unknown"), testing::IsEmpty());
  ReloadPlayer();
  EXPECT_TRUE(Game().Player);

  for (const std::string line : c_lastCommands) {
    use(line);
    Run(line);
    TestGameServer::Pass(2);
  }
  EXPECT_THAT(unused, testing::IsEmpty());
}

TEST(StartScreenJourney, StartsWithExistingOrNewPlayer) {
  const DateTime now = Clock::Utc();
  LocalServer server;
  for (const auto& [button, had] : {std::pair("Play", 0), std::pair("Play", 500), std::pair("New", 0)}) {
    InNewProcess([&, button = button, had = had] {
      TestClock clock;
      clock.SetUtc(now);
      Journey::LoadGame("DebugStart");
      TestGameServer::Pass(1);
      TestScreen(Scenes::Find("Screen")).Press(button);
      Journey::WaitForTown();
      const PlayerInfoData& info = *Journey::Game().Player->Data->Info;
      static constexpr int32_t c_gold = 500;  // gold of a new player
      EXPECT_EQ(info.GetResourceBalance(Enums::RTYPE::GOLD), c_gold + had) << button;
      if (had == 0) ResourceCommands::AddGold(500);
      TestGameServer::Pass(2);
    });
  }
}

// Runs the same commands before anyone has signed in.
TEST(ConsoleWithoutPlayer, NeverCrashes) {
  const ConsoleFile file;
  TestClock clock;
  FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()};
  Folders::Set(paths);
  Content::SetFolder("content");
  ASSERT_TRUE(CSRManager::Get().CSREnabled());
  for (const char* line : c_everyCommand) {
    CSRCommandProcessor::ProcessCommand(line);
    TestClock::Frames(1);
  }
  for (const char* line : c_lastCommands) {
    CSRCommandProcessor::ProcessCommand(line);
    TestClock::Frames(1);
  }
}

}  // namespace qorv
