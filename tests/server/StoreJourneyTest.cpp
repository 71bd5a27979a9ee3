// Purchases with the game's own currencies from the local server.
#include <gmock/gmock.h>

#include <set>

#include "analytics/marketing/QSMarketingManager.h"
#include "engine/animation/Animator.h"
#include "foundation/files/Files.h"
#include "foundation/types/Enum.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "services/mailbox/QorvMailFactory.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/world/MapPOIData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/catalog/Item.h"
#include "store/purchases/OwedGoods.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/StoredPurchase.h"
#include "store/shop/purchases/QorvCatalogPurchaseProcess.h"
#include "store/shop/purchases/QorvLootDisplayProcess.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tests/server/EventJourney.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/friends/FriendsUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/mailbox/MailboxMessageView.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/AcceleratorPopupUI.h"

namespace qorv {
namespace {

struct StoreJourneyTest : EventJourney {
  static constexpr int32_t c_squatters = 4;

  StoreJourneyTest() : EventJourney(WithMoreGoods()) {
    Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
    Give(80);
  }
  // Adds items to the catalog in the server's content, and sells an offer for gold.
  static std::vector<Edit> WithMoreGoods() {
    ContentWith({});
    const auto bundle = [](const char* a_names, const char* a_price, const char* a_products) {
      return std::string("{\"sku\": ") + a_names + R"(, "description": "", "image": "", "banner": "", "position": 9,)" +
             a_price + R"(, "type": "consumable", "tags": [], "expireTime": "", "offer": false, "publicRelId": "",)" +
             R"("purchasable": 1, "products": [)" + a_products + "]},";
    };
    std::string catalog = Files::Read("content/server/Catalog.json");
    const size_t at = catalog.find('{', catalog.find("\"bundles\""));
    catalog.insert(at,
                   bundle(R"("pack1", "title": "Pack")",
                          R"("cost": 250, "sale": 250, "currency": "premium", "currencyType": "QV-QS-PREMIUM-1")",
                          R"({"quantity": 1, "itemId": "Safe11", "price": 200},
                                 {"quantity": 1, "itemId": "QV-QS-RESOURCE-1", "price": 50})") +
                       bundle(R"("palace", "title": "Palace")",
                              R"("cost": 900000, "sale": 900000, "currency": "basic", "currencyType": "QV-QS-BASIC-1")",
                              R"({"quantity": 1, "itemId": "QV-QS-RESOURCE-1", "price": 1})") +
                       bundle(R"("purse", "title": "Purse")",
                              R"("cost": 3, "sale": 3, "currency": "basic", "currencyType": "QV-QS-BASIC-2")",
                              R"({"quantity": 70, "itemId": "QV-QS-BASIC-1", "price": 1})") +
                       bundle(R"("kit", "title": "Kit")",
                              R"("cost": 9, "sale": 9, "currency": "premium", "currencyType": "QV-QS-PREMIUM-1")",
                              R"({"quantity": 70, "itemId": "QV-QS-BASIC-1", "price": 1},
                                 {"quantity": 1, "itemId": "EventLantern", "price": 1})"));
    ReplaceContent("server/Catalog.json", catalog);
    std::string offers = Files::Read("content/server/Offers.json");
    offers.replace(offers.find("premium", offers.find("offer_random_dust")), 7, "basic");
    ReplaceContent("server/Offers.json", offers);
    return {};
  }
  // Adds gems and reloads the player, so that the client has them, too.
  void Give(int32_t a_tp) const {
    server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", a_tp);
    const Ref<PlayerData> before(Game().Player->Data);
    QorvSimClient::Get().ReloadPlayerData(false, false, false);
    Wait([&] { return !Game().Player || Game().Player->Data == before; });
  }
  static PlayerInfoData& Info() { return *Game().Player->Data->Info; }
  // Returns the balance, after checking that client and server agree.
  int32_t Has(const char* a_resource) const {
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    const int32_t amount = record["Info"]["ResourceAmount"]["m_resources"][a_resource].AsInt().value_or(-1);
    Enums::RTYPE type{};
    Enum<Enums::RTYPE>::TryParse(a_resource, type);
    EXPECT_EQ(Info().GetResourceBalance(type), amount) << a_resource;
    EXPECT_EQ(QorvCurrencyManager::Instance()->GetCurrencyForResource(type)->Balance(), amount) << a_resource;
    return amount;
  }

  static QorvShopProcessQueue& Queue() { return QorvStoreManager::Get().ProcessQueue(); }
  static void Enqueue(const char* a_sku) {
    const Ref<Item> item(Catalog::Get().GetItem(a_sku));
    Queue().EnqueueProcess(
        New<QorvCatalogPurchaseProcess>(New<QorvCatalogStoreItem>(item, false), nullptr, nullptr, nullptr, nullptr));
  }
  // Waits until the purchase queue is empty, tapping through all reveals. Returns their number.
  int TapThroughReveals() const {
    int reveals = 0;
    for (int i = 0; i < 400 && Queue().IsQueueActive(); ++i) {
      TestGameServer::Pass(0.5f);
      auto* reveal = MainUICanvas::Instance()->Owner().GetInChildren<SafeOpenUI>();
      if (!reveal) continue;
      ++reveals;
      for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
        reveal->Get<Animator>()->State().Is("Summary") ? reveal->Animator_OnClick() : TestScreen(reveal).Press("Shade");
        TestGameServer::Pass(1);
      }
    }
    EXPECT_FALSE(Queue().IsQueueActive());
    // Waits until the server has charged for the purchase.
    const std::string me = QorvUserManager::LocalPlayerHandleID();
    Wait([&] {
      const Json tp = server.Record(me)["Info"]["ResourceAmount"]["m_resources"]["TP"];
      return Info().GetResourceBalance(Enums::RTYPE::TP) != tp.AsInt().value_or(0);
    });
    return reveals;
  }
};

}  // namespace

TEST_F(StoreJourneyTest, UnlocksEventMapWithBooster) {
  StartEvents({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  WaitUntilIdle();
  const auto buy = [] {
    Seen<ActiveEventsUI>().Press("About/Booster");
    WaitUntilIdle();
    EXPECT_EQ(Seen<AcceleratorPopupUI>().Text("Price/Number"), "40");
    Seen<AcceleratorPopupUI>().Press("Buy");
    WaitUntilIdle();
  };
  server.Disturb({.call = "RqCrEvBo", .what = Fault::Refuse, .code = 0, .text = R"({\"BoosterID\":99})"});
  buy();
  EXPECT_FALSE(Queue().IsQueueActive());
  EXPECT_EQ(Has("TP"), 100);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "Lantern could not be bought. Try again in a while.");
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();
  EXPECT_FALSE(Events().FindActiveEventWithID(c_squatters)->Boosted());

  buy();
  EXPECT_FALSE(Queue().IsQueueActive());
  EXPECT_TRUE(Events().FindActiveEventWithID(c_squatters)->Boosted());
  EXPECT_FALSE(Seen<ActiveEventsUI>().IsShown("About/Booster"));
  const auto maps = Events().m_activeMapContainer.FindAll(*Events().FindActiveEventWithID(c_squatters));
  ASSERT_EQ(maps.size(), 1U);
  for (const Ref<MapPOIData>& point : maps[0]->POIs()) EXPECT_FALSE(point->UnlockTime()) << point->TemplateID();
  EXPECT_EQ(Has("TP"), 60);
  ExpectSameOn(server);
}

TEST_F(StoreJourneyTest, DeliversBoosterFromMail) {
  const Json gift = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"EventLantern": 1}})");
  server.Mail(QorvUserManager::LocalPlayerHandleID(),
              Json::Object({{"sender", ""}, {"subject", "Lantern"}, {"body", ""}, {"action", gift}}));
  TestGameServer::Pass(12);
  TestScreen(TownHUDUI::Instance()).Press("Side/Friends");
  WaitUntilIdle();
  Seen<FriendsUI>().Press("Tabs/Mail");
  WaitUntilIdle();
  for (const MailboxMessageView* view : MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>()) {
    if (view->Shown() && view->Shown()->Subject() == "Lantern") TestScreen(view).Press("Open");
  }
  WaitUntilIdle();
  Seen<MailboxPanel>().Press("Foot/Collect");
  WaitUntilIdle();
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"),
            "No event needs this today. Keep the letter until one does.");
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();

  StartEvents({"Squatters"});
  Seen<MailboxPanel>().Press("Foot/Collect");
  WaitUntilIdle();
  EXPECT_TRUE(Events().FindActiveEventWithID(c_squatters)->Boosted());
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
  ExpectSameOn(server);
}

