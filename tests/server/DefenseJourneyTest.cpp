// Another player attacks the town. The player watches the replay and takes revenge.
#include <algorithm>
#include <numeric>

#include "client/town/OwnersColors.h"
#include "engine/screen/ScreenRect.h"
#include "net/ClientConfig.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "storage/LocalData.h"
#include "tests/server/ConsoleJourney.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/InWorld_Healthbar.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/MissionsUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

struct DefenseJourneyTest : Journey {};

}  // namespace

TEST_F(DefenseJourneyTest, ReplaysAttackAndTakesRevenge) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  const BattleRecordPvP& attack = *Game().PlayerTown->PendingResults.at(0);
  EXPECT_EQ(attack.m_clientVersion, ClientConfig::AppVersion());  // replays require the same client version
  EXPECT_EQ(attack.m_citizensKilled.size(), attack.m_citizenIDs.size());
  EXPECT_GT(std::accumulate(attack.m_citizensKilled.begin(), attack.m_citizensKilled.end(), attack.m_timeRemaining), 0);
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Buttons/Defence/New"));
  TestScreen(TownHUDUI::Instance()).Press("Missions");
  TestGameServer::Pass(2);
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();  // as the newspaper does, on top of the open screen
  TestGameServer::Pass(5);
  TestScreen log = Seen<DefenseRewardsUI>();
  EXPECT_EQ(log.Text("Who/Name"), "Rival");
  EXPECT_EQ(log.Text("Who/Rating"), "1000");

  Game().PlayerTown->Data->TownName = "Rival";  // the name does not tell whose town is shown
  log.Press("Buttons/Watch");
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return !combat.InCombat(); });
  ASSERT_TRUE(combat.InCombat());
  EXPECT_TRUE(IsPlayersTown(*Game().CurrentTown));
  EXPECT_FALSE(log.IsOpen());
  EXPECT_FALSE(Seen<MissionsUI>().IsOpen());
  for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) TestGameServer::Step(1.0f / 30);
  TestGameServer::Pass(10);
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(Game().PlayerTown, Game().CurrentTown);

  log = Seen<DefenseRewardsUI>();  // the log reopens by itself
  EXPECT_FALSE(log.IsShown("Row/New"));
  const char* const nobody = R"({"status":0,"statusMessage":"","result":"{}"})";
  server.Disturb({.call = "GetSpecificPvPTarget", .what = Fault::Text, .text = nobody});
  log.Press("Buttons/Revenge");
  TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(2);
  log.Press("Buttons/Revenge");  // the failed search does not use up the revenge
  Wait([] { return Game().PlayerTown == Game().CurrentTown; });
  EXPECT_EQ(Game().CurrentTown->DisplayName(), "Rival");
  EXPECT_FALSE(IsPlayersTown(*Game().CurrentTown));
  EXPECT_TRUE(combat.IsRevenge);
}

// Another screen would appear over the opponent's town.
TEST_F(DefenseJourneyTest, OpensNoScreenWhileLoadingRevenge) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Defence");
  TestGameServer::Pass(3);
  const TestScreen log = Seen<DefenseRewardsUI>();
  log.Press("Tabs/Attacks/Other");
  TestGameServer::Pass(2);
  const std::string call = "GetSpecificPvPTarget";
  server.Disturb({.call = call, .what = Fault::Hold});
  TestGameServer::SetSilent(call, true);
  log.Press("Buttons/Revenge");
  EXPECT_NE(log.SeenScreen::Press("Attacks/Test"), "");
  server.Release(call);
  TestGameServer::SetSilent(call, false);
  Wait([] { return Game().PlayerTown == Game().CurrentTown; });
  EXPECT_EQ(Game().CurrentTown->DisplayName(), "Rival");
  EXPECT_FALSE(Seen<TownEditHUDUI>().IsOpen());
}

// Otherwise, a revenge could start while the map is loading, and both would be shown.
TEST_F(DefenseJourneyTest, IgnoresTapsWhileReturningFromReplayToMap) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  const TestScreen buttons(TownHUDUI::Instance());
  buttons.Press("Battle/Attack");
  Wait([] { return !Screens::IsMapOpen(); });
  buttons.Press("Buttons/Defence");
  TestGameServer::Pass(3);
  Seen<DefenseRewardsUI>().Press("Tabs/Attacks/Other");
  TestGameServer::Pass(2);
  Seen<DefenseRewardsUI>().Press("Buttons/Watch");
  TestGameServer::Frames([] { return Game().PlayerTown == Game().CurrentTown || !LoadingScreen::IsHidden(); });
  const std::string call = "ProcessBatch";  // the map waits for its response
  server.Disturb({.call = call, .what = Fault::Hold});
  TestGameServer::SetSilent(call, true);
  SeenScreen::PressBack();  // ends the replay without confirmation, because it has not started yet
  TestGameServer::Pass(2);
  const TestScreen log = Seen<DefenseRewardsUI>();
  EXPECT_TRUE(log.IsOpen());
  EXPECT_NE(log.SeenScreen::Press("Buttons/Revenge"), "");
  server.Release(call);
  TestGameServer::SetSilent(call, false);
  Wait([] { return !Screens::IsMapOpen(); });
  log.Press("Buttons/Revenge");
}

