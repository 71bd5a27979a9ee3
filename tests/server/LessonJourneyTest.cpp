// The lessons after the first session, each of which starts when it first becomes relevant, in the whole client.
#include <gmock/gmock.h>

#include <iterator>
#include <set>
#include <sstream>

#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "console/CSRCommandProcessor.h"
#include "driver/game/TutorialPlayer.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventManager.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/server/DisplayCheck.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

constexpr int32_t c_night = 22, c_crystal = 100, c_today = 103, c_meteorLesson = 104, c_guild = 301, c_friends = 302,
                  c_towerLesson = 310, c_wallLesson = 311, c_feast = 312, c_visited = 313, c_revenge = 314,
                  c_dear = 315, c_newspaper = 316, c_orchard = 317, c_ships = 318, c_crystalPage = 321,
                  c_towerPage = 322, c_unbuilt = 323;

constexpr const char* c_speech = "TutorialDialogPopup(Clone)/Speech";

void RunCommand(const std::string& a_line) {
  const CSRCommandProcessor::CommandResult result = CSRCommandProcessor::ProcessCommand(a_line);
  EXPECT_EQ(result.m_returnType, CSRCommandProcessor::CommandResult::ReturnType::SUCCESS) << result.m_result;
}
void SendActions() {
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(3);
}
// Closes windows over the town, such as the result of an event that has just ended.
void CloseAll() {
  while (AllScreens().IsShown("ModalOverlay(Clone)")) {
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
  }
}
void PressAtHome(const char* a_button) {
  CloseAll();
  TestScreen(TownHUDUI::Instance()).Press(a_button);
  TestGameServer::Pass(2);
}

// Raises the town's level with the level-up button next to its name.
void RaiseTownTo(int32_t a_level) {
  const Experience& town = *Journey::Game().PlayerTown->Data->XP;
  for (int tries = 0; town.Level() < a_level && tries < 10; ++tries) {
    CloseAll();
    RunCommand("AddXP 100");
    TestGameServer::Pass(2);
    AllScreens().Press("Town/LevelUp");
    TestGameServer::Frames([] { return !AllScreens().IsShown("TownLevelUpDetailsUI(Clone)/Continue"); });
    TestGameServer::Pass(2);
    AllScreens().Press("TownLevelUpDetailsUI(Clone)/Continue");
    for (int wait = 0; wait < 20 && !SafeOpenUI::IsOpen(); ++wait) TestGameServer::Pass(0.5f);
    for (int taps = 0; SafeOpenUI::IsOpen() && taps < 40; ++taps) {
      TestFingers::TapPixel({568, 130});
      TestGameServer::Pass(1);
    }
  }
  EXPECT_GE(town.Level(), a_level);
}

// --- Triggers of the lessons (they must also work after a restart) ---

void OpenMap() {
  TestScreen(TownHUDUI::Instance()).Press("Attack");
  Journey::Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
}
void OpenFirstRegion() {
  OpenMap();
  TestFingers::Tap(WorldMapClientManager::Instance()->WorldMapObject()->GetRegion(1)->Owner().Position());
  Journey::Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
}
void OpenFriends() {
  QorvGuildManager::Instance()->SetGuildServiceEnabled(false);  // otherwise the same button opens the guild
  PressAtHome("Buttons/Friends");
}
// Puts the Mortar into a slot, but does not place it in the town.
void ChooseMortar() {
  Journey::Game().PlayerTown->SetTowerInSlot(1, 1102);
}
void OpenBuildings() {
  PressAtHome("Build");
  Journey::Seen<TownEditHUDUI>().Press("Footer/Head/Buildings/Other");
}
bool WasAttacked() {
  return Journey::Game().PlayerTown->HasUnviewedBattleRecord();
}
void OpenLog(const LocalServer& a_server) {
  if (!WasAttacked()) a_server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestGameServer::Frames([] { return !WasAttacked(); });
  PressAtHome("Buttons/Defence");
  TestGameServer::Pass(3);
  AllScreens().Press("Tabs/Attacks/Other");
}
void OpenGuildSearch(const LocalServer&) {
  RaiseTownTo(3);
  PressAtHome("Buttons/Friends");
}

struct LessonCase {
  const char* name;
  int32_t lesson;
  void (*trigger)(const LocalServer&);
  const char* secondStep = "";
};
void PrintTo(const LessonCase& a_case, std::ostream* a_out) {
  *a_out << a_case.name;
}
const LessonCase c_cases[] = {
    {"Night", c_night, [](const LocalServer&) { RunCommand("AddSafe 65"); }},
    {"Crystal", c_crystal, [](const LocalServer&) { RunCommand("AddCrystal 1"); }, "/Tab"},
    {"CrystalUpright", c_crystal,
     [](const LocalServer&) {
       Display::SetSize(800, 1280);
       RunCommand("AddCrystal 1");
     },
     "/Tab"},
    {"Meteor", c_meteorLesson,
     [](const LocalServer&) {
       RunCommand("CompleteAllPOIsInRegion 1 true");
       OpenFirstRegion();
     }},
    {"Orchard", c_orchard,
     [](const LocalServer&) {
       Journey::Game().PlayerTown->Data->XP = New<Experience>(2);
       RunCommand("CompleteAllPOIsInRegion 1 true");
       OpenFirstRegion();
     }},
    {"Today", c_today, [](const LocalServer&) { OpenMap(); }},
    {"Tower", c_towerLesson, [](const LocalServer&) { RaiseTownTo(2); }, "/Tab"},
    {"Unbuilt", c_unbuilt,
     [](const LocalServer&) {
       RaiseTownTo(2);
       ChooseMortar();
     }},
    {"Wall", c_wallLesson,
     [](const LocalServer&) {
       RaiseTownTo(2);
       OpenBuildings();
     }},
    {"Visited", c_visited, OpenLog, "/Watch"},
    {"Revenge", c_revenge, OpenLog},
    {"Guild", c_guild, OpenGuildSearch, "/Door"},
    {"Friends", c_friends,
     [](const LocalServer&) {
       RaiseTownTo(3);
       OpenFriends();
     }},
    {"Feast", c_feast,
     [](const LocalServer&) {
       RaiseTownTo(3);
       SendActions();
       Journey::Game().Player->RequestMissionEventSync();
     }},
    {"Dear", c_dear,
     [](const LocalServer&) {
       RMTPurchasePrompt::QueryPurchasePayThrough(Enums::RTYPE::DUST, 5000, false, "Test", {}, {}, {});
     }},
    {"Newspaper", c_newspaper, [](const LocalServer&) { PressAtHome("Side/Newspaper"); }},
    {"Ships", c_ships,
     [](const LocalServer&) {
       RunCommand("CompleteAllPOIsInRegion 1 true");
       OpenMap();
     }},
};

