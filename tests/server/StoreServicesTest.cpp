// The calls that the shop sends to the server.
#include <stdexcept>

#include "foundation/files/Database.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Enum.h"
#include "foundation/types/Enums.h"
#include "tests/server/TestServices.h"

namespace qorv {
namespace {

struct StoreServicesTest : TestServices {
  const Account player = SignIn("one");

  // Returns the order for a purchase with a single part.
  Json Order(const char* a_sku, const char* a_item, int32_t a_quantity) const {
    return Json::Object({{"TransactionRef", std::string("T-") + a_sku},
                         {"SKU", a_sku},
                         {"ItemID", a_item},
                         {"Quantity", a_quantity},
                         {"MailKey", ""}});
  }
  std::string By(const Json& a_message) const { return player.ByContact() + Field("a_msg", a_message); }
  std::string Buy(const Json& a_message) const { return player.ByContact() + Field("a_purchaseMessage", a_message); }
  Json Info() const { return server.Record(player.handle)["Info"]; }
};

// The price must be charged even if the client ends before it reports the purchase.
TEST_F(StoreServicesTest, CreatesAndChargesOnce) {
  server.Give(player.handle, "TP", 100);
  const int64_t gold = Balance(player, "GOLD");
  const int64_t tp = Balance(player, "TP");
  const Json order = Order("gold_small", "QV-QS-BASIC-1", 500);
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Game("QorvStoreAPI/RqCRC", By(order))["Amount"].AsInt(), 500);
  }
  EXPECT_EQ(Balance(player, "GOLD"), gold + 500);
  EXPECT_EQ(Balance(player, "TP"), tp - 20);
  Json report = Json::Object({{"CurrencyType", 2}, {"Amount", 19}, {"SKU", "gold_small"}});
  EXPECT_EQ(Refused("QorvStoreAPI/RepPS", By(report)), "CostMessageError");
  report.Set("Amount", 20);
  Game("QorvStoreAPI/RepPS", By(report));
  EXPECT_EQ(Balance(player, "TP"), tp - 20);
  EXPECT_EQ(Refused("QorvStoreAPI/RepPS", By(report)), "InvalidPurchase");  // there is no other purchase to report

  EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", By(Order("gold_small", "QV-QS-BASIC-2", 500))), "InvalidPurchase");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", By(Order("no_such", "QV-QS-BASIC-2", 500))), "UnknownSKU");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", By(Order("gold_large", "QV-QS-BASIC-1", 12000))), "InsufficientFunds");
  EXPECT_EQ(Balance(player, "GOLD"), gold + 500);
}

// Servers of older versions, to which the operator may return, only know this mark. Without it, they deduct again.
TEST_F(StoreServicesTest, MarksRefundWhenItIsDeducted) {
  const Json reference = Platform(
      "OrderService/verifyPurchase2",
      player.ByCid() + "&price=1.99&currencyCode=USD&productId=tp_small&storeId=DESKTOP&receiptId=r1")["transRefNum"];
  Json order = Order("tp_small", "QV-QS-PREMIUM-1", 100);
  order.Set("TransactionRef", reference);
  order.Set("CurrencyType", static_cast<int32_t>(Enums::RTYPE::TP));
  Game("QorvStoreAPI/RqCRC", By(order));
  server.Refund(player.handle, "tp_small");
  Game("QorvStoreAPI/RqRFC", SignIn("two").ByContact() + Field("a_msg", order));  // somebody else's order
  EXPECT_EQ(Count(Platform("OrderService/pendingRefunds", player.ByCid())["result"]), 1U);
  EXPECT_EQ(Game("QorvStoreAPI/RqRFC", By(order))["Amount"].AsInt(), 100);
  server.Kill();
  Database state(Folders::Files() + "/server/server.db");
  const auto orders = state.Query("select text from notes where kind = 'order'");
  ASSERT_EQ(orders.size(), 1U);
  EXPECT_EQ(Json::Parse(orders[0].Text("text"))["refund"].AsBool(), true);
}

// A record with an unknown resource cannot be loaded any more.
TEST_F(StoreServicesTest, RefusesToGiveUnknownResource) {
  EXPECT_THROW(server.Give(player.handle, "GEMS", 5), std::runtime_error);
  Game("PlayerDataStore/LoadPlayerData", player.ByContact());
}

