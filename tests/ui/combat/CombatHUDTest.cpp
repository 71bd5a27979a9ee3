// Tests of CombatHUDUI: scouting, attacking, retreating, deploying units and giving up.
#include "client/sound/AudioManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/sound/SoundMixer.h"
#include "engine/view/Particles.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ports/MessageBoxPort.h"
#include "services/guild/GuildInfo.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/GameDataContainer.h"
#include "storage/LocalData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/support/Authored.h"
#include "tests/ui/combat/TestCombatHud.h"
#include "tutorial/staging/ScreenActions.h"
#include "tutorial/staging/StopCombatAction.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/CombatHUDEnergyBar.h"
#include "ui/combat/CombatTimerUI.h"
#include "ui/flow/OpenScreen.h"
#include "ui/login/VersionCriticalSectionBehaviour.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {
namespace {

using LOCATIONTYPE = Location::LOCATIONTYPE;
using HUDMode = BattleHUD::HUDMode;
constexpr const char* c_declare = "AttackLedger/DeclarePvPAttack";

struct CombatHUDTest : testing::Test {
  TestCombatHud test;
  CombatHUDUI& hud = *test.hud;
  CombatManager& combat = test.Combat();

  // The attack starts after 30 seconds. If that fails, the player retreats after 5 more.
  void ScoutPlayer() {
    test.fight.gameData->m_pvpCombatStartTimer = 30;
    test.Scout(LOCATIONTYPE::PVPTOWNS);
    // Only needed for the second duration.
    SceneObject* town = SceneObject::New("Town");
    town->Add<TownClientManager>()->m_preCombatRetreatTimeoutSeconds = 5;
    hud.StartPreCombatTimer();
    DestroyNow(town);
  }
  // Starts the attack and runs the whole start animation.
  void FightPlayer() {
    ScoutPlayer();
    test.seen.Press("Scouting/Attack");
    TestServer::Answer(c_declare, R"({"IsValid":true})");
    test.Ticks(45);
    ASSERT_TRUE(combat.InCombat());
  }
  void SetClock(int32_t a_seconds) const {
    const double left = combat.CombatTimer->GetRemainingTime().TotalSeconds();
    combat.CombatTimer->Adjust(a_seconds * 30 - static_cast<int32_t>(left * 30));
  }
  std::string LossWhenLeavingBy(const char* a_button) {
    test.seen.Press(a_button);
    test.Frames(20);
    const TestScreen box = test.Box();
    const std::string loss = box.Text("Worth/Number");
    box.Press("Buttons/Stop");
    test.Frames(20);
    return loss;
  }
};

}  // namespace

// --- Scouting ---

TEST_F(CombatHUDTest, RemovesTagsFromNamesOfOtherPlayers) {
  const std::string name = "<size=400>X</size>";
  test.fight.location.Name = name;
  ScoutPlayer();
  EXPECT_EQ(test.seen.Text("Top/Opponent/Name"), EscapeTags(name));
  const auto guild = New<QorvGuildInfo>();
  guild->GuildID = "1";
  guild->Name = name;
  hud.UpdateGuildInfo(guild.Get());
  EXPECT_EQ(test.seen.Text("Top/Opponent/Guild/Name"), EscapeTags(name));
}

TEST_F(CombatHUDTest, ShowsDefaultNameForOwnTownWithoutName) {
  test.fight.location.Name = "";
  test.Scout(LOCATIONTYPE::OWNTOWN);
  EXPECT_EQ(test.seen.Text("Top/Opponent/Name"), "New Town");
}

// The only button of the notice quits the game, which loses the duel.
TEST_F(CombatHUDTest, HoldsBackNoticeOfNewVersion) {
  ScoutPlayer();
  EXPECT_TRUE(hud.Owner().GetInChildren<VersionCriticalSectionBehaviour>());
}

