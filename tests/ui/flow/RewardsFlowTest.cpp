/*
 * Checks two ways in which rewards arrive: crates, which must report back even without content,
 * and token donations of the guild, which must be added once. The donations are read from a token
 * request in the local guild info when OnGuildInfoRetrieved is raised.
 */
#include "services/guild/GuildInfo.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/base/Screens.h"
#include "ui/flow/GuildGifts.h"

namespace qorv {

TEST(RewardsFlow, ClosesCrateWithoutRewardsImmediately) {
  TestFlow test;
  int32_t closed = 0;
  test.flow->OpenCrate(nullptr, SafePrefabType::NONE, [&] { ++closed; });
  EXPECT_EQ(closed, 1);
  // Null for both arguments tells the caller that there is nothing to hand out. The callback has
  // to run before the call returns, as no frame passes before the check.
  test.flow->GetCrateRewards(nullptr, [&](LootTableRewards* a_rewards, CrateReward* a_reward) {
    if (!a_rewards && !a_reward) ++closed;
  });
  EXPECT_EQ(closed, 2);
}

namespace {

// Counts the tokens that it adds.
struct CountedTokens final : CitizenTokenRequestData {
  explicit CountedTokens(std::vector<int32_t> a_gifts) {
    for (const int32_t amount : a_gifts) {
      const auto gift = New<TokenDonation>();
      gift->m_amount = amount;
      gift->m_donationTime = QorvTime(DateTime(2019, 12, 31, DateTimeKind::Utc));
      m_donationRecord.push_back(gift);
    }
  }
  // Sums the amounts instead of changing the town, so the test can read exactly what was added.
  void ModifyTokenAmount(TownData&, int32_t a_amount, PurchaseInfo*, bool) override { tokens += a_amount; }
  int32_t tokens = 0;
};

}  // namespace

TEST(RewardsFlow, AddsDonationsSinceLastVisitOnce) {
  TestFlow test;
  const auto tokens = New<CountedTokens>(std::vector{5, 3});
  const auto request = New<TokenRequest>();
  request->m_data = tokens;
  const auto guild = New<QorvGuildInfo>();
  TestFlow::Set(*guild, "m_activeTokenRequests", std::vector<Ref<TokenRequest>>{request});
  TestFlow::Set(*QorvGuildManager::Instance(), "m_localGuildInfo", Ref<GuildInfo>(guild));
  // The gifts are dated one day later than this visit, so both are new: 5 + 3 = 8.
  test.fight.player->Info->LastAccessTime = QorvTime(DateTime(2019, 12, 30, DateTimeKind::Utc));
  Screens::Gifts()->CheckTokenDonationStatus();  // the town may check before the guild info is complete
  // The second event must leave the sum at 8; adding the same gifts again would give 16.
  for (int i = 0; i < 2; ++i) {
    QorvGuildManager::OnGuildInfoRetrieved.Raise();
    EXPECT_EQ(tokens->tokens, 8);
  }
}

}  // namespace qorv
