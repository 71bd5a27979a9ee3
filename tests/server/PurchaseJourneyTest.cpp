// Purchases with real money through the desktop's store and the order service. The goods must arrive exactly once,
// whatever happens.
#include <gmock/gmock.h>

#include <filesystem>

#include "foundation/files/Files.h"
#include "net/Reachability.h"
#include "platform/device/OS.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/catalog/Item.h"
#include "store/purchases/Purchasing.h"
#include "tests/server/Journey.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct PurchaseJourneyTest : Journey {
  std::vector<std::string> answers;

  PurchaseJourneyTest() {
    Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
  }

  void Buy(const char* a_sku) {
    Purchasing::Purchase(a_sku, [this](const Purchasing::Response& a_response) {
      answers.push_back(Value(a_response.State).ToText() + " " + std::to_string(a_response.ResponseCode));
    });
  }
  // Presses a button of the store's question, or the back key if `a_button` is "back".
  static void AnswerQuestion(const char* a_button) {
    Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    a_button == std::string("back") ? SeenScreen::PressBack() : Seen<QorvPlatformMessageBox>().Press(a_button);
  }
  // Returns the gems (TP), after checking that the ledger, the player's data and the server agree.
  int32_t TP() const {
    TestGameServer::Pass(2);
    const int32_t balance = Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP);
    EXPECT_EQ(Exchange::GetCurrency("QV-QS-PREMIUM-1")->Balance(), Decimal(balance));
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["TP"].AsInt(), balance);
    return balance;
  }
};

TEST_F(PurchaseJourneyTest, AsksBeforePurchaseAndKeepsPendingOnes) {
  const int32_t before = TP();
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
  EXPECT_EQ(TP(), before + 100);

  std::vector<std::string> later;
  Purchasing::PendingCallback.Add(nullptr, [&](const Purchasing::Response& a) { later.push_back(a.Sku); });
  EXPECT_EQ(buy("Buttons/Other"), "Store 4");
  EXPECT_EQ(buy(""), "Store 4");  // no question, because the first purchase is still pending
  Purchasing::GetPendingPurchases();
  TestGameServer::Pass(5);
  EXPECT_EQ(TP(), before + 100);
  TestGameServer::Pass(60);
  Purchasing::GetPendingPurchases();
  Wait([&] { return later.empty(); });
  EXPECT_THAT(later, ElementsAre("tp_small"));
  EXPECT_EQ(TP(), before + 200);

  server.Refund(QorvUserManager::LocalPlayerHandleID(), "tp_small");
  TestGameServer::Pass(310);
  EXPECT_EQ(TP(), before + 100);
  TestGameServer::Pass(310);
  EXPECT_EQ(TP(), before + 100);
}

TEST_F(PurchaseJourneyTest, DeductsRefundAfterLostResponses) {
  const int32_t before = TP();
  Buy("tp_small");
  AnswerQuestion("Buttons/Go");
  Wait([&] { return answers.empty(); });
  ASSERT_EQ(TP(), before + 100);
  server.Disturb({.call = "pendingRefunds", .what = Fault::LoseResponse});
  server.Disturb({.call = "RqRFC", .what = Fault::LoseResponse, .times = 4});
  server.Refund(QorvUserManager::LocalPlayerHandleID(), "tp_small");
  TestGameServer::Pass(700);
  EXPECT_EQ(TP(), before);
}

// On a phone, the program is suspended while the store's question is open.
TEST_F(PurchaseJourneyTest, WaitsForAnswerWithoutTimeout) {
  const int32_t tp = TP();
  Buy("tp_small");
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  TestGameServer::Pass(100);
  AnswerQuestion("Buttons/Go");
  TestGameServer::Step(100);
  Wait([&] { return answers.empty(); });
  EXPECT_THAT(answers, ElementsAre("Completed 0"));
  EXPECT_EQ(TP(), tp + 100);
}

