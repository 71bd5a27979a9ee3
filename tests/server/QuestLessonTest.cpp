// A quest that contains a tutorial about fighting, with the real content. The tutorial itself is defined by the test.
#include "client/combat/CitizenRenderBehavior.h"
#include "engine/screen/ScreenRect.h"
#include "engine/sound/SoundMixer.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "tests/tutorial/Authored.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/missions/QuestPanel.h"
#include "ui/missions/QuestPrompt.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {
namespace {

constexpr int32_t c_quest = 101;
constexpr int32_t c_questLesson = 2101;

// If the player returns home before the end, the tutorial starts again the next time.
constexpr const char* c_questSteps = R"({"m_id": 2101, "m_markAsComplete": true, "m_tutorialActions": {
  "m_operator": "FIRST", "m_actions": [
    {"type": "StepSequenceAction", "m_steps": [
      {"m_name": "A gift", "m_stepActions": {"m_actions": [
        {"type": "ResultsAction", "m_results": {"m_results": [
          {"type": "RewardPlayerWithResourceRes", "m_resourceType": "GOLD", "m_amount": 25}]}}]}},
      {"m_name": "Begin", "m_stepActions": {"m_actions": [
        {"type": "PopupAction", "m_popupTID": 7033002, "m_objectToAttachTo": "Scouting/Attack", "m_attachMode": "BOUNDS_CENTER"},
        {"type": "ButtonListenAction", "m_objectNames": ["Scouting/Attack"]}]}},
      {"m_name": "Where", "m_stepActions": {"m_actions": [
        {"type": "AttachPopupToDeploymentZone", "m_popupTID": 7033002},
        {"type": "UnitDeployedAction"}]}},
      {"m_name": "Drag", "m_stepActions": {"m_actions": [
        {"type": "AttachMovingPopupToArmyUnitAction", "m_popupTID": 7033002, "m_citizenID": 3,
         "m_endOnDeploymentZone": true, "m_moveTime": 1, "m_loopType": "RESET"},
        {"type": "UnitDraggedAndDroppedAction", "m_unitID": 3}]}},
      {"m_name": "First shot", "m_stepActions": {"m_actions": [
        {"type": "WaitForUnitSpawnAction", "m_unitID": 1}, {"type": "TowerInUnitAttackRangeAction"}]}},
      {"m_name": "Look", "m_stepActions": {"m_actions": [
        {"type": "StopCombatAction"},
        {"type": "DialogPopupAction", "m_popupTID": 7033001, "m_attachMode": "ALIGN_TOPLEFT", "m_waitForClose": true,
         "m_text": {"m_localizationSection": "Quest", "m_localizationKey": "00101Start"},
         "m_speakerName": {"m_localizationSection": "Quest", "m_localizationKey": "00101Name"}, "m_iconImage": 7100001}]}},
      {"m_name": "A power", "m_stepActions": {"m_actions": [
        {"type": "StopCombatAction"},
        {"type": "AttachPopupToArmyUnitAction", "m_popupTID": 7033002, "m_citizenID": 1, "m_attachMode": "BOUNDS_CENTER"},
        {"type": "TimedDelayAction", "m_timeDuration": 8}]}},
      {"m_name": "Alone", "m_stepActions": {"m_actions": [{"type": "CombatResultListenAction"}]}}]},
    {"type": "RequirementsAction", "m_applyNOT": true, "m_requirements": {"m_requirements": [{"type": "QuestPromptActiveReq"}]}}]}})";

struct QuestLessonTest : Journey {
  QuestLessonTest() : Journey({.content = ContentWith({StrongArmy()})}) { AddLesson(); }

  static void AddLesson() {
    constexpr int32_t c_template = 7039101;
    AddToContent(c_template, Authored<TutorialSequence>(c_questSteps));
    QuestManager::Get().GetQuestTemplate(c_quest)->TutorialSequenceTID = c_template;
  }

