#include <gmock/gmock.h>

#include "client/sound/AudioManager.h"
#include "client/start/QorvSimClient.h"
#include "client/world/InWorld_POIName.h"
#include "driver/game/TestFingers.h"
#include "engine/animation/Animator.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocalizationText.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/PvPData.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/missions/TestMissions.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankRewardsRankEntry.h"
#include "ui/ranks/RankSettings.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

constexpr int32_t c_rareCrate = 22;
constexpr int32_t c_epicCrate = 23;
constexpr int32_t c_meteor = 31;
constexpr int32_t c_pointID = 4711;

// A crate whose rewards have been rolled, starting with a_gold gold.
Ref<CrateReward> Crate(int32_t a_id, int32_t a_gold, const std::vector<Ref<LootTableReward>>& a_others = {}) {
  const auto crate = New<CrateReward>(a_id);
  const Value content(New<CrateData>(*SafeManager::Find(a_id), 1));
  CrateReward::StaticType().FindField("m_crate")->Set(crate.Get(), content);
  crate->RolledRewards = New<LootTableRewards>();
  crate->RolledRewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, a_gold)};
  for (const Ref<LootTableReward>& other : a_others) crate->RolledRewards->Rewards.push_back(other);
  return crate;
}

struct CombatSummaryTest : testing::Test {
  TestGame game{"Trained"};
  QorvUICentralizer* flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();
  CombatCompletionState state;
  Ref<PvPData> oldRank;
  Ref<BattleResultPvP> result;

  CombatSummaryTest() {
    state.Win = true;
    state.StarCount = 3;
    state.Rewards = New<LootTableRewards>();
  }
  // Removes a part of the screen that requires further settings.
  template <class Part>
  static void Leave(CombatSummaryUI& a_summary, const char* a_field) {
    CombatSummaryUI::StaticType().FindField(a_field)->Set(&a_summary, Value(Ref<Part>()));
  }
  void Fought(Location::LOCATIONTYPE a_type) const {
    Location location;
    location.Type = a_type;
    location.POITemplateId = c_pointID;
    game.Game().Combat->SetLocation(location);
  }
  TestScreen Show(CombatMode a_mode) {
    TestScreen screen = game.Open("CombatSummaryUI");
    auto* summary = screen.Get<CombatSummaryUI>();
    Leave<RankIconPanel>(*summary, "m_rankIconView");
    Leave<RankRewardsRankEntry>(*summary, "m_rankUnits");
    summary->InitDisplay(state, a_mode, game.Game().Player->Army(), oldRank.Get(), result.Get());
    game.Settle();
    return screen;
  }
};

TEST_F(CombatSummaryTest, PassesGoldOfSupplyRunsToTheMap) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  state.Rewards->Rewards = {Crate(c_rareCrate, 500), Crate(c_rareCrate, 100)};
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  EXPECT_EQ(summary.Text("Rewards/Gold/Amount"), "+600");

  summary.Press("BG");
  TestClock::Frames(2);
  EXPECT_TRUE(LoadingScreen::IsShown());
  game.Settle();
  EXPECT_FALSE(summary.Top());
  EXPECT_EQ(InWorld_POIName::m_idOfPoiWResourcesToGain, c_pointID);
  EXPECT_EQ(InWorld_POIName::m_amountOfPoiGold, 600);
}

TEST_F(CombatSummaryTest, ShowsTimeLeftOnlyIfFightHadClock) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  EXPECT_TRUE(Show(CombatMode::SUPPLYRUN).Find("Results/Time")->Active());
  game.Game().Combat->RemainingCombatTicks = 999999;  // set by DisableCombatTimerAction
  EXPECT_FALSE(Show(CombatMode::SUPPLYRUN).Find("Results/Time")->Active());
}

TEST_F(CombatSummaryTest, ClosesOnceAfterTwoTaps) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  game.Game().Combat->SetStage(CombatManager::Stage::OutOfCombat);
  int closed = 0;
  QorvUICentralizer::OnWonLostDisplaysClosed.Add(flow, [&] { ++closed; });
  summary.Press("BG");
  TestFingers::TapPixel({568, 40});
  game.Settle();
  EXPECT_EQ(closed, 1);
}

TEST_F(CombatSummaryTest, ClosingFadesOutTheTune) {
  AudioManager::Get();
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  ASSERT_TRUE(SoundMixer::IsPlaying("COMBAT_Won"));
  summary.Press("BG");
  TestClock::Frames(75, 1.0f / 60);
  EXPECT_FALSE(summary.Top());
  EXPECT_FALSE(SoundMixer::IsPlaying("COMBAT_Won"));
}

