/*
 * Checks lookups in the game data: token icons by rarity, meteor icons, tower scores, and the
 * request to load a template in the background.
 */
#include "simulation/game/GameDataContainer.h"

#include <gtest/gtest.h>

#include "tests/platform/pools/PooledTemplates.h"

namespace qorv {
namespace {

using enum Enums::RARITY;

TEST(GameDataContainer, LowestRaritiesShareFirstIconOfShortList) {
  GameDataContainer data;
  data.m_unitTokenIcons->m_smallTokenIcons = {11, 12, 13};
  // Three icons serve five rarities. The list is aligned at its upper end, so the rarities below
  // EPIC all fall back to the first icon.
  for (const auto& [rarity, icon] : {std::pair{STARTER, 11}, {COMMON, 11}, {RARE, 11}, {EPIC, 12}, {LEGENDARY, 13}}) {
    EXPECT_EQ(data.GetUnitTokenIcon(TokenSize::Small, rarity), icon);
  }
  data.m_meteorRarityImages = {New<RarityIconData>(EPIC, 5), New<RarityIconData>(EPIC, 6)};
  // The first of two entries for a rarity wins; a rarity without an entry gives 0.
  EXPECT_EQ(data.GetMeteorRarityIcon(EPIC), 5);
  EXPECT_EQ(data.GetMeteorRarityIcon(RARE), 0);
}

TEST(GameDataContainer, CachesPOIInfoListInBackground) {
  PooledTemplates assets;
  GameDataContainer data;
  data.m_poiInfoListTemplateTID = 7;
  data.CachePOIInfoListTemplate();
  EXPECT_EQ(assets.loading, std::vector{7});
}

TEST(UnitRecommendationTemplate, UsesLastScoreOfATower) {
  const UnitRecommendationTemplate unit(1, {}, {{12, 3}, {12, 7}}, "");
  EXPECT_EQ(unit.GetTowerMatchupScore(12), 7);
  EXPECT_EQ(unit.GetTowerMatchupScore(13), 0);
  // With crossed limits the upper one wins, so the result is 0 and not 10.
  EXPECT_EQ(MathUtils::Clamp(5, 10, 0), 0);
}

}  // namespace
}  // namespace qorv