// Returns the content with a player who has completed the first session and the given lessons.
std::string ContentWithLessons(const std::vector<int32_t>& a_completed) {
  const std::string trained = Files::Read("content/players/Trained.json");
  const size_t start = trained.find("\"m_completedTutorials\"");
  const std::string list = trained.substr(start, trained.find(']', start) - start);
  std::string completed = "\"m_completedTutorials\": [1, 1000";
  for (const int32_t lesson : a_completed) completed += ", " + std::to_string(lesson);
  return Journey::ContentWith({Journey::StrongArmy(),
                               {"Trained", list, completed},
                               {"Trained", "\"m_crystalAccessGranted\": true", "\"m_crystalAccessGranted\": false"}});
}
std::vector<int32_t> OtherLessons(int32_t a_lesson) {
  std::vector<int32_t> all;
  for (const LessonCase& lessonCase : c_cases) {
    if (lessonCase.lesson != a_lesson) all.push_back(lessonCase.lesson);
  }
  if (a_lesson != c_crystal) all.push_back(c_crystalPage);
  if (a_lesson != c_towerLesson) all.push_back(c_towerPage);
  return all;
}

bool IsActive(int32_t a_lesson) {
  return TutorialManager::Instance()->IsTutorialActive(a_lesson);
}
bool IsComplete(int32_t a_lesson) {
  return TutorialManager::Instance()->IsTutorialComplete(a_lesson);
}
// Waits until the lesson starts or the time is up. Returns true if it has started.
bool WaitForLesson(int32_t a_lesson, float a_seconds = 10) {
  const float end = Clock::Game() + a_seconds;
  TestGameServer::Frames([&] { return !IsActive(a_lesson) && Clock::Game() < end; });
  return IsActive(a_lesson);
}

void EquipCrystal() {
  TestGameServer::Pass(2);
  const CrystalInventoryUI& crystals = *ArsenalUI::Instance()->CrystalInventory();
  crystals.InventoryPanel()->Entries().front()->CullNode()->SetName("Stone");
  crystals.UnitPanel()->Entries().front()->CullNode()->SetName("Fighter");
  AllScreens().DragTo("Stone", "Fighter");
  TestGameServer::Pass(2);
}

struct LessonTest : ConsoleFile, testing::Test, testing::WithParamInterface<LessonCase> {
  const DateTime now = Clock::Utc();
  TestClock clock;
  const LessonCase& lessonCase = GetParam();
  LocalServer server{{.content = ContentWithLessons(OtherLessons(lessonCase.lesson))}};

  void StartGame() {
    clock.SetUtc(now);
    Journey::StartClient();
    lessonCase.trigger(server);
  }
  void CompleteLesson() const {
    TutorialPlayer player;
    const float end = Clock::Game() + 120;
    while (IsActive(lessonCase.lesson) && Clock::Game() < end) player.Act();
    EXPECT_TRUE(IsComplete(lessonCase.lesson)) << "current step: " << TutorialPlayer::CurrentStep();
  }
};

}  // namespace

// The program ends once during the lesson, and once after it.
TEST_P(LessonTest, RepeatsUntilCompletedOnce) {
  InNewProcess([&] {
    StartGame();
    ASSERT_TRUE(WaitForLesson(lessonCase.lesson));
    TutorialPlayer player;
    const auto isThere = [&] { return TutorialPlayer::CurrentStep().find(lessonCase.secondStep) != std::string::npos; };
    for (int actions = 0; *lessonCase.secondStep && !isThere() && actions < 20; ++actions) player.Act();
    EXPECT_TRUE(isThere()) << "current step: " << TutorialPlayer::CurrentStep();
    SendActions();
  });
  InNewProcess([&] {
    StartGame();
    ASSERT_TRUE(WaitForLesson(lessonCase.lesson));
    CompleteLesson();
    SendActions();
  });
  StartGame();
  EXPECT_FALSE(WaitForLesson(lessonCase.lesson));
  EXPECT_TRUE(IsComplete(lessonCase.lesson));
}