TEST_F(CombatHUDTest, AttacksWhenTheCountdownEnds) {
  ScoutPlayer();
  test.Ticks(899);
  EXPECT_TRUE(hud.TimerUI());
  EXPECT_EQ(hud.Mode(), HUDMode::SCOUTING);
  test.Ticks(1);
  EXPECT_FALSE(hud.TimerUI());
  EXPECT_EQ(hud.Mode(), HUDMode::DEPLOY_AND_COMBAT);
  EXPECT_TRUE(TestServer::Find(c_declare));
}

TEST_F(CombatHUDTest, ClosesPromptWhenTheCountdownEnds) {
  ScoutPlayer();
  const Ref<RMTPurchasePrompt> prompt =
      RMTPurchasePrompt::QueryToPurchaseResources(13, Enums::RTYPE::TP, RMTPurchasePrompt::QueryType::NEED_RESOURCES,
                                                  nullptr, "", {{Enums::RTYPE::GOLD, 340}}, nullptr);
  ASSERT_TRUE(prompt);
  test.Ticks(900);
  EXPECT_FALSE(prompt) << "it would cover the fight";
}

TEST_F(CombatHUDTest, ClosesCrystalWhenTheCountdownEnds) {
  ScoutPlayer();
  const int32_t crystal = IdOfScreen(&QorvUISettings::CrystalInspectionTID);
  ASSERT_TRUE(UIManager::Get().OpenUI(crystal));
  test.Ticks(900);
  test.Frames(20);
  EXPECT_FALSE(UIManager::Get().IsOpen(crystal)) << "the server would reject the fight after an upgrade";
}

// A tutorial step hides the countdown until the clouds have disappeared.
TEST_F(CombatHUDTest, TutorialStepRevealsTheCountdown) {
  ScoutPlayer();
  test.Frames(20);
  const FadeGroup& timer = *hud.TimerUI()->Get<FadeGroup>();
  EXPECT_EQ(timer.Opacity(), 1);
  const auto reveal = Authored<PlayScoutingTimerRevealAction>("{}");
  ASSERT_TRUE(reveal->CanStart());
  reveal->Start();
  test.Frames(20);
  EXPECT_EQ(reveal->CheckResult(nullptr), StatefulAction::Succeeded);
  EXPECT_EQ(timer.Opacity(), 1);
}

TEST_F(CombatHUDTest, RetreatsIfTheArmyStaysExhausted) {
  test.TireArmy(5);
  ScoutPlayer();
  test.Ticks(899);
  EXPECT_FALSE(test.seen.IsShown("Tired/Window"));
  test.Ticks(1);
  EXPECT_EQ(test.seen.Text("Tired/Window/Cleanse/Caption"), "5");
  test.Ticks(149);
  EXPECT_FALSE(combat.RetreatWhileScouting);
  test.Ticks(1);
  EXPECT_TRUE(combat.RetreatWhileScouting);
  EXPECT_EQ(test.flow->CombatLocation().Type, LOCATIONTYPE::NONE);
}

TEST_F(CombatHUDTest, AttacksAfterCleansingTheArmy) {
  PlayerInfoData& player = *test.fight.player->Info;
  player.Army = New<TownArmyList>(TownArmyList::Seats{1});  // no empty slot
  test.TireArmy(5);
  ScoutPlayer();
  test.seen.Press("Scouting/Attack");
  test.Frames(10);
  EXPECT_NE(test.seen.SeenScreen::Press("Tired/Window/Cleanse"), "") << "he cannot pay";
  test.seen.Press("Tired/Window/Close");
  player.IncrementResource(Enums::RTYPE::TP, 7);
  test.seen.Press("Scouting/Attack");
  test.Frames(10);
  test.seen.Press("Tired/Window/Cleanse");
  EXPECT_FALSE(test.seen.IsShown("Tired/Window"));
  TestServer::Answer("PlayerDataStore/ClearGroupExhaustion", R"({"CurrencySpent":5,"ExhaustionID":3})");
  test.Frames(20);
  EXPECT_EQ(player.TP(), 2);
  EXPECT_FALSE(test.seen.IsShown("Card/Tired"));
  test.seen.Press("Scouting/Attack");
  EXPECT_TRUE(TestServer::Find(c_declare));
}