TEST_F(StoreServicesTest, DeliversAllGoodsOfPaidOfferAfterItsEnd) {
  server.Give(player.handle, "TP", 100);
  server.StartOffer(player.handle, "Crystals", 60);
  const int64_t tp = Balance(player, "TP");
  Game("QorvStoreAPI/RqCRC", By(Order("offer_crystals", "QV-QS-BASIC-2", 60)));
  server.Forward(120);
  Json pack = Order("offer_crystals", "ChestCrystals", 1);
  pack.Set("GeneratorIDs", Json::Array({1, 2}));
  Game("QorvStoreAPI/RqCrStCrPa", By(pack));
  EXPECT_EQ(Balance(player, "TP"), tp - 35);
  pack.Set("TransactionRef", "another purchase");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCrStCrPa", By(pack)), "InvalidPurchase");
}

TEST_F(StoreServicesTest, SellsNoBoosterWithoutEvent) {
  server.Give(player.handle, "TP", 100);
  const int64_t tp = Balance(player, "TP");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCrEvBo", By(Order("event_lantern", "EventLantern", 1))), "InvalidPurchase");
  EXPECT_EQ(Balance(player, "TP"), tp);
}

TEST_F(StoreServicesTest, ChargesForUnequippingCrystal) {
  Game("CrystalAPI/GenerateCrystal",
       player.ByContact() + Field("a_generateMessage", Json::Object({{"GeneratorID", 1}, {"Count", 1}})));
  const int32_t slot = Info()["CrystalInventory"]["m_crystals"][0]["AttributeData"]["S"].AsInt().value_or(0) - 1;
  const auto message = [](int32_t a_index, int32_t a_gold) {
    return Json::Object(
        {{"Index", a_index}, {"OwnerResourceID", "QV-QS-RESOURCE-1"}, {"PrimaryType", 0}, {"PrimaryAmount", a_gold}});
  };
  Game("CrystalAPI/EquipCrystal", player.ByContact() + Field("a_equipMessage", message(0, 0)));
  EXPECT_EQ(Refused("CrystalAPI/UnEquipCrystal", player.ByContact() + Field("a_unEquipMessage", message(slot, 0))),
            "CostMessageError");
}

// The client's content may be older than the server's.
TEST_F(StoreServicesTest, UpgradesNoCrystalForMoreThanDisplayed) {
  server.Give(player.handle, "DUST", 1000);
  Game("CrystalAPI/GenerateCrystal",
       player.ByContact() + Field("a_generateMessage", Json::Object({{"GeneratorID", 1}, {"Count", 1}})));
  const int64_t dust = Balance(player, "DUST");
  const Json message = Json::Object({{"Index", 0}, {"PrimaryCost", 1}, {"SecondaryCost", 0}});
  EXPECT_EQ(Refused("CrystalAPI/UpgradeInventoryCrystal", player.ByContact() + Field("a_upgradeMessage", message)),
            "CostMessageError");
  EXPECT_EQ(Balance(player, "DUST"), dust);
}

// Crystals are identified by their position in the list.
TEST_F(StoreServicesTest, UpgradesNoCrystalForReplacedDevice) {
  server.Give(player.handle, "DUST", 1000);
  Game("CrystalAPI/GenerateCrystal",
       player.ByContact() + Field("a_generateMessage", Json::Object({{"GeneratorID", 1}, {"Count", 1}})));
  const std::string upgrade = player.ByContact() + Field("a_upgradeMessage", Json::Object({{"Index", 0}}));
  for (const char* device : {"phone", "tablet"}) {
    Game("PlayerDataStore/LoadPlayerData", player.ByContact() + "&ClientID=" + device);
  }
  EXPECT_EQ(Refused("CrystalAPI/UpgradeInventoryCrystal", upgrade + "&ClientID=phone"), "ActionBatchFail");
  Game("CrystalAPI/UpgradeInventoryCrystal", upgrade + "&ClientID=tablet");
  EXPECT_EQ(Info()["CrystalInventory"]["m_crystals"][0]["Level"].AsInt(), 2);  // the first upgrade never fails
}

