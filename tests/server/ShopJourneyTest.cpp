// The shop's screen: browsing, buying, and being led there when the player lacks money.
#include <gmock/gmock.h>
#include <unistd.h>

#include <algorithm>

#include "client/world/WorldMapClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/Errors.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/CatalogManager.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "store/shop/shelves/QorvStoreItem.h"
#include "tests/server/EventJourney.h"
#include "tests/server/Journey.h"
#include "tests/server/Restarts.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeDetailsPopupUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/CurrencyDetailsPopupUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"
#include "ui/shop/ShopSectionUI.h"

namespace qorv {
namespace {

using CategoryType = QorvShopCategory::CategoryType;
using RTYPE = Enums::RTYPE;

struct ShopFingers {
  static void WaitUntilIdle() { TestGameServer::Pass(2); }
  static void PressPlus(RTYPE a_type) {
    TestScreen(ResourceHUD::Get().GetResourceBar(a_type)->OverlayCanvasGroup().Get()).Press("Add");
    WaitUntilIdle();
  }
  static void OpenShop() {
    TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
    WaitUntilIdle();
  }
  static const ShopSectionUI* PageOf(CategoryType a_type) {
    for (const Ref<ShopSectionUI>& page : QorvShopUI::Instance()->Sections()) {
      if (page->Contains(a_type)) return page.Get();
    }
    return nullptr;
  }
  // Returns true if the page is fully visible, directly right of the shopkeeper.
  static bool StandsAt(CategoryType a_type) {
    const ShopSectionUI* page = PageOf(a_type);
    if (!page) return false;
    const SceneObject& shop = QorvShopUI::Instance()->Owner();
    const float left = shop.PointToLocal(page->Owner().Rect()->Corners()[0]).x - shop.Rect()->Area().x;
    return left > 340 && left < 364;
  }
  static TestScreen Card(const std::string& a_sku) {
    for (const Ref<ShopSectionUI>& page : QorvShopUI::Instance()->Sections()) {
      for (const Ref<QorvShopCategory>& shelf : page->Categories()) {
        for (const Ref<ShopItemEntry>& card : shelf->Entries()) {
          if (card->StoreItem()->Sku() == a_sku) return TestScreen(card.Get());
        }
      }
    }
    ADD_FAILURE() << "no card for " << a_sku;
    return TestScreen(static_cast<SceneObject*>(nullptr));
  }
  static bool IsCovered() { return TestScreen(QorvShopUI::Instance()).IsShown("Waiting"); }
};

struct ShopJourneyTest : Journey, ShopFingers {
  ShopJourneyTest() {
    Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
  }
  // Adds gems and reloads the player, so that the client has them, too.
  void Give(int32_t a_tp) const {
    server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", a_tp);
    const Ref<PlayerData> before(Game().Player->Data);
    QorvSimClient::Get().ReloadPlayerData(false, false, false);
    Wait([&] { return !Game().Player || Game().Player->Data == before; });
  }

  // Returns the balance, after checking that client and server agree.
  int32_t Has(RTYPE a_type, const char* a_name) const {
    const int32_t balance = Game().Player->Data->Info->GetResourceBalance(a_type);
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"][a_name].AsInt().value_or(0), balance) << a_name;
    return balance;
  }
  static int32_t Shown(RTYPE a_type) { return ResourceHUD::Get().GetResourceBar(a_type)->CurrentTextValue(); }
  static bool IsBuying() { return QorvStoreManager::Get().IsQueueActive(); }
  static void BuyWoodenSafe() {
    Card("safe_wooden").Press("Price");
    WaitUntilIdle();
    Seen<SafeDetailsShopPopupUI>().Press("Foot/Buy");
    TestGameServer::Pass(0.5f);
  }
  // Taps until the reveal of the rewards is closed.
  static void Collect() {
    Wait([] { return !SafeOpenUI::IsOpen(); });
    auto* reveal = MainUICanvas::Instance()->Owner().GetInChildren<SafeOpenUI>();
    for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
      reveal->Get<Animator>()->State().Is("Summary") ? reveal->Animator_OnClick() : TestScreen(reveal).Press("Shade");
      TestGameServer::Pass(1);
    }
  }
  static void WaitForQueue() {
    TestGameServer::Frames([] { return QorvStoreManager::Get().IsQueueActive(); });
    TestGameServer::Pass(5);
  }
};

// Starts the client several times.
struct ShopRestartTest : Restarts, ShopFingers {
  // Returns the types of all shelves that have cards.
  static std::string Filled() {
    std::string names;
    for (const Ref<ShopSectionUI>& page : QorvShopUI::Instance()->Sections()) {
      for (const Ref<QorvShopCategory>& shelf : page->Categories()) {
        if (!shelf->Entries().empty()) names += Value(shelf->ShopCategoryType()).ToText() + " ";
      }
    }
    return names;
  }
};

struct ShopEventTest : EventJourney {};

}  // namespace

