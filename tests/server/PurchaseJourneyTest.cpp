// Real money by fingers: the desktop's store asks, the order service verifies, and the goods come once, whatever
// happens in between.
#include <gmock/gmock.h>

#include "server/Journey.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/Currency.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"
#include "store/purchases/Purchasing.h"
#include "ui/base/QorvPlatformMessageBox.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct PurchaseJourneyTest : Journey {
  std::vector<std::string> answers;

  PurchaseJourneyTest() {
    if (!Factory::ItemFactory().GetCreator<Creator>("QV-QS-PREMIUM-1")) {
      const auto maker = New<CurrencyCreator>();
      maker->SetName("QV-QS-PREMIUM-1");
      Factory::ItemFactory().Add(maker);
    }
    Wait([] { return !CatalogManager::Instance()->IsStoreStarted(); });
  }

  void Buy(const char* a_sku) {
    Purchasing::Purchase(a_sku, [this](const Purchasing::Response& a_response) {
      answers.push_back(Value(a_response.State).ToText() + " " + std::to_string(a_response.ResponseCode));
    });
  }
  // A button of the desktop's question, or "back".
  static void AnswerQuestion(const char* a_button) {
    Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    a_button == std::string("back") ? SeenScreen::PressBack() : Seen<QorvPlatformMessageBox>().Press(a_button);
  }
  static Decimal Balance() { return Exchange::GetCurrency("QV-QS-PREMIUM-1")->Balance(); }
};

TEST_F(PurchaseJourneyTest, TheDesktopsStoreAsksAndRemembers) {
  const Decimal before = Balance();
  const auto buy = [&](const char* a_button) {
    const size_t known = answers.size();
    Buy("tp_small");
    if (*a_button) AnswerQuestion(a_button);
    Wait([&] { return answers.size() == known; });
    return answers.back();
  };
  EXPECT_EQ(buy("Buttons/Stop"), "Store -1008");
  EXPECT_EQ(buy("back"), "Store -1008");
  EXPECT_EQ(buy("Buttons/Go"), "Completed 0");
  EXPECT_EQ(Balance(), before + 100);

  std::vector<std::string> later;
  Purchasing::PendingCallback.Add(nullptr, [&](const Purchasing::Response& a) { later.push_back(a.Sku); });
  EXPECT_EQ(buy("Buttons/Other"), "Store 4");
  EXPECT_EQ(buy(""), "Store 4");  // without a question: the first one goes on
  Purchasing::GetPendingPurchases();
  TestGameServer::Pass(5);
  EXPECT_EQ(Balance(), before + 100);
  TestGameServer::Pass(60);
  Purchasing::GetPendingPurchases();
  Wait([&] { return later.empty(); });
  EXPECT_THAT(later, ElementsAre("tp_small"));
  EXPECT_EQ(Balance(), before + 200);

  server.Refund(QorvUserManager::LocalPlayerHandleID(), "tp_small");
  TestGameServer::Pass(310);
  EXPECT_EQ(Balance(), before + 100);
  TestGameServer::Pass(310);
  EXPECT_EQ(Balance(), before + 100);
}

// What the order service answers when the catalog is asked for anew.
TEST_F(PurchaseJourneyTest, WithoutAnAnswerTheOldCatalogStays) {
  const Fault faults[] = {{.what = Fault::Silence},
                          {.what = Fault::Wait, .seconds = 1},
                          {.what = Fault::Code, .code = 500},
                          {.what = Fault::Text, .text = "{nonsense"},
                          {.what = Fault::Text, .text = R"({"status": 0, "bundles": 7})"}};
  const size_t count = Catalog::Instance()->GetAllItems("").size();
  EXPECT_GT(count, 5U);
  for (Fault fault : faults) {
    fault.call = "getCatalog";
    server.Disturb(fault);
    TestGameServer::SetSilent("getCatalog", fault.what == Fault::Silence);
    CatalogManager::Instance()->LoadCatalogAsync();
    EXPECT_TRUE(CatalogManager::Instance()->IsLoading());
    Wait([] { return CatalogManager::Instance()->IsLoading(); });
    EXPECT_FALSE(CatalogManager::Instance()->IsLoading()) << fault.what;
    EXPECT_EQ(Catalog::Instance()->GetAllItems("").size(), count) << fault.what;
  }
}

}  // namespace
}  // namespace qorv
