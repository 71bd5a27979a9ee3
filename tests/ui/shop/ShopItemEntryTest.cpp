// Tests ShopItemEntry, QorvShopCategory and ShopSectionUI with fake items.
#include "ui/shop/ShopItemEntry.h"

#include <gtest/gtest.h>

#include "driver/servers/TestGameServer.h"
#include "engine/screen/Button.h"
#include "engine/screen/Visual.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/catalog/ImageCache.h"
#include "store/offers/DMOfferGroup.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "store/shop/shelves/QorvDustStoreMeteorSlotItem.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/safes/SafeDetailsPopupUI.h"
#include "ui/shop/QorvShopCategory.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopBundleItemEntry.h"
#include "ui/shop/ShopSectionUI.h"

namespace qorv {
namespace {

Ref<Item> Pack(int32_t a_cost, int32_t a_sale, const char* a_banner = "") {
  const auto item = New<Item>();
  item->sku = "pack";
  item->title = "Sack";
  item->description = "7";
  item->banner = a_banner;
  item->cost = a_cost;
  item->sale = a_sale;
  item->currency = TenderType::Basic;
  item->currencyType = "QV-QS-BASIC-1";
  item->products = {{7, "QV-QS-BASIC-2", 1}};
  item->SetAvailability(Item::Availability::Available);
  return item;
}

struct Shelf final : QorvStoreCategory {
  std::vector<Ref<Item>> goods;
  Ref<QorvStoreItem> first;  // may be null
  bool isNew = false;
  TimeSpan remaining;  // 0: not timed
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override {
    a_fill.clear();
    if (first) a_fill.push_back(first);
    for (const Ref<Item>& item : goods) a_fill.push_back(New<QorvCatalogStoreItem>(item, false));
  }
  std::string name() const override { return "Gold"; }
  std::string displayName() const override { return "Gold"; }
  bool IsTimed() const override { return remaining != TimeSpan(); }
  TimeSpan TimeRemaining() const override { return remaining; }
  bool RequiresRefresh() override { return std::exchange(isNew, false); }
  bool IsRefreshing() const override { return false; }
  bool AlwaysDisplay() const override { return false; }
};

struct ShopItemEntryTest : testing::Test {
  TestGame game{"Trained"};
  TestScreen shop = game.Open("QorvShopUI");
  const Ref<Shelf> shelf = New<Shelf>();
  QorvShopCategory* view = nullptr;

  void Show(std::vector<Ref<Item>> a_goods) {
    shelf->goods = std::move(a_goods);
    if (!view) {
      view = GameObjectPool::GetFromPool<QorvShopCategory>(7031011);
      view->Owner().SetParent(&MainUICanvas::Instance()->Owner(), Keep::Local);
      view->Owner().SetActive(true);
      view->Initialize(QorvShopCategory::CategoryType::Gold);
      view->LoadCategory(shelf.Get());
    } else {
      shelf->isNew = true;
    }
    game.Settle();
  }
  TestScreen Card(size_t a_index) const { return TestScreen(view->Entries()[a_index].Get()); }
};

}  // namespace

TEST_F(ShopItemEntryTest, TagsShowDiscount) {
  const struct {
    Ref<Item> item;
    const char* left;
    const char* right;
  } cases[] = {{Pack(500, 375), "Sale", "−25%"},
               {Pack(500, 497), "", ""},
               {Pack(0, 5), "", ""},
               {Pack(500, 375, "best"), "", "Best value"},
               {Pack(500, 500), "", ""}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.item->sale.ToText() + each.item->banner);
    Show({each.item});
    for (const auto& [corner, text] : {std::pair("TagLeft", each.left), {"TagRight", each.right}}) {
      EXPECT_EQ(Card(0).Find(corner)->ChildCount(), *text ? 1 : 0) << corner;
      EXPECT_EQ(*text ? Card(0).Text(std::string(corner) + "/Caption") : "", text);
    }
  }
}