TEST_F(ShopJourneyTest, BuysMissingGoldAndGems) {
  const int32_t gold = Has(RTYPE::GOLD, "GOLD");
  ASSERT_EQ(Has(RTYPE::TP, "TP"), 20);
  PressPlus(RTYPE::GOLD);
  EXPECT_TRUE(StandsAt(CategoryType::Gold));

  Card("gold_small").Press("Price");
  WaitUntilIdle();
  EXPECT_EQ(Seen<CurrencyDetailsPopupUI>().Text("Header/Title"), "Purse of gold");
  EXPECT_EQ(Seen<CurrencyDetailsPopupUI>().Text("Amount/Number"), "500");
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::GOLD, "GOLD"), gold + 500);
  EXPECT_EQ(Shown(RTYPE::GOLD), gold + 500);
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 0);

  Card("gold_small").Press("Price");
  WaitUntilIdle();
  ASSERT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();
  EXPECT_TRUE(StandsAt(CategoryType::ToiletPaper));
  Card("tp_small").Press("Price");
  WaitUntilIdle();
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 100);
}

// A public network may answer instead of the order service until the player signs in to it.
TEST_F(ShopJourneyTest, AnnouncesPaidGoodsIfReceiptCannotBeVerifiedYet) {
  PressPlus(RTYPE::TP);
  server.Disturb({.call = "verifyPurchase2", .what = Fault::Text, .times = 1, .text = "<html>Sign in</html>"});
  Card("tp_small").Press("Price");
  WaitUntilIdle();
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitUntilIdle();
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "Your purchase is being checked. It will arrive soon.");
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  Purchasing::GetPendingPurchases();
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 120);
}

TEST_F(ShopJourneyTest, BuysOnceOnRepeatedTaps) {
  Give(200);
  const int32_t tp = Has(RTYPE::TP, "TP");
  OpenShop();
  TestScreen(QorvShopUI::Instance()).Press("Tabs/Gold");
  WaitUntilIdle();
  Card("gold_small").Press("Price");
  WaitUntilIdle();
  for (int taps = 0; taps < 4; ++taps) TapPixel({590, 154});  // on "Buy", behind which is the price of a crate
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::TP, "TP"), tp - 20);
}

TEST_F(ShopJourneyTest, UpdatesGemsThatWereSpentOnOtherDevice) {
  PressPlus(RTYPE::GOLD);
  server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", -20);
  Card("gold_small").Press("Price");
  WaitUntilIdle();
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "Purse of gold could not be bought. Try again in a while.");
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 0);
  EXPECT_EQ(Shown(RTYPE::TP), 0);
}

TEST_F(ShopJourneyTest, ScrollsAfterTouchEnds) {
  OpenShop();
  Input::FingerDown(1, {700, 600});
  TestGameServer::Pass(0.5f);
  QorvShopUI::Instance()->Init(CategoryType::Gold, "Test");
  TestGameServer::Pass(1);
  EXPECT_TRUE(StandsAt(CategoryType::Safes));
  Input::FingerUp(1, {700, 600});
  TestGameServer::Pass(1);
  EXPECT_TRUE(StandsAt(CategoryType::Gold));
}

// The catalog is already loaded when the shop is opened for the second time.
TEST_F(ShopJourneyTest, SelectsTabOfOpenedPage) {
  OpenShop();
  TestScreen(QorvShopUI::Instance()).Press("Close");
  WaitUntilIdle();
  TownHUDUI::Get().OpenShop(CategoryType::Gold, "Test");
  WaitUntilIdle();
  TestScreen(QorvShopUI::Instance()).Press("Tabs/Safes");  // does nothing if this tab is already selected
  WaitUntilIdle();
  EXPECT_TRUE(StandsAt(CategoryType::Safes));
}

