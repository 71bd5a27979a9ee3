#include "store/offers/DMOfferManager.h"

#include "client/start/QorvSimClient.h"
#include "engine/storage/Preferences.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/player/PlayerRecords.h"
#include "tests/store/offers/TestOffers.h"

namespace qorv {

using testing::ElementsAre;

struct DMOfferManagerTest : TestOffers {
  PlayerInfoData& Info() const { return *game.Player().Info; }
};

TEST_F(DMOfferManagerTest, MarksOffersInCatalogAsSeen) {
  const std::string end = In(5);
  Open(Offer("a", "one", end) + "," + Offer("b", "one", end) + "," + Offer("c", "", end) + "," +
       Offer("over", "one", In(-1)) + "," + Offer("endless", "two", "") + "," +
       Offer("gone", "one", end, R"(,"purchasable": 0)") + R"(,{"sku": "plain", "currency": "premium"})");
  int told = 0;
  DMOfferManager::OnOffersAdded.Add(nullptr, [&] {
    ++told;
    const Item* plain = Catalog::Get().GetItem("plain");
    if (plain) Manager().GetOfferGroupFromItem(*plain);
  });
  Manager().CheckAndShowDMOffers();
  EXPECT_EQ(told, 1);
  EXPECT_THAT(Info().ViewedDMOffers, ElementsAre("a", "b", "c", "endless"));
  EXPECT_EQ(Sent<UpdateViewedDMOffers>().size(), 1U);
  EXPECT_TRUE(Manager().HasOffers() && Manager().HasOffersWaitingToShow() && Manager().HasUnviewedDMOffers());
  const DMOfferGroup* group = Manager().GetOfferGroupFromItem(*Catalog::Get().GetItem("b"));
  ASSERT_TRUE(group);
  EXPECT_EQ(group->DMOffers().size(), 2U);
  EXPECT_TRUE(Manager().ContainsOffer("c") && Manager().ContainsUnseenOffer("c"));
  EXPECT_FALSE(Manager().ContainsOffer("endless") || Manager().ContainsOffer("over") ||
               Manager().ContainsOffer("gone"));

  // There is nothing new the second time. An offer that was removed from the catalog counts as new when it returns.
  Manager().CheckAndShowDMOffers();
  EXPECT_EQ(Sent<UpdateViewedDMOffers>().size(), 1U);
  Refresh(Offer("a", "one", end));
  Manager().CheckAndShowDMOffers();
  EXPECT_THAT(Info().ViewedDMOffers, ElementsAre("a"));
  EXPECT_EQ(Sent<UpdateViewedDMOffers>().size(), 2U);

  Manager().SetHasUnviewedDMOffers(false);
  EXPECT_FALSE(Preferences::Has(DMOfferManager::HAS_UNVIEWED_DMS_KEY));
}

TEST_F(DMOfferManagerTest, KeepsSeenOffersIfCatalogIsEmpty) {
  Info().ViewedDMOffers = {"a"};
  Manager().CheckAndShowDMOffers();
  EXPECT_THAT(Info().ViewedDMOffers, ElementsAre("a"));
}

TEST_F(DMOfferManagerTest, PurchaseAppliesToWholeGroupUntilExpirationChanges) {
  const std::string end = In(5);
  Open(Offer("a", "one", end) + "," + Offer("b", "one", end));
  Manager().CheckAndShowDMOffers();
  const Ref<Item> bought(Catalog::Get().GetItem("a"));
  Info().AddPurchasedDMOffer("b", end, false);  // one offer of the group is already recorded as purchased
  EXPECT_TRUE(Manager().IsPurchasedItem(*bought));
  Manager().CSRMarkOffersUnpurchased();
  Info().OfferPurchaseData->m_purchaseRecord.clear();
  Info().AddPurchasedDMOffer("b", end, false);
  Manager().ItemPurchased(*bought);
  ASSERT_EQ(Sent<UpdatePurchasedDMOffers>().size(), 1U);
  EXPECT_EQ(Info().OfferPurchaseData->m_purchaseRecord.size(), 2U);
  EXPECT_FALSE(Manager().HasOffers());

  // After a restart, the purchase is found in the player's data. With another expiration time, it is a different offer,
  // but it does not count as unseen.
  DestroyNow(&Manager().Owner());
  Manager().CheckAndShowDMOffers();
  EXPECT_FALSE(Manager().HasOffers());
  DestroyNow(&Manager().Owner());
  Refresh(Offer("a", "one", In(9)) + "," + Offer("b", "one", In(9)));
  Manager().CheckAndShowDMOffers();
  EXPECT_TRUE(Manager().HasOffers());
  EXPECT_FALSE(Manager().HasOffersWaitingToShow());
}

TEST_F(DMOfferManagerTest, AnnouncesBoosterOfferOnce) {
  Open(Offer("a", "", In(5)) + "," + Offer("b", "none", In(5)) + "," + Offer("c", "Kite", In(5)));
  Manager().CheckAndShowDMOffers();
  EXPECT_EQ(Manager().GetUnviewedOfferId(), "Kite");
  Manager().AddViewedPreBoosterGroup("");
  Manager().AddViewedPreBoosterGroup("Kite");
  EXPECT_EQ(Manager().GetUnviewedOfferId(), "");
}

TEST_F(DMOfferManagerTest, ConsoleCanHideOffersAndAdjustTime) {
  DMOfferManager::CSRDisableDMOffers = true;
  Open(Offer("a", "", In(5)));
  Manager().CheckAndShowDMOffers();
  EXPECT_TRUE(Manager().HasOffers());
  EXPECT_FALSE(Manager().HasOffersWaitingToShow() || Manager().HasUnviewedDMOffers());

  for (int i = 0; i < 2; ++i) DMOfferManager::SetCSRDMTimeAdjustment(TimeSpan::FromHours(1));
  EXPECT_EQ(DMOfferManager::CSRDMTimeAdjustment(), TimeSpan());
  QorvSimClient::SetCSREnabled(true);
  EXPECT_EQ(DMOfferManager::CSRDMTimeAdjustment(), TimeSpan::FromHours(2));
}

}  // namespace qorv
