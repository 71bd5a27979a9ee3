// Complete purchases, including errors and interruptions at each step.
#include "store/purchases/Purchasing.h"

#include <gmock/gmock.h>

#include <atomic>
#include <memory>

#include "engine/device/Network.h"
#include "foundation/files/Files.h"
#include "net/WWWForm_Extension.h"
#include "store/offers/DMOfferManager.h"
#include "store/purchases/PurchaseStates.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tests/store/TestStore.h"
#include "tests/support/FullDisk.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr char c_real[] = R"({"sku": "x", "currency": "REAL", "type": "consumable", "cost": 5, "sale": 5,
  "products": [{"itemId": "a", "quantity": 3, "price": 2}, {"itemId": "b", "quantity": 1, "price": 1}]})";

struct PurchasingTest : TestStore {
  // Amounts that were booked for purchases.
  std::vector<std::string> shares;
  PurchasingTest() {
    Currency::CurrencyLog.Add(
        nullptr, [this](Currency& a_currency, const Decimal& a_change, const PurchaseInfo& a_info) {
          shares.push_back(a_currency.ID() + " " + a_change.ToText() + " " + Value(a_info.reason).ToText());
        });
  }
};

TEST_F(PurchasingTest, VerifiesAndCompletesPurchaseWithRealMoney) {
  Make({"a", "b"});
  Open(c_real);
  const Item& item = *Catalog::Get().GetItem("x");
  EXPECT_EQ(item.cost.ToText() + item.currencyType, "0.99USD");
  EXPECT_THAT(events, ElementsAre("NATIVESTORESKUCOUNT 1"));

  std::vector<std::string> steps;
  server.Reply("verifyPurchase2", R"({"status": 0, "transRefNum": "R1"})");
  bool isDone = false;
  Purchasing::Purchase("x", [&](const Purchasing::Response& a_response) {
    EXPECT_EQ(Text(a_response), "Completed 0");
    isDone = true;
  });
  const auto look = [&] {
    for (const std::string& row : Journal("transactions")) {
      const std::string state = row.substr(row.find(' '));  // without the token
      if (steps.empty() || steps.back() != state) steps.push_back(state);
    }
  };
  Currency::BalanceChanged.Add(nullptr, [&](const std::string&, const Decimal&) { look(); });
  server.Frames([&] {
    look();
    return !isDone;
  });
  // State 4 is never visible, because the row is deleted in the same step.
  EXPECT_THAT(steps, ElementsAre("  1", " R1 2", " R1 3"));
  EXPECT_THAT(shares, ElementsAre("USD -0.66 Purchase", "USD -0.33 Purchase"));
  EXPECT_THAT(TestCreator::made, ElementsAre("a 3 x", "b 1 x"));
  ExpectEmptyJournal();

  const std::string form = server.Asked("verifyPurchase2").at(0).body;
  EXPECT_THAT(form, HasSubstr("cid=C1&price=0.99&currencyCode=USD&ignoreSupportId=true"));
  server.Frames([&] { return server.Asked("fulfillOrderV2").empty(); });
  EXPECT_THAT(server.Asked("fulfillOrderV2").at(0).body, HasSubstr("transRefNum=R1&ignoreSupportId=true"));
  EXPECT_THAT(events[1], "NATIVESTOREPURCHASESTART x");
  EXPECT_THAT(events[2], HasSubstr("NATIVESTOREPURCHASEEND x 0"));
}

// Another account signs in at different steps of a purchase. Later, the account that has paid signs in again.
TEST_F(PurchasingTest, OtherAccountDoesNotReceivePendingPurchase) {
  Make({"a", "b"});
  Open(c_real);
  server.Reply("verifyPurchase2", R"({"status": 0, "transRefNum": "R1"})");
  struct Case {
    const char* moment;
    std::function<bool()> isTime;
    const char* end;
    size_t owed;
  };
  const Case cases[] = {
      {"the receipt is verified", [&] { return server.Asked("verifyPurchase2").size() == 1; }, "Creation 1", 2},
      {"the player pays", [&] { return events.back() == "NATIVESTOREPURCHASESTART x"; }, "ReceiptValidation -1", 0},
      {"the device forgets it", [&] { return !device->consumed.empty(); }, "Creation 1", 2},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.moment);
    std::optional<Purchasing::Response> answer;
    device->consumed.clear();
    Purchasing::Purchase("x", [&](const Purchasing::Response& a_response) { answer = a_response; });
    TestGameServer::FramesWithoutWaiting([&] { return !one.isTime(); });
    SignIn("C2");
    server.Frames([&] { return !answer; });
    EXPECT_THAT(Text(*answer), testing::StartsWith(one.end));
    EXPECT_EQ(Purchasing::EvaluatePurchase(*answer), Purchasing::Result::Pending);
    EXPECT_TRUE(TransactionReceiptDB::Get().GetOwed().empty());
    SignIn("C1");
    EXPECT_EQ(TransactionReceiptDB::Get().GetOwed().size(), one.owed);
    for (const char* product : {"a", "b"}) TransactionReceiptDB::Get().RemoveOwed("R1", product);
  }
  EXPECT_THAT(TestCreator::made, ElementsAre());
}

