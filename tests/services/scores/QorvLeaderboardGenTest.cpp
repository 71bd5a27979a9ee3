#include "services/scores/QorvLeaderboardGen.h"

#include <gtest/gtest.h>

#include "tests/support/TestScreens.h"

namespace qorv {

TEST(QorvLeaderboardGen, ListsLeaderboardForEachBand) {
  const TestGame game;
  const auto boards = QorvLeaderboardGen::GeneratePOILeaderboards();
  ASSERT_GT(boards.size(), 21U);
  EXPECT_EQ(boards[0].ID, "BandELOBoard01");
  EXPECT_EQ(boards[boards.size() - 21].ID, "GuildLeaderboard");
  EXPECT_EQ(boards[boards.size() - 20].ID, "MM_RANK_attribute4_desc_BY_attribute1_1");
  EXPECT_EQ(boards.back().ID, "MM_RANK_attribute5_desc_BY_attribute1_10");
  EXPECT_EQ(QorvLeaderboardGen::GenerateGlobalLeaderboards()[0].ID, "GlobalELO");
}

}  // namespace qorv
