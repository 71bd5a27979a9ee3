// The daily offers of the shop (tokens, crystals and meteors), bought from the local server.
#include <gmock/gmock.h>

#include "engine/screen/Button.h"
#include "engine/screen/Control.h"
#include "foundation/Errors.h"
#include "foundation/files/Files.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/units/ITokenResourceObject.h"
#include "simulation/world/PvPData.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/StoreMessages.h"
#include "store/shop/purchases/QorvDustStoreCrystalSlotPurchaseProcess.h"
#include "store/shop/purchases/QorvDustStoreMeteorSlotPurchaseProcess.h"
#include "store/shop/purchases/QorvTokenPurchaseProcess.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "tests/server/Journey.h"
#include "tests/server/OtherDevice.h"
#include "tests/server/Restarts.h"
#include "ui/army/UnitDetailsShopUI.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeDetailsPopupUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"
#include "ui/shop/ShopSectionUI.h"

namespace qorv {
namespace {

using enum Enums::RTYPE;

// The helpers work as a chain: Today brings a shelf up to date and returns its offers, Tap queues
// a purchase, Settle runs frames until the queue is done or a screen needs the player, and Message
// or OpenMeteor deals with that screen. Has and HasCrystals then compare the client with the
// server's record. The helpers that don't need the server member are static, so that fixtures with
// another base can call them too.
struct DailyStoresJourneyTest : Journey {
  using Shelf = Ref<QorvStoreCategory>;

  // The edit swaps the starting resources in the content for larger ones, so that a series of
  // purchases doesn't fail for lack of gold, TP or dust.
  explicit DailyStoresJourneyTest(const Edit& a_edit = {"Trained", R"("GOLD": 500, "TP": 20, "DUST": 5)",
                                                        R"("GOLD": 9000, "TP": 900, "DUST": 900)"})
      : Journey({.content = ContentWith({a_edit})}) {}

  // Looks the data up on each call, because a reload replaces the whole object. A reference taken
  // from it, such as a purchase count, belongs to the old player after a reload.
  static const PlayerData& Player() { return *Game().Player->Data; }
  // Returns null for an unknown name. Poll and On dereference the shelf without a check, so the
  // name must match exactly.
  static Shelf Find(const char* a_name) {
    for (const Shelf& shelf : QorvStoreManager::Get().GetAllCategories()) {
      if (shelf->name() == a_name) return shelf;
    }
    return nullptr;
  }
  // Polls the shelves in each frame, as the shop does. Returns how often they had changes.
  static int Poll(const std::vector<Shelf>& a_shelves) {
    // A change is counted in each frame in which a shelf reports one, so a shelf that changed once
    // adds 1.
    int changes = 0;
    TestGameServer::Frames([&] {
      bool isWaiting = false;
      for (const Shelf& shelf : a_shelves) {
        // RequiresRefresh is asked before IsRefreshing and for each shelf in each frame, since a
        // refresh can begin with that question. Only IsRefreshing may be skipped by the short
        // circuit.
        changes += shelf->RequiresRefresh() ? 1 : 0;
        isWaiting = isWaiting || shelf->IsRefreshing();
      }
      return isWaiting;
    });
    // The loop can end in the frame in which a refresh finishes. This last round counts a change
    // that is reported only after that.
    for (const Shelf& shelf : a_shelves) changes += shelf->RequiresRefresh() ? 1 : 0;
    return changes;
  }
  // Keeps the order of the shelf, so index 0 is its first offer. The item type chosen here also
  // decides which overload of Tap is used later.
  template <class Item>
  static std::vector<Ref<Item>> On(const Shelf& a_shelf) {
    std::vector<Ref<QorvStoreItem>> items;
    a_shelf->GetStoreItems(items);
    std::vector<Ref<Item>> found;
    for (const Ref<QorvStoreItem>& item : items) found.push_back(As<Item>(item));
    return found;
  }
  // Waits for a running refresh before it reads the shelf. The items are those of this moment:
  // after a reload or a new day, call it again to get the current ones.
  template <class Item>
  static std::vector<Ref<Item>> Today(const char* a_shelf) {
    const Shelf shelf = Find(a_shelf);
    Poll({shelf});
    return On<Item>(shelf);
  }

