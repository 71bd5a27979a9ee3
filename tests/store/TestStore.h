// A test fixture with the complete store, an order service whose responses are set by the test, and a device's store
// that sells everything for $0.99.
#pragma once

#include <gtest/gtest.h>

#include "analytics/events/EventFormats.h"
#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/content/Content.h"
#include "foundation/files/Database.h"
#include "platform/device/OS.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/ports/AnalyticsPort.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"
#include "store/purchases/Manager.h"
#include "store/purchases/Purchasing.h"
#include "store/purchases/StubInterface.h"
#include "store/purchases/TransactionReceiptDB.h"

namespace qorv {

// Records the products that it creates and refunds.
class TestCreator final : public Creator {
 public:
  explicit TestCreator(const std::string& a_name) { SetName(a_name); }
  uint32_t ID() const override { return 7; }
  bool CanRefund() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override {
    made.push_back(Name() + " " + std::to_string(a_params.Quantity) + " " + a_params.StoreSKU);
    return nullptr;
  }
  void Refund(int32_t a_quantity, const std::string& a_reference, LedgerReason a_reason) override {
    made.push_back("refund " + std::to_string(a_quantity) + " " + a_reference + " " + Value(a_reason).ToText());
  }
  static inline std::vector<std::string> made;
};

struct TestStore : testing::Test, AnalyticsPort {
  // Replaces the device's store. Tests can set another implementation before the store is opened.
  struct Device : StubInterface {
    std::vector<Ref<IReceipt>> unfinished;  // purchases that the store lists as undelivered
    std::vector<std::string> consumed;
    Ref<IStoreTask> GetPendingPurchases(NativeStore::PurchaseCallback a_callback) override {
      const auto onEnd = [this, a_callback](int32_t, const Ref<IReceipt>&) {
        for (const Ref<IReceipt>& receipt : unfinished) a_callback(0, receipt);
        a_callback(0, nullptr);
      };
      return StubInterface::GetPendingPurchases(onEnd);
    }
    Ref<IStoreTask> FulfillPurchase(std::string a_token, NativeStore::FulfillmentCallback a_callback) override {
      consumed.push_back(a_token);
      std::erase_if(unfinished, [&](const Ref<IReceipt>& a) { return a->ReceiptToken() == a_token; });
      return StubInterface::FulfillPurchase(a_token, std::move(a_callback));
    }
  };

  TestClock clock;
  TestGameServer server;
  const Ref<Device> device = New<Device>();
  std::vector<std::string> events;  // analytics events
  EventFormats formats;

  TestStore() {
    Content::SetFolder("content");
    formats.LoadFormats("StoreKitAnalyticsFormats.xml");
    SignIn("C1");
    server.Reply("ping", R"({"status": 0})");
    server.Reply("pendingRefunds", R"({"status": 0, "result": []})");
    server.Reply("updateBalanceBatch", R"({"status": 0})");
    server.Reply("fulfillOrderV2", R"({"status": 0})");
    Store::NativeStore::Get().SetInterface(device);
    Exchange::Start();
  }

  void SignIn(const std::string& a_account) {
    LoginIDs::SetCID(a_account);
    server.cid = a_account;
  }

  void LogEvent(const std::string& a_name, const std::vector<std::string>& a_values) override {
    EXPECT_TRUE(formats.VerifyEvent(a_name, std::vector<Value>(a_values.begin(), a_values.end()))) << a_name;
    std::string line = a_name;
    for (const std::string& value : a_values) line += " " + value;
    events.push_back(line);
  }

  void Open(const std::string& a_bundles, const std::string& a_categories = "") {
    server.Reply("getCatalog",
                 R"({"status": 0, "categories": [)" + a_categories + R"(], "bundles": [)" + a_bundles + "]}");
    Store::Manager::OpenStore();
    server.Frames([] { return !Store::Manager::IsOpen(); });
  }
  static void Make(std::initializer_list<const char*> a_creators) {
    for (const char* name : a_creators) Factory::ItemFactory().Add(New<TestCreator>(name));
  }

  // Returns the final state and response code, for example "Completed 0", followed by the message if there is one.
  std::string Buy(const char* a_sku) {
    std::string answer;
    Purchasing::Purchase(a_sku, [&](const Purchasing::Response& a_response) { answer = Text(a_response); });
    server.Frames([&] { return answer.empty(); });
    return answer;
  }
  static std::string Text(const Purchasing::Response& a_response) {
    const std::string text = Value(a_response.State).ToText() + " " + std::to_string(a_response.ResponseCode);
    return a_response.ResponseMessage.empty() ? text : text + " " + a_response.ResponseMessage;
  }

  // Returns all rows of a table in the transaction journal, for example "token R1 2".
  static std::vector<std::string> Journal(const char* a_table) {
    TransactionReceiptDB::Instance();  // creates the tables
    Database journal(OS::GetStableFilesDirectory() + "/Transactions.db");
    std::vector<std::string> rows;
    if (a_table == std::string("transactions")) {
      for (const DatabaseRow& row : journal.Query("select * from transactions")) {
        rows.push_back(row.Text("receiptID") + " " + row.Text("transRefNum") + " " +
                       std::to_string(row.Integer("transactionState")));
      }
    } else if (a_table == std::string("creation_state")) {
      for (const DatabaseRow& row : journal.Query("select * from creation_state")) {
        rows.push_back(row.Text("transRefNum") + " " + row.Text("itemsCreated"));
      }
    } else {
      for (const DatabaseRow& row : journal.Query("select * from owed")) {
        rows.push_back(row.Text("transRefNum") + " " + row.Text("product") + " " + row.Text("sku"));
      }
    }
    return rows;
  }
  static void ExpectEmptyJournal() {
    for (const char* table : {"transactions", "creation_state", "owed"}) {
      EXPECT_EQ(Journal(table), std::vector<std::string>()) << table;
    }
  }
  const AnalyticsPort::Installation analyticsPort{*this};
};

}  // namespace qorv
