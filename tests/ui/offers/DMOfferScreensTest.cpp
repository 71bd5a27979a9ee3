#include <gmock/gmock.h>

#include "client/input/InputManager.h"
#include "driver/screens/CoveredContent.h"
#include "driver/screens/ScreenChecks.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"
#include "engine/screen/Visual.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerRecords.h"
#include "store/offers/DMOfferSettings.h"
#include "store/purchases/Factory.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tests/store/offers/TestOffers.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/offers/DMOfferUIAlaCarte.h"
#include "ui/offers/DMOfferUIMulti.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/offers/DMOfferViewAlaCarte.h"
#include "ui/offers/DMOfferViewBaseAlaCarte.h"
#include "ui/offers/DMOfferViewMulti.h"
#include "ui/offers/DMPreOfferUI.h"
#include "ui/offers/OfferProducts.h"

namespace qorv {

using testing::ElementsAre;

struct DMOfferScreensTest : TestOffers {
  template <class Screen>
  TestScreen Seen() const {
    return TestScreen(game.Canvas().Owner().GetInChildren<Screen>());
  }
  static std::string Gold(int a_amount) {
    return R"({"itemId": "QV-QS-BASIC-1", "price": 1, "quantity": )" + std::to_string(a_amount) + "}";
  }
  // Returns a catalog item that expires in one hour.
  std::string Item(const std::string& a_sku, const std::string& a_type, const std::string& a_cost,
                   const std::string& a_products, const std::string& a_more = "") const {
    return R"({"sku": ")" + a_sku + R"(", "title": ")" + a_sku + R"(", "currency": "premium", "publicRelId": "r",)" +
           R"("offer": true, "expireTime": ")" + end + R"(", "cost": )" + a_cost + R"(, "tags": ["groupid-G", )" +
           R"("grouptype-)" + a_type + "\"" + a_more + R"(], "products": [)" + a_products + "]}";
  }
  // Returns an offer of 5 gold.
  std::string Priced(const std::string& a_sku, int32_t a_price, const std::string& a_tender = "premium",
                     const std::string& a_currency = "QV-QS-PREMIUM-1") const {
    return R"({"sku": ")" + a_sku + R"(", "sale": )" + std::to_string(a_price) + R"(, "currency": ")" + a_tender +
           R"(", "currencyType": ")" + a_currency + R"(", "publicRelId": "r", "expireTime": ")" + end +
           R"(", "products": [)" + Gold(5) + "]}";
  }
  void Show(const std::string& a_sku) {
    Manager().CheckAndShowDMOffers();
    Manager().CreateAndDisplayOffer(*Catalog::Get().GetItem(a_sku), [this] { ++closed; }, false, true);
    game.Settle();
  }

  const std::string end = In(1);
  int closed = 0;
};

TEST_F(DMOfferScreensTest, SortsPacksByPriceAndOpensDetails) {
  Open(Item("b", "Multiple", "4.99", Gold(500)) + "," + Item("a", "Multiple", "1.99", Gold(100)) + "," +
       Item("c", "Multiple", "9.99", Gold(1250)));
  Show("b");
  const TestScreen packs = Seen<DMOfferUIMulti>();
  ASSERT_TRUE(packs.IsOpen());
  std::vector<std::string> titles;
  std::string glows;
  for (const Ref<DMOfferViewMulti>& card : packs.Get<DMOfferUIMulti>()->Entries()) {
    titles.push_back(TestScreen(card.Get()).Text("Title"));
    glows += TestScreen(card.Get()).IsShown("Glow") ? "!" : ".";
  }
  EXPECT_THAT(titles, ElementsAre("a", "b", "c"));
  EXPECT_EQ(glows, "..!");

  TestScreen(packs.Get<DMOfferUIMulti>()->Entries()[1].Get()).Press("View");
  game.Settle();
  TestGameServer::Pass(1);
  EXPECT_EQ(DMOfferUI::NumInstancesOpen(), 2);
  const TestScreen details = Seen<DMOfferUISingle>();
  EXPECT_EQ(details.Text("Rewards"), "500");
  EXPECT_FALSE(packs.IsShown("Ribbon") && !details.IsOpen());
  details.Press("Close");
  game.Settle();
  EXPECT_EQ(DMOfferUI::NumInstancesOpen(), 1);
  EXPECT_TRUE(packs.IsShown("Packs"));
  packs.Press("Close");
  game.Settle();
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  EXPECT_EQ(closed, 1);
}