  // --- Purchases ---
  static QorvShopProcessQueue& Queue() { return QorvStoreManager::Get().ProcessQueue(); }
  // The callback holds its own reference to the item, which keeps the item alive for as long as
  // the purchase process keeps the callback.
  static void Tap(const Ref<QorvTokenStoreItem>& a_item) {
    Queue().EnqueueProcess(
        New<QorvTokenPurchaseProcess>(a_item, [a_item] { a_item->UpdateHudWithPendingResourceChange(); }));
  }
  static void Tap(const Ref<QorvDustStoreCrystalSlotItem>& a_item) {
    Queue().EnqueueProcess(New<QorvDustStoreCrystalSlotPurchaseProcess>(a_item, nullptr, nullptr));
  }
  static void Tap(const Ref<QorvDustStoreMeteorSlotItem>& a_item) {
    Queue().EnqueueProcess(New<QorvDustStoreMeteorSlotPurchaseProcess>(a_item, nullptr, nullptr, nullptr, nullptr));
  }
  // Waits until the purchase queue is empty or needs the player. Closes screens that introduce new units meanwhile.
  static void Settle() {
    // An open meteor or message box keeps the queue active until the player acts, so waiting for
    // the queue alone would not end. The caller has to handle that screen afterwards, with
    // OpenMeteor or Message.
    TestGameServer::Frames([] {
      if (SafeOpenUI::IsOpen()) SafeOpenUI::CloseSafeOpen();
      return Queue().IsQueueActive() && !Meteor() && !Box();
    });
    TestGameServer::Pass(1);
  }
  // Searches the canvas on each call and yields null if no such screen is open, which is why
  // Settle and the tests can use the result as a condition.
  static OpenMeteorUI* Meteor() { return MainUICanvas::Instance()->Owner().GetInChildren<OpenMeteorUI>(); }
  static QorvPlatformMessageBox* Box() {
    return MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>();
  }
  static void OpenMeteor() {
    const Ref<OpenMeteorUI> screen = Meteor();
    // A failed ASSERT leaves only this helper, not the test that called it, so the checks after
    // the call still run.
    ASSERT_TRUE(screen);
    TestGameServer::Pass(6);
    // The cards are pressed before the screen is closed. The purchase process stays in the queue
    // until then, and the final Settle lets it end.
    for (CrystalRewardEntry* card : screen->Owner().GetAllInChildren<CrystalRewardEntry>()) TestScreen(card).Press("");
    TestGameServer::Pass(4);
    TestScreen(screen.Get()).Press("Close");
    Settle();
  }
  // Reading a message also dismisses it: the text is taken first, then the button is pressed. A
  // second call therefore returns an empty string unless another box has appeared. An empty result
  // means that no box was open.
  static std::string Message() {
    if (!Box()) return "";
    const std::string text = Seen<QorvPlatformMessageBox>().Text("Message");
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::Pass(2);
    return text;
  }

  // Returns the balance, after checking that client and server agree.
  int32_t Has(Enums::RTYPE a_type) const {
    // Call this only when no purchase is under way. A tap on tokens lowers the client's balance at
    // once, while the server's record follows with the request, so the comparison would fail in
    // between.
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    const std::string name = Value(a_type).ToText();
    // A resource that is missing in the record becomes -1, which can't be mistaken for an empty
    // balance of 0.
    const int32_t amount = record["Info"]["ResourceAmount"]["m_resources"][name].AsInt().value_or(-1);
    EXPECT_EQ(Player().Info->GetResourceBalance(a_type), amount) << name;
    return amount;
  }
  // Like Has, this compares both sides. It counts the entries of the inventory, so a crystal that
  // was added twice on the client shows up as a difference.
  int32_t HasCrystals() const {
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    const auto count = static_cast<int32_t>(record["Info"]["CrystalInventory"]["m_crystals"].Items().size());
    EXPECT_EQ(Player().Info->CrystalInventory->CrystalCount(), count);
    return count;
  }
  // Reads the client only, unlike Has. The result is -1 if the player has no currency for these
  // tokens, as opposed to a balance of 0.
  static int32_t HasTokens(const QorvTokenStoreItem& a_item) {
    const auto* currency =
        QorvCurrencyManager::Instance()->GetTokenCurrency(a_item.ResourceObject()->TokenResourceID());
    return currency ? currency->Balance() : -1;
  }
  // --- Touch input ---
  static void WaitUntilIdle() { TestGameServer::Pass(2); }
  // Starts from the HUD of the town. The wait between the two presses is needed because the tabs
  // belong to the shop screen that the first press opens.
  static void OpenShop(const char* a_tab) {
    TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
    WaitUntilIdle();
    Seen<QorvShopUI>().Press(std::string("Tabs/") + a_tab);
    WaitUntilIdle();
  }
  // The shop must be open. A wrong type or index throws, which ends the test instead of returning
  // an empty card. Tests that go through a reload look the card up again rather than keep it.
  static TestScreen Card(QorvShopCategory::CategoryType a_type, size_t a_index) {
    for (const Ref<ShopSectionUI>& page : QorvShopUI::Instance()->Sections()) {
      for (const Ref<QorvShopCategory>& shelf : page->Categories()) {
        if (shelf->ShopCategoryType() == a_type) return TestScreen(shelf->Entries().at(a_index).Get());
      }
    }
    throw std::runtime_error("There is no such shelf.");
  }
  static void Reload() {
    // Holding a reference keeps the old data alive, so the new data can't be created at the same
    // address. Without it, the comparison of the pointers below could miss the reload.
    const Ref<PlayerData> before(Game().Player->Data);
    QorvSimClient::Get().ReloadPlayerData(false, false, false);
    // The player can be null for a while during the reload, so this is checked before his data is
    // read.
    Wait([&] { return !Game().Player || Game().Player->Data == before; });
  }
};

// Derives from Restarts instead of the journey fixture, hence the alias through which it reaches
// the static helpers.
struct DailyStoresRestartTest : Restarts {
  using Stores = DailyStoresJourneyTest;

  // Each call is a Play of its own that opens the shop anew and passes on the first token card.
  // What a test sees in a second call must have been kept beyond the first one.
  void PlayWithTokens(const std::function<void(const TestScreen&)>& a_run) const {
    Play([&] {
      Stores::OpenShop("Tokens");
      a_run(Stores::Card(QorvShopCategory::CategoryType::Token, 0));
    });
  }
};

// Its town has grown since the current offers were made.
struct GrownTownStoresTest : Journey {
  using Stores = DailyStoresJourneyTest;

