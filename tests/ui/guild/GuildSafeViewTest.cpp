#include "engine/screen/Picture.h"
#include "foundation/time/Clock.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/RewardActions.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/PlayerGuildData.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "tests/ui/missions/TestMissions.h"
#include "ui/guild/GuildSafeView.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct GuildSafeViewTest : TestGuildScreens {
  GuildSafeViewTest() {
    auto& tiers = GuildSafeManager::Get().Manifest->GuildSafes;
    const int32_t needed[] = {10, 25, 50};
    tiers.resize(std::size(needed));
    for (size_t i = 0; i < tiers.size(); ++i) tiers[i]->m_breakpoint = needed[i];
  }
  TestScreen Open(const Ref<GuildSafe>& a_safe) {
    SetGuild(Guild("Oaks", 1), {Member("me", 0, 3, 1200)}, a_safe);
    const TestScreen screen = game.Open("GuildSafeView");
    screen.Get<GuildSafeView>()->ShowPopup(true);
    game.Settle();
    return screen;
  }
};

}  // namespace

TEST_F(GuildSafeViewTest, AnimatesTierAndProgressTogether) {
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Wednesday);
  safe->AddStars(26, "me");
  const TestScreen screen = Open(safe);
  auto& view = *screen.Get<GuildSafeView>();
  const auto tier = [&] { return screen.Text("Tier") + ", " + screen.Text("Stars"); };
  EXPECT_EQ(tier(), "2 / 3, 26 / 50");
  view.InitForProgressAnimation(3);
  EXPECT_EQ(tier(), "1 / 3, 23 / 25");
  view.AnimateStarImpact();
  view.AnimateStarImpact();
  EXPECT_EQ(tier(), "2 / 3, 25 / 50");
  view.AnimateStarImpact();
  EXPECT_EQ(tier(), "2 / 3, 26 / 50");

  view.InitForProgressAnimation(3);
  bool isDone = false;
  view.del_ProgressAnimationComplete = [&] { isDone = true; };
  view.AnimateContributionProgress();
  TestClock::Frames(12);
  EXPECT_TRUE(isDone);
  EXPECT_EQ(tier(), "2 / 3, 26 / 50");
  screen.Press("Window/Close");
  TestClock::Frames(12);
  EXPECT_FALSE(screen.IsOpen());
}

// The view closes if the player is removed from the guild.
TEST_F(GuildSafeViewTest, ShowsRewardsAfterViewHasClosed) {
  SetGuild(Guild("Oaks", 1), {Member("me", 0, 3, 1200)});
  Guilds().GuildSafeInfo()->PlayerSafe =
      New<PlayerGuildSafe>(1, *SafeManager::Find(12), 3, TimeUtility::Server(), TimeSpan::FromDays(1));
  const TestScreen screen = game.Open("GuildSafeView");
  screen.Get<GuildSafeView>()->OnCollectSafeClicked();
  screen.Get<GuildSafeView>()->OnCloseGuildSafeInfoPopupClicked();
  TestClock::Frames(12);
  EXPECT_FALSE(screen.IsOpen());
  const std::vector<Ref<SafeLootRoll>> rolls = TestMissions::Sent<SafeLootRoll>();
  ASSERT_EQ(rolls.size(), 1U);
  rolls[0]->OnActionProcessed(*rolls[0], Value(TestMissions::Rewards({New<ResourceReward>(Enums::RTYPE::GOLD, 5)})));
  EXPECT_TRUE(SafeOpenUI::IsOpen());
}

TEST_F(GuildSafeViewTest, ShowsNoSampleTextsBeforeSafeIsLoaded) {
  const TestScreen screen = Open(nullptr);
  for (const char* label : {"Safe/Name", "Running/Clock", "Now/Contents/Gold", "Next/Contents/Gold"}) {
    EXPECT_TRUE(screen.Find(label)) << label;
    EXPECT_EQ(screen.Text(label), "") << label;
  }
}

TEST_F(GuildSafeViewTest, ShowsNoTokensForCrystals) {
  constexpr int32_t c_withTokens = 52, c_withRareCrystal = 32;
  const TestScreen screen = Open(nullptr);
  const TestScreen details(screen.Find("Now"));
  for (const int32_t id : {c_withTokens, c_withRareCrystal}) {
    SafeTemplate& safe = *SafeManager::Find(id);
    details.Get<GuildSafeView>()->SetupInfoPanel(&safe, SafeContents::AmountsOf(safe));
    EXPECT_TRUE(details.IsShown("Contents/Gold")) << id;
    EXPECT_EQ(details.IsShown("Contents/Tokens"), id == c_withTokens);
    EXPECT_EQ(details.IsShown("Certain"), id == c_withTokens);
  }
}

TEST_F(GuildSafeViewTest, OpensNoSafeThatHasExpiredMeanwhile) {
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Wednesday);
  const TestScreen screen = Open(safe);
  const auto own = New<PlayerGuildSafe>(1, *safe->GetFirstTierGuildSafeTemplate(), 1, TimeUtility::Server(),
                                        TimeSpan::FromSeconds(10));
  Guilds().GuildSafeInfo()->PlayerSafe = own;
  QorvGuildManager::OnGuildSafeUpdated.Raise();
  game.Settle();
  VTSServerTimeResponse later;
  later.UTCNow = TimeUtility::Server() + TimeSpan::FromSeconds(11);
  VTSServerTime::Get().HandleResponse(&later);
  screen.Press("Collect");
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  EXPECT_TRUE(screen.IsShown("Running"));
}

// Also without a view: the list of events shows the remaining time, too.
TEST_F(GuildSafeViewTest, RequestsResultWhenEventEnds) {
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Wednesday);
  SetGuild(Guild("Oaks", 1), {Member("me", 0, 3, 1200)}, safe);
  bool isUpdated = false;
  const EventToken token = QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [&] { isUpdated = true; });
  VTSServerTimeResponse later;
  later.UTCNow = safe->EndTime() + TimeSpan::FromSeconds(1);
  VTSServerTime::Get().HandleResponse(&later);
  const double end = Clock::Real() + 10;
  TestGameServer::Frames([&] { return !isUpdated && Clock::Real() < end; });
  EXPECT_TRUE(isUpdated);
  QorvGuildManager::OnGuildInfoRetrieved.Remove(token);
}

TEST_F(GuildSafeViewTest, ExcludedPlayerWaitsForNextWeek) {
  game.clock.SetUtc(DateTime(2020, 1, 13, DateTimeKind::Utc));  // a Monday
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Monday);
  safe->ExcludePlayer("me");
  game.clock.SetUtc(DateTime(2020, 1, 16, DateTimeKind::Utc));
  const TestScreen screen = Open(safe);
  EXPECT_TRUE(screen.IsShown("Waiting"));
  EXPECT_FALSE(screen.IsShown("Running"));
  EXPECT_THAT(screen.Text("Excluded"), testing::HasSubstr("Monday"));
  EXPECT_EQ(GuildSafeView::DisplayedTimeRemaining(*safe).Days(), 4) << safe->TimeRemaining().TotalDays();
}

}  // namespace qorv