TEST_P(LessonTest, ClosesWithOneTap) {
  StartGame();
  ASSERT_TRUE(WaitForLesson(lessonCase.lesson));
  TestGameServer::Pass(1);
  AllScreens().Press(AllScreens().IsShown(c_speech) ? c_speech : "Aside(Clone)/Bubble");
  TestGameServer::Pass(0.5f);
  EXPECT_TRUE(IsComplete(lessonCase.lesson)) << "current step: " << TutorialPlayer::CurrentStep();
  EXPECT_FALSE(TutorialManager::Instance()->ActiveTutorial());
  EXPECT_FALSE(AllScreens().IsShown("TutorialHand(Clone)"));
}

// A running lesson blocks all others and parts of the game. Only a speech waits for a tap.
TEST_P(LessonTest, EndsSoonWithoutInput) {
  StartGame();
  ASSERT_TRUE(WaitForLesson(lessonCase.lesson));
  TestGameServer::Pass(30);
  if (AllScreens().IsShown(c_speech)) AllScreens().Press(c_speech);
  TestGameServer::Pass(2);
  EXPECT_TRUE(IsComplete(lessonCase.lesson)) << "current step: " << TutorialPlayer::CurrentStep();
}

// Its remarks and its pointing hand must not cover what the player reads and presses. The same applies to the lesson of
// a page that it leads to.
TEST_P(LessonTest, CoversNoContent) {
  const DisplayCheck check;
  StartGame();
  ASSERT_TRUE(WaitForLesson(lessonCase.lesson));
  TutorialPlayer player;
  std::string last;
  for (int actions = 0; TutorialManager::Instance()->ActiveTutorial() && actions < 20; ++actions) {
    TestGameServer::Pass(2);
    const std::string now = TutorialPlayer::CurrentStep();
    if (std::exchange(last, now) != now)
      check.ExpectAllVisible(lessonCase.name + now.substr(std::min(now.find('/'), now.size())));
    player.Act();
    TestGameServer::Pass(1);
  }
}

INSTANTIATE_TEST_SUITE_P(Each, LessonTest, testing::ValuesIn(c_cases),
                         [](const auto& a_case) { return a_case.param.name; });

namespace {

// Lessons with several remarks about one window.
struct WindowLessonTest : LessonTest {};

}  // namespace

TEST_P(WindowLessonTest, StaysIncompleteIfWindowIsClosedEarly) {
  StartGame();
  ASSERT_TRUE(WaitForLesson(lessonCase.lesson));
  TestGameServer::Pass(1);
  AllScreens().Press("Window/Close");
  TestGameServer::Pass(2);
  EXPECT_FALSE(TutorialManager::Instance()->ActiveTutorial());
  EXPECT_FALSE(IsComplete(lessonCase.lesson));
}
INSTANTIATE_TEST_SUITE_P(Each, WindowLessonTest,
                         testing::Values(LessonCase{"Visited", c_visited, OpenLog},
                                         LessonCase{"Guild", c_guild, OpenGuildSearch}),
                         [](const auto& a_case) { return a_case.param.name; });

namespace {

// Several days of one player, with the lessons in the order in which they started.
struct LessonsTest : ConsoleFile, testing::Test {
  const DateTime now = Clock::Utc();
  TestClock clock;
  std::vector<int32_t> taught;
  float last = 0;  // time at which the last lesson ended

  // Stays at the current place for this time, and taps to close the speeches and remarks of lessons.
  void PassTime(float a_seconds) {
    for (const float end = Clock::Game() + a_seconds; Clock::Game() < end;) {
      TestGameServer::Step(0.2F);  // only one of the waiting lessons is checked in each frame
      const TutorialSequence* lesson = TutorialManager::Instance()->ActiveTutorial();
      if (!lesson) continue;
      if (!taught.empty() && lesson->ID() != taught.back()) {
        // Lessons are a minute apart. The last one has ended up to a second before `last`.
        EXPECT_GT(Clock::Game() - last, 58.9F) << lesson->ID();
      }
      EXPECT_FALSE(Journey::Game().Combat->InCombat()) << lesson->ID();
      if (taught.empty() || taught.back() != lesson->ID()) taught.push_back(lesson->ID());
      TestGameServer::Pass(3);
      if (AllScreens().IsShown("Aside(Clone)")) AllScreens().Press("Aside(Clone)");
      if (AllScreens().IsShown(c_speech)) AllScreens().Press(c_speech);
      TestGameServer::Pass(1);
      EXPECT_FALSE(TutorialManager::Instance()->ActiveTutorial()) << taught.back();
      last = Clock::Game();
    }
  }
  // Waits until the next lesson is allowed to start, and a little longer.
  void WaitForNextLesson() {
    while (TutorialManager::Instance()->SecondsSinceLastTutorial() < 61) PassTime(1);
    PassTime(15);
  }
  void ShowFriendsAfterLessonAboutGuilds() {
    clock.SetUtc(now);
    Journey::StartClient();
    RaiseTownTo(3);
    PressAtHome("Buttons/Friends");
    ASSERT_TRUE(WaitForLesson(c_guild));
    TestGameServer::Pass(1);
    AllScreens().Press("Aside(Clone)/Bubble");
    TestGameServer::Pass(1);
    ASSERT_TRUE(IsComplete(c_guild));
    AllScreens().Press("Tabs/Friends/Other");
  }
};

}  // namespace