TEST_F(ShopJourneyTest, HidesTitleOfMap) {
  const TestScreen bar(Screens::TopBar());
  TestScreen(TownHUDUI::Instance()).Press("Attack");
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  PressPlus(RTYPE::GOLD);
  EXPECT_FALSE(bar.IsShown("World"));
  TestScreen(QorvShopUI::Instance()).Press("Close");
  WaitUntilIdle();
  EXPECT_TRUE(bar.IsShown("World"));
}

TEST_F(ShopJourneyTest, UpdatesPriceColorWithBalance) {
  OpenShop();
  const auto color = [] { return Card("safe_wooden").Find("Price/Cost/Number")->Get<Visual>()->GetColor(); };
  const Color before = color();
  Game().Player->Data->Info->DecrementResource(RTYPE::TP, 20);
  EXPECT_NE(color(), before);
  Game().Player->Data->Info->IncrementResource(RTYPE::TP, 20);
  EXPECT_EQ(color(), before);
}

TEST_F(ShopJourneyTest, SafeHoldsGoldShownForPlayersRank) {
  constexpr int32_t c_band = 8, c_woodenSafe = 11;
  const auto rise = New<CSRSetPlayerPvPBandAction>();
  rise->m_bandID = c_band;
  ServerActionManager::SendAction(rise);
  Game().Player->Data->PvP->SetCurrentBandID(c_band);
  const int32_t gold = Has(RTYPE::GOLD, "GOLD");
  OpenShop();
  TestScreen(QorvShopUI::Instance()).Press("Tabs/Safes");
  WaitUntilIdle();
  Card("safe_wooden").Press("Price");
  WaitUntilIdle();
  const std::vector<int32_t> range =
      SafeContents::AmountsOf(*SafeManager::Find(c_woodenSafe))->GetResourceRange(RTYPE::GOLD);
  EXPECT_THAT(Seen<SafeDetailsShopPopupUI>().Text("Lines/Gold/Text"), testing::StartsWith(std::to_string(range[0])));
  Seen<SafeDetailsShopPopupUI>().Press("Foot/Buy");
  Collect();
  WaitForQueue();
  EXPECT_THAT(Has(RTYPE::GOLD, "GOLD") - gold, testing::AllOf(testing::Ge(range[0]), testing::Le(range[1])));
}

// With a fast and a slow response.
TEST_F(ShopJourneyTest, ReturnsToShopAfterOpeningSafe) {
  Give(40);
  int32_t tp = Has(RTYPE::TP, "TP");
  OpenShop();
  for (const bool isSlow : {false, true}) {
    TestScreen(QorvShopUI::Instance()).Press("Tabs/Safes");
    WaitUntilIdle();
    EXPECT_TRUE(StandsAt(CategoryType::Safes));
    if (isSlow) server.Disturb({.call = "RqCrCr", .what = Fault::Hold});
    TestGameServer::SetSilent("RqCrCr", isSlow);
    BuyWoodenSafe();
    if (isSlow) {
      TestGameServer::Pass(3);
      EXPECT_TRUE(IsCovered());
      ShopItemEntry& other = *Card("gold_small").Get<ShopItemEntry>();
      other.BuyItem();
      TestGameServer::Pass(1);
      server.Release("RqCrCr");
      TestGameServer::SetSilent("RqCrCr", false);
    }
    Collect();
    WaitForQueue();
    EXPECT_FALSE(IsCovered());
    EXPECT_TRUE(Seen<QorvShopUI>().IsShown("Header"));
    EXPECT_EQ(Has(RTYPE::TP, "TP"), tp -= 8);
  }
  Card("gold_small").Press("Price");  // nothing must cover the shop
  WaitUntilIdle();
  EXPECT_TRUE(Seen<CurrencyDetailsPopupUI>().IsOpen());
}