TEST_F(CombatSummaryTest, OpensOtherRewardsAsTheRarestCrate) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  const Ref<LootTableReward> token = New<ResourceReward>(Enums::RTYPE::DUST, 1);
  state.Rewards->Rewards = {Crate(c_rareCrate, 500), Crate(c_epicCrate, 100, {token})};
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  EXPECT_EQ(summary.Text("Rewards/Gold/Amount"), "+600");
  summary.Press("BG");
  game.Settle();
  EXPECT_FALSE(summary.IsShown("View"));
}

TEST_F(CombatSummaryTest, PlacesASingleMeteorInTheMiddle) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  const Ref<LootTableReward> dust = New<ResourceReward>(Enums::RTYPE::DUST, 1);
  state.Rewards->Rewards = {Crate(c_meteor, 100, {dust})};
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  for (const char* place : {"A", "B", "C", "D"}) {
    EXPECT_EQ(summary.IsShown(std::string("Meteors/") + place), *place == 'C') << place;
  }
  flow->KillSafeView();  // as if the screen for opening meteors could not be created
  summary.Press("BG");
  game.Settle();
  EXPECT_FALSE(summary.Top());
}

// The player may be reloaded while he looks at his crystals.
TEST_F(CombatSummaryTest, ClosesOpenedMeteorWithSummary) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  state.Rewards->Rewards = {Crate(c_meteor, 100, {New<ResourceReward>(Enums::RTYPE::DUST, 1)})};
  flow->ShowCombatSummary(state, CombatMode::SUPPLYRUN, game.Game().Player->Army());
  game.Settle();
  TestScreen(flow->CombatSummary()).Press("BG");
  game.Settle();
  const Ref<OpenMeteorUI> meteor = flow->OpenMeteor();
  ASSERT_TRUE(meteor && meteor->Owner().Shown());
  flow->HideCombatSummary();
  game.Settle();
  EXPECT_FALSE(meteor);
}

TEST_F(CombatSummaryTest, CountsSafesThatAreAddedLater) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  state.Rewards->Rewards = {Crate(c_rareCrate, 500, {New<ResourceReward>(Enums::RTYPE::DUST, 1)})};
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  const auto more = New<LootTableRewards>();
  more->Rewards = {New<SafeReward>(12)};
  summary.Get<CombatSummaryUI>()->AddToRewards(more.Get());
  EXPECT_EQ(summary.Text("Rewards/Safe/Name"), "2 prizes");
}

TEST_F(CombatSummaryTest, ShowsNoEmptyRewardWhileRolling) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  const Ref<CrateReward> crate = Crate(c_meteor, 100);
  crate->RolledRewards = nullptr;
  state.Rewards->Rewards = {crate};
  EXPECT_FALSE(Show(CombatMode::SUPPLYRUN).IsShown("Rewards/Nothing"));
}

TEST_F(CombatSummaryTest, OpensLateRewardsAfterLeaving) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  TestMissions::HoldBackActions();
  const Ref<CrateReward> crate = Crate(c_rareCrate, 100, {New<ResourceReward>(Enums::RTYPE::DUST, 1)});
  const Ref<LootTableRewards> rolled = std::exchange(crate->RolledRewards, nullptr);
  state.Rewards->Rewards = {crate};
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  summary.Press("BG");
  game.Settle();
  ASSERT_FALSE(summary.Top());
  game.Game().Combat->CurrentStage = CombatManager::Stage::OutOfCombat;
  LoadingScreen::Hide();
  const std::vector<Ref<SafeLootRoll>> rolls = TestMissions::Sent<SafeLootRoll>();
  ASSERT_EQ(rolls.size(), 1u);
  rolls[0]->OnActionProcessed(*rolls[0], Value(rolled));
  game.Settle();
  EXPECT_TRUE(SafeOpenUI::IsOpen());
}