// A new database is created from the second file.
TEST_F(PurchasingTest, RestoresOwedGoodsIfDatabaseIsLost) {
  Make({"a", "b"});
  Open(c_real);
  const Item& item = *Catalog::Get().GetItem("x");
  TransactionReceiptDB::Get().NoteBought(item);
  TransactionReceiptDB::Get().AddOwed(item, "R1", "C1");
  TransactionReceiptDB::Get().RemoveOwed("R1", "a");
  for (const char* part : {"", "-wal", "-shm"})
    Files::Delete(OS::GetStableFilesDirectory() + "/Transactions.db" + part);
  TransactionReceiptDB::DestroyInstance(TransactionReceiptDB::Instance());
  TransactionReceiptDB& next = *TransactionReceiptDB::Instance();
  EXPECT_TRUE(next.IsOwed("R1", "b"));
  EXPECT_FALSE(next.IsOwed("R1", "a"));
  EXPECT_EQ(next.GetOwedAccount("R1"), "C1");
  ASSERT_TRUE(next.GetBought("x"));
  EXPECT_EQ(next.GetBought("x")->products.size(), 2U);
}

TEST_F(PurchasingTest, GrantsOnlyMissingProductsAfterRestart) {
  Make({"a", "b"});
  TransactionReceiptDB& journal = TransactionReceiptDB::Get();
  journal.Add("token", "R1", Purchasing::State::ReceiptValidation);
  journal.CreatedItem("R1", "a");
  device->unfinished = {New<StubReceipt>("x", "token", "")};
  Open(c_real);
  std::vector<std::string> answers;
  Purchasing::PendingCallback.Add(nullptr, [&](const Purchasing::Response& a) { answers.push_back(Text(a)); });
  bool isListed = false;
  Purchasing::GetPendingPurchases([&] { isListed = true; });
  Purchasing::GetPendingPurchases();  // lists the purchase again
  server.Frames([&] { return answers.empty(); });
  TestGameServer::Pass(3);
  EXPECT_TRUE(isListed);
  EXPECT_THAT(answers, ElementsAre("Completed 0"));
  EXPECT_TRUE(server.Asked("verifyPurchase2").empty());
  EXPECT_THAT(device->consumed, ElementsAre("token"));
  EXPECT_EQ(server.Asked("fulfillOrderV2").size(), 1U);
  EXPECT_THAT(TestCreator::made, ElementsAre("b 1 x"));
  ExpectEmptyJournal();
}

// The catalog changes between the payment and its verification.
TEST_F(PurchasingTest, DeliversGoodsThatWereShownAtPayment) {
  Make({"a", "b"});
  Open(c_real);
  const auto isAway = std::make_shared<std::atomic<bool>>(true);
  server.Reply("verifyPurchase2", [isAway](const Listener::Request&) {
    return *isAway ? Listener::Reply{.status = "503 Away"}
                   : Listener::Reply{.headers = "Content-Type: application/json\r\n",
                                     .body = R"({"status": 0, "transRefNum": "R1"})"};
  });
  EXPECT_THAT(Buy("x"), testing::StartsWith("ReceiptValidation"));
  for (int times = 0; times < 2; ++times) {  // the first request still gets the old catalog
    Open(R"({"sku": "x", "currency": "REAL", "type": "consumable", "cost": 5, "sale": 5,
      "products": [{"itemId": "a", "quantity": 2, "price": 1}]})");
    TestGameServer::Pass(1);
  }
  ASSERT_EQ(Catalog::Get().GetItem("x")->products.size(), 1U);
  *isAway = false;
  const auto resume = [&](const char* a_token) {
    TestCreator::made.clear();
    device->unfinished = {New<StubReceipt>("x", a_token, "")};
    Purchasing::GetPendingPurchases();
    server.Frames([] { return TestCreator::made.empty(); });
    TestGameServer::Pass(3);
    return TestCreator::made;
  };
  EXPECT_THAT(resume("token"), ElementsAre("a 3 x", "b 1 x"));
  EXPECT_THAT(resume("later"), ElementsAre("a 2 x"));
}