  static const CombatManager& Combat() { return *Game().Combat; }
  static bool IsLessonActive() { return TutorialManager::Instance()->IsTutorialActive(c_questLesson); }

  static void AcceptQuest() {
    const QuestPrompt* prompt = nullptr;
    for (const Ref<CitizenInstance>& citizen : Game().PlayerTown->ActiveCitizens()) {
      const auto* view = dynamic_cast<CitizenRenderBehavior*>(citizen->CitizenRenderBehavior());
      if (view && view->IsShowingQuestPrompt()) prompt = view->QuestPrompt();
    }
    ASSERT_TRUE(prompt);
    BringIntoView(prompt->Owner().Position());
    TapPixel(Pixel(prompt->Owner().Position()) + Vector2(0, 20));
    TestGameServer::Pass(1);
    Seen<QuestPanel>().Press("Window/Continue");
    Wait([] { return Combat().CurrentStage != CombatManager::Stage::PreCombat; });
  }
  static Vector2 Middle(const SceneObject& a_object) {
    const auto corners = a_object.Rect()->Corners();
    return ((corners[0] + corners[2]) * 0.5f).XY();
  }
  static TestScreen Unit(int32_t a_unit) {
    for (const Ref<BattleSquadEntry>& entry :
         Seen<CombatHUDUI>().Get<CombatHUDUI>()->GetBattleSquadPanel()->Entries()) {
      if (entry->GetCitizenData()->TemplateID() == a_unit) return TestScreen(entry.Get());
    }
    return TestScreen(static_cast<SceneObject*>(nullptr));
  }
  // Plays until the tutorial has paused the fight.
  static void PlayUntilPaused() {
    BeginFight();
    const Vector3 place = GridData::GridToWorldCoordinatesCentered(-14, 4).ToVector();
    BringIntoView(place);
    Unit(1).Press("Card");
    Tap(place);
    TestGameServer::Pass(3);
    Drag(Middle(*Unit(3).Find("Card")), Pixel(place));
    TestGameServer::Frames([] { return Combat().InCombat() && Combat().UpdateCombatTimer(); });
    TestGameServer::Pass(1);
  }
  // Checks that nothing is paused, hidden or muted any more.
  static void ExpectUsableTown() {
    EXPECT_TRUE(Combat().UpdateCombatTimer() && Combat().UpdateGooBar());
    EXPECT_EQ(SoundMixer::DuckedShare(), 1);
    EXPECT_FALSE(SoundMixer::Paused());
    EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<TutorialDialogPopup>());
    const auto places = [] {
      std::vector<FixedVector3> found;
      for (const Ref<CitizenInstance>& citizen : Game().PlayerTown->ActiveCitizens())
        found.push_back(citizen->Position());
      return found;
    };
    const auto before = places();
    TestGameServer::Frames([&, i = 0]() mutable { return places() == before && ++i < 1000; });
    EXPECT_NE(places(), before) << "the citizens must move";
  }
};

}  // namespace