// The gem bar stays above the reveal for a moment after the player has paid for opening the safe. Its button opens the
// shop above the reveal.
TEST_F(ShopJourneyTest, StaysHiddenBehindSafeBoughtDuringReveal) {
  Give(1000);
  const auto give = New<CSRAddSafeAction>();
  give->m_safeID = 12;
  ServerActionManager::SendAction(give);
  Game().Player->Data->Info->Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(give->m_safeID), 1));
  TownHUDUI::Get().RefreshLocksmith();
  WaitUntilIdle();
  const TestScreen home(TownHUDUI::Instance());
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5f);
  home.Press("Locksmith/Info/Window/Foot/Now");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  TestGameServer::Pass(0.5f);
  PressPlus(RTYPE::TP);
  ASSERT_TRUE(QorvShopUI::Instance());

  TestScreen(QorvShopUI::Instance()).Press("Tabs/Safes");
  WaitUntilIdle();
  BuyWoodenSafe();
  TestGameServer::Pass(2);
  ASSERT_TRUE(IsBuying());
  EXPECT_EQ(QorvShopUI::Instance()->Get<FadeGroup>()->Opacity(), 0);
  // If the shop could be opened and closed now, it would cover the reveal and wait for its end.
  EXPECT_NE(SeenScreen(&ResourceHUD::Get().GetResourceBar(RTYPE::TP)->OverlayCanvasGroup()->Owner()).Press("Add"), "");
  WaitUntilIdle();
  EXPECT_NE(SeenScreen(&QorvShopUI::Instance()->Owner()).Press("Close"), "");
  Collect();
  WaitForQueue();
  EXPECT_FALSE(IsBuying());
  TestScreen(QorvShopUI::Instance()).Press("Close");
  WaitUntilIdle();
  EXPECT_FALSE(QorvShopUI::Instance());
}

TEST_F(ShopJourneyTest, ClosesAfterPendingPurchase) {
  OpenShop();
  server.Disturb({.call = "RqCRC", .what = Fault::Hold});
  Card("gold_small").Press("Price");
  WaitUntilIdle();
  TestGameServer::SetSilent("RqCRC", true);
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  TestGameServer::Pass(1);
  QorvShopUI::Instance()->Close();
  TestGameServer::Pass(3);
  ASSERT_TRUE(QorvShopUI::Instance());
  EXPECT_TRUE(IsCovered());
  server.Release("RqCRC");
  TestGameServer::SetSilent("RqCRC", false);
  WaitForQueue();
  EXPECT_FALSE(QorvShopUI::Instance());
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 0);
}

TEST_F(ShopJourneyTest, ClosesAfterErrorAtEndOfPurchase) {
  const EventToken listener =
      ShopItemEntry::OnPurchaseComplete.Add(nullptr, [] { throw MissingObject("The listener fails on purpose."); });
  PressPlus(RTYPE::GOLD);
  Card("gold_small").Press("Price");
  WaitUntilIdle();
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  TestGameServer::Pass(10);
  ShopItemEntry::OnPurchaseComplete.Remove(listener);
  EXPECT_FALSE(IsBuying());
  TestScreen(QorvShopUI::Instance()).Press("Close");
  WaitUntilIdle();
  EXPECT_FALSE(QorvShopUI::Instance());
}

TEST_F(ShopJourneyTest, FillsPagesWhenCatalogArrives) {
  OpenShop();
  CatalogManager::Get().LoadCatalogAsync();
  QorvShopUI::Instance()->ReloadCategories();
  WaitUntilIdle();
  EXPECT_TRUE(Card("gold_small").IsOpen());
}

// The late response must have no effect.
TEST_F(ShopJourneyTest, ClosesWhenPlayerIsReloaded) {
  OpenShop();
  server.Disturb({.call = "RqCRC", .what = Fault::Hold});
  Card("gold_small").Press("Price");
  WaitUntilIdle();
  TestGameServer::SetSilent("RqCRC", true);
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  TestGameServer::Pass(1);
  EXPECT_TRUE(IsBuying());
  const Ref<PlayerData> before(Game().Player->Data);
  TownHUDUI::Get().ResetUIAfterResync();
  TestGameServer::Pass(1);
  EXPECT_FALSE(QorvShopUI::Instance());
  EXPECT_FALSE(IsBuying());
  server.Release("RqCRC");
  TestGameServer::SetSilent("RqCRC", false);
  TestGameServer::Pass(5);
  EXPECT_FALSE(IsBuying());
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
  OpenShop();
  EXPECT_FALSE(IsCovered());
}