// The tablet does not know the new crystal, so the next one would have another position in its list.
TEST_F(StoreServicesTest, ReloadsCurrentDeviceAfterReplacedOneHasGotCrystals) {
  const auto load = [&](const std::string& a_device) {
    Game("PlayerDataStore/LoadPlayerData", player.ByContact() + "&ClientID=" + a_device);
  };
  const std::string batch =
      player.ByContact() + "&ClientID=tablet" + Field("Batch", Json::Object({{"m_actions", Json::Array()}}));
  load("phone");
  load("tablet");
  Game("PlayerDataStore/GetPvPData", player.ByContact() + "&ClientID=phone");
  Game("ServerActionProcess/ProcessBatch", batch);
  Game("CrystalAPI/GenerateCrystal", player.ByContact() + "&ClientID=phone" +
                                         Field("a_generateMessage", Json::Object({{"GeneratorID", 1}, {"Count", 1}})));
  EXPECT_EQ(Refused("ServerActionProcess/ProcessBatch", batch), "ActionBatchFail");
  load("tablet");
  Game("ServerActionProcess/ProcessBatch", batch);
}

TEST_F(StoreServicesTest, CreatesFriendsGiftOnce) {
  const Account giver = SignIn("giver");
  Platform("FriendService/inviteFriend", giver.ByCid() + "&playerId=" + player.handle);
  Platform("FriendService/acceptInvitation", player.ByCid() + "&playerId=" + giver.handle);
  Platform("FriendService/sendSocialGift", giver.ByCid());
  const auto order = [this](const char* a_reference) {
    Json order = Order("", "QV-QS-BASIC-1", 10);
    order.Set("TransactionRef", a_reference);
    return By(order);
  };
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRCG", order("T-1")), "InvalidPurchase");
  for (int times = 0; times < 2; ++times) {  // as if the client had ended before it requested the goods
    SignIn("one");
    EXPECT_EQ(Count(Platform("FriendService/collectPendingGifts", player.ByCid())["result"]), 1U);
  }
  for (int times = 0; times < 2; ++times) {  // as if the response had been lost
    EXPECT_EQ(Game("QorvStoreAPI/RqCRCG", order("T-2"))["Amount"].AsInt(), 10);
  }
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRCG", order("T-3")), "InvalidPurchase");
  SignIn("one");
  EXPECT_EQ(Count(Platform("FriendService/collectPendingGifts", player.ByCid())["result"]), 0U);
}

TEST_F(StoreServicesTest, CreatesMailContentsOnce) {
  const Json action = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"QV-QS-BASIC-1": 50}})");
  const Json letter = Json::Object({{"sender", ""}, {"subject", "Hi"}, {"body", ""}, {"action", action}});
  server.Mail(player.handle, letter);
  const std::string fields = player.ByCid() + "&recipientAccountIds=" + player.handle + Field("data", letter);
  EXPECT_EQ(Platform("MailboxService/sendMessage", fields)["status"].AsInt(), 0);
  const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"];
  ASSERT_EQ(Count(mail), 3U);
  const auto order = [&](const char* a_item, int32_t a_quantity, const Json& a_mail, const char* a_reference) {
    Json order = Order("", a_item, a_quantity);
    order.Set("TransactionRef", a_reference);
    order.Set("MailKey", a_mail["messageKey"]);
    return order;
  };
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRCG", By(order("QV-QS-BASIC-1", 50, mail[1], "T-0"))), "UnknownMail");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRCG", By(order("QV-QS-PREMIUM-1", 50, mail[0], "T-0"))), "InvalidPurchase");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRCG", By(order("QV-QS-BASIC-1", 51, mail[0], "T-0"))), "InvalidPurchase");

  // The client deletes a mail before it requests the goods. After a lost response, it repeats both calls.
  const int64_t gold = Balance(player, "GOLD");
  const std::string named = player.ByCid() + "&messageKey=" + mail[0]["messageKey"].AsText().value_or("");
  for (const char* reference : {"T-1", "T-2"}) {
    EXPECT_EQ(Platform("MailboxService/deleteMessage", named)["status"].AsInt(), 0);
    Game("QorvStoreAPI/RqCRCG", By(order("QV-QS-BASIC-1", 50, mail[0], reference)));
  }
  EXPECT_EQ(Balance(player, "GOLD"), gold + 50);
  EXPECT_EQ(Count(Platform("MailboxService/getMessagesV2", player.ByCid())["result"]), 2U);
}

TEST_F(StoreServicesTest, CreatesFactionCrystalsForConsole) {
  const auto crystals = [&] { return Count(Info()["CrystalInventory"]["m_crystals"]); };
  const size_t before = crystals();
  const Json made =
      Game("CrystalAPI/GenerateFactionCrystals", player.ByContact() + "&a_faction=TECH")["GeneratedCrystalData"];
  EXPECT_EQ(Count(made), 3U);
  EXPECT_EQ(crystals(), before + 3) << Info()["CrystalInventory"].ToText();
  EXPECT_EQ(Refused("CrystalAPI/GenerateFactionCrystals", player.ByContact() + "&a_faction=9"), "CrystalFail");
}

