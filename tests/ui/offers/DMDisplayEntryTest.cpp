#include <gtest/gtest.h>

#include "engine/screen/Picture.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/purchases/Factory.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "tests/support/TestScreens.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMDisplayEntry.h"

namespace qorv {
namespace {

using enum Enums::RARITY;

struct SafeMaker final : Factory::ICreator, IItemDisplayProvider {
  ItemDisplayData data{.Title = "Crate of the week", .ItemCategory = ItemDisplayData::Category::SAFE};
  int32_t safe = 0;

  SafeMaker() { SetName("Safe"); }
  Ref<Object> Create(const CreateParams&) override { return nullptr; }
  uint32_t ID() const override { return 0; }
  std::optional<ItemDisplayData> GetItemDisplayData() const override { return data; }
  QorvStoreItem::ShopViewCategory ShopViewCategory() const override { return QorvStoreItem::ShopViewCategory::Safe; }
  int32_t GetItemTemplateID() const override { return safe; }
  Enums::RARITY DisplayRarity() const override { return RARE; }
};

struct DMDisplayEntryTest : testing::Test {
  TestGame game{"Trained"};
  const TestScreen screen = game.OpenTree(R"({"name": "Tile", "rect": {"size": [100, 100]},
      "parts": [{"type": "DMDisplayEntry", "m_tokenIcon": "#Token/Picture", "m_typeIcon": "#Kind/Picture",
                 "m_safeIcon": "#Safe/Picture", "m_extraCardImages": ["#Card/Picture"], "m_freeObject": "#Free",
                 "m_itemNameText": "#Name/Label", "m_quantityText": "#Amount/Label"}],
      "children": [{"name": "Token", "parts": [{"type": "Picture"}]}, {"name": "Kind", "parts": [{"type": "Picture"}]},
                   {"name": "Safe", "parts": [{"type": "Picture"}]}, {"name": "Card", "parts": [{"type": "Picture"}]},
                   {"name": "Free"}, {"name": "Name", "rect": {"size": [90, 30]}, "parts": [{"type": "Label"}]},
                   {"name": "Amount", "rect": {"size": [90, 30]}, "parts": [{"type": "Label"}]}]})");
  DMDisplayEntry& entry = *screen.Get<DMDisplayEntry>();

  // Returns the initials of the visible ones among Token, Kind, Safe, Card and Free.
  std::string Parts() const {
    std::string seen;
    for (const char* part : {"Token", "Kind", "Safe", "Card", "Free"}) {
      if (screen.Find(part)->Active()) seen += part[0];
    }
    return seen;
  }
};

TEST_F(DMDisplayEntryTest, LootTableDeterminesKindAndRarity) {
  struct Case {
    int32_t table;
    Enums::RARITY rarity, offered;
    bool isTower;
    const char* name;
  };
  for (const Case& c :
       {Case{11, COMMON, COMMON, false, "Common fighter"}, Case{23, EPIC, EPIC, true, "Epic tower"},
        Case{53, LEGENDARY, COMMON, false, "Legendary token"}, Case{8001, LEGENDARY, COMMON, true, "Legendary tower"},
        Case{8004, EPIC, COMMON, false, "Epic fighter"}, Case{77, NONE, COMMON, false, ""}}) {
    SafeTemplate::LootEntry loot;
    loot.m_lootTableID = c.table;
    loot.m_overrideAmount = 3;
    entry.Init(loot, TokenSize::Medium, false, true);
    EXPECT_EQ(entry.Rarity(), c.rarity) << c.table;
    EXPECT_EQ(DMDisplayEntry::GetRarityFromTokenLoot(loot), c.offered) << c.table;
    EXPECT_EQ(entry.IsTower(), c.isTower) << c.table;
    EXPECT_EQ(entry.IsUnit(), !c.isTower) << c.table;
    EXPECT_EQ(screen.Text("Name"), c.name);
    EXPECT_EQ(screen.Text("Amount"), "x3");
  }
}

TEST_F(DMDisplayEntryTest, ShowsCrystalsAndCurrencies) {
  entry.InitArtifact(2, Enums::FACTION::TECH, EPIC, true, TokenSize::Large, true);
  EXPECT_EQ(Parts(), "K");
  EXPECT_EQ(screen.Text("Amount"), "x2");
  entry.Init(2, EPIC, true);
  EXPECT_EQ(screen.Text("Name"), "Epic crystals");
  EXPECT_TRUE(screen.Find("Kind")->Active() && screen.Find("Card")->Active() && screen.Find("Free")->Active());
  entry.Init(Enums::RTYPE::GOLD, 500, false);
  EXPECT_EQ(Parts(), "S");
  EXPECT_EQ(screen.Text("Name"), "Gold");
  entry.InitResourceSingleOffer(Enums::RTYPE::DUST, 500, false);
  EXPECT_FALSE(screen.Find("Safe")->Active());
  EXPECT_EQ(entry.Rarity(), STARTER);
}

TEST_F(DMDisplayEntryTest, SafeWithOneUnitShowsItsToken) {
  constexpr int32_t c_chest = 22, c_fiveKites = 44;
  const auto maker = New<SafeMaker>();
  Factory::ItemFactory().Add(maker);
  maker->safe = c_chest;
  entry.Init(DMOfferDisplayData({.quantity = 1, .itemId = "Safe", .price = {}}), TokenSize::Large, true);
  EXPECT_EQ(screen.Text("Name"), "Crate of the week");
  EXPECT_EQ(Parts(), "S");
  EXPECT_FALSE(entry.IsUnit());
  maker->safe = c_fiveKites;
  entry.Init(DMOfferDisplayData({.quantity = 1, .itemId = "Safe", .price = {}}), TokenSize::Large, true);
  EXPECT_EQ(screen.Text("Name"), "Kite");
  EXPECT_EQ(screen.Text("Amount"), "x5");
  EXPECT_TRUE(entry.IsUnit());
  EXPECT_TRUE(screen.Find("Token")->Active());
  EXPECT_FALSE(screen.Find("Safe")->Active());
}

}  // namespace
}  // namespace qorv