// The game server fails for a while. The second time, the client also loses the connection.
TEST_F(PurchaseJourneyTest, RequestsPaidGoodsUntilDelivered) {
  int32_t tp = TP();
  for (const bool isCutOff : {false, true}) {
    server.Disturb({.call = "RqCRC", .what = Fault::Code, .times = 4});
    Buy("tp_small");
    AnswerQuestion("Buttons/Go");
    TestGameServer::Pass(2);
    Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    if (isCutOff) {
      const Ref<PlayerData> before(Game().Player->Data);
      QorvSimClient::Get().ReconnectingPlayer = true;
      QorvSimClient::Get().ReloadPlayerData(false, false, false);
      Wait([&] { return Game().Player->Data == before; });
    }
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::Pass(10);
    EXPECT_EQ(TP(), tp += 100);
  }
}

TEST_F(PurchaseJourneyTest, KeepsPaidGoodsIfServerIsRestarting) {
  const int32_t tp = TP();
  server.Disturb({.call = "RqCRC", .what = Fault::Refuse, .code = QVServiceClient::SERVICE_UNLOADED});
  Buy("tp_small");
  AnswerQuestion("Buttons/Go");
  Wait([&] { return answers.empty(); });
  EXPECT_EQ(TP(), tp);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(20);
  EXPECT_EQ(TP(), tp + 100);
}

TEST_F(PurchaseJourneyTest, DeliversGoodsAfterConnectionIsBack) {
  const int32_t tp = TP();
  Buy("tp_small");
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Network::SetKind(NetworkKind::None);
  TestGameServer::Frames([] { return IsFullConnection(Reachability::CurrentStatus()); });
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  Wait([&] { return answers.empty(); });
  TestGameServer::Pass(5);
  Network::SetKind(NetworkKind::Local);
  TestGameServer::Pass(20);
  EXPECT_EQ(TP(), tp + 100);
}

TEST_F(PurchaseJourneyTest, DeliversOnceIfReceiptCannotBeDeleted) {
  const int32_t tp = TP();
  const std::string store = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  const std::string obstacle = store + ".copy.part";
  server.Disturb({.call = "verifyPurchase2", .what = Fault::Hold});
  Buy("tp_small");
  AnswerQuestion("Buttons/Go");
  TestGameServer::FramesWithoutWaiting([&] { return !Files::Exists(store) || Files::Read(store) == "[]"; });
  std::filesystem::create_directory(obstacle);
  server.Release("verifyPurchase2");
  Wait([&] { return answers.empty(); });
  EXPECT_THAT(answers, ElementsAre("Completed 0"));
  EXPECT_EQ(TP(), tp + 100);
  EXPECT_NE(Files::Read(store), "[]");

  CatalogManager::Get().LoadCatalogAsync();
  Wait([] { return CatalogManager::Get().IsLoading(); });
  const auto availability = [] { return Catalog::Get().GetItem("tp_small")->availability(); };
  EXPECT_EQ(availability(), Item::Availability::Pending);
  std::filesystem::remove(obstacle);
  Purchasing::GetPendingPurchases();
  Wait([&] { return availability() == Item::Availability::Pending; });
  EXPECT_EQ(availability(), Item::Availability::Available);
  EXPECT_EQ(Files::Read(store), "[]");
  EXPECT_EQ(TP(), tp + 100);
}

// The order service's responses to a refresh of the catalog.
TEST_F(PurchaseJourneyTest, KeepsOldCatalogAfterFailedRefresh) {
  const Fault faults[] = {{.what = Fault::Ignore},
                          {.what = Fault::Delay, .seconds = 1},
                          {.what = Fault::Code, .code = 500},
                          {.what = Fault::Text, .text = "{nonsense"},
                          {.what = Fault::Text, .text = R"({"status": 0, "bundles": 7})"}};
  const size_t count = Catalog::Get().GetAllItems("").size();
  EXPECT_GT(count, 5U);
  for (Fault fault : faults) {
    fault.call = "getCatalog";
    server.Disturb(fault);
    TestGameServer::SetSilent("getCatalog", fault.what == Fault::Ignore);
    CatalogManager::Get().LoadCatalogAsync();
    EXPECT_TRUE(CatalogManager::Get().IsLoading());
    Wait([] { return CatalogManager::Get().IsLoading(); });
    EXPECT_FALSE(CatalogManager::Get().IsLoading()) << fault.what;
    EXPECT_EQ(Catalog::Get().GetAllItems("").size(), count) << fault.what;
  }
}

}  // namespace
}  // namespace qorv
