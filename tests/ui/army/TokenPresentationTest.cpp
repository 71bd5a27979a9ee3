// Tests of how tokens, crystals and values are displayed, according to the shared settings.
#include <gtest/gtest.h>

#include <map>

#include "client/start/QorvSimClient.h"
#include "engine/content/ContentReader.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/json/Json.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/support/TestScreens.h"
#include "ui/army/RarityViews.h"
#include "ui/army/StatBlockData.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/TokenView.h"
#include "ui/base/GameSettings.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalSetBonusPopup.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {
namespace {

using enum Enums::RARITY;
using FACTION = Enums::FACTION;

template <class T>
Ref<T> Settings(const char* a_fields) {
  const Ref<T> settings = New<T>();
  ContentReader reader;
  reader.ReadFields(Json::Parse(a_fields), *settings);
  return settings;
}

TEST(TokenSettingsTest, AlignsRarityListsAtTheirEnd) {
  struct Case {
    int32_t length;
    std::vector<int32_t> indices;  // from NONE to LEGENDARY
  };
  for (const Case& c : {Case{5, {0, 0, 1, 2, 3, 4}}, Case{4, {0, 0, 0, 1, 2, 3}}, Case{3, {0, 0, 0, 0, 1, 2}},
                        Case{1, {0, 0, 0, 0, 0, 0}}, Case{7, {1, 2, 3, 4, 5, 6}}}) {
    for (int32_t rarity = -1; rarity <= 4; ++rarity) {
      EXPECT_EQ(TokenSettings::GetIndexFromRarity(c.length, Enums::RARITY(rarity)), c.indices[size_t(rarity + 1)])
          << c.length << " entries, rarity " << rarity;
    }
  }
}

TEST(TokenSettingsTest, HandlesShortAndEmptyLists) {
  const auto settings = Settings<TokenSettings>(R"({"m_tokenBackIconTIDs": [11, 12]})");
  EXPECT_EQ(settings->GetTokenBackIcon(TokenSettings::TokenDisplayType::Dust), 12);
  EXPECT_EQ(settings->GetLargeCurrencyIcon(Enums::RTYPE::GOLD), 0);
  EXPECT_EQ(settings->GetRarityColorTint(EPIC), Color(1, 1, 1, 1));
  EXPECT_EQ(settings->GetIconForFaction(FACTION::GENERIC, true), 0);
  EXPECT_EQ(settings->GetTextForRarity(RARE), nullptr);
}

const char* const c_token =
    R"({"use": "@Stock/TokenFace", "rect": {"anchors": [0.5, 0.5, 0.5, 0.5], "size": [118, 150]}})";

struct Token {
  Token() : screen(game.OpenTree(c_token)), view(*screen.Get<TokenView>()), settings(*game.Client().TokenSettings()) {}
  Color TintOf(const char* a_part) const { return screen.Find(a_part)->Get<Picture>()->GetColor(); }
  std::string Effect() const {
    const SceneObject* parent = screen.Find("Effect");
    return parent->ChildCount() == 0 ? "" : parent->Child(0)->Name();
  }

