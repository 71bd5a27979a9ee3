// Tutorials in the whole game with the local server: their order, and how they handle interruptions.
#include <gmock/gmock.h>

#include <random>

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "client/input/InputManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Visual.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/TutorialPort.h"
#include "tests/server/Journey.h"
#include "tests/support/Authored.h"
#include "tests/support/NewProcess.h"
#include "tutorial/StepSequenceAction.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "tutorial/results/HudResults.h"
#include "tutorial/results/WorldResults.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

TutorialManager& Tutorials() {
  return *TutorialManager::Instance();
}
std::vector<int32_t> DoneOnServer(const LocalServer& a_server) {
  std::vector<int32_t> done;
  const Json record = a_server.Record(QorvUserManager::LocalPlayerHandleID());
  for (const Json& id : record["Challenges"]["m_completedTutorials"].Items()) done.push_back(id.AsInt().value_or(0));
  return done;
}
void ReportSteps() {
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(3);
}

using TutorialJourneyTest = Journey;

}  // namespace

TEST_F(TutorialJourneyTest, WaitsForPredecessor) {
  AttributionStandIn attribution;
  QVClientMarketing::Get().GetMarketingObject<AppsFlyerMarketing>()->StartTracking();
  std::vector<int32_t> done;
  TutorialPort::OnTutorialMarkedComplete.Add(nullptr, [&](int32_t a_id) { done.push_back(a_id); });
  for (const char* tutorial : {R"({"m_id": 10, "m_markAsComplete": true, "m_tutorialActions": {"m_actions": [
                                    {"type": "TimedDelayAction", "m_timeDuration": 3}]}})",
                               R"({"m_id": 11, "m_markAsComplete": true, "m_predecessor": 10})",
                               R"({"m_id": 12, "m_markAsComplete": true, "m_predecessor": 10})"}) {
    const Ref<TutorialSequence> queued = Authored<TutorialSequence>(tutorial);
    Tutorials().QueueTutorial(queued);
    Tutorials().QueueTutorial(queued);  // the second call must have no effect
  }
  TestGameServer::Pass(1);
  EXPECT_TRUE(Tutorials().IsTutorialActive(10));
  TestGameServer::Pass(6);
  EXPECT_THAT(done, ElementsAre(10, 12, 11));
  std::vector<std::string> told;
  for (const AttributionStandIn::RichEvent& event : attribution.events) {
    if (event.name == "af_tutorial_completion") told.push_back(event.values[0].first + " " + event.values[0].second);
  }
  EXPECT_THAT(told, ElementsAre("af_content_id 10", "af_content_id 12", "af_content_id 11"));
  Tutorials().MarkTutorialComplete(10);
  ReportSteps();
  EXPECT_THAT(done, ElementsAre(10, 12, 11));
  std::vector<int32_t> onServer = DoneOnServer(server);
  onServer.erase(onServer.begin(), std::ranges::find(onServer, 1000));
  EXPECT_THAT(onServer, ElementsAre(1000, 10, 12, 11));
  TestGameServer::Pass(60);
  EXPECT_THAT(server.Log("event"), Contains(StartsWith("event TUTORIALPHASECOMPLETE [10,10,3]")));
}

TEST_F(TutorialJourneyTest, RestartsConditionsWhenPlayerIsReloaded) {
  const auto tutorial = Authored<TutorialSequence>(R"({"m_id": 10,
      "m_startConditions": {"m_actions": [{"type": "TimedDelayAction", "m_timeDuration": 6}]},
      "m_tutorialActions": {"m_actions": [{"type": "TimedDelayAction", "m_timeDuration": 90}]}})");
  for (int round = 0; round < 2; ++round) {
    Tutorials().QueueTutorial(tutorial);
    TestGameServer::Pass(4);
    EXPECT_FALSE(Tutorials().ActiveTutorial());
    if (round == 0) Tutorials().ResetTutorialManager();
  }
  TestGameServer::Pass(6);
  EXPECT_TRUE(Tutorials().IsTutorialActive(10));
}