TEST_F(CombatHUDTest, UnitsRecoverDuringScouting) {
  PlayerInfoData& player = *test.fight.player->Info;
  player.Army = New<TownArmyList>(TownArmyList::Seats{1});  // no empty slot
  player.IncrementResource(Enums::RTYPE::TP, 7);
  test.TireArmy(5);
  ScoutPlayer();
  test.seen.Press("Scouting/Attack");
  test.Frames(20);
  EXPECT_TRUE(test.seen.IsShown("Card/Tired"));
  test.fight.player->PlayerExhaustionData->ClearAllExhaustion(3);  // same effect as the daily reset
  test.Frames(60);
  EXPECT_FALSE(test.seen.IsShown("Card/Tired"));
  test.seen.Press("Tired/Window/Cleanse");
  EXPECT_FALSE(TestServer::Find("PlayerDataStore/ClearGroupExhaustion"));
  test.seen.Press("Scouting/Attack");
  EXPECT_TRUE(TestServer::Find(c_declare));
}

// A reload of the player's data hides the HUD while the window is open.
TEST_F(CombatHUDTest, ClosesWindowBeforeNextFight) {
  test.TireArmy(5);
  ScoutPlayer();
  test.seen.Press("Scouting/Attack");
  test.Frames(10);
  EXPECT_TRUE(test.seen.IsShown("Tired/Window"));
  hud.ShowClickAllBlocker();
  test.flow->HideCombatHUD();
  ScoutPlayer();
  EXPECT_FALSE(test.seen.IsShown("Tired/Window"));
  test.seen.Press("Scouting/Attack");
}

TEST_F(CombatHUDTest, ReportsEmptySlotsInsteadOfExhaustedUnits) {
  test.fight.player->Info->Army = New<TownArmyList>(TownArmyList::Seats{0});
  test.TireArmy(5);
  ScoutPlayer();
  test.seen.Press("Scouting/Attack");
  test.Frames(10);
  EXPECT_FALSE(test.seen.IsShown("Tired/Window"));
  EXPECT_EQ(test.Box().Text("Message"), "A place in your army is free. Take another fighter along.");
}

TEST_F(CombatHUDTest, LeavesIfTheServerRefusesTheAttack) {
  const auto pending = New<BattleRecordPvP>();
  test.client->LocalDataContainer = New<LocalData>();
  test.client->LocalDataContainer->SetLastActivePvPBattle(pending);
  ScoutPlayer();
  test.seen.Press("Scouting/Attack");
  test.Ticks(40);  // the start animation is over
  const std::string waiting = test.Box().Text("Message");
  test.Frames(39);
  EXPECT_EQ(test.Box().Text("Message"), waiting);
  TestServer::Answer(c_declare, R"({"IsValid":false})");
  test.Frames(20);
  EXPECT_EQ(test.Box().Text("Title"), "No attack");
  EXPECT_EQ(test.Box().Text("Message"), "The referee could not start this duel: it counts as lost.");
  EXPECT_FALSE(combat.InCombat());
  test.Box().Press("Buttons/Go");
  test.Frames(1);
  EXPECT_EQ(test.flow->CombatLocation().Type, LOCATIONTYPE::NONE);
  const auto record = TestPlayer::Sent<BattleRecordPvP>("AttackLedger/RegisterPvPBattle");
  ASSERT_TRUE(record);
  EXPECT_FALSE(record->m_guid.empty());
}

TEST_F(CombatHUDTest, LeavingScoutingClosesTheWaitingBox) {
  ScoutPlayer();
  test.seen.Press("Scouting/Attack");
  test.Ticks(40);
  const Ref<QorvPlatformMessageBox> waiting(test.Box().Get<QorvPlatformMessageBox>());
  ASSERT_TRUE(waiting && waiting->Running());
  test.flow->ExitWhileInScouting();
  test.Frames(20);
  EXPECT_FALSE(waiting && waiting->Running());
}

// --- Fight ---