TEST_F(StoreJourneyTest, SellsNoUselessBooster) {
  const int32_t tp = Has("TP");
  for (const auto& [sku, title] : {std::pair("event_lantern", "Lantern"), std::pair("kit", "Kit")}) {
    Enqueue(sku);
    WaitUntilIdle();
    EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"),
              std::string(title) + " could not be bought. Wait for an event that needs it.");
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    WaitUntilIdle();
  }
  EXPECT_EQ(Has("TP"), tp);
}

TEST_F(StoreJourneyTest, ChargesGoldAndDust) {
  const auto buy = [&](const char* a_sku, int32_t a_gold, int32_t a_dust) {
    const int32_t gold = Has("GOLD") + a_gold;
    const int32_t dust = Has("DUST") + a_dust;
    Enqueue(a_sku);
    EXPECT_EQ(TapThroughReveals(), 0);
    EXPECT_EQ(Has("GOLD"), gold);
    EXPECT_EQ(Has("DUST"), dust);
  };
  buy("purse", 70, -3);
  server.StartOffer(QorvUserManager::LocalPlayerHandleID(), "Surprise", c_hour);
  QSMarketingManager::Instance()->UpdateCatalog();
  Wait([] { return !Catalog::Get().GetItem("offer_random_dust"); });
  buy("offer_random_dust", -30, 110);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// The client displays an old price if the response with the new catalog was lost.
TEST_F(StoreJourneyTest, ChargesOnlyDisplayedPrice) {
  Give(200);
  const int32_t tp = Has("TP");
  for (const char* sku : {"gold_small", "pack1"}) {
    const Ref<Item> item(Catalog::Get().GetItem(sku));
    const Decimal price = item->sale;
    item->sale -= Decimal(5);
    Enqueue(sku);
    EXPECT_EQ(TapThroughReveals(), 0);
    EXPECT_EQ(Has("TP"), tp);
    EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"),
              item->title + " could not be bought. Try again in a while.");
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    WaitUntilIdle();
    EXPECT_EQ(Catalog::Get().GetItem(sku)->sale, price) << "The catalog was not loaded again.";
  }
}

