// Web pages with purchase links, shown by the marketing manager.
#include "store/offers/InterstitialManager.h"

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "analytics/marketing/MonetizationData.h"
#include "analytics/marketing/QSMarketingManager.h"
#include "tests/store/TestStore.h"
#include "tests/store/offers/TestOffers.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"
#include "ui/web/WebPageUI.h"

namespace qorv {

using testing::ElementsAre;

struct InterstitialManagerTest : TestOffers {
  std::vector<std::string> told;
  AttributionStandIn attribution;
  InterstitialManager& pages = InterstitialManager::Get();

  InterstitialManagerTest() {
    for (const char* page : {"one", "two", "three"}) server.Reply(page, std::string("<title>") + page + "</title>");
    pages.OnInterstitialClosed.Add(nullptr, [this] { told.push_back("closed"); });
    pages.OnAllInterstitialsClosed.Add(nullptr, [this] { told.push_back("over"); });
    QSMarketingManager::Instance()->Init();
    TestGameServer::Pass(1);
  }
  void Play(std::initializer_list<const char*> a_pages) {
    for (const char* page : a_pages) QSMarketingManager::Instance()->AddInterstitialOffer(server.Address(page), false);
    QSMarketingManager::Instance()->ShowAllOffers([this] { told.push_back("finished"); });
    TestGameServer::Pass(2);
  }
  // The title of the visible page; empty if there is none.
  std::string Page() const {
    const TestScreen panel(game.Canvas().Owner().GetInChildren<WebPageUI>());
    return panel.IsOpen() ? panel.Text("Title") : "";
  }
  void Follow(const std::string& a_link) const {
    pages.CurrentInterstitial()->WebView()->FollowLink(a_link);
    TestGameServer::Pass(2);
  }
  void Close() const {
    TestScreen(game.Canvas().Owner().GetInChildren<WebPageUI>()).Press("Close");
    TestGameServer::Pass(2);
  }
  TestScreen Message() const { return TestScreen(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>()); }
};

// Cancels the first purchase and accepts all others.
struct Hesitating : StubInterface {
  int asked = 0;
  Ref<IStoreTask> InitiatePurchase(std::string a_sku, std::string a_type,
                                   NativeStore::PurchaseCallback a_callback) override {
    const auto answer = [this, a_callback](int32_t a_code, const Ref<IReceipt>& a_receipt) {
      constexpr int32_t c_canceled = 2;
      ++asked == 1 ? a_callback(c_canceled, nullptr) : a_callback(a_code, a_receipt);
    };
    return StubInterface::InitiatePurchase(std::move(a_sku), std::move(a_type), answer);
  }
};

TEST_F(InterstitialManagerTest, ShowsNextPageAfterPurchase) {
  Store::NativeStore::Get().SetInterface(New<Hesitating>());
  Factory::ItemFactory().Add(New<TestCreator>("thing"));
  server.Reply("verifyPurchase2", R"({"status": 0, "transRefNum": "T"})");
  Open(R"({"sku": "paid", "currency": "real", "cost": 1, "currencyType": "USD",
           "products": [{"itemId": "thing", "quantity": 1, "price": 1}]})");
  Play({"one", "two", "three"});
  EXPECT_EQ(Page(), "one");
  Close();
  EXPECT_EQ(Page(), "two");
  Follow("other://x?sku=paid");
  Follow("iap://buy");
  Follow("iap://buy?sku=paid");
  EXPECT_EQ(Page(), "two");  // the purchase was canceled
  EXPECT_FALSE(MonetizationData::GetFromCID("C1"));
  attribution.events.clear();
  Follow("iap://buy?sku=paid");
  EXPECT_TRUE(Message().IsOpen());
  TestGameServer::Pass(1);  // the page is hidden while the message is opened
  EXPECT_EQ(Page(), "");
  TestGame::PressBack();  // the message cannot be closed, because the page waits for it
  ASSERT_TRUE(Message().IsOpen());
  Message().Press("Buttons/Go");
  TestGameServer::Pass(2);
  EXPECT_EQ(Page(), "three");
  const auto money = MonetizationData::GetFromCID("C1");
  ASSERT_TRUE(money);
  EXPECT_TRUE(money->PaidUser() && !money->ShowAds());
  const auto count = std::ranges::count(attribution.events, "af_purchase", [](const auto& a) { return a.name; });
  EXPECT_EQ(count, 1);
  Close();
  EXPECT_THAT(told, ElementsAre("closed", "closed", "closed", "over", "finished"));
}

TEST_F(InterstitialManagerTest, EndsSequenceIfPageCannotBeLoaded) {
  Play({"one", "none", "three"});
  Close();
  TestGameServer::Pass(6);
  EXPECT_THAT(told, ElementsAre("closed", "over", "finished"));
  EXPECT_EQ(Page(), "");
  EXPECT_FALSE(pages.IsPlaying());
  // A page without a URL ends the sequence immediately.
  told.clear();
  QSMarketingManager::Instance()->AddInterstitialOffer("", false);
  QSMarketingManager::Instance()->ShowAllOffers([this] { told.push_back("finished"); });
  EXPECT_THAT(told, ElementsAre("finished"));
}

TEST_F(InterstitialManagerTest, ShopLinkClosesAllPages) {
  std::vector<std::string> opened;
  pages.OnOpenShopEvent.Add(nullptr, [&](const std::string& a_sku) { opened.push_back(a_sku); });
  Open(R"({"sku": "gold", "currency": "premium"})");
  Play({"one", "two"});
  Follow("iap://buy?sku=gold");  // this item does not cost real money
  EXPECT_THAT(opened, ElementsAre("gold"));
  EXPECT_THAT(told, ElementsAre("closed", "closed", "over", "finished"));
  EXPECT_EQ(Page(), "");
}

TEST_F(InterstitialManagerTest, NewSequenceReplacesPreviousOne) {
  Play({"one", "two"});
  Play({"three"});
  EXPECT_EQ(Page(), "three");
  Close();
  EXPECT_EQ(Page(), "");
  EXPECT_THAT(told, ElementsAre("closed", "over", "finished", "finished"));
}

}  // namespace qorv