TEST_F(QuestLessonTest, ExplainsPausedFightAndRewardsIt) {
  AcceptQuest();
  EXPECT_TRUE(IsLessonActive());
  EXPECT_EQ(std::ranges::count(SoundMixer::CallLog(), "play QUEST_Brawler"), 1) << "must be played once";
  PlayUntilPaused();
  EXPECT_TRUE(Combat().InCombat());
  EXPECT_FALSE(Combat().UpdateCombatTimer());
  const int32_t time = Combat().RemainingCombatTicks;
  Seen<TutorialDialogPopup>().Press("Speech");
  TestGameServer::Pass(5);
  EXPECT_EQ(Combat().RemainingCombatTicks, time);
  TestGameServer::Pass(5);
  EXPECT_LT(Combat().RemainingCombatTicks, time);
  Fight(-14, 4);
  EXPECT_GT(Combat().StarsAwarded, 0);
  TestGameServer::Pass(10);
  TapPixel({568, 40});  // outside of the summary, to close it
  Wait([] { return Combat().CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_TRUE(Game().Player->Data->Info->Locksmith->GetSafe(0));
  EXPECT_TRUE(TutorialManager::Instance()->IsTutorialComplete(c_questLesson));
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
  EXPECT_EQ(server.Log("fight rejected"), std::vector<std::string>());
}

TEST_F(QuestLessonTest, RestoresTownAfterLeavingPausedFight) {
  AcceptQuest();
  PlayUntilPaused();
  ASSERT_FALSE(Combat().UpdateCombatTimer());
  Seen<CombatHUDUI>().Press("Battle/End");
  TestGameServer::Pass(2);
  Seen<QorvPlatformMessageBox>().Press("MessageBoxButton_Green");
  TestGameServer::Pass(10);
  TapPixel({568, 40});  // outside of the summary, to close it
  Wait([] { return Combat().CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
  TestGameServer::Pass(3);
  SeenScreen::PressBack();  // closes the tips after a defeat
  ExpectUsableTown();
  EXPECT_FALSE(IsLessonActive());
  EXPECT_FALSE(TutorialManager::Instance()->IsTutorialComplete(c_questLesson));

  AcceptQuest();
  PlayUntilPaused();
  EXPECT_TRUE(Combat().InCombat() && !Combat().UpdateCombatTimer()) << "the fight must be paused";
}

TEST_F(QuestLessonTest, RevertsRefusedRewardAndRestartsLesson) {
  const int32_t gold = Game().Player->GoldBalance();
  server.Disturb({.call = "ProcessBatch", .what = Fault::Code});  // the client repeats this batch later
  server.Disturb({.call = "ProcessBatch", .what = Fault::Refuse, .from = 2, .code = 1, .text = "ActionBatchFail"});
  AcceptQuest();
  EXPECT_TRUE(IsLessonActive());
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 25);
  Wait([] { return !MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>(); });
  Seen<QorvPlatformMessageBox>().Press("Go");
  Wait([] { return Combat().CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(Game().Player->GoldBalance(), gold);
  ExpectUsableTown();

  AcceptQuest();
  EXPECT_TRUE(IsLessonActive());
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(20);
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 25);
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt(), gold + 25);
}

TEST_F(QuestLessonTest, ReturnsHomeIfReloadedDuringPausedFight) {
  AcceptQuest();
  PlayUntilPaused();
  ASSERT_FALSE(Combat().UpdateCombatTimer());
  QorvSimClient& client = QorvSimClient::Get();
  client.ReconnectingPlayer = true;
  client.ReloadPlayerData(false, true, true);
  Wait([&] { return client.ReconnectingPlayer; });
  EXPECT_EQ(Game().CurrentTown, Game().PlayerTown);
  EXPECT_FALSE(IsLessonActive());
  ExpectUsableTown();
  AcceptQuest();
  PlayUntilPaused();
  EXPECT_FALSE(Combat().UpdateCombatTimer());
}

// The program ends while the fight is paused.
TEST(QuestLessonRestartTest, OffersQuestAgainAfterRestart) {
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  const LocalServer server({.content = Journey::ContentWith({Journey::StrongArmy()})});
  InNewProcess([] {
    Journey::StartClient();
    QuestLessonTest::AddLesson();
    QuestLessonTest::AcceptQuest();
    QuestLessonTest::PlayUntilPaused();
    EXPECT_TRUE(QuestLessonTest::IsLessonActive());
    EXPECT_FALSE(QuestLessonTest::Combat().UpdateCombatTimer());
  });
  Journey::StartClient();
  QuestLessonTest::AddLesson();
  QuestLessonTest::ExpectUsableTown();
  QuestLessonTest::AcceptQuest();
  EXPECT_TRUE(QuestLessonTest::IsLessonActive());
  QuestLessonTest::PlayUntilPaused();
  EXPECT_FALSE(QuestLessonTest::Combat().UpdateCombatTimer());
}

}  // namespace qorv