TEST_F(LessonsTest, HidesRemarkBehindOpenedWindow) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_towerLesson))});
  clock.SetUtc(now);
  Journey::StartClient();
  RaiseTownTo(2);
  ASSERT_TRUE(WaitForLesson(c_towerLesson));
  TestGameServer::Pass(1);
  const char* words = "Aside(Clone)/Bubble";
  EXPECT_TRUE(AllScreens().IsShown(words));
  PressAtHome("Side/Newspaper");
  EXPECT_FALSE(AllScreens().IsShown(words));
  AllScreens().Press("NewspaperUI(Clone)/Close");
  TestGameServer::Pass(1);
  EXPECT_TRUE(AllScreens().IsShown(words));
  PressAtHome("Menu/Build");
  EXPECT_FALSE(AllScreens().IsShown(words));
  Journey::Seen<TownEditHUDUI>().Press("Done");
  TestGameServer::Pass(1);
  EXPECT_TRUE(AllScreens().IsShown(words));
  OpenFirstRegion();
  TestFingers::Tap(WorldMapClientManager::Instance()
                       ->CurrentRegion()
                       ->RegionMap()
                       ->GetPOINode(1)
                       ->Owner()
                       .FindChild("Touch")
                       ->Position());
  TestGameServer::Frames([] { return !Screens::Flow()->CombatHUD() || !Screens::Flow()->CombatHUD()->Running(); });
  TestGameServer::Pass(1);
  EXPECT_FALSE(AllScreens().IsShown(words));
}

namespace {

struct PageCase {
  const char* name;
  int32_t lesson;
  void (*trigger)();
  const char* page;
  int32_t pageLesson;
};
void PrintTo(const PageCase& a_case, std::ostream* a_out) {
  *a_out << a_case.name;
}
struct LessonPageTest : ConsoleFile, testing::TestWithParam<PageCase> {};

}  // namespace

// The player opens the arsenal for another reason, and changes the page later.
TEST_P(LessonPageTest, ExplainsPageOnlyWhileItIsOpen) {
  constexpr const char* c_aside = "Aside(Clone)/Bubble";
  const LocalServer server({.content = ContentWithLessons(OtherLessons(GetParam().lesson))});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  GetParam().trigger();
  ASSERT_TRUE(WaitForLesson(GetParam().lesson));
  PressAtHome("Menu/Arsenal");
  TestGameServer::Pass(13);
  EXPECT_FALSE(AllScreens().IsShown(c_aside));
  AllScreens().Press(GetParam().page);
  ASSERT_TRUE(WaitForLesson(GetParam().pageLesson, 3));
  TestGameServer::Pass(1);
  EXPECT_TRUE(AllScreens().IsShown(c_aside));
  AllScreens().Press("Tabs/Troops");
  TestGameServer::Pass(1);
  EXPECT_FALSE(AllScreens().IsShown(c_aside));
  TestGameServer::Pass(12);
  EXPECT_TRUE(IsComplete(GetParam().lesson));
  EXPECT_FALSE(IsComplete(GetParam().pageLesson)) << "its remark was shown only for a moment";
}
TEST_P(LessonPageTest, ExplainsPageIfArsenalWasClosedBefore) {
  constexpr const char* c_aside = "Aside(Clone)/Bubble";
  const LocalServer server({.content = ContentWithLessons(OtherLessons(GetParam().lesson))});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  GetParam().trigger();
  ASSERT_TRUE(WaitForLesson(GetParam().lesson));
  PressAtHome("Menu/Arsenal");
  AllScreens().Press("ArsenalUI(Clone)/Close");
  TestGameServer::Pass(2);
  EXPECT_TRUE(IsComplete(GetParam().lesson)) << "current step: " << TutorialPlayer::CurrentStep();
  EXPECT_FALSE(AllScreens().IsShown(c_aside));
  PressAtHome("Menu/Arsenal");
  AllScreens().Press(GetParam().page);
  ASSERT_TRUE(WaitForLesson(GetParam().pageLesson, 3));
  TestGameServer::Pass(1);
  EXPECT_TRUE(AllScreens().IsShown(c_aside));
  TestGameServer::Pass(13);
  EXPECT_TRUE(IsComplete(GetParam().pageLesson)) << "current step: " << TutorialPlayer::CurrentStep();
}
TEST_P(LessonPageTest, ExplainsPageAfterIgnoredLesson) {
  constexpr const char* c_aside = "Aside(Clone)/Bubble";
  const LocalServer server({.content = ContentWithLessons(OtherLessons(GetParam().lesson))});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  GetParam().trigger();
  ASSERT_TRUE(WaitForLesson(GetParam().lesson));
  TestGameServer::Pass(20);
  ASSERT_TRUE(IsComplete(GetParam().lesson));
  PressAtHome("Menu/Arsenal");
  AllScreens().Press(GetParam().page);
  TestGameServer::Pass(4);
  EXPECT_TRUE(AllScreens().IsShown(c_aside));
  AllScreens().Press(c_aside);
  TestGameServer::Pass(10);
  EXPECT_FALSE(AllScreens().IsShown(c_aside));
  EXPECT_FALSE(TutorialManager::Instance()->ActiveTutorial());
}
INSTANTIATE_TEST_SUITE_P(
    Arsenal, LessonPageTest,
    testing::Values(PageCase{"Crystal", c_crystal, [] { RunCommand("AddCrystal 1"); }, "Tabs/Crystals", c_crystalPage},
                    PageCase{"Tower", c_towerLesson, [] { RaiseTownTo(2); }, "Tabs/Towers", c_towerPage}),
    [](const auto& a_case) { return a_case.param.name; });

