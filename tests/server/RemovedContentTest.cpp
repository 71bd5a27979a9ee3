// Players whose records refer to content that an update has removed.
#include <gmock/gmock.h>

#include <algorithm>
#include <iterator>
#include <ostream>

#include "simulation/economy/safes/Locksmith.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "store/shop/goods/StoredPurchase.h"
#include "tests/server/Journey.h"
#include "tests/server/TestServices.h"
#include "tests/support/LogLines.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct Removed {
  const char* name;
  std::vector<Journey::Edit> edits;  // 987654 is the id of removed content
  friend void PrintTo(const Removed& a_case, std::ostream* a_out) { *a_out << a_case.name; }
};

const Removed c_removed[] = {
    {"Unit",
     {{"Trained", R"({"TID": 3, "LVL")", R"({"TID": 987654, "LVL")"},
      {"Trained", R"("m_occupantIDs": [1, 3,)", R"("m_occupantIDs": [1, 987654,)"}}},
    {"Tower",
     {{"Trained", R"("m_towerSlots": [1101, 0])",
       R"("m_towerSlots": [1101, 987654], "AllDefenseTowers": [{"TID": 987654, "LVL": 1}])"}}},
    {"CrystalRank", {{"Trained", R"("m_rank": 0)", R"("m_rank": 9)"}}},
    {"Safe", {{"Trained", R"("TemplateID": 12)", R"("TemplateID": 987654)"}}},
    {"LootAmounts", {{"Trained", R"("AmountID": 112)", R"("AmountID": 987654)"}}},
};

struct RemovedContentTest : Journey, testing::WithParamInterface<Removed> {
  RemovedContentTest() : Journey({.content = ContentWith(Edits())}) {}

  static std::vector<Edit> Edits() {
    std::vector<Edit> edits = {
        {"Trained", R"("HasRevievedCrystal": false)", R"("HasRevievedCrystal": true)"},
        {"Trained", R"("m_safeSlots": [null,)", R"("m_safeSlots": [{"TemplateID": 12, "AmountID": 112, "Level": 1},)"}};
    std::ranges::copy(GetParam().edits, std::back_inserter(edits));
    return edits;
  }
  static void Press(const char* a_button) {
    TestScreen(&MainUICanvas::Instance()->Owner()).Press(a_button);
    TestGameServer::Pass(3);
  }
};

}  // namespace

TEST_P(RemovedContentTest, KeepsGamePlayable) {
  const LogLines errors(LogLevel::Error);
  Press("Menu/Arsenal");
  Press("Tabs/Crystals");
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_THAT(*Game().PlayerTown->Data->m_towerSlots, testing::ElementsAre(1101, 0));

  Press("Locksmith/Slots/1/Slot/Locked/Face");
  Press("Locksmith/Info/Window/Foot/Now");
  EXPECT_FALSE(Game().Player->Data->Info->Locksmith->GetSafe(0));
  for (int taps = 0; taps < 20 && SafeOpenUI::IsOpen(); ++taps) {
    TapPixel({100, 100});
    TestGameServer::Pass(1);
  }

  OpenFirstPoint();
  BeginFight();
  EXPECT_EQ(errors.Count("Engine: "), 0U) << errors.Text();
  EXPECT_THAT(server.Log("refused"), testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(, RemovedContentTest, testing::ValuesIn(c_removed),
                         [](const auto& a_info) { return a_info.param.name; });

const std::vector<Journey::Edit> c_removedSafes = {
    {"Trained", R"("PvP": {)", R"("PvP": {"m_pendingRewards": [
        {"m_id": 1, "m_crateData": {"TemplateID": 987654, "AmountID": 112}},
        {"m_id": 2, "m_crateData": {"TemplateID": 12, "AmountID": 987654}}],)"},
    {"Trained", R"("m_purchaseStorage": {)", R"("m_purchaseStorage": {"m_storedItems": [
        {"$type": "QorvSim.Common.StorageSafe, QVClient", "m_itemID": 3, "m_safeID": 987654}])"},
    {"Trained", R"("m_clientGuildData": null)", R"("m_clientGuildData": {"GuildSafe": {
        "m_guildSafe": {"TemplateID": 987654, "AmountID": 112},
        "m_expirationTimer": {"m_startTime": 0.0, "m_length": "99999"}}})"},
};

struct RemovedSafesTest : Journey {
  RemovedSafesTest() : Journey({.content = ContentWith(c_removedSafes)}) {}
};

TEST_F(RemovedSafesTest, CanBeOpened) {
  const PlayerData& player = *Game().Player->Data;
  std::vector<bool> opened;
  const auto add = [&](const LootTableRewards* a_rewards) { opened.push_back(a_rewards != nullptr); };
  for (const int32_t id : {1, 2}) {
    player.PvP->RewardCrate(Ref(player.PvP->GetCrateByID(id)), add);
    TestGameServer::Pass(1);
  }
  StoredPurchase::CollectItem(player.Info->PurchaseStorage->m_storedItems.at(0), add);
  player.ClientGuildData->GuildSafe()->GetRewards(add);
  TestGameServer::Pass(1);
  EXPECT_THAT(opened, testing::ElementsAre(true, true, true, true));
}

