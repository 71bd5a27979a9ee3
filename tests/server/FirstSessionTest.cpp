// The first minutes of a new player, from the intro to the end of the first session. The test follows what the tutorial
// shows.
#include <gmock/gmock.h>

#include <random>

#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "driver/game/HomeState.h"
#include "driver/game/TestFingers.h"
#include "driver/game/TutorialPlayer.h"
#include "engine/frame/MainThread.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "foundation/Errors.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/WorldMapInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/PowerButtons.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

constexpr float c_oneMinute = 60;

bool IsTutorialComplete() {
  return TutorialManager::HasInstance() && TutorialManager::Instance()->HasCompletedFinalInitialTutorial();
}

struct FirstSession : testing::Test {
  const DateTime now = Clock::Utc();
  LocalServer server{{.players = {"New"}}};
  TestClock clock;
  TutorialPlayer player;

  // Starts the game this many minutes after the start of the test, and waits until the player is loaded.
  void StartGame(int a_minutes = 0) {
    clock.SetUtc(now + TimeSpan::FromMinutes(a_minutes));
    Journey::LoadGame();
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
  }
  // Plays until the last lesson is over or the time is up. Returns the tutorial steps that were passed, each once.
  std::vector<std::string> Play(float a_seconds) {
    std::vector<std::string> steps;
    const float end = Clock::Game() + a_seconds;
    while (!IsTutorialComplete() && Clock::Game() < end) {
      const std::string step = TutorialPlayer::CurrentStep();
      if (!step.empty() && (steps.empty() || steps.back() != step)) steps.push_back(step);
      Act();
    }
    return steps;
  }
  // Also advances the server's clock, by whole seconds.
  void Act() {
    const float before = Clock::Game();
    player.Act();
    ahead += Clock::Game() - before;
    const auto seconds = static_cast<int32_t>(ahead);
    if (seconds > 0) server.Forward(seconds);
    ahead -= static_cast<float>(seconds);
  }
  float ahead = 0;
  void ExpectSameOnServer() const {
    for (int i = 0; i < 30 && !HomeState::IsIdle(); ++i) {
      TutorialPlayer::CloseMessage();  // closes messages about a lost connection, which delay the player's actions
      TestGameServer::Pass(1);
    }
    Journey::ExpectSameOn(server);
    const PlayerData& player = *Journey::Game().Player->Data;
    const QorvCurrencyManager& purse = *QorvCurrencyManager::Instance();  // the balances that the shop uses
    EXPECT_EQ(purse.GOLD().Balance(), player.Info->GetResourceBalance(Enums::RTYPE::GOLD));
    EXPECT_EQ(purse.TP().Balance(), player.Info->GetResourceBalance(Enums::RTYPE::TP));
    EXPECT_TRUE(server.Log("refused").empty()) << testing::PrintToString(server.Log("refused"));
  }
};

}  // namespace

TEST_F(FirstSession, LeadsFromIntroToEndOfFirstSession) {
  const float began = Clock::Game();
  StartGame();
  while (!Journey::Game().Combat->InCombat() && Clock::Game() - began < c_oneMinute) player.Act();
  EXPECT_LT(Clock::Game() - began, 30);
  const std::vector<std::string> steps = Play(15 * c_oneMinute);
  ASSERT_TRUE(IsTutorialComplete()) << testing::PrintToString(steps);
  EXPECT_LT(Clock::Game() - began, 15 * c_oneMinute);
  EXPECT_EQ(Journey::Game().PlayerTown->DisplayName(), "Oakham");
  for (const Ref<Button>& button : {TownHUDUI::Get().LibraryButton(), TownHUDUI::Get().MoveModeButton()}) {
    const FadeGroup* looks = button->Owner().Get<FadeGroup>();  // a new level may have highlighted the button
    EXPECT_TRUE(!looks || looks->Opacity() == 1) << button->Owner().Name();
  }
  ExpectSameOnServer();
}

// A player who closes windows only where the hand points.
TEST_F(FirstSession, ShowsWayOutOfEachWindow) {
  player.needsHints = true;
  StartGame();
  const std::vector<std::string> steps = Play(15 * c_oneMinute);
  EXPECT_TRUE(IsTutorialComplete()) << testing::PrintToString(steps);
}