// Message boxes are reused: the box that asked for a confirmation may display another question later.
TEST_F(CombatHUDTest, EndOfTheFightKeepsUnrelatedMessageBoxes) {
  FightPlayer();
  test.seen.Press("Battle/End");
  test.Frames(20);
  const Ref<SceneObject> asked(&test.Box().Get<QorvPlatformMessageBox>()->Owner());
  test.Box().Press("Close");
  test.Frames(20);
  ASSERT_FALSE(asked->Active());
  MessageBoxPort::Box question;
  question.text = New<LocalizationText>("Server", "ServerErrorBody");
  question.hasCloseButton = false;
  MessageBoxPort::Get().QorvOK(std::move(question));
  ASSERT_TRUE(asked->Active());
  test.Frames(20);
  combat.SetStage(CombatManager::Stage::PostCombat);
  test.Frames(20);
  hud.Owner().SetActive(false);
  test.Frames(20);
  EXPECT_TRUE(asked->Active());
}

TEST_F(CombatHUDTest, HidesControlsAfterGivingUp) {
  FightPlayer();
  EXPECT_TRUE(test.seen.IsShown("Clock/Time"));
  test.seen.Press("Battle/End");
  test.Frames(20);
  test.Box().Press("Buttons/Go");
  test.Ticks(15);
  ASSERT_EQ(combat.CurrentStage, CombatManager::Stage::PostCombat);
  EXPECT_FALSE(test.seen.IsShown("Clock/Time"));
  EXPECT_EQ(hud.Mode(), HUDMode::COMBAT_END);
}

TEST_F(CombatHUDTest, DeployingAUnitCostsEnergyAndIsRecorded) {
  test.fight.soldier.DeploymentCost = 3;
  test.Scout(LOCATIONTYPE::SUPPLYRUN);
  test.seen.Press("Scouting/Attack");
  TestServer::Answer("AttackLedger/DeclarePvEAttack", R"({"IsValid":true})");
  test.Ticks(45);
  combat.Goo = FixedValue(3.5f);
  test.Select(0);
  const FixedVector3 place(100, 0, 50);
  EXPECT_TRUE(hud.PlayerRequestedAnArmyPlacement(place));
  EXPECT_EQ(combat.Goo, FixedValue(0.5f));
  const auto& records = test.fight.game->Input->Recording()->m_deployRecords;
  ASSERT_EQ(records.size(), 1u);
  EXPECT_EQ(records[0]->m_position, place);
  EXPECT_EQ(records[0]->m_townID, 256);

  hud.SetRemainingDeployEnergy(combat.Goo, true, false);
  EXPECT_EQ(test.seen.Text("Energy/Number"), "0");
  EXPECT_EQ(hud.EnergyBar()->Segments()[0]->Level(), 0.5f);
  EXPECT_LE(hud.EnergyBar()->Segments()[1]->Level(), 0);

  EXPECT_FALSE(hud.PlayerRequestedAnArmyPlacement(place));
  EXPECT_EQ(records.size(), 1u);
  const TestScreen refusal(MainUICanvas::Instance()->Owner().GetInChildren<HUDFloatyTxt>());
  EXPECT_EQ(refusal.Text("Text"), test.client->LocSettings()->CombatNotEnoughGoo()->Text());
}

TEST_F(CombatHUDTest, ShowsQuestDialogInUpperLeftCorner) {
  test.Scout(LOCATIONTYPE::QUEST);
  const auto quest = New<QuestTemplate>();
  quest->TutorialText = New<LocalizationText>("Quest", "00101Start");
  test.flow->OpenQuestTutorialDialog(quest.Get());
  const TestScreen dialog(test.Shown<TutorialDialogPopup>());
  ASSERT_TRUE(dialog.IsOpen());
  for (const auto& [width, height] : {std::pair(1136, 640), {1080, 2340}, {1136, 640}}) {
    Display::SetSize(width, height);
    test.Frames(30);
    const auto portrait = dialog.Find("Character")->Rect()->Corners();
    const auto speech = dialog.Find("Speech")->Rect()->Corners();
    EXPECT_GT(portrait[0].x, 0) << width;
    EXPECT_LT(speech[2].x, width) << width;
    EXPECT_LT(portrait[2].y, height) << width;
    EXPECT_GT(portrait[0].y, height * (height > width ? 0.66f : 0.25f)) << width;
  }
}