// The player does only what the hand shows: opens the arsenal and its page, and drags the new tower to a free slot.
TEST_F(LessonsTest, LeadsNewTowerToFreeSlot) {
  constexpr int32_t c_mortar = 1102;
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_towerLesson))});
  clock.SetUtc(now);
  Journey::StartClient();
  RaiseTownTo(2);
  ASSERT_TRUE(WaitForLesson(c_towerLesson));
  const TownInstance& town = *Journey::Game().PlayerTown;
  TutorialPlayer player;
  player.needsHints = true;
  for (int actions = 0; town.GetTowerSlot(c_mortar) < 0 && actions < 15; ++actions) player.Act();
  EXPECT_EQ(town.GetTowerSlot(c_mortar), 1) << "current step: " << TutorialPlayer::CurrentStep();
  TestGameServer::Pass(1);
  EXPECT_TRUE(IsComplete(c_towerPage));
  EXPECT_FALSE(AllScreens().IsShown("TutorialHand(Clone)"));
}

// The player taps the new tower instead of dragging it, and reads its details for a while.
TEST_F(LessonsTest, ShowsHandAgainWhenTowerDetailsAreClosed) {
  constexpr int32_t c_mortar = 1102;
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_towerLesson))});
  clock.SetUtc(now);
  Journey::StartClient();
  RaiseTownTo(2);
  ASSERT_TRUE(WaitForLesson(c_towerLesson));  // the lesson of the page starts after this one
  PressAtHome("Menu/Arsenal");
  AllScreens().Press("Tabs/Towers");
  ASSERT_TRUE(WaitForLesson(c_towerPage));
  TestGameServer::Pass(2);
  const char* hand = "TutorialHand(Clone)/Picture";
  EXPECT_TRUE(AllScreens().IsShown(hand));
  TestScreen(TutorialTargets::InLibrary(c_mortar, true)).Press("Home");
  TestGameServer::Pass(15);
  EXPECT_FALSE(AllScreens().IsShown(hand));
  AllScreens().Press("UnitDetailsUI(Clone)/Window/Close");
  TestGameServer::Pass(2);
  EXPECT_TRUE(AllScreens().IsShown(hand));
  TestGameServer::Pass(12);
  EXPECT_FALSE(AllScreens().IsShown(hand));
  EXPECT_TRUE(IsComplete(c_towerPage)) << "current step: " << TutorialPlayer::CurrentStep();
}

// The player is still tapping, for example to skip the opening of a safe.
TEST_F(LessonsTest, KeepsRemarkThatAppearsUnderTappingFinger) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_crystal))});
  clock.SetUtc(now);
  Journey::StartClient();
  RunCommand("AddCrystal 1");
  const auto tap = [] {
    TestFingers::TapPixel({460, 590});
    TestGameServer::Pass(0.4f);
  };
  for (int taps = 0; !IsActive(c_crystal) && taps < 40; ++taps) tap();
  ASSERT_TRUE(IsActive(c_crystal));
  for (int taps = 0; taps < 4; ++taps) tap();
  EXPECT_TRUE(AllScreens().IsShown("Aside(Clone)/Bubble"));
}

TEST_F(LessonsTest, StartsNoLessonBehindWindow) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_crystal))});
  clock.SetUtc(now);
  Journey::StartClient();
  PressAtHome("Buttons/Missions");
  RunCommand("AddCrystal 1");
  EXPECT_FALSE(WaitForLesson(c_crystal));
  CloseAll();
  EXPECT_TRUE(WaitForLesson(c_crystal));
}

// The player has started to unlock another safe instead of the luggage.
TEST_F(LessonsTest, RepeatsSuitcaseLessonIfLuggageStaysLocked) {
  constexpr int32_t c_suitcase = 320;
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_suitcase))});
  clock.SetUtc(now);
  Journey::StartClient();
  RunCommand("AddSafe 56");
  RunCommand("AddSafe 65");
  ASSERT_TRUE(WaitForLesson(c_suitcase));
  PressAtHome("Locksmith/Slots/2/Slot/Locked/Face");
  PressAtHome("Locksmith/Info/Window/Foot/Start");
  TestGameServer::Pass(32);
  EXPECT_FALSE(TutorialManager::Instance()->ActiveTutorial());
  EXPECT_FALSE(IsComplete(c_suitcase));
}

TEST_F(LessonsTest, HidesHandBehindSafePanel) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_meteorLesson))});
  clock.SetUtc(now);
  Journey::StartClient();
  RunCommand("CompleteAllPOIsInRegion 1 true");
  OpenFirstRegion();
  ASSERT_TRUE(WaitForLesson(c_meteorLesson));
  RunCommand("AddSafe 12");
  TestGameServer::Pass(1);
  const char* hand = "TutorialHand(Clone)/Picture";
  EXPECT_TRUE(AllScreens().IsShown(hand));
  PressAtHome("Locksmith/Slots/1/Slot/Locked/Face");
  EXPECT_FALSE(AllScreens().IsShown(hand));
  EXPECT_TRUE(AllScreens().IsShown("Aside(Clone)/Bubble"));
  PressAtHome("Locksmith/Info/Window/Close");
  EXPECT_TRUE(AllScreens().IsShown(hand));
}

// Players cross the world map on their way to a region. The remark would disappear before they have read it.
TEST_F(LessonsTest, ExplainsMapOnlyIfPlayerStays) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_ships))});
  clock.SetUtc(now);
  Journey::StartClient();
  RunCommand("CompleteAllPOIsInRegion 1 true");
  OpenFirstRegion();
  EXPECT_FALSE(WaitForLesson(c_ships, 5));
  EXPECT_FALSE(IsComplete(c_ships));
  AllScreens().Press("Buttons/Map");
  EXPECT_TRUE(WaitForLesson(c_ships, 30));
}