struct FirstFight : FirstSession {
  int powers = 0;  // how often a unit's power was used
  const EventToken token = PowerButtons::OnPowerActivated.Add(nullptr, [this](int32_t) { ++powers; });
  ~FirstFight() override { PowerButtons::OnPowerActivated.Remove(token); }
};

// A player who does what the hand and the texts say, and otherwise only watches.
TEST_F(FirstFight, AlwaysGivesHints) {
  constexpr float c_longestPause = 10;
  StartGame();
  const CombatManager& combat = *Journey::Game().Combat;
  while (!combat.InCombat()) Act();
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  float lastHint = Clock::Game();
  while (combat.InCombat()) {
    ASSERT_LT(Clock::Game() - lastHint, c_longestPause) << "current step: " << TutorialPlayer::CurrentStep();
    const std::string hint = screens.IsShown("Whisper(Clone)") ? screens.Text("Whisper(Clone)/Bubble/Text") : "";
    const bool isAsked = screens.IsShown("TutorialHand(Clone)") || hint.find("Send") != std::string::npos;
    isAsked ? Act() : TestGameServer::Pass(0.5f);
    if (!hint.empty()) lastHint = Clock::Game();
  }
  EXPECT_EQ(combat.StarsAwarded, 3);
  EXPECT_EQ(powers, 1) << "the hand also shows how to use the Kite's power";
}

TEST_F(FirstFight, RepeatsHandIfNoMoreUnitsAreSent) {
  StartGame();
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  const auto playTo = [&](std::string_view a_step) {
    const float end = Clock::Game() + 2 * c_oneMinute;
    while (TutorialPlayer::CurrentStep().find(a_step) == std::string::npos && Clock::Game() < end) Act();
    return Clock::Game() < end;
  };
  ASSERT_TRUE(playTo("/More/"));
  TestGameServer::Pass(2);
  EXPECT_FALSE(screens.IsShown("TutorialHand(Clone)"));
  TestGameServer::Pass(5);
  EXPECT_TRUE(screens.IsShown("TutorialHand(Clone)"));
  EXPECT_TRUE(playTo("/Lent"));
  ASSERT_TRUE(playTo("/Stars/Stars"));
  TestGameServer::Pass(7);
  EXPECT_TRUE(screens.IsShown("TutorialHand(Clone)"));
}

TEST_F(FirstFight, SkipsPowerIfItsTargetIsDestroyed) {
  constexpr int32_t c_target = 7, c_repeater = 1101;
  StartGame();
  while (!Journey::Game().Combat->InCombat()) Act();
  BuildingInstance* tower = Current::Town()->GetBuildingById(c_target);
  ASSERT_TRUE(tower);
  EXPECT_EQ(tower->TemplateID(), c_repeater);
  tower->Destroy(true, nullptr);
  const float end = Clock::Game() + c_oneMinute;
  while (!TutorialPlayer::CurrentStep().starts_with("1040/Fight/Either/Star") && Clock::Game() < end) Act();
  EXPECT_LT(Clock::Game(), end);
  EXPECT_EQ(powers, 0);
}

TEST_F(FirstSession, StartsGameIfTutorialIsMissing) {
  clock.SetUtc(now);
  Journey::LoadGame();
  TestGameServer::Frames([] { return !TutorialManager::HasInstance(); });
  TutorialManager& tutorials = *TutorialManager::Instance();
  const std::vector<Ref<TutorialSequence>> missing(1);
  tutorials.Type().FindField("m_startTutorials")->Set(&tutorials, Value(missing));
  TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !QorvSimClient::Get().GameInitialized; });
  MainThread::Post([] { throw MissingObject("This fails on purpose."); });  // must not lead home without all buttons
  TestGameServer::Pass(15);
  EXPECT_TRUE(LoadingScreen::IsShown());
  TestGameServer::Pass(10);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_TRUE(IsTutorialComplete());
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(3);
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_TRUE(record["Challenges"]["m_completedTutorials"].Items().empty()) << "must be repeated at the next start";
}

// The program ends in the middle of each of these lessons.
struct RestartedLessons : FirstSession, testing::WithParamInterface<const char*> {};

