#include "simulation/world/PvPRankManager.h"

#include <gmock/gmock.h>

#include "engine/content/Content.h"

namespace qorv {

TEST(PvPRankManagerTest, FindsBands) {
  const auto bands = New<PvPRankManifestContainer>();
  for (int32_t id = 0; id <= 10; ++id) {
    bands->PvPBandTemplates.push_back(New<PvPBandTemplate>());
    bands->PvPBandTemplates.back()->ID = id;
    bands->PvPBandTemplates.back()->DebugName = "Band " + std::to_string(id);
  }
  Content::Add("Bands", PvPRankManager::PVP_RANK_MANIFEST_TID, bands);
  const auto ranks = New<PvPRankManager>();
  EXPECT_EQ(ranks->GetPvPBand(7)->ID, 7);
  EXPECT_EQ(ranks->GetPvPBand(99)->ID, 0);
  EXPECT_EQ(ranks->GetPvPBandDebugName(99), "Band 0");
  EXPECT_EQ(ranks->GetPvPBandFromScore(300)->ID, 3);
  EXPECT_FALSE(ranks->GetPvPBandFromScore(250));
  EXPECT_EQ(ranks->GetPvPBandByDebugName("Band 4")->ID, 4);
  EXPECT_FALSE(ranks->GetPvPBandByDebugName("band 4"));
  EXPECT_FALSE(ranks->GetBankSeedTowns(0));  // that asset is missing
  for (const auto& [id, name] : {std::pair(0, "BandELOBoard00"), {7, "BandELOBoard07"}, {12, "BandELOBoard12"}}) {
    EXPECT_EQ(PvPRankManager::GetBandLeaderboardName(id), name);
  }
}

TEST(PvPRankManagerTest, FindsNothingWithoutBands) {
  const auto ranks = New<PvPRankManager>();
  EXPECT_FALSE(ranks->GetPvPBand(0));
  EXPECT_FALSE(ranks->GetPvPBandFromScore(0));
  EXPECT_EQ(ranks->GetPvPBandName(0), "");
}

}  // namespace qorv