TEST_F(LessonsTest, ExplainsRegionOnlyIfPlayerStays) {
  std::vector<int32_t> completed = OtherLessons(c_orchard);
  std::erase(completed, c_meteorLesson);
  const LocalServer server({.content = ContentWithLessons(completed)});
  clock.SetUtc(now);
  Journey::StartClient();
  Journey::Game().PlayerTown->Data->XP = New<Experience>(2);
  RunCommand("CompleteAllPOIsInRegion 1 true");
  OpenMap();
  TestGameServer::Pass(20);  // until the notices are over
  const WorldMapClientManager& map = *WorldMapClientManager::Instance();
  TestFingers::Tap(map.WorldMapObject()->GetRegion(1)->Owner().Position());
  TestGameServer::Frames([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
  TestGameServer::Pass(2);
  EXPECT_FALSE(TutorialManager::ActiveTutorial());
  TestGameServer::Pass(3);
  EXPECT_TRUE(TutorialManager::ActiveTutorial());
}

// The sign appears while the player reads the remark about it.
TEST_F(LessonsTest, ShowsRemarkBesideSignOfCrystals) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_today))});
  clock.SetUtc(now);
  Journey::StartClient();
  Display::SetSize(1080, 2340);
  OpenMap();
  ASSERT_TRUE(WaitForLesson(c_today));
  TestGameServer::Pass(6);
  const auto edges = [](const char* a_part) { return AllScreens().Find(a_part)->Rect()->Corners(); };
  const float remark = edges("Aside(Clone)/Face")[0].x;
  EXPECT_GT(remark, edges("World/Artifacts/Plate")[2].x);
  EXPECT_GT(remark, edges("TutorialHand(Clone)/Picture")[2].x);
}

static void FetchFromCrater() {
  constexpr int32_t c_crater = 4;
  PlayerInstance& player = *Journey::Game().Player;
  player.UpdatePeriodicPOICompletionState(*WorldMapManager::Get().GetPOITemplate(c_crater), true);
  player.Map->GetPOI(c_crater)->SetHighestRewardCollected(3);
}

TEST_F(LessonsTest, PointsAtPlaceWithMeteor) {
  constexpr int32_t c_hollow = 8;
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_meteorLesson))});
  clock.SetUtc(now);
  Journey::StartClient();
  RunCommand("CompleteAllPOIsInRegion 1 true");
  Journey::Game().PlayerTown->Data->XP = New<Experience>(3);
  RunCommand("ForcePeriodicPOIActive " + std::to_string(c_hollow));
  TestGameServer::Pass(2);
  FetchFromCrater();
  OpenFirstRegion();
  ASSERT_TRUE(WaitForLesson(c_meteorLesson));
  TestGameServer::Pass(1);
  const SceneObject* hand = AllScreens().Find("TutorialHand(Clone)");
  ASSERT_TRUE(hand);
  EXPECT_LT(AllScreens().Find("Aside(Clone)")->Position().y, hand->Position().y) << "the remark covers this place";
  TestFingers::TapPixel(hand->Position().XY());
  TestGameServer::Pass(5);
  EXPECT_EQ(Journey::Game().Combat->LastCombatLocation().POITemplateId, c_hollow);
}

// The town has a button for the meteors only after their lesson.
TEST_F(LessonsTest, UnlocksMeteorsIfFetchedBeforeLesson) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_meteorLesson))});
  clock.SetUtc(now);
  Journey::StartClient();
  RunCommand("CompleteAllPOIsInRegion 1 true");
  FetchFromCrater();
  OpenFirstRegion();
  TestGameServer::Pass(5);
  EXPECT_FALSE(AllScreens().IsShown("Aside(Clone)/Bubble"));
  for (const char* button : {"Buttons/Map", "Buttons/Home"}) {
    AllScreens().Press(button);
    TestGameServer::Pass(3);
  }
  EXPECT_TRUE(AllScreens().IsShown("Side/Meteors"));
}

namespace {

// The player gets his first crystal just after another lesson, so that its own lesson cannot start yet.
struct EarlyCrystalTest : LessonsTest {
  static std::string Content() {
    std::vector<int32_t> completed = OtherLessons(c_crystal);
    std::erase(completed, c_newspaper);
    return ContentWithLessons(completed);
  }
  void OpenCrystalPage() {
    clock.SetUtc(now);
    Journey::StartClient();
    PressAtHome("Side/Newspaper");
    ASSERT_TRUE(WaitForLesson(c_newspaper));
    CloseAll();
    RunCommand("AddCrystal 1");
    TestGameServer::Pass(2);
    PressAtHome("Menu/Arsenal");
    AllScreens().Press("Tabs/Crystals");
  }

  const LocalServer server{{.content = Content()}};
};

}  // namespace

TEST_F(EarlyCrystalTest, UnlocksShelvesIfCrystalIsEquipped) {
  OpenCrystalPage();
  EquipCrystal();
  TestGameServer::Pass(1);
  SeenScreen::PressBack();
  EXPECT_FALSE(WaitForLesson(c_crystal, 70));
  EXPECT_TRUE(AllScreens().IsShown("Bars/Dust"));
  PressAtHome("Menu/Shop");
  EXPECT_TRUE(AllScreens().IsShown("QorvShopUI(Clone)/Tabs/Crystals"));
  EXPECT_FALSE(AllScreens().IsShown("Card/Locked"));
  SendActions();
  Journey::ExpectSameOn(server);
}

// The player may sell the crystal before its lesson can start.
TEST_F(EarlyCrystalTest, UnlocksShelvesOnCrystalPage) {
  OpenCrystalPage();
  TestGameServer::Pass(2);
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  PressAtHome("Menu/Shop");
  AllScreens().Press("QorvShopUI(Clone)/Tabs/Crystals");
  TestGameServer::Pass(1);
  EXPECT_FALSE(AllScreens().IsShown("Card/Locked"));
}