TEST_F(CombatSummaryTest, RankUpShowsNewUnitsAndThenRewards) {
  Fought(Location::LOCATIONTYPE::PVPTOWNS);
  QorvSimClient::StaticType().FindField("m_rankSettings")->Set(&game.Client(), Value(New<RankSettings>()));
  oldRank = New<PvPData>();
  oldRank->SetCurrentBandID(2);
  result = New<BattleResultPvP>();
  result->m_newRankData = New<PvPData>();
  result->m_newRankData->SetCurrentBandID(3);
  result->m_bandChanged = true;
  result->m_attackerVPChange = 1;
  result->m_attackerELOChange = 25;
  result->m_rewards = state.Rewards;
  state.Rewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, 600), New<SafeReward>(12)};
  AudioManager::Get();
  const TestScreen summary = Show(CombatMode::PVP_ATTACKER);
  EXPECT_EQ(summary.Text("Rating/Change"), "+1,025");
  EXPECT_THAT(SoundMixer::CallLog(), testing::Contains("play TOWN_Cheer"));
  const Animator* rank = summary.Find("Rank")->Get<Animator>();
  const Animator* rewards = summary.Find("Rewards")->Get<Animator>();
  EXPECT_TRUE(rank->State().Is("Shown"));

  summary.Press("BG");
  game.Settle();
  EXPECT_TRUE(rank->State().Is("NewUnits"));
  EXPECT_TRUE(rewards->State().Is("Hidden"));
  summary.Press("BG");
  game.Settle();
  EXPECT_TRUE(rank->State().Is("Gone"));
  EXPECT_TRUE(rewards->State().Is("SafeAndGold"));
  EXPECT_EQ(summary.Text("Rewards/Gold/Amount"), "+600");
  summary.Press("BG");  // the safe is already at the locksmith
  game.Settle();
  EXPECT_FALSE(summary.Top());
}

TEST_F(CombatSummaryTest, ExplainsMissingSafeAtHighestRank) {
  Fought(Location::LOCATIONTYPE::PVPTOWNS);
  QorvSimClient::StaticType().FindField("m_rankSettings")->Set(&game.Client(), Value(New<RankSettings>()));
  oldRank = New<PvPData>();
  result = New<BattleResultPvP>();
  result->m_newRankData = New<PvPData>();
  result->m_attackerVPChange = 0;
  result->m_rewards = state.Rewards;
  state.Rewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, 1000), New<SafeReward>(12)};
  state.LocksmithFull = true;
  const TestScreen summary = Show(CombatMode::PVP_ATTACKER);
  EXPECT_TRUE(summary.Find("Rewards")->Get<Animator>()->State().Is("Full"));
  EXPECT_THAT(summary.Text("Rewards/Nothing"), testing::HasSubstr("1,000"));
}

TEST_F(CombatSummaryTest, SkipsTheRewardPageWithoutRewards) {
  Fought(Location::LOCATIONTYPE::PVPTOWNS);
  QorvSimClient::StaticType().FindField("m_rankSettings")->Set(&game.Client(), Value(New<RankSettings>()));
  state.Win = false;
  oldRank = New<PvPData>();
  result = New<BattleResultPvP>();
  result->m_newRankData = New<PvPData>();
  result->m_attackerVPChange = -1;
  result->m_rewards = state.Rewards;  // the server sends an empty list
  const TestScreen summary = Show(CombatMode::PVP_ATTACKER);
  summary.Press("BG");
  game.Settle();
  EXPECT_FALSE(summary.Top());
}

TEST_F(CombatSummaryTest, CountsSafesAndReportsLostOnes) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  const Locksmith& locksmith = *game.Player().Info->Locksmith;
  GameEventParticipant event(&game.Game());
  while (locksmith.SafeCount() < locksmith.MaxCapacity() - 1) New<SafeReward>(12)->Grant(event);
  state.Rewards->Rewards = {New<SafeReward>(11), New<SafeReward>(12)};
  for (const Ref<LootTableReward>& reward : state.Rewards->Rewards) reward->Grant(event);
  EXPECT_EQ(Show(CombatMode::SUPPLYRUN).Text("Rewards/Safe/Name"), "2 prizes");
  EXPECT_TRUE(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>());
}

TEST_F(CombatSummaryTest, OffersARetryAfterADefeat) {
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  state.Win = false;
  state.StarCount = 0;
  const TestScreen summary = Show(CombatMode::SUPPLYRUN);
  EXPECT_TRUE(summary.IsShown("Buttons/Retry"));
  EXPECT_TRUE(summary.IsShown("Defeat"));
  EXPECT_FALSE(summary.IsShown("Victory"));
  EXPECT_NE(summary.Text("Rewards/Nothing"), "");
  summary.Press("Buttons/Leave");
  game.Settle();
  EXPECT_FALSE(summary.Top());
}

}  // namespace
}  // namespace qorv