TEST_P(RestartedLessons, ContinuesWithSameLesson) {
  const std::string file = Folders::Files() + "/left";
  Files::Replace(file, GetParam());
  int starts = 0;
  for (bool isOver = false; !isOver && starts < 10; ++starts) {
    InNewProcess([&] {
      server.Forward(60);
      player = TutorialPlayer(static_cast<uint32_t>(starts));
      StartGame(starts);
      std::string left = Files::Read(file);
      const float end = Clock::Game() + 10 * c_oneMinute;
      for (int actions = 0; !IsTutorialComplete();) {
        ASSERT_LT(Clock::Game(), end) << "current step: " << TutorialPlayer::CurrentStep();
        const std::string lesson = TutorialPlayer::CurrentStep().substr(0, 4);
        const size_t found = lesson.empty() ? std::string::npos : left.find(lesson);
        if (found != std::string::npos && ++actions > 4) {
          Files::Replace(file, left.erase(found, lesson.size()));
          return;
        }
        Act();
      }
      ExpectSameOnServer();
      Files::Replace(file, "over");
    });
    if (HasFailure()) break;
    isOver = Files::Read(file) == "over";
  }
  EXPECT_EQ(Files::Read(file), "over");
  EXPECT_GT(starts, 2);
}
INSTANTIATE_TEST_SUITE_P(Lessons, RestartedLessons, testing::Values("1040 1041 1042", "1048 1043", "1044 1045 1000"));

// The server is killed in the middle of each lesson, and restarts with the data that it has saved.
TEST_F(FirstSession, ContinuesAfterServerRestarts) {
  StartGame();
  const float end = Clock::Game() + 30 * c_oneMinute;
  std::string seen;
  for (int actions = 0; !IsTutorialComplete();) {
    ASSERT_LT(Clock::Game(), end) << "current step: " << TutorialPlayer::CurrentStep();
    const std::string lesson = TutorialPlayer::CurrentStep().substr(0, 4);
    if (!lesson.empty() && seen.find(lesson) == std::string::npos && ++actions > 4) {
      seen += lesson + " ";
      actions = 0;
      server.Kill();
      for (int i = 0; i < 3; ++i) player.Act();
      server.Start();
    }
    Act();
  }
  ExpectSameOnServer();
}

// The server is down while the last lesson gives its reward, until the player has read the message about it.
TEST_F(FirstSession, KeepsRewardGivenWhileServerWasDown) {
  StartGame();
  const float end = Clock::Game() + 15 * c_oneMinute;
  while (!TutorialPlayer::CurrentStep().starts_with("1000") && Clock::Game() < end) Act();
  ASSERT_TRUE(TutorialPlayer::CurrentStep().starts_with("1000"));
  server.Kill();
  while (!IsTutorialComplete() && Clock::Game() < end) player.Act();
  ASSERT_TRUE(IsTutorialComplete());
  const int32_t gold = Current::Player()->GoldBalance();
  TestGameServer::Pass(15);
  server.Start();
  ExpectSameOnServer();
  EXPECT_EQ(Current::Player()->GoldBalance(), gold);
}

// The other buttons stay locked until the last lesson, so it must not wait until the player returns to the town.
TEST_F(FirstSession, LastLessonBeginsOnMap) {
  StartGame();
  const float end = Clock::Game() + 15 * c_oneMinute;
  while (!TutorialPlayer::CurrentStep().ends_with("Place/Guard") && Clock::Game() < end) Act();
  TestGameServer::Pass(1);  // until the editor has closed
  TestScreen(&TownHUDUI::Get().Owner()).Press("Battle/Lifted/Attack");
  TestGameServer::Pass(10);
  EXPECT_TRUE(WorldMapClientManager::Instance()->MapIsOpen());
  EXPECT_TRUE(TutorialPlayer::CurrentStep().starts_with("1000")) << TutorialPlayer::CurrentStep();
  Play(c_oneMinute);
  EXPECT_TRUE(IsTutorialComplete());
}

// A player who does nothing for ten minutes during the first fight loses it.
TEST_F(FirstSession, ContinuesAfterInactivity) {
  StartGame();
  while (!Journey::Game().Combat->InCombat()) Act();
  for (int i = 0; i < 4; ++i) {
    TestGameServer::Pass(10 * c_oneMinute);
    server.Forward(600);
    for (int actions = 0; actions < 25; ++actions) Act();
  }
  Play(15 * c_oneMinute);
  ASSERT_TRUE(IsTutorialComplete()) << "current step: " << TutorialPlayer::CurrentStep();
  ExpectSameOnServer();
}