// The row has three small buttons next to each other.
TEST_F(LessonsTest, PointsAtButtonOfRightAttack) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_visited))});
  clock.SetUtc(now);
  Journey::StartClient();
  OpenLog(server);
  ASSERT_TRUE(WaitForLesson(c_visited));
  const auto expectHandOn = [](const char* a_button) {
    const SceneObject* hand = nullptr;
    TestGameServer::Frames([&] { return !(hand = AllScreens().Find("TutorialHand(Clone)")); });
    const auto corners = AllScreens().Find(a_button)->Rect()->Corners();
    EXPECT_GT(hand->Position().x, corners[0].x) << a_button;
    EXPECT_LT(hand->Position().x, corners[2].x) << a_button;
  };
  expectHandOn("Buttons/Watch");
  AllScreens().Press("Aside(Clone)");
  TestGameServer::Pass(1);
  RunCommand("ResetTutorial " + std::to_string(c_revenge));
  while (TutorialManager::Instance()->SecondsSinceLastTutorial() < 61) TestGameServer::Pass(1);
  ASSERT_TRUE(WaitForLesson(c_revenge));
  expectHandOn("Buttons/Revenge");
}

TEST_F(LessonsTest, StartsSimultaneousLessonsOneByOne) {
  const LocalServer server({.content = ContentWithLessons({c_towerLesson})});
  clock.SetUtc(now);
  Journey::StartClient();
  RaiseTownTo(3);
  RunCommand("AddSafe 65");
  RunCommand("AddCrystal 1");
  Journey::Game().Player->RequestMissionEventSync();
  for (size_t lessons = 1; lessons <= 3; ++lessons) {
    for (int seconds = 0; taught.size() < lessons && seconds < 100; ++seconds) PassTime(1);
    PressAtHome("Menu/Arsenal");  // the player can use everything between lessons
    EXPECT_TRUE(ArsenalUI::Instance());
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
    EXPECT_FALSE(ArsenalUI::Instance());
  }
  PassTime(70);
  EXPECT_THAT(taught, testing::UnorderedElementsAre(c_night, c_crystal, c_feast));
}

TEST_F(LessonsTest, HidesPlusButtonsUntilLessonEnds) {
  constexpr const char* c_plus = "Gold/Lifted/Plate/Add";
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_night))});
  clock.SetUtc(now);
  Journey::StartClient();
  EXPECT_TRUE(AllScreens().IsShown(c_plus));
  RunCommand("AddSafe 65");
  ASSERT_TRUE(WaitForLesson(c_night));
  TestGameServer::Pass(1);
  EXPECT_FALSE(AllScreens().IsShown(c_plus));
  AllScreens().Press("Aside(Clone)/Bubble");
  TestGameServer::Pass(1);
  AllScreens().Press(c_plus);
  TestGameServer::Pass(1);
  EXPECT_TRUE(AllScreens().IsShown("QorvShopUI(Clone)"));
}

TEST_F(LessonsTest, ExplainsFriendsSoonAfterGuilds) {
  std::vector<int32_t> completed = OtherLessons(c_guild);
  std::erase(completed, c_friends);
  const LocalServer server({.content = ContentWithLessons(completed)});
  ShowFriendsAfterLessonAboutGuilds();
  EXPECT_TRUE(WaitForLesson(c_friends, 6));
}

// The lesson about friends suggests an invitation, so it waits while the window for invitations is open.
TEST_F(LessonsTest, SuggestsInvitationOnlyBeforeItsWindowIsOpen) {
  std::vector<int32_t> completed = OtherLessons(c_guild);
  std::erase(completed, c_friends);
  const LocalServer server({.content = ContentWithLessons(completed)});
  ShowFriendsAfterLessonAboutGuilds();
  TestGameServer::Pass(1);
  AllScreens().Press("Free/Invite");
  EXPECT_FALSE(WaitForLesson(c_friends));
  AllScreens().Press("Invite/Window/Close");
  ASSERT_TRUE(WaitForLesson(c_friends));
  TestGameServer::Pass(1);
  AllScreens().Press("Free/Invite");
  TestGameServer::Pass(1);
  EXPECT_TRUE(IsComplete(c_friends));
}

// The player has placed all towers before the lesson about new towers could start.
TEST_F(LessonsTest, ExplainsWallsWithoutLessonAboutTowers) {
  std::vector<int32_t> completed = OtherLessons(c_wallLesson);
  std::erase(completed, c_towerLesson);
  const LocalServer server({.content = ContentWithLessons(completed)});
  clock.SetUtc(now);
  Journey::StartClient();
  Journey::Game().PlayerTown->Data->XP = New<Experience>(2);  // unlike a real level, this brings no new tower
  TownHUDUI::Get().HideForFollowCam(false);                   // shows the button "Build"
  OpenBuildings();
  EXPECT_TRUE(WaitForLesson(c_wallLesson));
  EXPECT_FALSE(IsComplete(c_towerLesson));
}

TEST_F(LessonsTest, EndsLessonIfItsWindowIsClosed) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_dear))});
  clock.SetUtc(now);
  Journey::StartClient();
  RMTPurchasePrompt::QueryPurchasePayThrough(Enums::RTYPE::DUST, 5000, false, "Test", {}, {}, {});
  ASSERT_TRUE(WaitForLesson(c_dear));
  AllScreens().Press("RMTPurchasePrompt(Clone)/Window/Cancel");
  TestGameServer::Pass(2);
  EXPECT_FALSE(TutorialManager::Instance()->ActiveTutorial());
}