namespace {

// Opens and closes the arsenal, then attacks the first point and wins.
constexpr const char* c_lesson = R"({"m_id": 900, "m_markAsComplete": true, "m_tutorialActions": {"m_actions": [
  {"type": "BlockBuildingInteractionAction"}, {"type": "BlockCitizenQuestPromptAction"},
  {"type": "StepSequenceAction", "m_steps": [
    {"m_name": "Arsenal", "m_stepActions": {"m_actions": [
      {"type": "ButtonInteractableAction", "m_buttonNames": ["Menu/Arsenal"]}, {"type": "BlockCameraDragAction"},
      {"type": "PopupAction", "m_popupTID": 7033003, "m_objectToAttachTo": "Menu/Arsenal", "m_attachMode": "BOUNDS_FILL"},
      {"type": "DialogPopupAction", "m_popupTID": 7033001, "m_attachMode": "ALIGN_TOPLEFT", "m_positionOffset": [0, 60],
       "m_text": {"m_localizationSection": "Screens", "m_localizationKey": "WaitingForInternet"},
       "m_speakerName": {"m_localizationSection": "HUD", "m_localizationKey": "Shop"}, "m_iconImage": 7100020},
      {"type": "PopupAction", "m_popupTID": 7033002, "m_objectToAttachTo": "Menu/Arsenal", "m_attachMode": "BOUNDS_CENTER"},
      {"type": "ButtonListenAction", "m_objectNames": ["Menu/Arsenal"]}]}},
    {"m_name": "Cards", "m_stepActions": {"m_actions": [{"type": "UMVInitializedAction"}]}},
    {"m_name": "Look", "m_stepActions": {"m_actions": [
      {"type": "TurnOffDraggableUnitsAction"},
      {"type": "UnitViewIteractableAction"}, {"type": "ButtonInteractableAction"},
      {"type": "DialogPopupAction", "m_popupTID": 7033001, "m_attachMode": "ALIGN_BOTTOMRIGHT", "m_flip": true,
       "m_text": {"m_localizationSection": "Screens", "m_localizationKey": "WaitingForInternet"},
       "m_speakerName": {"m_localizationSection": "HUD", "m_localizationKey": "Shop"}, "m_waitForClose": true}]}},
    {"m_name": "Leave", "m_stepActions": {"m_actions": [{"type": "TrackGameObjectActiveAction", "m_objectName": "ArsenalUI"}]}},
    {"m_name": "Map", "m_stepActions": {"m_actions": [
      {"type": "ButtonInteractableAction", "m_buttonNames": ["Lifted/Attack"]}, {"type": "BlockCameraDragAction"},
      {"type": "PopupAction", "m_popupTID": 7033002, "m_objectToAttachTo": "Lifted/Attack", "m_attachMode": "BOUNDS_CENTER"},
      {"type": "ButtonListenAction", "m_objectNames": ["Lifted/Attack"]}]}},
    {"m_name": "Region", "m_stepActions": {"m_actions": [
      {"type": "BlockWorldMapInteraction", "m_exceptions": [1]},
      {"type": "AttachPopupToWorldMapRegionAction", "m_popupTID": 7033002, "m_regionID": 1},
      {"type": "RegionMapEnteredAction", "m_regionID": 1}]}},
    {"m_name": "Point", "m_stepActions": {"m_actions": [
      {"type": "AttachPopupToPOINodeAction", "m_popupTID": 7033002, "m_poiID": 1},
      {"type": "StepSequenceAction", "m_steps": [{"m_stepActions": {"m_actions": [
        {"type": "ButtonListenAction", "m_objectNames": ["Scouting/Attack"]}]}}]}]}},
    {"m_name": "Send", "m_stepActions": {"m_actions": [
      {"type": "MultiTapPopupAction", "m_popupTID": 7033002}, {"type": "UnitDeployedAction"}]}},
    {"m_name": "Win", "m_stepActions": {"m_actions": [{"type": "CombatResultListenAction"}]}}]}]}})";

struct Lesson {
  std::mt19937 random{7};