// The reduced price decides whether the player can pay.
TEST_F(ShopItemEntryTest, OffersGoldIfPlayerCannotPay) {
  const int32_t gold = game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD);
  Show({Pack(gold + 100, gold + 25), Pack(gold + 100, gold - 25), Pack(gold, gold)});
  const auto colorOf = [&](size_t a_card) { return Card(a_card).Find("Price/Number")->Get<Visual>()->GetColor(); };
  EXPECT_EQ(colorOf(0), Color(1, 0.451f, 0.392f));
  EXPECT_EQ(colorOf(1), Color(1, 1, 1));
  EXPECT_EQ(colorOf(2), Color(1, 1, 1));
  EXPECT_TRUE(Card(0).Find("Price")->Get<Button>()->Interactive());
  view->Entries()[0]->OnCurrencyButtonClicked();
  game.Settle();
  const TestScreen question(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
  ASSERT_TRUE(question.IsOpen());
  EXPECT_EQ(question.Text("Message"), "You need more gold for this. Duels bring some. Or get it now?");
}

TEST_F(ShopItemEntryTest, OffersDustIfPriceIsInDust) {
  const Ref<Item> sack = Pack(1000000, 1000000);
  sack->currencyType = "QV-QS-BASIC-2";
  Show({sack});
  view->Entries()[0]->ConfirmPurchaseFromDetails();
  game.Settle();
  const TestScreen question(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
  ASSERT_TRUE(question.IsOpen());
  EXPECT_EQ(question.Text("Message"), "You need more dust for this. Sold crystals bring some. Or get it now?");
}

// Buying missing gold directly must not cost more than the smallest pack of the shop.
TEST_F(ShopItemEntryTest, MissingGoldCostsNoMoreThanSmallestPack) {
  const Json catalog = Json::Parse(Files::Read("content/server/Catalog.json"));
  const auto& items = catalog["bundles"].Items();
  const auto pack =
      std::ranges::find_if(items, [](const Json& a_item) { return a_item["sku"].AsText() == "gold_small"; });
  ASSERT_NE(pack, items.end());
  const int32_t amount = static_cast<int32_t>((*pack)["products"][0]["quantity"].AsInt().value_or(0));
  const PayThroughTemplate* rule = PayThroughManager::Get().GetPayThroughTemplate(Enums::RTYPE::GOLD);
  EXPECT_LE(rule->GetResourceCost(amount, true), (*pack)["sale"].AsInt());
}

TEST_F(ShopItemEntryTest, BuysPackOfTokensWithoutDetails) {
  game.Player().Info->IncrementResource(Enums::RTYPE::GOLD, 100);
  const Ref<Item> tokens = Pack(5, 5);
  tokens->products = {{10, "QV-QS-RESOURCE-1", 1}};
  Show({tokens});
  Card(0).Press("Price");
  EXPECT_TRUE(QorvStoreManager::Get().IsQueueActive());
}

TEST_F(ShopItemEntryTest, LockedItemsOpenNoPopup) {
  for (const Ref<QorvStoreItem>& item : {Ref<QorvStoreItem>(New<QorvDustStoreCrystalSlotItem>()),
                                         Ref<QorvStoreItem>(New<QorvDustStoreMeteorSlotItem>())}) {
    shelf->first = item;
    Show({Pack(1, 1)});
    view->Entries()[0]->OnCurrencyButtonClicked();
    game.Settle();
    EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<CrystalInspectionUI>());
    EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<SafeDetailsShopPopupUI>());
  }
}

TEST_F(ShopItemEntryTest, IgnoresLatePictureOfPreviousItem) {
  TestGameServer server;
  server.Reply("late.png", [](const Listener::Request&) {
    return Listener::Reply{.headers = "Content-Type: image/png\r\n", .body = Texture::Make(16, 16)->ToPng()};
  });
  Show({Pack(1, 1)});
  ShopItemEntry& card = *view->Entries()[0];
  const Ref<QorvStoreItem> own(card.StoreItem());
  const Ref<Item> other = Pack(1, 1);
  other->imagePath = server.Address("late.png");
  card.Initialize(New<QorvCatalogStoreItem>(other, false).Get(), view);
  card.Initialize(own.Get(), view);
  server.Frames([&] { return !other->icon(); });
  EXPECT_TRUE(other->icon());
  EXPECT_FALSE(Card(0).IsShown("Downloaded"));
}