TEST_F(DefenseJourneyTest, ReopensLogIfReplayFails) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  Game().PlayerTown->PendingResults.at(0)->m_replayData->m_army = std::nullopt;
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();
  TestGameServer::Pass(5);
  Seen<DefenseRewardsUI>().Press("Buttons/Watch");
  TestGameServer::Pass(5);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(Game().PlayerTown, Game().CurrentTown);
  EXPECT_TRUE(Seen<DefenseRewardsUI>().IsOpen());
}

// After a revenge, the player returns to his town instead of the map.
TEST_F(DefenseJourneyTest, ReturnsToMapAfterInterruptedRevenge) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();
  TestGameServer::Pass(5);
  Seen<DefenseRewardsUI>().Press("Buttons/Revenge");
  Wait([] { return Game().PlayerTown == Game().CurrentTown; });
  ConsoleJourney::ReloadPlayer();
  ASSERT_EQ(Game().PlayerTown, Game().CurrentTown);
  WinFirstFight();
  EXPECT_TRUE(Screens::IsMapOpen());
}

// The server has not responded to an earlier duel yet.
TEST_F(DefenseJourneyTest, ReturnsToMapIfRevengeFailsImmediately) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !Game().PlayerTown->HasUnviewedBattleRecord(); });
  WinFirstFight();
  WorldRegionTownNameHUDUI::Get().OpenDefenseLog();
  TestGameServer::Pass(5);
  QorvSimClient::Get().LocalDataContainer->SetLastActivePvPBattle(New<BattleRecordPvP>());
  Game().Combat->WaitingOnPvPBattleResponse = true;
  Seen<DefenseRewardsUI>().Press("Buttons/Revenge");
  TestGameServer::Pass(5);
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_TRUE(Screens::IsMapOpen());
}

TEST_F(DefenseJourneyTest, ShowsObjectivesAfterDefenceTest) {
  const auto stars = [] {
    return std::ranges::count_if(MainUICanvas::Instance()->Owner().GetAllInChildren<InWorld_Healthbar>(),
                                 [](const InWorld_Healthbar* a_bar) { return a_bar->Owner().Shown(); });
  };
  const auto before = stars();
  EXPECT_EQ(before, 3);
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Defence");
  TestGameServer::Pass(3);
  Seen<DefenseRewardsUI>().Press("Tabs/Attacks");
  TestGameServer::Pass(1);
  Seen<DefenseRewardsUI>().Press("Foot/Test");
  TestGameServer::Pass(3);
  const TestScreen all(&MainUICanvas::Instance()->Owner());
  all.Press("Scouting/Attack");
  TestGameServer::Pass(2);
  all.Press("Battle/End");
  TestGameServer::Pass(1);
  all.Press("QorvPlatformMessageBox(Clone)/Go");
  TestGameServer::Pass(5);
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Menu/Arsenal"));
  EXPECT_EQ(stars(), before);
}

TEST_F(DefenseJourneyTest, OpensDefenceCrateOnce) {
  const PlayerData& player = *Game().Player->Data;
  const auto openDefence = [] {
    TestScreen(TownHUDUI::Instance()).Press("Buttons/Defence");
    TestGameServer::Pass(3);
    return Seen<DefenseRewardsUI>();
  };
  openDefence().Press("Window/Close");
  server.Forward(5 * 3600);
  TestGameServer::Pass(2);
  const TestScreen crates = openDefence();
  ASSERT_EQ(player.PvP->NumCratesToOpen(), 1);
  const int32_t gold = Game().Player->GoldBalance();
  const auto corners = crates.Find("Slot0/Unlocked/Face")->Rect()->Corners();
  for (int i = 0; i < 10; ++i) TapPixel(((corners[0] + corners[2]) * 0.5f).XY());
  TestGameServer::Pass(5);
  EXPECT_GT(Game().Player->GoldBalance(), gold);
  EXPECT_EQ(player.PvP->NumCratesToOpen(), 0);
  EXPECT_FALSE(TestScreen(TownHUDUI::Instance()).IsShown("Buttons/Defence/First"));
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

}  // namespace qorv