  // Installs the lesson as one that every new player starts with.
  Lesson() {
    TutorialManager& tutorials = Tutorials();
    tutorials.Type()
        .FindField("m_startTutorials")
        ->Set(&tutorials, Value(std::vector<Ref<TutorialSequence>>{Authored<TutorialSequence>(c_lesson)}));
    tutorials.Initialize(Current::Player()->Data->Challenges);
    TestGameServer::Pass(2);
  }

  // Returns the name of the running step, or an empty string.
  static std::string Step() {
    TutorialSequence* active = Tutorials().ActiveTutorial();
    if (!active) return "";
    const auto steps = active->TutorialActions().Actions().At(2).GetObject<StepSequenceAction>();
    for (const Value& item : steps->Steps()) {
      const auto step = item.GetObject<StepSequenceAction::Step>();
      if (step->StepActions().IsStarted()) return step->Name();
    }
    return "none";
  }
  static void WaitFor(const std::string& a_step) {
    Journey::Wait([&] { return Step() != a_step; });
    ASSERT_EQ(Step(), a_step);
  }

  // Taps at random places, but not on the control that the lesson points at.
  void TapElsewhere(const TestScreen& a_screens, const char* a_taught) {
    const std::string step = Step();
    const SceneObject* taught = a_screens.Find(a_taught);
    ASSERT_TRUE(taught) << a_taught;
    for (int taps = 0; taps < 100; ++taps) {
      const Vector2 at(static_cast<float>(random() % 1136), static_cast<float>(random() % 640));
      std::vector<Visual*> hits;
      Pointers::HitAll(at, hits);
      if (!hits.empty() && hits[0]->Owner().IsInside(taught)) continue;
      Journey::TapPixel(at);
      ASSERT_EQ(Step(), step) << "after a tap at " << at.x << ", " << at.y;
    }
    TestGameServer::Pass(1);
    EXPECT_EQ(Step(), step);
  }

  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static TestScreen Screens() { return TestScreen(&MainUICanvas::Instance()->Owner()); }
};

struct OneLessonTest : Journey {
  OneLessonTest() : Journey({.players = {"Trained"}, .content = ContentWith({StrongArmy()})}) {}
};

}  // namespace

TEST_F(OneLessonTest, CompletesDespiteRandomTaps) {
  const TestScreen screens = Lesson::Screens();
  std::vector<const Button*> before;
  const auto usable = [&] {
    std::vector<const Button*> buttons;
    for (const Button* button : TownHUDUI::Get().Owner().GetAllInChildren<Button>(true)) {
      if (button->Interactive()) buttons.push_back(button);
    }
    return buttons;
  };
  before = usable();
  Lesson lesson;
  ASSERT_EQ(Lesson::Step(), "Arsenal");
  lesson.TapElsewhere(screens, "Menu/Arsenal");
  screens.Press("Menu/Arsenal");
  Lesson::WaitFor("Look");
  lesson.TapElsewhere(screens, "TutorialDialogPopup(Clone)");
  screens.Press("TutorialDialogPopup(Clone)/Speech");
  Lesson::WaitFor("Leave");
  SeenScreen::PressBack();  // must have no effect during a lesson
  TestGameServer::Pass(1);
  EXPECT_EQ(Lesson::Step(), "Leave");
  screens.Press("ArsenalUI(Clone)/Close");
  Lesson::WaitFor("Map");
  lesson.TapElsewhere(screens, "Lifted/Attack");
  screens.Press("Lifted/Attack");
  Lesson::WaitFor("Region");
  Tap(Lesson::Map().WorldMapObject()->GetRegion(2)->Owner().Position());
  TestGameServer::Pass(2);
  EXPECT_EQ(Lesson::Step(), "Region");
  Tap(Lesson::Map().WorldMapObject()->GetRegion(1)->Owner().Position());
  Lesson::WaitFor("Point");
  Tap(Lesson::Map().CurrentRegion()->RegionMap()->GetPOINode(1)->Owner().FindChild("Touch")->Position());
  BeginFight();
  Lesson::WaitFor("Send");
  EXPECT_TRUE(screens.IsShown("TutorialHand(Clone)"));
  Fight();
  EXPECT_GT(Game().Combat->StarsAwarded, 0);
  TestGameServer::Pass(10);
  EXPECT_EQ(Lesson::Step(), "");
  ReportSteps();
  EXPECT_THAT(DoneOnServer(server), Contains(900));
  EXPECT_EQ(usable(), before);
  for (int taps = 0; !Lesson::Map().MapIsOpen() && taps < 60; ++taps) {
    TestGameServer::Pass(1.5f);
    TapPixel({568, 130});  // continues in the summary and the safes
  }
  Wait([] { return !Lesson::Map().MapIsOpen(); });
  EXPECT_TRUE(InputManager::Get().CanSelectBuildings());
  EXPECT_TRUE(InputManager::Get().CanDragCamera());
}