// The notification is shown once the window is closed.
TEST_F(LessonsTest, StartsLessonDespitePendingNotification) {
  const LocalServer server({.content = ContentWithLessons(OtherLessons(c_guild))});
  clock.SetUtc(now);
  Journey::StartClient();
  RaiseTownTo(3);
  ProgressNotificationManager& notices = ProgressNotificationManager::Get();
  notices.AddGuildStars(3);
  notices.QueueGuildSafeNotification();
  TestGameServer::Frames([&] { return !notices.IsShowing(); });
  PressAtHome("Buttons/Friends");
  EXPECT_TRUE(WaitForLesson(c_guild));
}

// Guilds, events and offers are not available.
TEST_F(LessonsTest, StartsNoLessonForMissingButton) {
  const LocalServer server({.content = ContentWithLessons({c_crystal, c_towerLesson, c_newspaper, c_friends})});
  clock.SetUtc(now);
  Journey::StartClient();
  QorvEventData& events = *Journey::Game().Player->Data->QorvEventData;
  events.m_hasAccess = true;
  Journey::Game().Player->CancelAllQorvEventSyncListeners();  // the server's events would replace them
  RaiseTownTo(3);
  QorvGuildManager::Instance()->SetGuildServiceEnabled(false);
  constexpr int32_t c_announced = 15;  // an event that is announced but not running
  const DateTime end = now + TimeSpan::FromDays(1);
  events.m_events = {New<QorvEventInstance>(*QorvEventManager::FindEvent(c_announced), now, end, end, "")};
  TownHUDUI::Get().UpdateEventButtonActiveState();
  ASSERT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Side/Events"));
  PassTime(20);
  events.m_events.clear();
  TownHUDUI::Instance()->UpdateEventButtonActiveState();
  ASSERT_FALSE(TestScreen(TownHUDUI::Instance()).IsShown("Side/Events"));
  PressAtHome("Buttons/Friends");
  PassTime(20);
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  PressAtHome("Buttons/Defence");  // there were no attacks
  PassTime(20);
  EXPECT_THAT(taught, testing::IsEmpty());
}

// Plays 15 minutes per day: fights, opens safes, is attacked, and opens all screens.
TEST_F(LessonsTest, CoversAllLessonsInThreeDays) {
  const LocalServer server({.content = ContentWithLessons({})});
  const std::string file = Folders::Files() + "/taught";
  Files::Replace(file, "");
  for (int day = 0; day < 3; ++day) {
    InNewProcess([&] {
      clock.SetUtc(now + TimeSpan::FromDays(day));
      Journey::StartClient();
      const auto home = [&] {
        SeenScreen::PressBack();
        TestGameServer::Pass(2);
        CloseAll();
        WaitForNextLesson();
      };
      if (day == 0) PressAtHome("Side/Newspaper");  // on later days, the newspaper opens by itself
      WaitForNextLesson();
      home();
      if (day == 0) RunCommand("AddSafe 65");
      RunCommand("AddCrystal 1");
      if (day == 1) ChooseMortar();
      WaitForNextLesson();
      RaiseTownTo(day + 2);
      WaitForNextLesson();
      if (!WasAttacked()) server.Attack(QorvUserManager::LocalPlayerHandleID());
      for (int seconds = 0; !WasAttacked() && seconds < 400; ++seconds) PassTime(1);  // the client polls for attacks
      OpenLog(server);
      WaitForNextLesson();  // the lesson about replays
      WaitForNextLesson();  // the lesson about revenge
      home();
      OpenBuildings();
      WaitForNextLesson();
      Journey::Seen<TownEditHUDUI>().Press("Done");
      WaitForNextLesson();
      day < 2 ? PressAtHome("Buttons/Friends") : OpenFriends();
      WaitForNextLesson();
      home();
      RMTPurchasePrompt::QueryPurchasePayThrough(Enums::RTYPE::DUST, 5000, false, "Test", {}, {}, {});
      WaitForNextLesson();
      home();
      OpenMap();
      WaitForNextLesson();
      TestFingers::Tap(WorldMapClientManager::Instance()->WorldMapObject()->GetRegion(1)->Owner().Position());
      Journey::Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
      WaitForNextLesson();  // the lesson about the Orchard
      WaitForNextLesson();  // the lesson about the Crater
      if (day == 0) {
        RegionMap& region = *WorldMapClientManager::Instance()->CurrentRegion()->RegionMap();
        TestFingers::Tap(region.GetPOINode(1)->Owner().FindChild("Touch")->Position());
        const int32_t before = TutorialManager::Instance()->LastTutorialID();
        Journey::Win();
        EXPECT_EQ(TutorialManager::Instance()->LastTutorialID(), before) << "in a fight";
        RunCommand("CompleteAllPOIsInRegion 1 true");  // includes the Ford, which the lesson about the Crater requires
      }
      SendActions();
      std::string all = Files::Read(file);
      for (const int32_t lesson : taught) all += std::to_string(lesson) + "\n";
      Files::Replace(file, all);
    });
    server.Forward(24 * 3600);
  }
  std::istringstream lines(Files::Read(file));
  const std::vector<int32_t> all(std::istream_iterator<int32_t>(lines), {});
  std::set<int32_t> expected;  // a set, because a lesson may have several triggers
  for (const LessonCase& lessonCase : c_cases) expected.insert(lessonCase.lesson);
  EXPECT_THAT(all, testing::UnorderedElementsAreArray(expected));
}

}  // namespace qorv