const std::vector<Journey::Edit> c_unlockedSafe = {
    {"Trained", R"("m_safeSlots": [null,)", R"("m_safeSlots": [{
        "TemplateID": 987654, "AmountID": 112, "UnlockTimer": {"m_startTime": 0.0, "m_length": "10"}},)"},
};

struct UnlockedSafeTest : TestServices {
  UnlockedSafeTest() : TestServices({.content = GameStart::ContentWith(c_unlockedSafe)}) {}
};

TEST_F(UnlockedSafeTest, CanBeOpenedByClientThatWasRunningDuringUpdate) {
  const Account player = SignIn("one");
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.SafeLootRoll, QVClient"},
                                   {"m_templateID", 987654},
                                   {"m_amountsID", 112},
                                   {"m_slotNum", 0}}));
}

const std::vector<Journey::Edit> c_removedUnit = {
    {"Trained", R"({"TID": 3,)", R"({"TID": 987654, "CSD": {"CRY": [
        null, {"AttributeData": {"S": 2, "RAR": 3, "PMN": "HealthPercent", "SMN": []}, "Level": 5}]},)"},
    {"Rival", R"({"TID": 3,)", R"({"TID": 987654,)"},
};

struct RemovedUnitTest : TestServices {
  RemovedUnitTest() : TestServices({.content = GameStart::ContentWith(c_removedUnit)}) {}
};

TEST_F(RemovedUnitTest, ReturnsCrystals) {
  const Account player = SignIn("one");
  for (int loads = 0; loads < 2; ++loads) {
    const Json record = Game("PlayerDataStore/LoadPlayerData", player.ByContact())["Obj"];
    EXPECT_EQ(Count(record["Info"]["CrystalInventory"]["m_crystals"]), 1U);
  }
}

TEST_F(RemovedUnitTest, IsMissingInAttacks) {
  const Account player = SignIn("one");
  server.Attack(player.handle);
  EXPECT_EQ(Count(Game("AttackLedger/GetBattleRecords", player.ByContact())["m_battleRecords"]), 1U);
}

struct RemovedItemTest : TestServices {
  RemovedItemTest() : TestServices({.content = GameStart::ContentWith({})}) {}

  const Account player = SignIn("one");

  Json Pay(const std::string& a_sku, const std::string& a_receipt) const {
    return Platform("OrderService/verifyPurchase2", player.ByCid() + "&price=1.99&currencyCode=USD&productId=" + a_sku +
                                                        "&storeId=DESKTOP&receiptId=" + a_receipt)["transRefNum"];
  }
  std::string Order(const char* a_sku, const Json& a_payment, const char* a_item, int32_t a_quantity) const {
    return player.ByContact() +
           Field("a_msg",
                 Json::Object(
                     {{"TransactionRef", a_payment}, {"SKU", a_sku}, {"ItemID", a_item}, {"Quantity", a_quantity}}));
  }
  static void ReplaceCatalog(const std::string& a_items) {
    GameStart::ReplaceContent("server/Catalog.json", R"({"categories": [{"skus": []}], "bundles": [)" + a_items + "]}");
  }
  static void SellGems(int32_t a_quantity, const std::string& a_price = "1.99") {
    ReplaceCatalog(R"({"sku": "tp_small", "currency": "real", "sale": )" + a_price + R"(, "products": [{"quantity": )" +
                   std::to_string(a_quantity) + R"(, "itemId": "QV-QS-PREMIUM-1"}]})");
  }
  // Pays $1.99 for 100 gems.
  void BuyGems() const {
    const int64_t gems = Balance(player, "TP");
    Game("QorvStoreAPI/RqCRC", Order("tp_small", Pay("tp_small", "r1"), "QV-QS-PREMIUM-1", 100));
    EXPECT_EQ(Balance(player, "TP"), gems + 100);
  }
};

TEST_F(RemovedItemTest, IsDeliveredAfterChangeOfPrice) {
  SellGems(100, "2.99");
  BuyGems();
}

TEST_F(RemovedItemTest, IsDeliveredIfPaidBefore) {
  const auto request = [&](const Json& a_payment, int32_t a_quantity) {
    Game("QorvStoreAPI/RqCRC", Order("tp_small", a_payment, "QV-QS-PREMIUM-1", a_quantity));
  };
  const Json payments[] = {Pay("tp_small", "r1"), Pay("tp_small", "r2"), Pay("tp_small", "r3")};

  const int64_t gems = Balance(player, "TP");
  SellGems(120);
  request(payments[0], 100);
  request(payments[1], 120);
  ReplaceCatalog("");
  request(payments[2], 100);
  EXPECT_EQ(Balance(player, "TP"), gems + 320);
  server.Refund(player.handle, "tp_small");
  EXPECT_EQ(Count(Platform("OrderService/pendingRefunds", player.ByCid())["result"]), 1U);
}