TEST_F(OneLessonTest, EndsIncompleteAfterLostFight) {
  Tutorials().QueueTutorial(Authored<TutorialSequence>(R"({"m_id": 901, "m_markAsComplete": true, "m_tutorialActions":
      {"m_actions": [{"type": "UnitDeployedAction"}, {"type": "CombatResultListenAction"},
                     {"type": "DisableCombatTimerAction"}]}})"));
  const TestScreen screens = Lesson::Screens();
  screens.Press("Lifted/Attack");
  Wait([] { return Lesson::Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(Lesson::Map().WorldMapObject()->GetRegion(1)->Owner().Position());
  Wait([] { return Lesson::Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  Tap(Lesson::Map().CurrentRegion()->RegionMap()->GetPOINode(1)->Owner().FindChild("Touch")->Position());
  BeginFight();
  TestGameServer::Pass(1);
  EXPECT_TRUE(Tutorials().IsTutorialActive(901));
  EXPECT_GT(Game().Combat->RemainingCombatTicks, 900000);  // the timer is disabled
  screens.Press("Battle/End");
  TestGameServer::Pass(2);
  screens.Press("QorvPlatformMessageBox(Clone)/Go");
  TestGameServer::Pass(10);
  EXPECT_FALSE(Tutorials().ActiveTutorial());
  EXPECT_FALSE(Tutorials().IsTutorialComplete(901));
}

// The player is reloaded because the server refused an action, or after a long pause.
TEST_F(OneLessonTest, RestartsAfterRefusalWithAllControlsUnlocked) {
  const TestScreen screens = Lesson::Screens();
  Lesson lesson;
  screens.Press("Menu/Arsenal");
  Lesson::WaitFor("Look");
  const auto nobody = New<ServerShared::EventParticipant>();
  Authored<SetMapButtonPressedRes>(R"({"m_pressed": true})")->RunResult(*nobody);
  Authored<TurnOffSelectedPanelRes>(R"({"m_turnOff": true})")->RunResult(*nobody);
  server.Disturb({.call = "ProcessBatch", .what = Fault::Refuse, .code = 2, .text = "ActionBatchFail"});
  Tutorials().MarkTutorialComplete(77);
  ReportSteps();
  screens.Press("QorvPlatformMessageBox(Clone)/Go");
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  Lesson::WaitFor("Arsenal");
  EXPECT_FALSE(Lesson::Map().BlockMapInteraction || QorvUICentralizer::Get().TurnOffSelectedPanel);
  EXPECT_FALSE(Tutorials().IsTutorialComplete(77));
  screens.Press("Menu/Arsenal");
  Lesson::WaitFor("Look");
}

TEST(LessonRestartTest, RestartsAfterProgramEnded) {
  const DateTime now = Clock::Utc();
  LocalServer server({.players = {"Trained"}});
  const auto start = [&](TestClock& a_clock) {
    a_clock.SetUtc(now);
    Journey::StartClient();
  };
  InNewProcess([&] {
    TestClock clock;
    start(clock);
    Lesson lesson;
    Lesson::Screens().Press("Menu/Arsenal");
    Lesson::WaitFor("Look");
  });
  TestClock clock;
  start(clock);
  Lesson lesson;
  EXPECT_EQ(Lesson::Step(), "Arsenal");
  Lesson::Screens().Press("Menu/Arsenal");
  Lesson::WaitFor("Look");
}

}  // namespace qorv
