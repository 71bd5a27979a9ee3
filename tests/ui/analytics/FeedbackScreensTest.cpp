// Tests RateTheGame and ImprovementSurvey.
#include <gtest/gtest.h>

#include "client/start/QorvSimClient.h"
#include "engine/screen/Button.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "storage/LocalData.h"
#include "tests/support/TestScreens.h"
#include "ui/analytics/ImprovementSurvey.h"
#include "ui/analytics/RateTheGame.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

TEST(RateTheGameTest, AsksEveryTwoDaysUntilPlayerRates) {
  TestGame game("Trained");
  LocalData& kept = *(game.Client().LocalDataContainer = New<LocalData>());
  MapPOIData* fortress = game.Player().MapData->LookupPOIByID(84);
  ASSERT_TRUE(fortress);
  RateTheGame::CurrentPrompt = RateTheGame::PromptLocation::RareSafeAward;
  EXPECT_FALSE(RateTheGame::ShouldShow());
  fortress->SetHighestRewardCollected(3);
  EXPECT_TRUE(RateTheGame::ShouldShow());
  RateTheGame::CurrentPrompt = RateTheGame::PromptLocation::PvPLevelUp;
  EXPECT_FALSE(RateTheGame::ShouldShow());
  RateTheGame::CurrentPrompt = RateTheGame::PromptLocation::RareSafeAward;

  TestScreen screen = game.Open("RateTheGame");
  screen.Press("Later");
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
  EXPECT_EQ(kept.RateTheGameShownCount, 1);
  game.clock.SetUtc(Clock::Utc() + TimeSpan::FromHours(47.9));
  EXPECT_FALSE(RateTheGame::ShouldShow());
  game.clock.SetUtc(Clock::Utc() + TimeSpan::FromHours(0.2));
  EXPECT_TRUE(RateTheGame::ShouldShow());

  int rated = 0;
  screen = game.Open("RateTheGame");
  screen.Get<RateTheGame>()->SetRateTheApp([&] { ++rated; });
  screen.Press("Rate");
  game.Settle();
  EXPECT_EQ(rated, 1);
  game.clock.SetUtc(Clock::Utc() + TimeSpan::FromDays(30));
  EXPECT_FALSE(RateTheGame::ShouldShow());
  RateTheGame::Reset();
  EXPECT_TRUE(RateTheGame::ShouldShow());
}

TEST(ImprovementSurveyTest, AsksTwiceAndRewardsAnswer) {
  TestGame game("New");
  PlayerInfoData& player = *game.Player().Info;
  const auto ask = [&] {
    ImprovementSurvey::CheckDisplaySurvey();
    game.Settle();
    return TestScreen(game.Canvas().Owner().GetInChildren<ImprovementSurvey>());
  };
  EXPECT_FALSE(ask().IsOpen());
  constexpr int32_t c_mill = 5;
  game.Player().MapData->LookupPOIByID(c_mill)->SetHighestRewardCollected(3);
  TestScreen survey = ask();
  ASSERT_TRUE(survey.IsOpen());
  EXPECT_FALSE(survey.Find("Send")->Get<Button>()->Interactive());
  survey.Type("Field", "More hedgehogs");
  game.Settle();
  const int32_t before = player.GetResourceBalance(Enums::RTYPE::TP);
  survey.Press("Send");
  game.Settle();
  EXPECT_FALSE(survey.IsOpen());
  EXPECT_EQ(player.GetResourceBalance(Enums::RTYPE::TP), before + 20);

  EXPECT_FALSE(ask().IsOpen());
  while (player.SurveyMapsCompleted() < GameSettings::Game().m_numMapsForSecondSurvey) player.AddSurveyMapComplete();
  survey = ask();
  ASSERT_TRUE(survey.IsOpen());
  survey.Press("Later");
  game.Settle();
  EXPECT_FALSE(ask().IsOpen());
  EXPECT_EQ(player.GetResourceBalance(Enums::RTYPE::TP), before + 20);
}

}  // namespace qorv