// No fighter of this faction has helpers, or a power that does damage.
TEST_F(StoreServicesTest, CreatesOnlyCrystalsThatAFighterCanUse) {
  const std::string crystals =
      Game("CrystalAPI/GenerateCrystal",
           player.ByContact() + Field("a_generateMessage", Json::Object({{"GeneratorID", 7}, {"Count", 50}})))
          .ToText();
  EXPECT_NE(crystals.find("PowerCooldownPercent"), crystals.npos);
  EXPECT_EQ(crystals.find("PowerDamagePercent"), crystals.npos);
  EXPECT_EQ(crystals.find("MinionHealthPercent"), crystals.npos);
}

TEST_F(StoreServicesTest, AcceptsReceiptsOfDesktopStoreOnly) {
  const std::string receipt = player.ByCid() + "&price=1.99&currencyCode=USD&receiptId=r1&productId=tp_small";
  EXPECT_EQ(Platform("OrderService/verifyPurchase2", receipt + "&storeId=GOOGLE")["status"].AsInt(), 1102);
  const Json verified = Platform("OrderService/verifyPurchase2", receipt + "&storeId=DESKTOP");
  const std::string reference = verified["transRefNum"].AsText().value_or("");
  EXPECT_EQ(Platform("OrderService/verifyPurchase2", receipt + "&storeId=DESKTOP")["transRefNum"].AsText(), reference);
  const std::string others = SignIn("other").ByCid() + receipt.substr(receipt.find('&')) + "&storeId=DESKTOP";
  EXPECT_EQ(Platform("OrderService/verifyPurchase2", others)["status"].AsInt(), 1102);

  Json order = Order("tp_small", "QV-QS-PREMIUM-1", 100);
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRC", By(order)), "InvalidPurchase");  // not paid yet
  order.Set("TransactionRef", reference);
  const int64_t tp = Balance(player, "TP");
  Game("QorvStoreAPI/RqCRC", By(order));
  Game("QorvStoreAPI/RepPS", By(Json::Object({{"CurrencyType", 4}, {"Amount", 1}, {"SKU", "tp_small"}})));
  EXPECT_EQ(Balance(player, "TP"), tp + 100);
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Platform("OrderService/fulfillOrderV2", player.ByCid() + "&transRefNum=" + reference)["status"].AsInt(),
              0);
  }
  EXPECT_EQ(Platform("OrderService/verifyPurchase2", receipt + "&storeId=DESKTOP")["status"].AsInt(), 1114);
}

TEST_F(StoreServicesTest, CollectsStoredGoodsOnce) {
  server.Give(player.handle, "TP", 200);
  Json safe = Order("bundle_starter", "ChestSafe", 1);
  safe.Set("CrateID", 12);
  safe.Set("CurrentPvPBandID", 1);
  safe.Set("BundleName", "Chest");
  const Json stored = Game("QorvStoreAPI/RqCrStCr", By(safe))["Safes"];
  ASSERT_EQ(Count(stored), 1U);
  EXPECT_EQ(stored[0]["m_safeID"].AsInt(), 12);
  Json pack = Order("bundle_starter", "ChestCrystals", 1);
  pack.Set("GeneratorIDs", Json::Array({1, 2}));
  const Json crystals = Game("QorvStoreAPI/RqCrStCrPa", By(pack))["CrystalPacks"];
  EXPECT_EQ(stored[0]["m_bundleName"].AsText(), "Chest");
  EXPECT_EQ(crystals[0]["m_bundleName"].AsText(), "Crate of the week");  // the title in the catalog
  EXPECT_EQ(crystals[0]["m_rarityCount"][1].AsInt(), 2);
  EXPECT_EQ(Count(Info()["m_purchaseStorage"]["m_storedItems"]), 2U);

  const std::string collect = player.ByContact() + Field("a_message", Json::Object({{"CrystalPack", crystals[0]}}));
  EXPECT_EQ(Count(Game("CrystalAPI/GenerateStorageCrystalPack", collect)["AttributeData"]), 2U);
  EXPECT_EQ(Refused("CrystalAPI/GenerateStorageCrystalPack", collect), "InvalidPurchase");
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.MarkStorageItemsViewedAction, QVClient"}}));
  SendAction(player, Json::Object({{"$type", "QorvSim.Common.SafeLootRoll, QVClient"},
                                   {"m_templateID", 12},
                                   {"m_amountsID", 1},
                                   {"m_location", 3},
                                   {"m_slotNum", stored[0]["m_itemID"]}}));
  EXPECT_EQ(Count(Info()["m_purchaseStorage"]["m_storedItems"]), 0U);
}