// Duels stay locked until the player has fought alone, so that he loses no trophies.
TEST_F(FirstSession, LocksDuelsAtFirst) {
  StartGame();
  const float end = Clock::Game() + 10 * c_oneMinute;
  while (!TutorialPlayer::CurrentStep().starts_with("1043") && Clock::Game() < end) Act();
  player.delay = 0;
  while (!TutorialPlayer::CurrentStep().ends_with("/Island") && Clock::Game() < end) {
    for (int i = 0; i < 10 && !TutorialPlayer::CurrentStep().ends_with("/Island"); ++i) TestGameServer::Step(0.1f);
    if (!TutorialPlayer::CurrentStep().ends_with("/Island")) Act();
  }
  TestGameServer::Pass(4);
  TestFingers::Tap(WorldMapClientManager::Instance()->WorldMapObject()->GetRegion(0)->Owner().Position());
  TestGameServer::Pass(0.5f);
  EXPECT_FALSE(TestScreen(&MainUICanvas::Instance()->Owner()).IsShown("ConfirmPvPBrochureUI(Clone)"));
  EXPECT_EQ(Journey::Seen<HUDFloatyTxt>().Text(""), "First the Hamlet, then the Arena.");
}

// --- The player is reloaded while a loading screen begins to cover the display ---

struct ReloadedSession : FirstSession {
  // Plays until the player taps at that step of the tutorial.
  void PlayTo(const char* a_step) {
    StartGame();
    const float end = Clock::Game() + 10 * c_oneMinute;
    while (!TutorialPlayer::CurrentStep().ends_with(a_step) && Clock::Game() < end) Act();
    player.delay = 0;
    while (LoadingScreen::IsHidden() && Clock::Game() < end) Act();
    player.delay = 1;
    EXPECT_FALSE(LoadingScreen::IsHidden() || LoadingScreen::IsShown());
  }
  void ExpectToFinish() {
    Play(15 * c_oneMinute);
    EXPECT_TRUE(IsTutorialComplete()) << "current step: " << TutorialPlayer::CurrentStep();
  }
};

TEST_F(ReloadedSession, ContinuesOnWayToFight) {
  PlayTo("/Hamlet");
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  ExpectToFinish();
}

// MarkRegionUnlockViewedAction is lost, so the game announces the new region again.
TEST_F(ReloadedSession, ContinuesAfterLosingActionsOnMap) {
  PlayTo("/Island");
  QorvSimClient::Get().ReconnectingPlayer = true;
  ServerActionManager::ForceRestart();
  ExpectToFinish();
}

// --- The first fight without help ---

struct LostFightTest : FirstSession {
  static bool Fights() {
    return TutorialPlayer::CurrentStep().starts_with("1043") && Journey::Game().Combat->InCombat();
  }
  void PlayToFight(int a_minutes = 0) {
    StartGame(a_minutes);
    const float end = Clock::Game() + 15 * c_oneMinute;
    while (!Fights()) {
      ASSERT_LT(Clock::Game(), end) << "current step: " << TutorialPlayer::CurrentStep();
      Act();
    }
  }
  // The player is told why he lost, and the lesson is repeated.
  void ExpectRepeatedLesson() {
    const float end = Clock::Game() + 10 * c_oneMinute;
    player.delay = 0;
    while (!TutorialPlayer::CurrentStep().ends_with("/Laugh")) {
      ASSERT_LT(Clock::Game(), end) << "current step: " << TutorialPlayer::CurrentStep();
      for (int i = 0; i < 10 && !TutorialPlayer::CurrentStep().ends_with("/Laugh"); ++i) TestGameServer::Step(0.1f);
      if (!TutorialPlayer::CurrentStep().ends_with("/Laugh")) Act();
    }
    player.delay = 1;
    EXPECT_THAT(Play(15 * c_oneMinute), testing::Contains(testing::HasSubstr("Bargain/Hamlet/Either/Lane")));
    ASSERT_TRUE(IsTutorialComplete()) << "current step: " << TutorialPlayer::CurrentStep();
    ExpectSameOnServer();
  }
};