TEST_F(DMOfferScreensTest, ShowsStickerOfOtherLanguagesBesideGoods) {
  Open(Item("a", "Multiple", "1.99", Gold(100)) + "," +
       Item("b", "Multiple", "4.99", Gold(500), R"(, "uistickerkey-BestValue")"));
  Show("a");
  const TestScreen packs = Seen<DMOfferUIMulti>();
  ASSERT_TRUE(packs.IsShown("Sticker"));
  LengthenTexts(*packs.Top());
  TestClock::Frames(2);
  for (const CoveredContent& covered : CoveredContent::FindAll()) ADD_FAILURE() << covered.fault;
}

// DMOfferUIAlaCarte shows the prices of several offers in the same place.
TEST_F(DMOfferScreensTest, ShowsCurrencyOfPrice) {
  Open(Priced("dust", 5, "basic", "QV-QS-BASIC-2") + "," + Priced("gems", 5) + "," + Priced("money", 5, "real", "USD"));
  const Ref<SceneObject> icon = SceneObject::New("Icon");
  icon->Add<Picture>();
  const auto show = [&](const char* a_sku) {
    OfferProducts::ShowPrice(QorvCatalogStoreItem(Ref(Catalog::Get().GetItem(a_sku)), false), nullptr, icon);
    return icon->Active() ? icon->Get<Picture>()->GetSprite() : nullptr;
  };
  const auto iconOf = [](Enums::RTYPE a_type) {
    return SpriteDisplayData::GetIcon(GameSettings::Resources().GetResourceIcon(a_type, true));
  };
  EXPECT_EQ(show("dust"), iconOf(Enums::RTYPE::DUST));
  EXPECT_EQ(show("gems"), iconOf(Enums::RTYPE::TP));
  EXPECT_FALSE(show("money"));
}

TEST_F(DMOfferScreensTest, ShowsPriceInRedIfPlayerHasTooFewGems) {
  const int32_t gems = game.Player().Info->GetResourceBalance(Enums::RTYPE::TP);
  Open(Priced("a", gems) + "," + Priced("b", gems + 1));
  for (const auto& [sku, color] : {std::pair("a", Color::White), std::pair("b", Color(1, 0.451f, 0.392f))}) {
    Show(sku);
    const TestScreen screen = Seen<DMOfferUISingle>();
    EXPECT_EQ(screen.Find("Buy/Price/Number")->Get<Visual>()->GetColor(), color) << sku;
    screen.Press("Close");
    game.Settle();
  }
}

// The price was changed on the server while the offer was open.
TEST_F(DMOfferScreensTest, SellsNothingForAnotherPriceThanDisplayed) {
  Open(Priced("a", 5));
  Show("a");
  for (const auto& [price, next] :
       {std::pair("5", Priced("a", 7)), std::pair("7", Priced("a", 7, "basic", "QV-QS-BASIC-1"))}) {
    Refresh(next);
    EXPECT_EQ(Seen<DMOfferUISingle>().Text("Buy/Price"), price);
    Seen<DMOfferUISingle>().Press("Buy");
    game.Settle();
    EXPECT_FALSE(DMOfferUI::InstanceOpen());
    EXPECT_FALSE(QorvStoreManager::Get().IsQueueActive());
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    game.Settle();
    Manager().CreateAndDisplayOffer(*Catalog::Get().GetItem("a"), nullptr, false, true);
    game.Settle();
    EXPECT_EQ(Seen<DMOfferUISingle>().Text("Buy/Price"), "7");
  }
}