// Otherwise, the shop would wait forever.
TEST_F(PurchasingTest, CallsCallbackOfShopIfReportFails) {
  DMOfferManager::SetHasError(true);  // it cannot be informed about the purchased offer
  Open(R"({"sku": "y", "currency": "basic", "currencyType": "QV-QS-BASIC-1", "offer": true, "purchasable": 1,
    "products": []})");
  const auto offer = New<QorvCatalogStoreItem>(Ref(Catalog::Get().GetItem("y")), false);
  std::string answer;
  offer->Buy([&](const Purchasing::Response& a_response) { answer = Text(a_response); });
  server.Frames([&] { return answer.empty(); });
  EXPECT_EQ(answer, "Completed 0");
}

TEST_F(PurchasingTest, SplitsGameCurrencyIntoWholeNumbers) {
  Make({"a", "b", "c"});
  Open(R"({"sku": "y", "currency": "basic", "currencyType": "QV-QS-BASIC-1", "cost": 12, "sale": 10, "offer": true,
    "purchasable": 2, "products": [{"itemId": "a", "quantity": 1}, {"itemId": "b", "quantity": 1},
    {"itemId": "c", "quantity": 1}]})");
  Exchange::GetCurrency("QV-QS-BASIC-1")->LoadFromStorage(10);
  EXPECT_EQ(Buy("y"), "Completed 0");
  EXPECT_THAT(shares,
              ElementsAre("QV-QS-BASIC-1 -3 Purchase", "QV-QS-BASIC-1 -4 Purchase", "QV-QS-BASIC-1 -3 Purchase"));
  EXPECT_EQ(Catalog::Get().GetItem("y")->purchasable, 1);
  EXPECT_EQ(Buy("y"), "Store 3");
  EXPECT_EQ(Purchasing::EvaluatePurchase(Purchasing::Response(nullptr, Purchasing::State::Store, 3, "")),
            Purchasing::Result::Failed);
  EXPECT_EQ(Catalog::Get().GetItem("y")->purchasable, 1);  // a failed purchase does not count
  Exchange::GetCurrency("QV-QS-BASIC-1")->LoadFromStorage(10);
  EXPECT_EQ(Buy("y"), "Completed 0");
  EXPECT_THAT(Buy("y"), HasSubstr("Validate -2 Item is not available"));
}

TEST_F(PurchasingTest, LastShareContainsTheRemainder) {
  Decimal cost, total = 2;
  Decimal::TryParse("0.05", cost);
  EXPECT_EQ(CreateItemsState::TakeShare(cost, total, 1, 2).ToText(), "0.02");
  EXPECT_EQ(CreateItemsState::TakeShare(cost, total, 1, 2).ToText(), "0.03");
}

// Responses of the order service and the results of the purchase. The purchase is never finished in the device's store,
// which will list it again.
TEST_F(PurchasingTest, PurchaseStaysPendingIfVerificationFails) {
  Make({"a", "b"});
  Open(c_real);
  struct Case {
    const char* status;
    const char* reply;
    const char* end;
    Purchasing::Result result;
  };
  const Case cases[] = {
      {"500 Broken", "", "ReceiptValidation -1 WWW error: InternalServerError", Purchasing::Result::Pending},
      {"200 OK", R"({"token": "secret")", "ReceiptValidation 1 Failed to parse response ({\"token\": \"***\")",
       Purchasing::Result::Pending},
      {"200 OK", R"({"status": 0})", "ReceiptValidation 1 Failed to parse response ({\"status\": 0})",
       Purchasing::Result::Pending},
      {"200 OK", R"({"status": 1102, "statusMessage": "No."})", "ReceiptValidation 1102 No.",
       Purchasing::Result::Failed},
  };
  for (const Case& one : cases) {
    server.Reply("verifyPurchase2", [&](const Listener::Request&) {
      return Listener::Reply{.status = one.status, .headers = "Content-Type: application/json\r\n", .body = one.reply};
    });
    std::string end;
    Purchasing::Result result{};
    Purchasing::Purchase("x", [&](const Purchasing::Response& a_response) {
      end = Text(a_response);
      result = Purchasing::EvaluatePurchase(a_response);
    });
    server.Frames([&] { return end.empty(); });
    EXPECT_EQ(end, one.end);
    EXPECT_EQ(result, one.result) << end;
    ExpectEmptyJournal();
  }
  EXPECT_TRUE(device->consumed.empty());
  EXPECT_TRUE(TestCreator::made.empty());
}