TEST_F(LostFightTest, RepeatsLessonAfterGivingUp) {
  player.fightsToLose = 1;
  PlayToFight();
  ExpectRepeatedLesson();
  EXPECT_EQ(player.fightsToLose, 0);
}

TEST_F(LostFightTest, RepeatsLessonIfNoUnitWasSent) {
  player.deploysNoUnits = true;
  PlayToFight();
  const float end = Clock::Game() + 5 * c_oneMinute;
  while (Journey::Game().Combat->InCombat()) {
    ASSERT_LT(Clock::Game(), end) << "the fight never ends";
    TestGameServer::Pass(1);
    server.Forward(1);
  }
  EXPECT_EQ(Journey::Game().Combat->StarsAwarded, 0);
  player.deploysNoUnits = false;
  ExpectRepeatedLesson();
}

TEST_F(LostFightTest, RepeatsFightAfterRestart) {
  InNewProcess([&] {
    PlayToFight();
    for (int actions = 0; actions < 5; ++actions) Act();
    EXPECT_TRUE(Fights());
  });
  server.Forward(600);
  PlayToFight(10);
  Play(15 * c_oneMinute);
  ASSERT_TRUE(IsTutorialComplete()) << "current step: " << TutorialPlayer::CurrentStep();
  ExpectSameOnServer();
}

TEST_F(LostFightTest, ContinuesAfterVictoryWithOneStar) {
  constexpr int32_t c_ford = 3;
  PlayToFight();
  const CombatManager& combat = *Journey::Game().Combat;
  while (combat.InCombat() && combat.StarsAwarded < 1) Act();
  player.fightsToLose = 1;  // ends the fight
  while (combat.CurrentStage != CombatManager::Stage::OutOfCombat) Act();
  EXPECT_EQ(combat.StarsAwarded, 1);
  EXPECT_TRUE(Journey::Game().Player->Map->GetPOI(c_ford)->IsUnlocked());
  const std::vector<std::string> steps = Play(15 * c_oneMinute);
  EXPECT_THAT(steps, testing::Not(testing::Contains(testing::HasSubstr("/Attack"))));
  EXPECT_TRUE(IsTutorialComplete()) << testing::PrintToString(steps);
}

TEST_F(LostFightTest, GivesAdviceBeforeNextTry) {
  constexpr const char* c_retry = "CombatSummaryUI(Clone)/View/Buttons/Retry";
  PlayToFight();
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  for (int fights = 0; fights < 2; ++fights) {
    screens.Press("Battle/End");
    TestGameServer::Pass(1);
    TutorialPlayer::CloseMessage();
    TestGameServer::Frames([&] { return !screens.IsShown(c_retry); });
    TestGameServer::Pass(4);
    screens.Press(c_retry);
    TestGameServer::Frames([&] { return !LoadingScreen::IsHidden() || !screens.IsShown("Scouting/Attack"); });
    TestGameServer::Pass(1);
    EXPECT_THAT(screens.Text("Whisper(Clone)/Bubble/Text"), testing::HasSubstr("They laugh."));
    screens.Press("Scouting/Attack");
    TestGameServer::Frames([&] { return !Fights(); });
    TestGameServer::Pass(2);
    EXPECT_FALSE(screens.IsShown("Whisper(Clone)"));
  }
}

// --- The service rejects the town's name or does not respond ---

struct TownNameTest : FirstSession {
  static constexpr const char* c_call = "setAvatarInfoV2";

  void PlayToTownNamer() {
    StartGame();
    const float end = Clock::Game() + 15 * c_oneMinute;
    while (!Screens().IsShown("TownNamer(Clone)/Accept")) {
      ASSERT_LT(Clock::Game(), end) << "current step: " << TutorialPlayer::CurrentStep();
      Act();
    }
  }
  static TestScreen Screens() { return TestScreen(&MainUICanvas::Instance()->Owner()); }
  static std::string Told() { return Screens().Text("TownNamer(Clone)/Feedback"); }
  static void Ask(const std::string& a_name) {
    Screens().Type("TownNamer(Clone)/Field", a_name);
    Screens().Press("TownNamer(Clone)/Accept");
  }
  void ExpectNamed(const std::string& a_name) {
    Play(15 * c_oneMinute);
    ASSERT_TRUE(IsTutorialComplete()) << "current step: " << TutorialPlayer::CurrentStep();
    EXPECT_EQ(Journey::Game().PlayerTown->DisplayName(), a_name);
    ExpectSameOnServer();
  }
};