// The server sells crystals itself, and refuses them if the price of the earlier purchase leaves too little.
TEST_F(ShopJourneyTest, OffersGemsWhileEarlierPurchaseIsReported) {
  const auto crystal = [] { return Card("QV-QS-PREMIUM-1"); };  // the first crystal that costs gems
  OpenShop();
  const int32_t price = crystal().Get<ShopItemEntry>()->StoreItem()->Cost().ToInt32();
  Give(price - 1);
  ASSERT_EQ(Has(RTYPE::TP, "TP"), price + 19);
  server.Disturb({.call = "RepPS", .what = Fault::Hold});
  Card("gold_small").Press("Price");
  WaitUntilIdle();
  TestGameServer::SetSilent("RepPS", true);
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  WaitForQueue();
  crystal().Press("Price");
  WaitUntilIdle();
  EXPECT_FALSE(Seen<CrystalInspectionUI>().IsOpen());
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
  server.Release("RepPS");
  TestGameServer::SetSilent("RepPS", false);
  WaitUntilIdle();
  EXPECT_EQ(Has(RTYPE::TP, "TP"), price - 1);
}

TEST_F(ShopJourneyTest, OpensShelfOfMissingCurrency) {
  const auto ask = [](int32_t a_dust) {
    std::string answer;
    RMTPurchasePrompt::QueryPurchasePayThrough(
        RTYPE::DUST, a_dust, false, "Test",
        [&](PayThroughTemplate&, int32_t a_have, int32_t a_price) {
          answer = "pays " + std::to_string(a_have) + " and " + std::to_string(a_price);
        },
        [&](RTYPE, int32_t) { answer = "has it"; }, [&] { answer = "declined"; });
    WaitUntilIdle();
    Seen<RMTPurchasePrompt>().Press("Go");
    WaitUntilIdle();
    return answer;
  };
  const int32_t dust = Has(RTYPE::DUST, "DUST");
  EXPECT_THAT(ask(dust + 7), testing::StartsWith("pays " + std::to_string(dust) + " and "));
  EXPECT_FALSE(QorvShopUI::Instance());
  EXPECT_EQ(ask(dust + 5000), "declined");
  ASSERT_TRUE(QorvShopUI::Instance());
  EXPECT_TRUE(StandsAt(CategoryType::ToiletPaper));
}

TEST_F(ShopRestartTest, DeliversPurchaseOnceAfterCrash) {
  server.Disturb({.call = "RqCRC", .what = Fault::Hold});
  Play([] {
    OpenShop();
    Card("gold_small").Press("Price");
    WaitUntilIdle();
    TestGameServer::SetSilent("RqCRC", true);
    Journey::Seen<CurrencyDetailsPopupUI>().Press("Buy");
    TestGameServer::Pass(2);
    EXPECT_TRUE(IsCovered());
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    TestGameServer::Pass(20);
    OpenShop();
    EXPECT_FALSE(IsCovered());
    const PlayerInfoData& player = *Journey::Game().Player->Data->Info;
    EXPECT_EQ(player.GetResourceBalance(RTYPE::GOLD), 1000);
    EXPECT_EQ(player.GetResourceBalance(RTYPE::TP), 0);
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt(), 1000);
  });
}

TEST_F(ShopRestartTest, ShowsDailyStoresWithoutCatalog) {
  server.Disturb({.call = "getCatalog", .what = Fault::Code, .times = 2});
  Play([] {
    OpenShop();
    EXPECT_EQ(Filled(), "Token DustMeteor DustCrystal ");
    QorvShopUI::Instance()->Close();
    TestGameServer::Pass(130);
    OpenShop();
    TestGameServer::Pass(10);
    EXPECT_EQ(Filled(), "Safes Token DustMeteor DustCrystal Gold Dust ToiletPaper ");
  });
  // The cached catalog has no prices of the device's store.
  server.Disturb({.call = "getCatalog", .what = Fault::Code, .times = 1000});
  Play([] {
    OpenShop();
    EXPECT_EQ(Filled(), "Safes Token DustMeteor DustCrystal Gold Dust ");
  });
}

TEST_F(ShopEventTest, CountsOpenedSafeForLiveEvent) {
  StartEvents({"Harvest"});
  ShopFingers::OpenShop();
  ShopJourneyTest::BuyWoodenSafe();
  ShopJourneyTest::Collect();
  WaitUntilIdle();
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  const Json& events = record["QorvEventData"]["m_activeThermometerContainer"]["m_componentInstances"];
  const auto isFeast = [](const Json& a_part) { return a_part["m_componentId"].AsInt() == 101; };
  const auto feast = std::ranges::find_if(events.Items(), isFeast);
  ASSERT_NE(feast, events.Items().end());
  EXPECT_EQ((*feast)["m_progressBarInstance"]["PRG"].AsInt(), 10) << events.ToText();
}

}  // namespace qorv