// The disk becomes full at different steps of a purchase that the player has paid.
TEST_F(PurchasingTest, DoesNotReportPaidPurchaseAsFailedOnFullDisk) {
  Make({"a", "b"});
  Open(c_real);
  server.Reply("verifyPurchase2", R"({"status": 0, "transRefNum": "R1"})");
  struct Case {
    const char* moment;
    std::function<bool()> isTime;
    const char* end;
    Purchasing::Result result;
  };
  const Case cases[] = {
      {"the player pays", [&] { return events.back() == "NATIVESTOREPURCHASESTART x"; }, "ReceiptValidation -1",
       Purchasing::Result::Pending},
      {"the device forgets it", [&] { return !device->consumed.empty(); }, "Completed 0", Purchasing::Result::Success},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.moment);
    std::optional<Purchasing::Response> answer;
    Purchasing::Purchase("x", [&](const Purchasing::Response& a_response) { answer = a_response; });
    TestGameServer::FramesWithoutWaiting([&] { return !one.isTime(); });
    const FullDisk disk;
    server.Frames([&] { return !answer; });
    EXPECT_THAT(Text(*answer), testing::StartsWith(one.end));
    EXPECT_EQ(Purchasing::EvaluatePurchase(*answer), one.result);
  }
  EXPECT_THAT(TestCreator::made, ElementsAre("a 3 x", "b 1 x"));
}

TEST_F(PurchasingTest, DoesNotStartPurchaseWithoutServices) {
  Make({"a", "b"});
  EXPECT_EQ(Buy("x"), "Validate 1 Item does not exist");  // the store is not open yet
  Open(c_real);
  server.Reply("ping", [](const Listener::Request&) { return Listener::Reply{.status = "503 Away"}; });
  events.clear();
  EXPECT_THAT(Buy("x"), HasSubstr("Validate -1"));
  EXPECT_TRUE(events.empty());
}

// The first purchase cannot be verified, the second has an unknown currency, and the third contains a product without a
// creator. Each one must finish.
TEST_F(PurchasingTest, FailedPurchasesDoNotBlockTheQueue) {
  Make({"b"});
  Open(c_real + std::string(R"(, {"sku": "g", "currency": "basic", "currencyType": "QV-NO-SUCH-1",
    "products": [{"itemId": "b", "quantity": 1}]}, {"sku": "f", "currency": "basic",
    "currencyType": "QV-QS-BASIC-1", "products": [{"itemId": "none", "quantity": 1}, {"itemId": "b", "quantity": 2}]})"));
  std::vector<std::string> ends;
  const auto note = [&](const Purchasing::Response& a_response) { ends.push_back(Text(a_response)); };
  server.Reply("verifyPurchase2", [](const Listener::Request&) { return Listener::Reply{.status = "500 Broken"}; });
  for (const char* sku : {"x", "g", "f"}) Purchasing::Purchase(sku, note);
  server.Frames([&] { return ends.size() < 3; });
  EXPECT_THAT(ends, ElementsAre(HasSubstr("ReceiptValidation -1"), "Store 3", "Creation -1 No Creator for none"));
  EXPECT_THAT(TestCreator::made, ElementsAre("b 2 f"));
}

TEST_F(PurchasingTest, RequestsRefundsWhileConnected) {
  Make({"a"});
  server.Reply("pendingRefunds", [done = false](const Listener::Request&) mutable {
    const char* refund = R"({"transRefNum": "R1", "currencyCode": "QV-QS-BASIC-1", "price": 10,
      "items": [{"itemId": "a", "quantity": 5, "price": 10}, {"itemId": "unknown", "quantity": 1, "price": 1}]})";
    return Listener::Reply{
        .headers = "Content-Type: application/json\r\n",
        .body = R"({"status": 0, "result": [)" + std::string(std::exchange(done, true) ? "" : refund) + "]}"};
  });
  int told = 0;
  Purchasing::RefundEvent.Add(nullptr, [&](const Product& a_product) { told += a_product.quantity; });
  Open("");
  server.Frames([&] { return told == 0; });
  EXPECT_EQ(told, 5);
  EXPECT_THAT(TestCreator::made, ElementsAre("refund 5 R1 Refund"));
  EXPECT_THAT(shares, ElementsAre("QV-QS-BASIC-1 10 Refund"));

  const auto asked = [&] { return server.Asked("pendingRefunds").size(); };
  TestGameServer::Pass(295);
  EXPECT_EQ(asked(), 1U);
  TestGameServer::Pass(10);
  EXPECT_EQ(asked(), 2U);
  Network::SetKind(NetworkKind::None);
  TestGameServer::Pass(700);
  EXPECT_EQ(asked(), 2U);
}

}  // namespace
}  // namespace qorv