TEST_F(CombatHUDTest, ConfirmationReplacesFloatingMessages) {
  using enum HUDFloatyTxt::MsgType;
  FightPlayer();
  for (const auto type :
       {GENERIC_LIMITER, COMBAT_INVALID_UNIT_PLACEMENT, COMBAT_ABILITY_NEEDS_UNIT, COMBAT_ABILITY_ON_COOLDOWN}) {
    HUDFloatyTxt::EmitCenteredFloatyText(test.client->LocSettings()->CombatNotEnoughGoo(), 2, type);
  }
  EXPECT_EQ(Scenes::All<HUDFloatyTxt>().size(), 4U);
  test.seen.Press("Battle/End");
  EXPECT_TRUE(test.Box().IsOpen());
  EXPECT_TRUE(Scenes::All<HUDFloatyTxt>().empty());
}

TEST_F(CombatHUDTest, UpdatesEnergyWhileTutorialPausesTheFight) {
  test.fight.soldier.DeploymentCost = 3;
  FightPlayer();
  combat.Goo = FixedValue(8);
  test.Ticks(1);
  const auto pause = New<StopCombatAction>();
  pause->Start();
  test.Select(0);
  EXPECT_TRUE(hud.PlayerRequestedAnArmyPlacement({100, 0, 50}));
  test.Ticks(2);
  EXPECT_EQ(test.seen.Text("Energy/Number"), "5");
  pause->CleanUp();
  test.Ticks(60);
}

TEST_F(CombatHUDTest, AnimatesTheStartingEnergy) {
  test.Scout(LOCATIONTYPE::SUPPLYRUN);
  hud.EnergyBar()->InitEnergyValue(8, 0);
  EXPECT_EQ(test.seen.Text("Energy/Number"), "5");
  test.Frames(30);
  EXPECT_EQ(hud.EnergyBar()->GetEnergyValue(), 8);  // reading the value ends the animation
  EXPECT_EQ(test.seen.Text("Energy/Number"), "8");
  test.Frames(1);
  EXPECT_EQ(test.seen.Text("Energy/Number"), "8");
}

TEST_F(CombatHUDTest, ClockWarnsInTheLastTenSeconds) {
  FightPlayer();
  SetClock(11);
  test.Ticks(15);
  EXPECT_FALSE(test.seen.IsShown("Clock/Warning"));
  test.Ticks(30);
  EXPECT_TRUE(test.seen.IsShown("Clock/Warning"));
  SetClock(25);  // as if a star building had been destroyed
  test.Ticks(1);
  EXPECT_FALSE(test.seen.IsShown("Clock/Warning"));
}

// The first fight of a new player has no time limit. The next one begins with the time that was last displayed.
TEST_F(CombatHUDTest, DisplaysSameTimeAgainAfterHidingIt) {
  ScoutPlayer();
  const std::string time = test.seen.Text("Clock/Time");
  EXPECT_FALSE(time.empty());
  hud.SetInfiniteTime();
  EXPECT_EQ(test.seen.Text("Clock/Time"), "");
  hud.TurnOnTimer();
  hud.SetTimer(false);
  EXPECT_EQ(test.seen.Text("Clock/Time"), time);
}

TEST_F(CombatHUDTest, WarningStopsWithTheClock) {
  AudioManager::Get();
  FightPlayer();
  combat.MinVictoryStars = 2;
  SetClock(9);
  test.Frames(2);
  EXPECT_TRUE(test.seen.IsShown("Clock/Warning"));
  EXPECT_TRUE(SoundMixer::IsPlaying("COMBAT_Hurry"));

  hud.PlayPaused();
  test.Frames(2);
  EXPECT_FALSE(SoundMixer::IsPlaying("COMBAT_Hurry"));
  hud.PlayPaused();
  test.Frames(2);
  EXPECT_TRUE(SoundMixer::IsPlaying("COMBAT_Hurry"));

  combat.SetStage(CombatManager::Stage::PostCombat);
  hud.HandleCombatEnding();
  test.Frames(2);
  EXPECT_FALSE(test.seen.IsShown("Clock/Warning"));
  EXPECT_FALSE(SoundMixer::IsPlaying("COMBAT_Hurry"));
}