  // Two edits apply to the same content: the first gives more resources, the second inserts an
  // m_XP entry with level 5 behind the version.
  GrownTownStoresTest()
      : Journey(
            {.content = ContentWith(
                 {{"Trained", R"("GOLD": 500, "TP": 20, "DUST": 5)", R"("GOLD": 9000, "TP": 900, "DUST": 900)"},
                  {"Trained", R"("Version": 1,)", R"("Version": 1, "m_XP": {"m_level": 5, "m_points": 3000},)"}})}) {}
};

}  // namespace

// An empty message together with an open meteor screen shows that the server accepted the offer.
// Without the message check, a refusal would only be visible as a missing screen.
TEST_F(GrownTownStoresTest, SellsMeteorsForCurrentTownLevel) {
  const Ref<QorvDustStoreMeteorSlotItem> meteor = Stores::Today<QorvDustStoreMeteorSlotItem>("DustMeteor").at(0);
  Stores::Tap(meteor);
  Stores::Settle();
  EXPECT_EQ(Stores::Message(), "");
  EXPECT_TRUE(Stores::Meteor());
}

// The price starts at 10 and rises by 5 with each token, so two purchases lead to 10 + 2 * 5 = 20.
// The second session must show 20 as well, not 10 again.
TEST_F(DailyStoresRestartTest, KeepsTokenPriceAfterRestart) {
  PlayWithTokens([](const TestScreen& a_card) {
    EXPECT_EQ(a_card.Text("Price/Cost/Number"), "10");
    a_card.Press("Price");
    for (int times = 0; times < 2; ++times) {
      Stores::WaitUntilIdle();
      Journey::Seen<UnitDetailsShopUI>().Press("Buy");
      Stores::Settle();
    }
  });
  PlayWithTokens([](const TestScreen& a_card) { EXPECT_EQ(a_card.Text("Price/Cost/Number"), "20"); });
}

// Follows the price and the balance through three stages: while the taps are pending, after the
// server's response, and after a reload that discards what the client had worked out itself.
TEST_F(DailyStoresJourneyTest, RaisesTokenPriceWithEachPurchase) {
  Ref<QorvTokenStoreItem> tokens = Today<QorvTokenStoreItem>("Token").at(0);
  EXPECT_EQ(tokens->Cost(), Decimal(10));
  const int32_t gold = Has(GOLD);
  const int32_t held = HasTokens(*tokens);
  Tap(tokens);
  Tap(tokens);
  // The displayed cost doesn't follow the taps by itself. It stays at 10 until RefreshDisplayCost
  // includes the two pending purchases.
  EXPECT_EQ(tokens->Cost(), Decimal(10)) << "before RefreshDisplayCost";
  tokens->RefreshDisplayCost();
  EXPECT_EQ(tokens->Cost(), Decimal(20));
  // The two tokens cost 10 + 15 = 25. Only the client is read here, because it charges the pending
  // taps before the server has handled them.
  EXPECT_EQ(Player().Info->GetResourceBalance(GOLD), gold - 25);
  Settle();
  EXPECT_EQ(Has(GOLD), gold - 25);
  EXPECT_EQ(HasTokens(*tokens), held + 2);
  Reload();
  EXPECT_EQ(Has(GOLD), gold - 25);
  // The item is fetched again, since the one from before the reload would not show whether the new
  // player data has the right count.
  tokens = Today<QorvTokenStoreItem>("Token").at(0);
  EXPECT_EQ(tokens->Cost(), Decimal(20));
  EXPECT_EQ(HasTokens(*tokens), held + 2);
}

TEST_F(DailyStoresJourneyTest, EndsPurchaseAfterErrorInCallback) {
  const Ref<QorvTokenStoreItem> tokens = Today<QorvTokenStoreItem>("Token").at(0);
  for (const int32_t lostGold : {0, 10000}) {  // the server refuses the second purchase
    // Gold is taken on the server only. In the second round the client still believes that it can
    // pay, so the request is sent and refused. In the first round the amount is 0 and nothing
    // changes.
    server.Give(QorvUserManager::LocalPlayerHandleID(), "GOLD", -lostGold);
    Queue().EnqueueProcess(
        New<QorvTokenPurchaseProcess>(tokens, [] { throw MissingObject("The callback fails on purpose."); }));
    Settle();
    // Message must come before the check of the queue: it closes the box that keeps a refused
    // purchase active. The box is expected only in the second round.
    EXPECT_EQ(Message().empty(), lostGold == 0);
    EXPECT_FALSE(Queue().IsQueueActive());
  }
}

TEST_F(DailyStoresJourneyTest, BuysTokensInShop) {
  OpenShop("Tokens");
  const int32_t gold = Has(GOLD);
  const TestScreen card = Card(QorvShopCategory::CategoryType::Token, 0);
  // The pointer is null if the card shows another kind of item, so the assertion below has to come
  // before its use.
  const auto* tokens = dynamic_cast<QorvTokenStoreItem*>(card.Get<ShopItemEntry>()->StoreItem());
  ASSERT_TRUE(tokens);
  const int32_t held = HasTokens(*tokens);
  card.Press("Price");
  WaitUntilIdle();
  for (int times = 0; times < 2; ++times) {
    Seen<UnitDetailsShopUI>().Press("Buy");
    // Checked before Settle, while the purchase is still in the queue. The button has to stay
    // visible so that the player can tap again.
    EXPECT_TRUE(Seen<UnitDetailsShopUI>().IsShown("Buy")) << "during the purchase";
    Settle();
  }
  EXPECT_EQ(Seen<UnitDetailsShopUI>().Text("Buy/Caption"), "20");
  SeenScreen::PressBack();
  WaitUntilIdle();
  EXPECT_EQ(Has(GOLD), gold - 25);
  // The bar in the HUD is changed separately, through the pending resource change. It must end at
  // the same 25 gold less as the balance, neither lagging behind nor charging twice.
  EXPECT_EQ(ResourceHUD::Get().GetResourceBar(GOLD)->CurrentTextValue(), gold - 25);
  EXPECT_EQ(HasTokens(*tokens), held + 2);
  EXPECT_EQ(card.Text("Price/Cost/Number"), "20");
}

// All common, epic and legendary units and towers have the last level, except for the Dazzler.
struct LastLevelShopTest : DailyStoresJourneyTest {
  // Replaces the two trained citizens with full lists of citizens and towers. AtLastLevel has to
  // be static, because it is called for the arguments of the base constructor, before the object
  // exists.
  LastLevelShopTest()
      : DailyStoresJourneyTest(
            {"Trained",
             R"("AllCitizens": [{"TID": 1, "LVL": 1, "TOK": 0, "FLG": 1}, {"TID": 3, "LVL": 1, "TOK": 0, "FLG": 1}])",
             "\"AllCitizens\": " + AtLastLevel("UnitManifestContainer", "UnitTemplateID", "Rarity") +
                 ", \"AllDefenseTowers\": " + AtLastLevel("TowerDataManifestContainer", "TemplateID", "m_rarity")}) {}
  static std::string AtLastLevel(const std::string& a_manifest, const char* a_id, const char* a_rarity) {
    constexpr int32_t c_dazzler = 11;
    Json list = Json::Array();
    const Json manifest = Json::Parse(Files::Read("content/resources/Manifests/" + a_manifest + ".data"));
    for (const Json& type : manifest["m_templates"].Items()) {
      // A type is left out of the list if it has no tokens, is rare or has the excluded id. Rare
      // tokens therefore remain in demand, and so do those of the excluded type.
      if (type["m_tokenResourceID"].IsNull() || type[a_rarity].AsText() == "RARE" || type[a_id].AsInt() == c_dazzler) {
        continue;
      }
      list.Add(Json::Object({{"TID", type[a_id]}, {"LVL", 7}, {"TOK", 0}, {"FLG", 0}}));
    }
    return list.ToText();
  }
};

TEST_F(LastLevelShopTest, OffersNeededTokensOnly) {
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  // The reroll can choose differently each time, so a single round could pass by chance. Slot 2
  // must hold the same token in all ten rounds, since only that one is still needed there.
  for (int times = 0; times < 10; ++times) {
    server.SendRequest("/Game/QorvStoreAPI/ForceRerollTokenStoreData", "ContactID=" + LoginIDs::CID());
    const Json slots = server.Record(handle)["PvP"]["m_tokenPurchaseInfo"];
    EXPECT_EQ(slots[0]["TokenResourceID"].IsNull(), false) << "even if no common tokens are needed";
    EXPECT_EQ(slots[2]["TokenResourceID"].AsText(), "QV-QS-RESOURCE-13");
  }
  // The rerolls went directly to the server. The client knows nothing of the new slots until it
  // has reloaded the player.
  Reload();
  OpenShop("Tokens");
  const TestScreen card = Card(QorvShopCategory::CategoryType::Token, 0);
  EXPECT_FALSE(card.IsShown("Price/Cost"));
  EXPECT_EQ(card.Text("Price/SoldOut"), "All you need");
}

// Buys through the screens, first a crystal and then a meteor. Each purchase fails once before it
// succeeds, which shows that a failure leaves nothing behind that blocks the next attempt.
TEST_F(DailyStoresJourneyTest, BuysCrystalAndMeteorInShop) {
  OpenShop("Crystals");
  const int32_t held = HasCrystals();
  const TestScreen card = Card(QorvShopCategory::CategoryType::DustCrystal, 0);
  // A cast to a reference throws if the type is wrong, so no check for null is needed.
  const auto& crystal = dynamic_cast<const QorvDustStoreCrystalSlotItem&>(*card.Get<ShopItemEntry>()->StoreItem());
  // The resource that pays for a crystal depends on the offer, so the balance is compared for the
  // type of this item and not for a fixed one.
  const int32_t before = Has(crystal.m_resourceType);
  const auto buy = [&] {
    card.Press("Price");
    WaitUntilIdle();
    Seen<CrystalInspectionUI>().Press("Buy");
    Settle();
    WaitUntilIdle();
  };
  server.Disturb({.call = "RequestPurchaseDustStoreCrystalSlotItem", .what = Fault::Refuse});
  buy();
  EXPECT_NE(Message(), "");
  // The refusal closes the details, which is why buy starts from the card again.
  EXPECT_FALSE(Seen<CrystalInspectionUI>().IsOpen());
  EXPECT_EQ(Has(crystal.m_resourceType), before);
  buy();
  EXPECT_EQ(HasCrystals(), held + 1);
  EXPECT_EQ(Has(crystal.m_resourceType), before - crystal.Cost().ToInt32());
  const auto& made = Player().Info->CrystalInventory->AllCrystals().back();
  // The screen stays open after a purchase, but must now show the crystal the player owns, the
  // last one in the inventory, instead of the offer.
  EXPECT_EQ(Seen<CrystalInspectionUI>().Get<CrystalInspectionUI>()->CrystalInstance(), made.Get());
  EXPECT_FALSE(Seen<CrystalInspectionUI>().IsShown("Buy"));
  EXPECT_TRUE(Seen<CrystalInspectionUI>().IsShown("Upgrade")) << "all attributes must be visible after the purchase";
  SeenScreen::PressBack();
  WaitUntilIdle();
  EXPECT_EQ(card.Text("Price/Bought"), "Bought");
  card.Press("Card");  // opens the details again
  WaitUntilIdle();
  EXPECT_FALSE(Seen<CrystalInspectionUI>().Find("Buy")->Get<Control>()->Usable()) << "the daily limit is reached";
  for (const char* button : {"ShowNext", "HideNext"}) {
    EXPECT_FALSE(Seen<CrystalInspectionUI>().Find(button)->Get<Button>()->Interactive()) << button;
  }
  SeenScreen::PressBack();
  WaitUntilIdle();

  const auto meteorCard = [] { return Card(QorvShopCategory::CategoryType::DustMeteor, 0); };
  const auto buyMeteor = [&] {
    meteorCard().Press("Price");
    WaitUntilIdle();
    Seen<SafeDetailsShopPopupUI>().Press("Buy");
    Settle();
  };
  // Four failures in a row are enough for the client to give up and show a message. A single lost
  // response is made up for without one.
  server.Disturb({.call = "RequestPurchaseDustStoreMeteorSlotItem", .what = Fault::Code, .times = 4, .code = 500});
  buyMeteor();
  EXPECT_NE(Message(), "");
  TestGameServer::Pass(5);  // the player is reloaded, and the shelves with him
  buyMeteor();
  OpenMeteor();
  EXPECT_FALSE(Queue().IsQueueActive());
  EXPECT_FALSE(TestScreen(Screens::TopBar()).IsShown("Town")) << "the name of the town behind the shop";
  // One crystal was bought directly and one came out of the meteor.
  EXPECT_EQ(HasCrystals(), held + 2);
  // The results are ignored on purpose: the call itself checks that client and server agree on
  // each resource.
  for (const auto type : {GOLD, TP, DUST}) Has(type);
  EXPECT_EQ(meteorCard().Get<ShopItemEntry>()->StoreItem()->Count(), 2);
  // One of three meteors is bought so far. Adding 2 on the client reaches the limit of 3 without
  // two more purchases, and the details must then lock the button.
  Player().DustStoreData->GetMeteorSlotData(0)->m_purchaseCount += 2;
  meteorCard().Press("Card");
  WaitUntilIdle();
  EXPECT_FALSE(Seen<SafeDetailsShopPopupUI>().Find("Buy")->Get<Control>()->Usable());
}

TEST_F(DailyStoresJourneyTest, CombinesQuickTapsIntoOnePurchase) {
  const auto price = New<PvpBandShopSettings::TokenSlotProperties>();
  // With these values, the token number n of the day costs 100 + 20 * n. Two are already bought,
  // so the next four cost 160 + 180 + 200 + 220 = 760, and the one after them 240.
  price->StartPrice = 100;
  price->ScalePrice = 20;
  price->TokenLimit = 10;
  const Ref<PvpBandShopSettings>& prices = PvpBandShopManager::Get().Manifest->PvpBandShopSettings;
  // The price table belongs to a shared manager. The authored entry is kept here and put back at
  // the end, so that other tests don't see the changed price.
  const Ref<PvpBandShopSettings::TokenSlotProperties> authored = std::exchange(prices->SlotProperties.at(0), price);
  const std::vector<Ref<QorvTokenStoreItem>> offered = Today<QorvTokenStoreItem>("Token");
  QorvTokenStoreItem& tokens = *offered.at(0);
  // A reference into the current player data. It follows the client's count as long as the player
  // isn't reloaded, and the assignment below doesn't reach the server.
  int32_t& bought = Player().PvP->m_tokenPurchaseInfo[0]->TokenPurchaseCount;
  bought = 2;
  const std::string id = tokens.ResourceObject()->TokenResourceID();
  const int32_t held = HasTokens(tokens);

  constexpr char c_call[] = "RequestPurchasePvpStoreToken";
  // Holds back the first request, the one for the other offer. The following taps have to wait in
  // the queue meanwhile, which gives them time to be combined.
  server.Disturb({.call = c_call, .what = Fault::Hold});
  // Answers the second request with a prepared text, since the count of 2 exists only on the
  // client. The backslashes in the raw string stay in the text, because this is JSON inside a JSON
  // string.
  server.Disturb({.call = c_call,
                  .what = Fault::Refuse,
                  .from = 2,
                  .code = 0,
                  .text = R"({\"IsSyncMessage\":false,\"ResourceID\":\")" + id +
                          R"(\",\"SlotIndex\":0,\"Gold\":760,\"TokenCount\":4})"});
  Tap(offered.at(1));
  // The tap on the other offer has already been charged, so its cost is added back to get the
  // balance before all taps. Its displayed cost is still the old one, as nothing has refreshed it.
  const int32_t gold = Player().Info->GetResourceBalance(GOLD) + offered[1]->Cost().ToInt32();
  for (int i = 0; i < 4; ++i) Tap(offered[0]);
  tokens.RefreshDisplayCost();
  EXPECT_EQ(tokens.Cost(), Decimal(240));
  EXPECT_EQ(Player().Info->GetResourceBalance(GOLD), gold - 760 - 40);  // includes the purchase of the other offer

  server.Release(c_call);
  // The loop runs until a waiting request concerns slot 0, because the request for the other offer
  // can still be found first. The reference keeps the message readable after its request has gone.
  Ref<PurchasePvpTokenMessage> sent;
  TestGameServer::Frames([&] {
    for (const Ref<VTSRequest>& request : ServerActionManager::Get().WaitingRequests()) {
      if (request->URL().ends_with(c_call)) sent = request->Params().at(0).second.To<Ref<PurchasePvpTokenMessage>>();
    }
    return !sent || sent->SlotIndex != 0;
  });
  // One request stands for all four taps. It carries the count it started from, 2, and the sum of
  // the four rising prices.
  EXPECT_EQ(sent->Quantity, 4);
  EXPECT_EQ(sent->StartCount, 2);
  EXPECT_EQ(sent->PurchaseCost, 760);
  Settle();
  EXPECT_EQ(Player().Info->GetResourceBalance(GOLD), gold - 760 - 40);
  EXPECT_EQ(HasTokens(tokens), held + 4);
  // 2 + 4 = 6. Nothing may stay pending, or the next displayed price would include the same taps
  // again.
  EXPECT_EQ(bought, 6);
  EXPECT_EQ(tokens.PendingPurchaseCount, 0);
  prices->SlotProperties[0] = authored;
}

TEST_F(DailyStoresJourneyTest, AdoptsServersCountIfClientIsOutdated) {
  const Ref<QorvTokenStoreItem> tokens = Today<QorvTokenStoreItem>("Token").at(0);
  const std::string id = tokens->ResourceObject()->TokenResourceID();
  int32_t& bought = Player().PvP->m_tokenPurchaseInfo[0]->TokenPurchaseCount;
  // Makes the client believe in 5 purchases, while the prepared answer says 7. In a sync message,
  // the token count is the total for the day and not the quantity of this purchase.
  bought = 5;
  const int32_t gold = Player().Info->GetResourceBalance(GOLD);
  const int32_t held = HasTokens(*tokens);
  server.Disturb({.call = "RequestPurchasePvpStoreToken",
                  .what = Fault::Refuse,
                  .code = 0,
                  .text = R"({\"IsSyncMessage\":true,\"ResourceID\":\")" + id +
                          R"(\",\"SlotIndex\":0,\"Gold\":75,\"TokenCount\":7})"});
  Tap(tokens);
  Settle();
  EXPECT_EQ(bought, 7);
  EXPECT_EQ(HasTokens(*tokens), held + 2);
  // The client makes up for both tokens it didn't know of: the sixth costs 35 and the seventh 40,
  // together 75. The next one then costs 45.
  EXPECT_EQ(Player().Info->GetResourceBalance(GOLD), gold - 75);
  EXPECT_EQ(tokens->Cost(), Decimal(45));
}

TEST_F(DailyStoresJourneyTest, UpdatesShelfThatWasBoughtOutOnOtherDevice) {
  OpenShop("Crystals");
  const auto card = [] { return Card(QorvShopCategory::CategoryType::DustCrystal, 0); };
  const auto item = As<QorvDustStoreCrystalSlotItem>(Ref(card().Get<ShopItemEntry>()->StoreItem()));
  const auto message = New<PurchaseDustStoreCrystalMessage>();
  message->CrystalSlotIndex = 0;
  message->CrystalSlotOptionIndex = Player().DustStoreData->GetCrystalSlotData(0)->m_selectedOptionIndex;
  message->PurchaseCost = item->Cost().ToInt32();
  message->ResourceType = item->m_resourceType;
  // Buys the same slot for the same player, but past this client, which goes on showing the
  // crystal as available.
  OtherDevice(server).Game("QorvStoreAPI/RequestPurchaseDustStoreCrystalSlotItem", "a_purchaseMessage", message);
  card().Press("Price");
  WaitUntilIdle();
  Seen<CrystalInspectionUI>().Press("Buy");
  Settle();
  EXPECT_THAT(Message(), testing::HasSubstr("could not be bought"));
  TestGameServer::Pass(5);
  EXPECT_EQ(card().Text("Price/Bought"), "Bought");
  // Exactly one crystal, the one from the other device. HasCrystals also proves that the client
  // has learned of it.
  EXPECT_EQ(HasCrystals(), 1);
  Has(item->m_resourceType);
}

// Whether the response is late, lost or a refusal.
TEST_F(DailyStoresJourneyTest, ChargesForCrystalsAndMeteorsOnDelivery) {
  const auto crystals = Today<QorvDustStoreCrystalSlotItem>("DustCrystal");
  ASSERT_EQ(crystals.size(), 3U);
  constexpr char c_crystal[] = "RequestPurchaseDustStoreCrystalSlotItem";
  int32_t held = HasCrystals();
  // One fault for each of the three crystals, because a slot can be sold only once. The first two
  // must be invisible to the player apart from the wait.
  const Fault faults[] = {
      {.what = Fault::Delay, .seconds = 0.5}, {.what = Fault::LoseResponse}, {.what = Fault::Refuse}};
  for (size_t i = 0; i < 3; ++i) {
    QorvDustStoreCrystalSlotItem& crystal = *crystals[i];
    const int32_t before = Has(crystal.m_resourceType);
    Fault fault = faults[i];
    fault.call = c_crystal;
    server.Disturb(fault);
    Tap(crystals[i]);
    // Checked before any frame runs: the tap alone must mark the offer as pending.
    EXPECT_EQ(crystal.Availability(), Item::Availability::Pending);
    Settle();
    if (fault.what == Fault::Refuse) {
      EXPECT_NE(Message(), "");
      EXPECT_EQ(Has(crystal.m_resourceType), before);
      EXPECT_EQ(HasCrystals(), held);
      // The fault applied to one request only, so the second attempt on the same slot succeeds and
      // the checks below hold for all three rounds.
      Tap(crystals[i]);
      Settle();
    }
    EXPECT_EQ(Message(), "");
    // After a lost response the client asks again, although the server may have sold the crystal
    // already. The price must be taken once and not once per request.
    EXPECT_EQ(Has(crystal.m_resourceType), before - crystal.Cost().ToInt32());
    EXPECT_EQ(HasCrystals(), ++held);
    EXPECT_EQ(crystal.Availability(), Item::Availability::NotAvailable);
    EXPECT_EQ(crystal.Count(), 0);
  }

  Ref<QorvDustStoreMeteorSlotItem> meteor = Today<QorvDustStoreMeteorSlotItem>("DustMeteor").at(0);
  const int32_t before = Has(meteor->m_resourceType);
  const Ref<PlayerData> player(Game().Player->Data);
  server.Disturb({.call = "RequestPurchaseDustStoreMeteorSlotItem", .what = Fault::Code, .times = 4, .code = 500});
  Tap(meteor);
  Settle();
  EXPECT_THAT(Message(), testing::StartsWith("The shop didn't answer."));
  // Giving up leads to a reload. The shelf must not be read before the new player has arrived, as
  // it would still show the old state.
  Wait([&] { return Game().Player->Data == player; });
  meteor = Today<QorvDustStoreMeteorSlotItem>("DustMeteor").at(0);
  EXPECT_EQ(Has(meteor->m_resourceType), before);
  // All three meteors are left, so the failed purchase hasn't used up one of them.
  EXPECT_EQ(meteor->Count(), 3);
  Tap(meteor);
  Settle();
  OpenMeteor();
  EXPECT_FALSE(Queue().IsQueueActive());
  EXPECT_EQ(HasCrystals(), held + 1);
  EXPECT_EQ(meteor->Count(), 2);
}

TEST_F(DailyStoresJourneyTest, DeliversPurchaseAfterLostResponses) {
  const Ref<QorvTokenStoreItem> tokens = Today<QorvTokenStoreItem>("Token").at(0);
  const int32_t gold = Has(GOLD);
  const int32_t held = HasTokens(*tokens);
  const Ref<PlayerData> before(Game().Player->Data);
  // The server carries out the purchase, but none of its four responses arrives. Compare the error
  // code 500 used for the meteor, after which nothing was bought.
  server.Disturb({.call = "RequestPurchasePvpStoreToken", .what = Fault::LoseResponse, .times = 4});
  Tap(tokens);
  Settle();
  EXPECT_THAT(Message(), testing::StartsWith("The shop didn't answer."));
  Wait([&] { return Game().Player->Data == before; });
  // Four requests, but one charge of 10 and one token. The client learns of them through the
  // reload.
  EXPECT_EQ(Has(GOLD), gold - 10);
  EXPECT_EQ(HasTokens(*tokens), held + 1);
}

// Both the reloaded player and the response contain the crystal.
TEST_F(DailyStoresJourneyTest, CountsPurchaseDuringReloadOnce) {
  const auto crystals = Today<QorvDustStoreCrystalSlotItem>("DustCrystal");
  constexpr char c_call[] = "RequestPurchaseDustStoreCrystalSlotItem";
  int32_t held = HasCrystals();
  for (const bool isReconnecting : {false, true}) {
    server.Disturb({.call = c_call, .what = Fault::Hold});
    TestGameServer::SetSilent(c_call, true);
    // Each round needs a slot of its own, since the first crystal is sold out after the first
    // round.
    Tap(crystals.at(isReconnecting ? 1 : 0));
    TestGameServer::Pass(1);
    const Ref<PlayerData> before(Game().Player->Data);
    QorvSimClient::Get().ReconnectingPlayer = isReconnecting;
    QorvSimClient::Get().ReloadPlayerData(false, false, false);
    TestGameServer::Pass(2);
    server.Release(c_call);
    TestGameServer::SetSilent(c_call, false);
    Wait([&] { return Game().Player->Data == before; });
    Settle();
    // One more per round: a crystal that was added both by the reload and by the response would
    // make it two.
    EXPECT_EQ(HasCrystals(), ++held);
    for (const auto type : {GOLD, TP, DUST}) Has(type);
  }
}

TEST_F(DailyStoresJourneyTest, RefreshesOpenShelvesOnNextDay) {
  const std::vector<Shelf> shelves = {Find("Token"), Find("DustMeteor"), Find("DustCrystal")};
  // Brings the shelves up to date first, so that the counts taken below don't include the initial
  // requests.
  Poll(shelves);
  const auto asked = [&](const char* a_call) { return server.Log(std::string("done QorvStoreAPI/") + a_call).size(); };
  const size_t tokens = asked("RequestTokenStoreData");
  const size_t dust = asked("RequestDailyDustStoreRefresh");
  const Ref<QorvDustStoreCrystalSlotItem> old = On<QorvDustStoreCrystalSlotItem>(shelves[2]).at(0);
  const int32_t before = Has(old->m_resourceType);
  EXPECT_EQ(Poll(shelves), 0);

  const DateTime end = TimeUtility::Server() + TimeSpan::FromDays(1);
  server.Forward(24 * 60 * 60);
  // The server's clock jumps by a day, but the client's estimate of it follows later. Without this
  // wait the client might still treat the offer as valid.
  TestGameServer::Frames([&] { return TimeUtility::Server() < end; });
  Tap(old);  // just before the shelf is refreshed
  Settle();
  EXPECT_NE(Message(), "");
  EXPECT_EQ(Has(old->m_resourceType), before);

  // One change for each of the three shelves, and none in the next round.
  EXPECT_EQ(Poll(shelves), 3);
  EXPECT_EQ(Poll(shelves), 0);
  EXPECT_EQ(asked("RequestTokenStoreData"), tokens + 1);
  // Both dust shelves changed, yet only one request was made: they share it.
  EXPECT_EQ(asked("RequestDailyDustStoreRefresh"), dust + 1);
  EXPECT_EQ(On<QorvDustStoreCrystalSlotItem>(shelves[2]).size(), 3U);
}

// The client has requested the offers of the next day, but still shows the old ones. The server could not notice that
// another crystal was shown, because the price is often the same.
TEST_F(DailyStoresJourneyTest, SellsNoOtherCrystalWhileShelfRefreshes) {
  const Shelf shelf = Find("DustCrystal");
  Poll({shelf});
  const auto old = On<QorvDustStoreCrystalSlotItem>(shelf);
  const int32_t held = HasCrystals();
  const DateTime end = TimeUtility::Server() + TimeSpan::FromDays(1);
  server.Forward(24 * 60 * 60);
  TestGameServer::Frames([&] { return TimeUtility::Server() < end; });
  // The order matters: this question makes the shelf notice the new day. It reports no change yet,
  // because the new offers haven't arrived, but it is refreshing from then on.
  EXPECT_FALSE(shelf->RequiresRefresh());
  ASSERT_TRUE(shelf->IsRefreshing());
  for (const Ref<QorvDustStoreCrystalSlotItem>& crystal : old) {
    Tap(crystal);
    Settle();
    EXPECT_THAT(Message(), testing::EndsWith("could not be bought. This is no longer on sale."));
  }
  EXPECT_EQ(HasCrystals(), held);
}

TEST_F(DailyStoresJourneyTest, RefreshesOpenShopOncePerDay) {
  OpenShop("Crystals");
  const auto asked = [&](const char* a_call) { return server.Log(std::string("done QorvStoreAPI/") + a_call).size(); };
  const size_t tokens = asked("RequestTokenStoreData");
  const size_t dust = asked("RequestDailyDustStoreRefresh");
  // Looks the card up each time and returns a counted reference. The old item thus stays alive,
  // and a new one can't be mistaken for it by its address.
  const auto shown = [] {
    return Ref<QorvStoreItem>(Card(QorvShopCategory::CategoryType::DustCrystal, 0).Get<ShopItemEntry>()->StoreItem());
  };
  const Ref<QorvStoreItem> old = shown();
  server.Forward(24 * 60 * 60);
  TestGameServer::Frames([&] { return asked("RequestDailyDustStoreRefresh") == dust; });
  TestGameServer::Pass(5);
  const Ref<QorvStoreItem> next = shown();
  EXPECT_NE(next, old);
  EXPECT_EQ(next->Availability(), Item::Availability::Available);
  // Gives the open shop time to ask again. The same item and the counts below show that it
  // doesn't.
  TestGameServer::Pass(20);
  EXPECT_EQ(shown(), next);
  EXPECT_EQ(asked("RequestTokenStoreData"), tokens + 1);
  EXPECT_EQ(asked("RequestDailyDustStoreRefresh"), dust + 1);
}

TEST_F(DailyStoresJourneyTest, ClosesDetailsOfOutdatedOffer) {
  OpenShop("Crystals");
  Card(QorvShopCategory::CategoryType::DustCrystal, 0).Press("Price");
  WaitUntilIdle();
  const TestScreen details = Seen<CrystalInspectionUI>();
  const auto asked = [&] { return server.Log("done QorvStoreAPI/RequestDailyDustStoreRefresh").size(); };
  const size_t before = asked();
  server.Forward(24 * 60 * 60);
  TestGameServer::Frames([&] { return asked() == before; });
  TestGameServer::Pass(5);
  // The new day alone doesn't close the details. Only the press on the button finds out that the
  // offer is outdated.
  ASSERT_TRUE(details.IsOpen());
  details.Press("Buy");  // the offer has expired, so nothing is bought
  WaitUntilIdle();
  EXPECT_FALSE(details.IsOpen());
  EXPECT_EQ(Message(), "This is no longer on sale.");
}

TEST_F(DailyStoresJourneyTest, ClosesDetailsOfOutdatedTokens) {
  OpenShop("Tokens");
  const TestScreen card = Card(QorvShopCategory::CategoryType::Token, 0);
  const Ref<QorvStoreItem> old(card.Get<ShopItemEntry>()->StoreItem());
  card.Press("Price");
  WaitUntilIdle();
  const TestScreen details = Seen<UnitDetailsShopUI>();
  server.Forward(24 * 60 * 60);
  // Waits until the card shows the next day's tokens, while the details still refer to the old
  // ones. The reference in old keeps the pointer comparison reliable.
  TestGameServer::Frames([&] { return card.Get<ShopItemEntry>()->StoreItem() == old.Get(); });
  ASSERT_TRUE(details.IsOpen());
  const int32_t gold = Has(GOLD);
  details.Press("Buy");
  WaitUntilIdle();
  EXPECT_FALSE(details.IsOpen());
  EXPECT_EQ(Message(), "This is no longer on sale.");
  EXPECT_EQ(Has(GOLD), gold);
}

TEST_F(DailyStoresJourneyTest, LocksCardsWithoutAccessToCrystals) {
  // Must be set before the shelves are read, because Today returns the items as they are at that
  // moment.
  Player().Challenges->SetCrystalAccessGranted(false);
  for (const char* name : {"DustMeteor", "DustCrystal"}) {
    const auto items = Today<QorvStoreItem>(name);
    ASSERT_EQ(items.size(), 3U) << name;
    for (const Ref<QorvStoreItem>& item : items) {
      EXPECT_TRUE(item->IsFake());
      EXPECT_EQ(item->Availability(), Item::Availability::NotAvailable);
      // The joined string is empty only if all three texts are, so one comparison covers them.
      EXPECT_EQ(item->Title() + item->Description() + item->Sku(), "");
    }
  }
}

}  // namespace qorv