TEST_F(StoreServicesTest, RaisesTokenPriceAndCorrectsOutdatedClient) {
  const std::string by = player.ByContact();
  const Json offered = Game("QorvStoreAPI/RequestTokenStoreData", by);
  ASSERT_EQ(Count(offered["TokenPurchaseInfo"]), 3U);
  Json order = Json::Object({{"ResourceID", offered["TokenPurchaseInfo"][0]["TokenResourceID"]},
                             {"SlotIndex", 0},
                             {"Quantity", 2},
                             {"StartCount", 0},
                             {"PurchaseCost", 10 + 15}});
  const int64_t gold = Balance(player, "GOLD");
  EXPECT_EQ(Game("QorvStoreAPI/RequestPurchasePvpStoreToken", Buy(order))["TokenCount"].AsInt(), 2);
  EXPECT_EQ(Balance(player, "GOLD"), gold - 25);

  const Json behind = Game("QorvStoreAPI/RequestPurchasePvpStoreToken", Buy(order));
  EXPECT_EQ(behind["IsSyncMessage"].AsBool(), true);
  EXPECT_EQ(behind["Gold"].AsInt(), 25);
  EXPECT_EQ(behind["TokenCount"].AsInt(), 2);
  EXPECT_EQ(Balance(player, "GOLD"), gold - 25);
  order.Set("StartCount", 2);
  order.Set("Quantity", 49);
  EXPECT_EQ(Refused("QorvStoreAPI/RequestPurchasePvpStoreToken", Buy(order)), "InvalidPurchase");

  server.Forward(24 * 60 * 60);
  EXPECT_EQ(Refused("QorvStoreAPI/RequestPurchasePvpStoreToken", Buy(order)), "InvalidPurchase");
  EXPECT_EQ(Game("QorvStoreAPI/RequestTokenStoreData", by)["TokenPurchaseInfo"][0]["TokenPurchaseCount"].AsInt(), 0);
}

TEST_F(StoreServicesTest, SellsDailyOffersForDust) {
  for (const char* name : {"GOLD", "TP", "DUST"}) server.Give(player.handle, name, 5000);
  const Json offered = Game("QorvStoreAPI/RequestDailyDustStoreRefresh", player.ByContact());
  const Json manifest = Json::Parse(Files::Read("content/resources/Manifests/DustStoreManifestContainer.data"));
  const Json& crystal = offered["m_crystalSlotData"][0];
  const int32_t option = crystal["m_selectedOptionIndex"].AsInt().value_or(0);
  const Json& slot = manifest["CrystalCategoryTemplates"][0]["m_slots"][0];
  const std::string money = slot["m_slotOptions"][static_cast<size_t>(option)]["m_resourceType"].AsText().value_or("");
  Enums::RTYPE type{};
  ASSERT_TRUE(Enum<Enums::RTYPE>::TryParse(money, type));
  const int64_t before = Balance(player, money.c_str());
  const int64_t price = crystal["m_cost"].AsInt64().value_or(0);
  Json order = Json::Object({{"CrystalSlotIndex", 0},
                             {"CrystalSlotOptionIndex", option},
                             {"ResourceType", int32_t(type)},
                             {"PurchaseCost", price - 1}});
  constexpr char c_buyCrystal[] = "QorvStoreAPI/RequestPurchaseDustStoreCrystalSlotItem";
  EXPECT_EQ(Refused(c_buyCrystal, Buy(order)), "CostMessageError");
  order.Set("PurchaseCost", price);
  const Json bought = Game(c_buyCrystal, Buy(order));
  EXPECT_EQ(Count(bought["LootRewards"]["Rewards"]), 1U) << bought.ToText();
  EXPECT_EQ(Refused(c_buyCrystal, Buy(order)), "InvalidPurchase");  // only one per day
  EXPECT_EQ(Balance(player, money.c_str()), before - price);

  constexpr char c_buyMeteor[] = "QorvStoreAPI/RequestPurchaseDustStoreMeteorSlotItem";
  Json meteor = Json::Object(
      {{"MeteorSlotIndex", 0}, {"MeteorSlotOptionIndex", offered["m_meteorSlotData"][0]["m_selectedOptionIndex"]}});
  EXPECT_EQ(Refused(c_buyMeteor, Buy(meteor)), "CostMessageError");
  meteor.Set("SafeID", 999);  // displayed by a client with older content
  EXPECT_EQ(Refused(c_buyMeteor, Buy(meteor)), "InvalidPurchase");
}

