#include "services/scores/QorvLeaderboardGen.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"

namespace qorv {

TEST(QorvLeaderboardGen, KnowsABoardForEachBand) {
  Content::SetFolder("content");
  const auto boards = QorvLeaderboardGen::GeneratePOILeaderboards();
  ASSERT_EQ(boards.size(), 10U + 1 + 20);
  EXPECT_EQ(boards[0].ID, "BandELOBoard01");
  EXPECT_EQ(boards[9].ID, "BandELOBoard10");
  EXPECT_EQ(boards[10].ID, "GuildLeaderboard");
  EXPECT_EQ(boards[11].ID, "MM_RANK_attribute4_desc_BY_attribute1_1");
  EXPECT_EQ(boards.back().ID, "MM_RANK_attribute5_desc_BY_attribute1_10");
  EXPECT_EQ(QorvLeaderboardGen::GenerateGlobalLeaderboards()[0].ID, "GlobalELO");
}

}  // namespace qorv