TEST_F(DMOfferScreensTest, ClosesListOfChangedOffers) {
  const auto offers = [&](int a_amount) {
    return Item("a", "Multiple", "1", Gold(a_amount)) + "," + Item("b", "Multiple", "2", Gold(500));
  };
  Open(offers(100));
  Show("a");
  Refresh(offers(90));
  TestScreen(Seen<DMOfferUIMulti>().Get<DMOfferUIMulti>()->Entries()[0].Get()).Press("View");
  game.Settle();
  TestGameServer::Pass(1);
  Seen<DMOfferUISingle>().Press("Buy");
  game.Settle();
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  EXPECT_EQ(closed, 1);
}

TEST_F(DMOfferScreensTest, ClosesWhenOfferExpires) {
  const std::string soon = In(200.0 / 3600);
  Open(R"({"sku": "a", "currency": "premium", "publicRelId": "r", "expireTime": ")" + soon + R"(", "products": [)" +
       Gold(5) + "]}");
  Show("a");
  const TestScreen offer = Seen<DMOfferUISingle>();
  ASSERT_TRUE(offer.IsOpen());
  const auto pass = [](int a_seconds) {
    for (int i = 0; i < a_seconds; ++i) {
      TestGameServer::Pass(1);
      VTSServerTimeResponse now;
      now.UTCNow = Clock::Utc();
      VTSServerTime::Get().HandleResponse(&now);
    }
  };
  const std::string before = offer.Text("Time");
  EXPECT_NE(before, "");
  pass(150);
  EXPECT_NE(offer.Text("Time"), before);
  EXPECT_TRUE(offer.IsOpen());
  pass(52);
  game.Settle();
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
}

// A unit has a model and a tile. If generic tokens come first, it has only the model.
TEST_F(DMOfferScreensTest, FirstTokensOfSafeDetermineItsTiles) {
  const auto entry = [](int a_table, int a_amount) {
    const auto made = New<SafeTemplate::LootEntry>();
    made->m_lootTableID = a_table;
    made->m_overrideAmount = a_amount;
    return made;
  };
  const Ref<SafeTemplate::LootEntry> kites = entry(101, 10);
  const Ref<SafeTemplate::LootEntry> epicTokens = entry(52, 3);
  Open(Item("a", "Single", "5", R"({"itemId": "FounderSafe", "price": 1, "quantity": 1})"));
  const auto tiles = [&] {
    Show("a");
    const TestScreen screen = Seen<DMOfferUISingle>();
    std::string texts;
    for (const DMDisplayEntry* tile : screen.Get<DMOfferUISingle>()->Owner().GetAllInChildren<DMDisplayEntry>()) {
      texts += TestScreen(tile).Text("Name") + " " + TestScreen(tile).Text("Amount") + ";";
    }
    EXPECT_TRUE(screen.IsShown("Model/Picture"));
    screen.Press("Close");
    game.Settle();
    return texts;
  };
  auto& held = SafeManager::Find(61)->LootTableIDs;
  const auto before = held;
  held = {kites, epicTokens};
  EXPECT_EQ(tiles(), "Kite 10;");
  held = {epicTokens, kites};
  EXPECT_EQ(tiles(), "Epic token 3;");
  held = {entry(50, 1), epicTokens, entry(51, 2)};
  EXPECT_EQ(tiles(), "Epic token 3;Rare token 2;Common token 1;");
  held = before;
}

TEST_F(DMOfferScreensTest, PreOfferShowsTagsOfBooster) {
  DMBoosterTemplate& kite = *DMBoosterManager::Get().GetBoosterFromOfferId("Kite");
  const auto open = [&] {
    game.Canvas()
        .LoadAndInstantiateTID<DMPreOfferUI>(DMOfferSettings::Current()->PreDMOfferUITID())
        ->Init(kite, [this] { ++closed; });
    game.Settle();
    return Seen<DMPreOfferUI>();
  };
  const auto tags = std::exchange(kite.m_bulletPts, {kite.m_bulletPts[0], kite.m_bulletPts[1]});
  const TestScreen teaser = open();
  kite.m_bulletPts = tags;
  EXPECT_EQ(teaser.Text("Title"), "Kite");
  EXPECT_EQ(teaser.Text("Tag2"), "Fells towers first");
  EXPECT_FALSE(teaser.IsShown("Tag3"));
  teaser.Press("Go");
  game.Settle();
  EXPECT_FALSE(teaser.IsOpen());
  EXPECT_EQ(closed, 1);

  game.Player().SystemStatus->m_dmOffersEnabled = false;
  EXPECT_FALSE(open().IsOpen());
  EXPECT_EQ(closed, 2);
}