TEST_F(StoreServicesTest, DeliversLargeQuantitiesByMail) {
  const Json action = Json::Parse(R"({"consumed": {"Gift": false}, "Gift": {"QV-QS-BASIC-1": 200000, "Safe52": 150}})");
  server.Mail(player.handle, Json::Object({{"sender", ""}, {"subject", "Hi"}, {"body", ""}, {"action", action}}));
  const Json mail = Platform("MailboxService/getMessagesV2", player.ByCid())["result"][0];
  Json order = Order("", "QV-QS-BASIC-1", 200000);
  order.Set("MailKey", mail["messageKey"]);
  EXPECT_EQ(Game("QorvStoreAPI/RqCRCG", By(order))["Amount"].AsInt(), 200000);
  order = Order("", "Safe52", 150);
  order.Set("CrateID", 52);
  order.Set("MailKey", mail["messageKey"]);
  EXPECT_TRUE(Game("QorvStoreAPI/RqCrCrG", By(order))["LootRewards"].IsObject());
}

// Safes are created one by one, so the server would be blocked when the player collects the letter.
TEST_F(StoreServicesTest, RefusesLettersWithAbsurdQuantities) {
  const auto send = [&](const char* a_action) {
    server.Mail(player.handle, Json::Object({{"subject", "Hi"}, {"body", ""}, {"action", Json::Parse(a_action)}}));
  };
  EXPECT_THROW(send(R"({"Gift": {"QV-QS-BASIC-1": 5, "Safe52": 1000000000}})"), std::runtime_error);
  EXPECT_THROW(send(R"({"items": [{"templateId": "CrystalPack1", "quantity": 1001}]})"), std::runtime_error);
  EXPECT_THROW(send(R"({"currency": {"QV-QS-BASIC-1": 10000000000}})"), std::runtime_error);
  send(R"({"Gift": {"QV-QS-BASIC-1": 2000000000, "QV-QS-RESOURCE-1": 50000, "Safe52": 1000}})");
  send(R"({"items": {"templateId": "QV-QS-PREMIUM-1", "quantity": 5000}})");
}

TEST_F(StoreServicesTest, GivesDailyReward) {
  const std::string by = player.ByCid();
  EXPECT_EQ(Platform("OrderService/hasDailyReward", by)["result"].AsInt(), 1);
  const Json first = Platform("OrderService/getDailyRewards", by + "&mailboxDelivery=true");
  EXPECT_EQ(first["activeDay"].AsInt(), 1);
  EXPECT_EQ(first["chosen"][0]["items"][0]["quantity"].AsInt(), 50);
  const Json mail = Platform("MailboxService/getMessagesV2", by)["result"];
  EXPECT_EQ(mail[0]["action"]["items"]["templateId"].AsText(), "QV-QS-BASIC-1");
  EXPECT_NE(Platform("OrderService/getDailyRewards", by)["status"].AsInt(), 0);
  server.Forward(24 * 60 * 60);
  const Json schedule = Platform("OrderService/getDailyRewardSchedule", by);
  EXPECT_EQ(schedule["activeDay"].AsInt(), 2);
  EXPECT_EQ(Count(schedule["ladder"]["1"]["issuedRewards"]), 1U);

  // The client requests the goods with the key of the mail.
  Json gift = Json::Object({{"TransactionRef", "G1"}, {"ItemID", "QV-QS-BASIC-1"}, {"Quantity", 50}});
  gift.Set("MailKey", "99");
  EXPECT_EQ(Refused("QorvStoreAPI/RqCRCG", By(gift)), "UnknownMail");
  gift.Set("MailKey", mail[0]["messageKey"]);
  EXPECT_EQ(Game("QorvStoreAPI/RqCRCG", By(gift))["Amount"].AsInt(), 50);
}

}  // namespace
}  // namespace qorv