// The game has ended before the server received the request, which is sent again at the next start.
TEST_F(StoreJourneyTest, ChargesOnlyDisplayedPriceAfterRestart) {
  const int32_t tp = Has("TP");
  TransactionReceiptDB& journal = TransactionReceiptDB::Get();
  for (const int32_t rise : {5, 0}) {
    const auto shown = New<Item>(*Catalog::Get().GetItem("gold_small"));
    shown->sale -= Decimal(rise);
    journal.NoteBought(*shown);
    journal.AddOwed(*shown, "rise " + std::to_string(rise), LoginIDs::CID());
    OwedGoods::RequestAgain();
    Wait([&] { return !journal.GetOwed().empty(); });
    TestGameServer::Pass(10);
    EXPECT_EQ(Has("TP"), rise > 0 ? tp : tp - 20);
  }
}

// With different faults in the call that creates the safe.
TEST_F(StoreJourneyTest, ChargesForSafeOnDelivery) {
  Give(100);
  int32_t tp = Has("TP");
  const Fault faults[] = {{.what = Fault::Delay, .seconds = 0.5}, {.what = Fault::LoseResponse}, {.times = 0}};
  for (Fault fault : faults) {
    fault.call = "RqCrCr";
    if (fault.times > 0) server.Disturb(fault);
    Enqueue("safe_wooden");
    EXPECT_EQ(TapThroughReveals(), 1);
    EXPECT_EQ(Has("TP"), tp -= 8);
  }
  const int32_t gold = Has("GOLD");
  server.Disturb({.call = "RqCrCr", .what = Fault::Code, .times = 1000, .code = 500});
  Enqueue("safe_wooden");
  EXPECT_EQ(TapThroughReveals(), 0);
  EXPECT_EQ(Has("TP"), tp);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"),
            "The shop didn't answer. If you have bought Wooden safe all the same, it arrives by itself.");
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");

  Enqueue("gold_small");  // must not receive the goods of the failed purchase
  EXPECT_EQ(TapThroughReveals(), 0);
  EXPECT_EQ(Has("TP"), tp - 20);
  EXPECT_EQ(Has("GOLD"), gold + 500);
}

TEST_F(StoreJourneyTest, DeliversPurchaseAfterLostResponses) {
  const int32_t tp = Has("TP");
  const int32_t gold = Has("GOLD");
  const Ref<PlayerData> before(Game().Player->Data);
  server.Disturb({.call = "RqCRC", .what = Fault::LoseResponse, .times = 4});
  Enqueue("gold_small");
  EXPECT_EQ(TapThroughReveals(), 0);
  EXPECT_THAT(Seen<QorvPlatformMessageBox>().Text("Message"), testing::StartsWith("The shop didn't answer."));
  Wait([&] { return Game().Player->Data == before; });
  EXPECT_EQ(Has("TP"), tp - 20);
  EXPECT_EQ(Has("GOLD"), gold + 500);
}