// The first name must not use up the only change of name.
TEST_F(TownNameTest, AllowsChangeOnlyAfterFirstName) {
  const auto canRename = [] {
    Screens().Press("Side/Options");
    TestGameServer::Pass(2);
    Screens().Press("OptionsView(Clone)/Tabs/Makers/Other");
    TestGameServer::Pass(1);
    EXPECT_TRUE(Screens().IsShown("Account/Words/Name"));
    const bool isShown = Screens().IsShown("Account/Rename");
    Screens().Press("OptionsView(Clone)/Close");
    TestGameServer::Pass(1);
    return isShown;
  };
  StartGame();
  const float end = Clock::Game() + 15 * c_oneMinute;
  while (!TutorialPlayer::CurrentStep().starts_with("1042") && Clock::Game() < end) Act();
  EXPECT_FALSE(canRename());
  while (Journey::Game().PlayerTown->DisplayName() != player.name && Clock::Game() < end) Act();
  TestGameServer::Pass(5);
  EXPECT_TRUE(canRename());
}

TEST_F(TownNameTest, AllowsAnotherNameIfFirstIsTaken) {
  PlayToTownNamer();
  server.Disturb({.call = c_call, .what = Fault::Refuse, .code = 208});
  Ask("Rival");
  TestGameServer::Pass(1);
  EXPECT_EQ(Told(), "Somebody has this name already.");
  Ask("Ashford");
  ExpectNamed("Ashford");
}

TEST_F(TownNameTest, WaitsForLateResponse) {
  PlayToTownNamer();
  server.Disturb({.call = c_call, .what = Fault::Hold});
  TestGameServer::SetSilent(c_call, true);
  Ask("Ashford");
  TestGameServer::Pass(19);
  EXPECT_EQ(Told(), "");
  TestGameServer::SetSilent(c_call, false);
  server.Release(c_call);
  ExpectNamed("Ashford");
}

TEST_F(TownNameTest, AllowsRetryWithoutResponse) {
  PlayToTownNamer();
  server.Disturb({.call = c_call, .what = Fault::Ignore});
  TestGameServer::SetSilent(c_call, true);
  Ask("Ashford");
  TestGameServer::Pass(25);
  EXPECT_THAT(Told(), testing::EndsWith("Try again in a while."));
  TestGameServer::SetSilent(c_call, false);
  ExpectNamed("Ashford");
}

// A player who also taps at random during the lessons.
struct RandomTapsTest : FirstSession, testing::WithParamInterface<uint32_t> {};

TEST_P(RandomTapsTest, CompletesFirstSession) {
  player = TutorialPlayer(GetParam());
  std::minstd_rand chance(GetParam());
  StartGame();
  const float end = Clock::Game() + 40 * c_oneMinute;
  while (!IsTutorialComplete()) {
    ASSERT_LT(Clock::Game(), end) << "current step: " << TutorialPlayer::CurrentStep();
    for (int taps = static_cast<int>(chance() % 4); taps > 0; --taps) {
      TestFingers::TapPixel({static_cast<float>(chance() % 1136), static_cast<float>(chance() % 640)});
      TestGameServer::Pass(0.3f);
    }
    Act();
  }
}
INSTANTIATE_TEST_SUITE_P(Seeds, RandomTapsTest, testing::Values(3U, 16U, 17U));