// The shop is open while the operator changes the catalog.
TEST_F(RemovedItemTest, IsSoldAsDisplayed) {
  Platform("OrderService/getCatalog", player.ByCid());
  server.Give(player.handle, "TP", 100);
  const int64_t gems = Balance(player, "TP");
  ReplaceCatalog(R"({"sku": "gold_small", "currency": "premium", "sale": 30,
                     "products": [{"quantity": 400, "itemId": "QV-QS-BASIC-1"}]})");
  Game("QorvStoreAPI/RqCRC", Order("gold_small", "T-1", "QV-QS-BASIC-1", 500));
  EXPECT_EQ(Balance(player, "TP"), gems - 20);
  BuyGems();
}

// The client requests goods of an old catalog, because the responses with the new ones were lost or the player has paid
// later.
TEST_F(RemovedItemTest, IsDeliveredIfDisplayedBefore) {
  Platform("OrderService/getCatalog", player.ByCid());
  for (const int32_t quantity : {120, 140}) {
    SellGems(quantity);
    for (int times = 0; times < 2; ++times) Platform("OrderService/getCatalog", player.ByCid());
  }
  BuyGems();
}

// Another player has bought it on the same device, and lets it go to this town.
TEST_F(RemovedItemTest, IsDeliveredIfDisplayedToBuyer) {
  Platform("OrderService/getCatalog", SignIn("buyer").ByCid());
  SellGems(120);
  Platform("OrderService/getCatalog", player.ByCid());
  BuyGems();
}

// The client requests the goods of an old pack: it was started again, or the response with the new catalog was lost.
TEST_F(RemovedItemTest, IsSoldAsWholePack) {
  const auto sell = [&](int32_t a_dust) {
    ReplaceCatalog(
        R"({"sku": "pack", "currency": "premium", "currencyType": "QV-QS-PREMIUM-1", "sale": 20, "products": [
        {"quantity": 7, "itemId": "QV-QS-BASIC-1"}, {"quantity": )" +
        std::to_string(a_dust) + R"(, "itemId": "QV-QS-BASIC-2"}]})");
    Platform("OrderService/getCatalog", player.ByCid());
  };
  server.Give(player.handle, "TP", 100);
  const int64_t gems = Balance(player, "TP");
  const int64_t dust = Balance(player, "DUST");
  sell(5);
  Game("QorvStoreAPI/RqCRC", Order("pack", "paid", "QV-QS-BASIC-1", 7));
  sell(6);
  Game("QorvStoreAPI/RqCRC", Order("pack", "paid", "QV-QS-BASIC-2", 5));
  EXPECT_EQ(Balance(player, "DUST"), dust + 5);
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", Order("pack", "new", "QV-QS-BASIC-2", 5)), "InvalidPurchase");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", Order("pack", "new", "QV-QS-BASIC-1", 7)), "InvalidPurchase");
  EXPECT_EQ(Balance(player, "TP"), gems - 20);
}

// The purchase was interrupted and continued at the next start, after the event.
TEST_F(RemovedItemTest, IsMailedIfItIsPartOfPack) {
  ReplaceCatalog(R"({"sku": "kit", "title": "Kit", "currency": "premium", "currencyType": "QV-QS-PREMIUM-1", "sale": 9,
      "products": [{"quantity": 7, "itemId": "QV-QS-BASIC-1"}, {"quantity": 1, "itemId": "EventLantern"}]})");
  Game("QorvStoreAPI/RqCrEvBo", Order("kit", "T-1", "EventLantern", 1));
  const Json letter = Platform("MailboxService/getMessagesV2", player.ByCid())["result"][0];
  EXPECT_EQ(letter["subject"].AsText(), "Kit");
  EXPECT_EQ(letter["action"]["Gift"]["EventLantern"].AsInt(), 1);
}

// An update replaces the dust of a pack by gems.
TEST_F(RemovedItemTest, IsNotDeliveredTogetherWithItsReplacement) {
  constexpr const char* c_gold = "QV-QS-BASIC-1";
  constexpr const char* c_dust = "QV-QS-BASIC-2";
  constexpr const char* c_gems = "QV-QS-PREMIUM-1";
  const auto sell = [](const std::string& a_item) {
    ReplaceCatalog(R"({"sku": "pack", "currency": "real", "sale": 1.99, "products": [
        {"quantity": 7, "itemId": "QV-QS-BASIC-1"}, {"quantity": 7, "itemId": ")" +
                   a_item + R"("}]})");
  };
  for (const char* first : {c_dust, c_gems}) {
    SCOPED_TRACE(first);
    sell(c_dust);
    const Json payment = Pay("pack", first);
    const auto order = [&](const char* a_item) { return Order("pack", payment, a_item, 7); };
    Game("QorvStoreAPI/RqCRC", order(c_gold));
    if (first == c_dust) Game("QorvStoreAPI/RqCRC", order(first));
    sell(c_gems);
    Game("QorvStoreAPI/RqCRC", order(first));
    EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", order(first == c_dust ? c_gems : c_dust)), "InvalidPurchase");
  }
}

}  // namespace qorv