TEST_F(StoreJourneyTest, ChargesEvenIfReportFails) {
  int32_t tp = Has("TP");
  for (Fault fault :
       {Fault{.what = Fault::Refuse, .code = 1}, Fault{.what = Fault::Code, .times = 1000, .code = 500}}) {
    fault.call = "RepPS";
    server.Disturb(fault);
    Enqueue("gold_small");
    EXPECT_EQ(TapThroughReveals(), 0);
    EXPECT_EQ(Has("TP"), tp -= 20);
  }
}

TEST_F(StoreJourneyTest, BuysPackAsOnePurchase) {
  Give(200);
  const int32_t tp = Has("TP");
  std::vector<int32_t> ledger;
  std::set<std::string> references;
  const auto note = [&](Currency& a_currency, const Decimal& a_change, const PurchaseInfo& a_info) {
    if (a_currency.Tender() != TenderType::Premium) return;
    ledger.push_back(a_change.ToInt32());
    references.insert(a_info.transactionReferenceNumber);
  };
  const EventToken token = Currency::CurrencyLog.Add(&Game(), note);
  Enqueue("pack1");
  EXPECT_EQ(TapThroughReveals(), 1);
  Currency::CurrencyLog.Remove(token);
  EXPECT_EQ(Has("TP"), tp - 250);
  EXPECT_THAT(ledger, testing::ElementsAre(-200, -50));
  EXPECT_EQ(references.size(), 1U);
  using testing::StartsWith;  // the player's id follows
  EXPECT_THAT(server.Log("done QorvStoreAPI/"),
              testing::ElementsAre(StartsWith("done QorvStoreAPI/RqCrCr "), StartsWith("done QorvStoreAPI/RqCT "),
                                   StartsWith("done QorvStoreAPI/RepPS ")));
}

TEST_F(StoreJourneyTest, CancelsPurchasesQueuedBehindFailedOne) {
  const int32_t tp = Has("TP");
  const int32_t gold = Has("GOLD");
  int finished = 0;
  Queue().SetQueueFinishedCallback([&] { ++finished; });
  for (const char* sku : {"gold_small", "palace", "safe_wooden"}) Enqueue(sku);
  const auto loot = New<LootBundle>();
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, 1));
  loot->ReportLootRewards(rewards);
  bool isShown = false;
  Queue().EnqueueProcess(
      New<QorvLootDisplayProcess>(loot, nullptr, [&](bool, LootBundle&) { isShown = true; }, nullptr));
  TestGameServer::Pass(20);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "You don't have enough for this.");
  EXPECT_FALSE(isShown);
  EXPECT_EQ(finished, 0);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  EXPECT_EQ(TapThroughReveals(), 0);
  EXPECT_TRUE(isShown);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(Has("TP"), tp - 20);
  EXPECT_EQ(Has("GOLD"), gold + 500);
}

// Other screens that show safes do this. The shop must not wait for its reveal forever.
TEST_F(StoreJourneyTest, ContinuesIfRevealIsClosedByOtherScreen) {
  Give(100);
  Enqueue("safe_wooden");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  ASSERT_TRUE(SafeOpenUI::IsOpen());
  EXPECT_TRUE(Queue().IsQueueActive());
  SafeOpenUI::CloseSafeOpen();
  TestGameServer::Pass(1);
  EXPECT_FALSE(Queue().IsQueueActive());
}

// The chest's safe and crystals can be opened from the mailbox, also after a restart.
TEST_F(StoreJourneyTest, StoresChestInMailbox) {
  Give(100);
  const int32_t gold = Has("GOLD");
  Enqueue("bundle_starter");
  EXPECT_EQ(TapThroughReveals(), 0);
  EXPECT_EQ(Has("GOLD"), gold + 1000);
  EXPECT_EQ(Has("TP"), 130);
  Give(0);
  const std::vector<Ref<StorageItem>> stored = Info().PurchaseStorage->m_storedItems;
  ASSERT_EQ(stored.size(), 2U);
  const int32_t crystals = Info().CrystalInventory->CrystalCount();
  for (const Ref<StorageItem>& item : stored) {
    int count = 0;
    StoredPurchase::CollectItem(item,
                                [&](LootTableRewards* a_rewards) { count = a_rewards ? a_rewards->Count() : -1; });
    TestGameServer::Frames([&] { return count == 0; });
    EXPECT_GT(count, 0) << StoredPurchase::GetName(*item);
  }
  EXPECT_EQ(Info().CrystalInventory->CrystalCount(), crystals + 3);
  Give(0);
  EXPECT_TRUE(Info().PurchaseStorage->m_storedItems.empty());
  EXPECT_EQ(Info().CrystalInventory->CrystalCount(), crystals + 3);
}

}  // namespace qorv
