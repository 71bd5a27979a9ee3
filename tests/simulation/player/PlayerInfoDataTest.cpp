#include "simulation/player/PlayerInfoData.h"

#include <gmock/gmock.h>

#include <limits>

#include "net/server_actions/PlayerActions.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/ScreensPort.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {
namespace {

using enum Enums::RTYPE;
using testing::ElementsAre;

struct PlayerInfoDataTest : testing::Test, TestEvents, ScreensPort {
  PurchaseInfo info{LedgerReason::Purchase};

  const ScreensPort::Installation installed{*this};

  int32_t Balance(Enums::RTYPE a_type) const { return Info().GetResourceBalance(a_type); }
};

TEST_F(PlayerInfoDataTest, PaysMissingAmountInSecondaryResource) {
  Info().InitInventory(60, 10, 0);
  PayThroughTemplate payThrough;
  payThrough.m_primaryResourceType = GOLD;
  payThrough.m_secondaryResourceType = TP;
  info.itemType = QorvCurrencyManager::DustItemType();
  info.gameDetails = "the caller's";
  Info().HandlePayThrough(&payThrough, 60, 4, 100, &info);
  EXPECT_EQ(Balance(GOLD), 0);
  EXPECT_EQ(Balance(TP), 6);
  const auto& entries = Ledger::PendingEntries();
  ASSERT_EQ(entries.size(), 3u);
  EXPECT_EQ(entries[0]->amount, 40);
  EXPECT_EQ(entries[0]->gameDetails, "PayThrough: GOLD Gain");
  EXPECT_EQ(entries[1]->amount, -4);
  EXPECT_EQ(entries[1]->gameDetails, "PayThrough: TP Deduction");
  EXPECT_EQ(entries[2]->amount, -100);
  EXPECT_EQ(entries[2]->gameDetails, "the caller's");
  // Both ledger entries of the exchange name the missing gold as the purchased item.
  EXPECT_EQ(entries[0]->currencyType, entries[2]->currencyType);
  EXPECT_NE(entries[1]->currencyType, entries[0]->currencyType);
  EXPECT_EQ(entries[0]->itemType, entries[1]->itemType);
  EXPECT_EQ(entries[1]->itemQuantity, 40);
  EXPECT_EQ(entries[0]->transRefNum, entries[1]->transRefNum);
  EXPECT_FALSE(entries[0]->transRefNum.empty());

  payThrough.m_primaryResourceType = FOOD;
  Info().HandlePayThrough(&payThrough, 1, 1, 2, &info);
  EXPECT_EQ(Balance(TP), 6);
  EXPECT_EQ(entries.size(), 3u);
}

TEST_F(PlayerInfoDataTest, ClampsBalances) {
  constexpr int32_t c_max = std::numeric_limits<int32_t>::max();
  const struct {
    int32_t before, change, after;
  } cases[] = {{300, -500, 0}, {300, 200, 500}, {c_max, 5, c_max}, {0, c_max, c_max}};
  GiveAccess();
  Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2));
  for (const auto& [before, change, after] : cases) {
    Info().Resources->Set(GOLD, before);
    if (change < 0) {
      Info().DecrementResource(GOLD, -change);
    } else {
      Info().IncrementResource(GOLD, change);
    }
    EXPECT_EQ(Balance(GOLD), after);
    EXPECT_EQ(Heard<MissionPlayerResourceChangedData>()->m_amount, change);
  }
  ASSERT_EQ(heardByEvents.size(), 1u);  // live events only count spending
  EXPECT_EQ(heardByEvents[0]->GetDataByType<MissionPlayerResourceChangedData>()->m_amount, -500);
  Info().Resources->Set(GOLD, 200);
  Info().SetPendingResourceChange(GOLD, -70);
  Info().SetPendingResourceChange(GOLD, -50);
  EXPECT_EQ(Balance(GOLD), 150);
}

TEST_F(PlayerInfoDataTest, BooksEachChangeWithItsSign) {
  Info().InitInventory(0, 8, 0);
  EXPECT_FALSE(Info().DeductTP(10, &info));
  EXPECT_FALSE(Info().AddTP(-10, &info));
  EXPECT_TRUE(Info().AddTP(-5, &info));
  EXPECT_TRUE(Info().DeductTP(-2, &info));
  EXPECT_TRUE(Info().DeductTP(5, &info));
  EXPECT_EQ(Balance(TP), 0);
  Info().IncrementResource(FOOD, 10, nullptr);  // food has no ledger
  EXPECT_EQ(Balance(FOOD), 10);
  EXPECT_THROW(Info().IncrementResource(GOLD, 10, nullptr), std::exception);
  EXPECT_EQ(Balance(GOLD), 0);
  std::vector<int64_t> amounts;
  for (const auto& entry : Ledger::PendingEntries()) amounts.push_back(entry->amount);
  EXPECT_THAT(amounts, ElementsAre(-5, 2, -5));
}

TEST_F(PlayerInfoDataTest, KeepsDisabledNotificationsWhenConverting) {
  Info().PNFilters = {"PVP Safes", "Old"};
  for (int times = 0; times < 2; ++times) {
    Info().ConvertPNFiltersToOn();
    EXPECT_THAT(Info().PNFilters, ElementsAre("PVP Safes", "Old"));
    EXPECT_FALSE(Info().ConvertPNData);
  }
  EXPECT_EQ(ActionCount<ConvertedPNFilters>(), 1);
}

TEST_F(PlayerInfoDataTest, SendsViewedAndPurchasedItemsToServer) {
  Info().AddViewedAchievement(-1);
  EXPECT_FALSE(Action<UpdateViewedAchievements>());
  Info().AddViewedAchievement(4);
  Info().AddViewedAchievement(4);
  EXPECT_THAT(Action<UpdateViewedAchievements>()->ViewedAchievements, ElementsAre(4));
  EXPECT_EQ(ActionCount<UpdateViewedAchievements>(), 1);
  Info().AddPurchasedDMOffer("sku", "100", true);
  Info().AddPurchasedDMOffer("sku", "100", true);
  EXPECT_EQ(ActionCount<UpdatePurchasedDMOffers>(), 1);
  const double now = QorvTime(clock.Utc()).AsEpochTime();
  Info().AddPurchasedDMOffer("open", fmt::format("{}", now + 1000), false);
  Info().AddPurchasedDMOffer("over", fmt::format("{}", now), false);
  Info().RemoveOldPurchasedDMOffers();
  ASSERT_EQ(Info().OfferPurchaseData->m_purchaseRecord.size(), 1u);
  EXPECT_EQ(Info().OfferPurchaseData->m_purchaseRecord[0]->m_sku, "open");
  EXPECT_EQ(ActionCount<UpdatePurchasedDMOffers>(), 2);
}

}  // namespace
}  // namespace qorv