  TestGame game{"Trained"};
  TestScreen screen;
  TokenView& view;
  TokenSettings& settings;
};

TEST(TokenViewTest, ShowsTheRarityUntilCleared) {
  Token token;
  token.view.Init(COMMON);
  EXPECT_EQ(token.TintOf("Cover"), token.settings.GetRarityColorTint(COMMON));
  EXPECT_FALSE(token.screen.IsShown("Corners"));
  EXPECT_EQ(token.Effect(), "");

  const Ref<UnitTemplate> caller = UnitManager::Get().FindUnit(2);
  token.view.Init(caller.Get(), true, true);
  EXPECT_EQ(token.TintOf("Corners"), token.settings.GetRarityColorTint(EPIC));
  EXPECT_TRUE(token.screen.IsShown("Corners"));
  EXPECT_EQ(token.Effect(), "CornersEpic(Clone)");
  const Ref<Sprite> portrait = SpriteDisplayData::GetIcon(caller->GetIcon());
  EXPECT_EQ(token.screen.Find("Portrait")->Get<Picture>()->GetSprite(), portrait);

  token.view.Init(static_cast<UnitTemplate*>(nullptr), true, true);
  token.game.Settle();
  EXPECT_EQ(token.TintOf("Cover"), Color(1, 1, 1, 1));
  EXPECT_FALSE(token.screen.IsShown("Corners"));
  EXPECT_EQ(token.Effect(), "");
  EXPECT_EQ(token.screen.Find("Portrait")->Get<Picture>()->GetSprite(), portrait);
}

TEST(TokenViewTest, KeepsTheRarityEffectWhenACrystalIsShown) {
  Token token;
  token.view.Init(LEGENDARY);
  const auto attributes = New<CrystalAttributeData>();
  attributes->Rarity = RARE;
  const auto crystal = New<CrystalInstance>(attributes);
  token.view.Init(crystal.Get());
  EXPECT_EQ(token.Effect(), "CornersLegendary(Clone)");
  EXPECT_EQ(token.TintOf("Cover"), token.settings.GetRarityColorTint(RARE));
}

TEST(RarityViewsTest, ShowsOnlyTheObjectsOfItsRarity) {
  TestGame game("Trained");
  const TestScreen screen = game.OpenTree(R"(
{ "name": "Screen", "rect": {"size": [200, 200]},
  "parts": [
    { "type": "RarityCollection", "m_common": ["#Low"], "m_rare": ["#High", "#Both"], "m_epic": ["#Both"] },
    { "type": "TokenRewardEntry", "m_rarityImage": "#Back/QVImage", "m_tokenImage": "#Front/QVImage",
      "m_titleText": "#Title/Label", "m_quantityText": "#Count/Label" } ],
  "children": [
    {"name": "Low"}, {"name": "High"}, {"name": "Both"},
    {"name": "Back", "parts": [{"type": "QVImage"}]}, {"name": "Front", "parts": [{"type": "QVImage"}]},
    {"name": "Title", "rect": {"size": [200, 40]}, "parts": [{"type": "Label"}]},
    {"name": "Count", "rect": {"size": [200, 40]}, "parts": [{"type": "LocalizedText"}]} ] })");
  auto* collection = screen.Get<RarityCollection>();
  collection->SetRarity(RARE);
  EXPECT_TRUE(screen.IsShown("High"));
  EXPECT_FALSE(screen.IsShown("Low"));
  EXPECT_FALSE(screen.IsShown("Both")) << "the later list decides";
  collection->SetRarity(EPIC);
  EXPECT_TRUE(screen.IsShown("Both"));

  auto* entry = screen.Get<TokenRewardEntry>();
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(1);
  entry->InitUnit(unit.Get(), unit->DisplayName(), 3);
  EXPECT_EQ(screen.Text("Title"), "Brawler");
  EXPECT_EQ(screen.Text("Count"), "x3");
  const Ref<Sprite> shown = screen.Find("Front")->Get<Picture>()->GetSprite();
  EXPECT_TRUE(shown);
  EXPECT_TRUE(screen.Find("Back")->Get<Picture>()->GetSprite());
  entry->InitUnit(nullptr, unit->DisplayName(), 4);
  EXPECT_EQ(screen.Text("Count"), "x4");
  EXPECT_EQ(screen.Find("Front")->Get<Picture>()->GetSprite(), shown);
}

TEST(CrystalSettingsTest, ReturnsIconsForValidIndexesOnly) {
  const TestGame game("Trained");
  const CrystalSettings& settings = *game.Client().CrystalSettings();
  EXPECT_FALSE(settings.GetIconForCrystal(0, FACTION::MILITARY));
  EXPECT_FALSE(settings.GetIconForCrystal(6, FACTION::MILITARY));
  for (int32_t slot = 1; slot <= 5; ++slot) {
    EXPECT_TRUE(settings.GetIconForCrystalBG(slot));
    for (int32_t faction = -1; faction <= 4; ++faction) {
      EXPECT_TRUE(settings.GetIconForCrystal(slot, FACTION(faction))) << slot << " of " << faction;
    }
  }
  EXPECT_EQ(settings.GetIconForCrystalSet(101, false), settings.GetIconForCrystalSet(1, true));
  EXPECT_NE(settings.GetIconForCrystalSetActive(1), settings.GetIconForCrystalSetLight(1));
  EXPECT_FALSE(settings.GetIconForCrystalSet(100, false));
  EXPECT_EQ(settings.GetColorForEfficencyRating(5), Color32());
  EXPECT_EQ(settings.GetTextForEfficencyRating(-1), nullptr);
  EXPECT_EQ(settings.GetTextForEfficencyRating(4)->Text(), "Perfectly geared");
}

TEST(CrystalSettingsTest, FallsBackToTheFirstIconOfTheModifier) {
  using Type = Enums::CrystalModifierType;
  using Category = Enums::CrystalModifierCategory;
  const auto settings = Settings<CrystalSettings>(R"({"m_crystalModifierIcons": [
      {"m_modifier": "Damage", "m_category": "Instance", "m_iconTID": 1},
      {"m_modifier": "Damage", "m_category": "CombatPower", "m_iconTID": 2}]})");
  EXPECT_EQ(settings->GetIconForCrystalModifier(Type::Damage, Category::CombatPower), 2);
  EXPECT_EQ(settings->GetIconForCrystalModifier(Type::Damage, Category::Spawn), 1);
  EXPECT_EQ(settings->GetIconForCrystalModifier(Type::Health, Category::Spawn), 0);
  EXPECT_EQ(settings->GetIconForCrystalModifier("NoSuchModifier"), 0);
}