TEST_F(FirstSession, CanBeSkipped) {
  StartGame();
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  TestGameServer::Frames([&] { return !screens.IsShown("SkipLessons(Clone)"); });
  TestGameServer::Pass(1);
  screens.Press("SkipLessons(Clone)");
  TestGameServer::Pass(1);
  EXPECT_EQ(screens.Text("SkipLessons(Clone)"), "Really skip?");
  TestGameServer::Pass(5);
  EXPECT_EQ(screens.Text("SkipLessons(Clone)"), "Skip") << "must be reset without a second tap";
  const float began = Clock::Game();
  screens.Press("SkipLessons(Clone)");
  TestGameServer::Pass(1);
  screens.Press("SkipLessons(Clone)");
  TestGameServer::Frames([] { return TutorialPlayer::CurrentStep().substr(0, 4) != "1048"; });
  EXPECT_LT(Clock::Game() - began, 15);
  Play(c_oneMinute);
  ASSERT_TRUE(IsTutorialComplete()) << TutorialPlayer::CurrentStep();
  TestGameServer::Pass(5);
  EXPECT_TRUE(screens.IsShown("Menu/Arsenal"));
  EXPECT_TRUE(screens.IsShown("Lifted/Attack"));
  EXPECT_TRUE(screens.IsShown("Rating/Trophies"));
  EXPECT_TRUE(screens.IsShown("Locksmith/Slots/1/Slot/Locked"));
  EXPECT_TRUE(PlayerData::Current()->Challenges->MoveModeTutorialComplete()) << "its badge would stay";

  // Only now is the player shown how to open the luggage, which contains a unit.
  constexpr int32_t c_suitcase = 320, c_night = 22;
  const TutorialManager& tutorials = *TutorialManager::Instance();
  const auto waitFor = [&](int32_t a_lesson) {
    TestGameServer::Frames([&, end = Clock::Game() + 2 * c_oneMinute] {
      return !tutorials.IsTutorialActive(a_lesson) && Clock::Game() < end;
    });
    return tutorials.IsTutorialActive(a_lesson);
  };
  ASSERT_TRUE(waitFor(c_suitcase));
  TestGameServer::Pass(1);
  EXPECT_TRUE(screens.IsShown("TutorialHand(Clone)"));
  for (int actions = 0; tutorials.IsTutorialActive(c_suitcase) && actions < 30; ++actions) Act();
  EXPECT_TRUE(tutorials.IsTutorialComplete(c_suitcase));
  constexpr int32_t c_runner = 5;
  EXPECT_TRUE(Journey::Game().PlayerTown->Data->GetCitizenDataByID(c_runner));
  for (int taps = 0; SafeOpenUI::IsOpen() && taps < 30; ++taps) Act();
  EXPECT_TRUE(waitFor(c_night));
  ExpectSameOnServer();
}

TEST_F(FirstSession, CanBeSkippedInTownAfterHesitation) {
  StartGame();
  while (!TutorialPlayer::CurrentStep().starts_with("1041")) player.Act();
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  TestGameServer::Frames([&] { return !screens.IsShown("SkipLessons(Clone)"); });
  TestGameServer::Pass(1);
  for (const float pause : {6, 1, 1}) {
    screens.Press("SkipLessons(Clone)");
    TestGameServer::Pass(pause);
  }
  TestGameServer::Pass(4);
  EXPECT_THAT(TutorialPlayer::CurrentStep(), testing::StartsWith("1048"));
}

TEST_F(FirstSession, CanBeSkippedDuringFirstFight) {
  StartGame();
  const CombatManager& combat = *Journey::Game().Combat;
  while (!TutorialPlayer::CurrentStep().starts_with("1040/Fight/Either/Star")) player.Act();
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  for (int taps = 0; taps < 2; ++taps) {
    screens.Press("SkipLessons(Clone)");
    TestGameServer::Pass(1);
  }
  TestGameServer::Frames([&, end = Clock::Game() + 15] {
    return !TutorialPlayer::CurrentStep().starts_with("1048") && Clock::Game() < end;
  });
  EXPECT_EQ(combat.CurrentStage, CombatManager::Stage::OutOfCombat);
  EXPECT_EQ(Journey::Game().CurrentTown, Journey::Game().PlayerTown);
  EXPECT_FALSE(screens.IsShown("Battle/End"));
  Play(2 * c_oneMinute);
  ASSERT_TRUE(IsTutorialComplete()) << "current step: " << TutorialPlayer::CurrentStep();
  ExpectSameOnServer();
  TestGameServer::Pass(5);
  EXPECT_TRUE(screens.IsShown("Menu/Arsenal"));
  EXPECT_TRUE(screens.IsShown("Lifted/Attack"));
}

}  // namespace qorv