TEST_F(CombatHUDTest, WarningIsSilentIfTheDuelIsWon) {
  AudioManager::Get();
  FightPlayer();
  combat.MinVictoryStars = combat.StarsAwarded = 2;
  SetClock(9);
  test.Frames(2);
  EXPECT_TRUE(test.seen.IsShown("Clock/Warning"));
  EXPECT_FALSE(SoundMixer::IsPlaying("COMBAT_Hurry"));
}

TEST_F(CombatHUDTest, ConfirmationShowsTheLossOfTrophies) {
  combat.MatchData = New<MatchMakingData>();
  combat.MatchData->m_potentialLoss = {-20, -10};
  test.fight.player->PvP->SetCurrentBandID(3);
  ScoutPlayer();
  EXPECT_EQ(LossWhenLeavingBy("Scouting/Retreat"), "<color=#EC5247>-1,020</color>");
  test.seen.Press("Scouting/Attack");
  TestServer::Answer(c_declare, R"({"IsValid":true})");
  test.Ticks(45);
  combat.StarsAwarded = 1;
  EXPECT_EQ(LossWhenLeavingBy("Battle/End"), "<color=#EC5247>-1,010</color>");
  combat.StarsAwarded = 2;
  EXPECT_EQ(LossWhenLeavingBy("Battle/End"), "");
}

// --- Replays ---

TEST_F(CombatHUDTest, StartsReplaysAutomatically) {
  test.Scout(LOCATIONTYPE::REPLAY);
  test.Ticks(28);
  EXPECT_EQ(hud.Mode(), HUDMode::SCOUTING);
  test.Ticks(3);
  EXPECT_EQ(hud.Mode(), HUDMode::DEPLOY_AND_COMBAT);
  EXPECT_EQ(hud.EnergyBar()->GetEnergyValue(), 8);
}

// The end of a replay already leads the player home.
TEST_F(CombatHUDTest, IgnoresLeavingAfterTheEndOfAReplay) {
  test.Scout(LOCATIONTYPE::REPLAY);
  test.Ticks(31);
  combat.SetStage(CombatManager::Stage::PostCombat);
  int32_t& rate = test.fight.game->Logic->FrameRateMultiplier;
  rate = 4;
  hud.ConcedeCombat(true);
  EXPECT_EQ(rate, 4);  // leaving would reset the speed
}

TEST_F(CombatHUDTest, PausedReplaysContinueAtTheSameSpeed) {
  test.Scout(LOCATIONTYPE::REPLAY);
  const Ref<SceneObject> units = SceneObject::New("Units");
  const Ref<Animator> animator = units->Add<Animator>();
  const Ref<Particles> burst = units->Add<Particles>();
  const Ref<Particles> smoke = units->Add<Particles>();
  burst->looping = false;
  smoke->looping = true;
  TownClientManager::UnitContainer = units;
  int32_t& rate = test.fight.game->Logic->FrameRateMultiplier;

  hud.SetReplayControlVisibility(true);
  hud.PlayX2();
  hud.PlayPaused();
  EXPECT_EQ(rate, 0);
  hud.PlayX4();
  EXPECT_EQ(rate, 2);
  hud.PlayX4();
  EXPECT_EQ(rate, 4);
  EXPECT_EQ(animator->speed, 4);
  EXPECT_EQ(burst->speed, 4);
  EXPECT_EQ(smoke->speed, 1);
  rate = 1;  // as at the end of a fight
  combat.OnStartCombatComplete.Raise();
  EXPECT_EQ(animator->speed, 1);
  TownClientManager::UnitContainer = nullptr;
}

}  // namespace qorv