TEST_F(ShopItemEntryTest, CardOfBundleOpensDescription) {
  const TestScreen card = game.Open("UI/Shop/ShopSmallBundleItemEntry");
  card.Get<ShopBundleItemEntry>()->Initialize(New<QorvCatalogStoreItem>(Pack(1, 1), false).Get(), nullptr);
  card.Press("Card");
  game.Settle();
  const TestScreen details(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
  EXPECT_EQ(details.Text("Message"), "7");
}

TEST_F(ShopItemEntryTest, OmitsDescriptionOfSeveralPacks) {
  const TestScreen card = game.Open("UI/Shop/ShopBundleItemEntry");
  const auto textFor = [&](const std::string& a_type) {
    const auto group = New<DMOfferGroup>("G");
    const Ref<Item> pack = Pack(1, 1);
    pack->tags = {"grouptype-" + a_type};
    group->AddDMOffer(pack);
    card.Get<ShopBundleItemEntry>()->Initialize(New<QorvCatalogBundleItem>(group).Get(), nullptr);
    return card.Text("Offer/Text");
  };
  EXPECT_EQ(textFor("Single"), "7");
  EXPECT_EQ(textFor("Multiple"), "");
}

// Each update of the catalog creates new items, which load their pictures again.
TEST_F(ShopItemEntryTest, ShowsEarlierPictureWhileLoading) {
  Show({Pack(1, 1)});
  const Ref<Item> updated = Pack(1, 1);
  updated->imagePath = "http://127.0.0.1:1/pack.png";
  ImageCache::SetImage(updated->imagePath, Texture::Make(16, 16));
  view->Entries()[0]->Initialize(New<QorvCatalogStoreItem>(updated, false).Get(), view);
  EXPECT_TRUE(Card(0).IsShown("Downloaded"));
}

TEST_F(ShopItemEntryTest, CategoryReplacesOnlyChangedItems) {
  const std::vector<Ref<Item>> goods = {Pack(1, 1), Pack(2, 2), Pack(3, 3)};
  Show(goods);
  const auto itemsOf = [&] {
    std::vector<QorvStoreItem*> items;
    for (const Ref<ShopItemEntry>& card : view->Entries()) items.push_back(card->StoreItem());
    return items;
  };
  const std::vector<QorvStoreItem*> before = itemsOf();
  Show({goods[0], Pack(20, 20), goods[2]});
  EXPECT_EQ(itemsOf()[0], before[0]);
  EXPECT_NE(itemsOf()[1], before[1]);
  EXPECT_EQ(itemsOf()[2], before[2]);
  EXPECT_EQ(Card(1).Text("Price/Number"), "20");
  Show({goods[2]});
  EXPECT_EQ(itemsOf().size(), 1U);
  EXPECT_EQ(Card(0).Text("Price/Number"), "3");

  const Ref<Item> gone = Pack(4, 4);
  gone->SetAvailability(Item::Availability::NotAvailable);
  Show({gone});  // not for sale: the category keeps its old items
  EXPECT_EQ(Card(0).Text("Price/Number"), "3");
}

TEST_F(ShopItemEntryTest, HidesElapsedCountdown) {
  const TestScreen page = game.Open("UI/Shop/ShopSection");
  auto* section = page.Get<ShopSectionUI>();
  section->Init({ShopSectionUI::CategoryType::Gold});
  EXPECT_FALSE(page.IsShown("Head/Title")) << "before the name of the category is known";
  shelf->goods = {Pack(1, 1)};
  shelf->remaining = TimeSpan::FromSeconds(20);
  section->LoadCategory(*shelf);
  game.Settle();
  EXPECT_EQ(page.Text("Head/Title"), "Gold");
  EXPECT_EQ(page.Text("Time/Left"), "20s");
  shelf->remaining = TimeSpan::FromSeconds(-27);
  game.Settle();
  EXPECT_EQ(page.Text("Time/Left"), "");
}

TEST(ShopCountdowns, UpdateWhenDisplayedTimeChanges) {
  const auto time = [](int a_hours, int a_minutes, int a_seconds) {
    return TimeSpan::FromSeconds(a_hours * 3600 + a_minutes * 60 + a_seconds);
  };
  EXPECT_EQ(ShopSectionUI::SecondsToNextTime(time(2, 5, 30)), 31);
  EXPECT_EQ(ShopSectionUI::SecondsToNextTime(time(0, 45, 20)), 1);
  EXPECT_EQ(ShopSectionUI::SecondsToNextTime(time(0, 0, 30)), 0);
  EXPECT_EQ(ShopBundleItemEntry::SecondsToNextTime(time(3, 12, 40)), 41);
  EXPECT_EQ(ShopBundleItemEntry::SecondsToNextTime(time(1, 1, 40)), 1);
}

}  // namespace qorv
