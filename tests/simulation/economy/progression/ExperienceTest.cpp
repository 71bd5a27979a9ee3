/*
 * Checks that collecting points and gaining a level are separate steps, and that lookups outside a
 * level table report -1. The level ranges are static, so their default of one level has to be read
 * before SetDefaultRanges replaces them.
 */
#include "simulation/economy/progression/Experience.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "simulation/economy/progression/LevelInfoManager.h"

namespace qorv {
namespace {

TEST(Experience, LevelIncreasesOnlyOnRequest) {
  EXPECT_EQ(Experience::MaxLevel(), 1);
  Experience::SetDefaultRanges({0, 100, 300});
  for (const auto& [points, level] : {std::pair{0, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 3}, {5000, 3}}) {
    EXPECT_EQ(Experience::EvaluateLevel(points), level);
  }
  EXPECT_EQ(Experience::RequiredPoints(4), -1);
  EXPECT_THROW(Experience::RequiredPoints(0), std::invalid_argument);

  // Level 2 starts at 100 points, so 199 more give 299, one short of level 3. Adding 0 raises no
  // event, which leaves three records, the last one from LevelUp.
  Experience town(2);
  std::vector<std::pair<int, int>> told;
  town.Changed.Add(nullptr, [&](Experience&, const Experience::ChangedEventArgs& a_args) {
    told.emplace_back(a_args.OldXP.Level(), a_args.XP.Level());
  });
  town.AddTownXpPoints(199, 1);
  EXPECT_FALSE(town.LevelUp());
  town.AddTownXpPoints(0, 1);
  town.AddTownXpPoints(1, 1);
  EXPECT_TRUE(town.LevelUp());
  EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{2, 2}, {2, 2}, {2, 3}}));
  EXPECT_EQ(town.Points(), 300);
  EXPECT_FALSE(town.CanLevel());
  town.AddTownXpPoints(2147483647, 1);
  EXPECT_EQ(town.Points(), 2147483647);  // does not overflow
}

TEST(LevelInfoTemplate, SumsTokensUpToHighestLevel) {
  LevelInfoTemplate levels;
  levels.m_rewardTokensToLevel = {0, 10, 20, 30};
  EXPECT_EQ(levels.GetMaxLevel(), 4);
  EXPECT_EQ(levels.RewardTokenCountForLevel(2), 10);
  EXPECT_EQ(levels.RewardTokenCountForLevel(5), -1);
  EXPECT_EQ(levels.TownExperienceForLevel(1), -1);
  // Sums the steps above level 1: 10 + 20 + 30.
  EXPECT_EQ(levels.GetTokensToMax(1), 60);
  EXPECT_EQ(levels.GetTokensToMax(4), -1);
}

}  // namespace
}  // namespace qorv
