// The content that ships is read as a whole, against all classes of the program.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/PvPRankManager.h"
#include "support/LogLines.h"

namespace qorv {
namespace {

TEST(AuthoredContentTest, IsSound) {
  LogLines logged;
  Content::SetFolder("content");
  EXPECT_TRUE(Content::CheckAll()) << logged.Text();
}

// Without amounts of its own a safe would hold as little as the smallest one.
TEST(AuthoredContentTest, SafesHoldMoreWhereNobodyNewJoins) {
  constexpr int32_t c_lastWithUnits = 4;
  Content::SetFolder("content");
  const auto ranks = New<PvPRankManager>();
  const auto loot = New<LootManager>();
  const auto safes = New<SafeManager>();
  for (const Ref<SafeTemplate>& safe : safes->Manifest->SafeTemplates) {
    if (safe->m_lootAmountID >= 1) continue;
    int32_t before = 0;
    for (const Ref<PvPBandTemplate>& rank : ranks->Manifest->PvPBandTemplates) {
      const LootAmountsTemplate* amounts = loot->GetLootAmounts(rank->ID, safe->m_lootAmountCategory);
      ASSERT_TRUE(amounts) << safe->DebugName << " at rank " << rank->ID;
      EXPECT_GE(amounts->m_totalTokens, before + (rank->ID > c_lastWithUnits)) << safe->DebugName << rank->ID;
      before = amounts->m_totalTokens;
    }
  }
}

}  // namespace
}  // namespace qorv