TEST_F(DMOfferScreensTest, ArsenalShowsNoPreOfferInTownEditor) {
  Open(Offer("a", "Kite", end));
  Manager().CheckAndShowDMOffers();
  auto& arsenal = *game.Open("ArsenalUI").Get<ArsenalUI>();
  arsenal.AllowedToShowDMOffer(true);
  for (const bool isEditing : {true, false}) {
    InputManager::Get().InMoveMode = isEditing;
    arsenal.StartCheckingForDMOffers();
    game.Settle();
    EXPECT_EQ(Seen<DMPreOfferUI>().IsOpen(), !isEditing);
  }
}

TEST_F(DMOfferScreensTest, SelectedExtrasSwitchToMatchingBundle) {
  const auto combo = [&](const std::string& a_code, int a_gold) {
    return Item(a_code, "AlaCarte", "5", Gold(a_gold), ", \"combination-" + a_code + "\"");
  };
  Open(combo("A", 1000) + "," + combo("AB", 1500) + "," + combo("AC", 1700) + "," + combo("ABC", 2200) + "," +
       Item("AG", "AlaCarte", "5", R"({"itemId": "GiftSafe", "price": 0, "quantity": 1})", ", \"combination-AG\""));
  Show("A");
  const TestScreen screen = Seen<DMOfferUIAlaCarte>();
  ASSERT_TRUE(screen.IsOpen());
  TestGameServer::Pass(5);  // wait for the end of the demonstration
  const auto& cards = screen.Get<DMOfferUIAlaCarte>()->Entries();
  ASSERT_EQ(cards.size(), 2U);
  EXPECT_EQ(TestScreen(cards[0].Get()).Text("Things"), "500");
  EXPECT_EQ(screen.Text("Base/Title"), "ABC");
  const auto hasGift = [&] { return screen.Find("DMOfferAlacarteFreeView(Clone)/Main")->Get<Toggle>()->On(); };
  EXPECT_TRUE(hasGift());
  const auto tap = [&](size_t a_card) {
    TestScreen(cards[a_card].Get()).Press("");
    game.Settle();
    return screen.Text("Base/Title");
  };
  EXPECT_EQ(tap(1), "AB");
  EXPECT_FALSE(hasGift());
  EXPECT_EQ(screen.Get<DMOfferUIAlaCarte>()->BaseOfferView()->TotalGold(), 1500);
  EXPECT_EQ(tap(0), "A");
  EXPECT_EQ(tap(0), "AB");
  screen.Press("View");
  TestGameServer::Pass(1);
  EXPECT_EQ(Seen<DMOfferUISingle>().Text("Rewards"), "1500");
  Seen<DMOfferUISingle>().Press("Close");
  game.Settle();
  TestGameServer::Pass(1);
  EXPECT_EQ(screen.Text("Base/Title"), "AB") << "after viewing the details";
}

TEST(DMOfferCombos, PrefersExactMatchOverConsecutiveLetters) {
  DMOfferGroup group("");
  for (const char* code : {"A", "AB", "AC", "AD", "ABCD"}) {
    auto item = New<Item>();
    item->sku = code;
    item->tags = {std::string("combination-") + code};
    group.AddDMOffer(item);
  }
  const auto find = [&](std::vector<std::string> a_ticked) {
    const Item* item = DMOfferUIAlaCarte::FindCombo(group, "A", a_ticked);
    return item ? item->sku : "";
  };
  EXPECT_EQ(find({}), "A");
  EXPECT_EQ(find({"BA"}), "AB");
  EXPECT_EQ(find({"AC", "AB"}), "ABCD");
  EXPECT_EQ(find({"AB", "AD"}), "");
}

}  // namespace qorv