// The total of a unit shows the icon of its value, which must be the same.
TEST(CrystalSettingsTest, ShowsADifferentIconForEachModifier) {
  using enum Enums::StatBlockType;
  const TestGame game("Trained");
  std::map<int32_t, std::string> modifiers;
  const std::pair<const char*, Enums::StatBlockType> cases[] = {{"HealthPercent", Health},
                                                                {"DamageFlat", Damage},
                                                                {"SpeedPercent", Speed},
                                                                {"RangePercent", Range},
                                                                {"PowerDamagePercent", PowerDamage},
                                                                {"PowerCooldownPercent", PowerCooldown},
                                                                {"MinionHealthPercent", MinionHealth}};
  for (const auto& [name, total] : cases) {
    const int32_t icon = game.Client().CrystalSettings()->GetIconForCrystalModifier(name);
    EXPECT_TRUE(SpriteDisplayData::GetIcon(icon)) << name;
    EXPECT_EQ(modifiers.emplace(icon, name).first->second, name);
    EXPECT_EQ(GameSettings::Stats().GetStatInfo(total)->GetIcon(), icon) << name;
  }
}

TEST(CrystalSetBonusPopupTest, DescribesTheBonusOfTwoAndThreePieces) {
  TestGame game("Trained");
  const TestScreen screen = game.OpenTree(R"(
{ "name": "Popup", "rect": {"size": [400, 200]},
  "parts": [
    { "type": "CrystalSetBonusPopup", "m_twoSetDescriptionText": "#Two/Label", "m_threeSetDescriptionText": "#Three/Label",
      "m_twoSetImages": ["#A/Picture", "#B/Picture", "#C/Picture"], "m_threeSetImages": ["#D/Picture"],
      "m_threeSetParent": "#Three" } ],
  "children": [
    {"name": "Two", "rect": {"size": [400, 40]}, "parts": [{"type": "Label"}]},
    {"name": "Three", "rect": {"size": [400, 40]}, "parts": [{"type": "Label"}]},
    {"name": "A", "parts": [{"type": "Picture"}]}, {"name": "B", "parts": [{"type": "Picture"}]},
    {"name": "C", "parts": [{"type": "Picture"}]}, {"name": "D", "parts": [{"type": "Picture"}]} ] })");
  const auto attributes = New<CrystalAttributeData>();
  attributes->SetIndex = 1;
  const auto crystal = New<CrystalInstance>(attributes);
  screen.Get<CrystalSetBonusPopup>()->Init(crystal.Get());

  const CrystalSettings& settings = *game.Client().CrystalSettings();
  const auto icon = [&](const char* a_name) { return screen.Find(a_name)->Get<Picture>()->GetSprite(); };
  EXPECT_EQ(icon("B"), settings.GetIconForCrystalSetActive(1));
  EXPECT_EQ(icon("C"), settings.GetIconForCrystalSet(1, false));
  EXPECT_EQ(icon("D"), settings.GetIconForCrystalSetActive(1));
  EXPECT_NE(screen.Text("Two").find("% harder"), std::string::npos) << screen.Text("Two");
  EXPECT_TRUE(screen.IsShown("Three"));
  CrystalSetManager::Find(1)->EffectData.resize(1);
  screen.Get<CrystalSetBonusPopup>()->Init(crystal.Get());
  EXPECT_FALSE(screen.IsShown("Three"));
}

TEST(StatBlockDataTest, EveryValueHasIconTitleAndExplanation) {
  const TestGame game("Trained");
  for (int32_t i = 0; i <= int32_t(Enums::StatBlockType::PowerDeploymentRadius); ++i) {
    const StatInfo* info = game.Client().StatSettings()->GetStatInfo(Enums::StatBlockType(i));
    ASSERT_TRUE(info) << i;
    EXPECT_TRUE(SpriteDisplayData::GetIcon(info->Icon())) << i;
    EXPECT_FALSE(info->Title()->Text().empty()) << i;
    EXPECT_FALSE(info->TooltipText()->Text().empty()) << i;
  }
}

}  // namespace
}  // namespace qorv
