// Tests of the values in UnitDetailsUI.
#include <gtest/gtest.h>

#include "client/start/QorvSimClient.h"
#include "engine/content/ContentReader.h"
#include "engine/screen/Display.h"
#include "foundation/json/Json.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/powers/CooldownInfo.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalPropertyModification.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/support/TestScreens.h"
#include "ui/army/DamageBoostData.h"
#include "ui/army/UnitDetailsStatEntry.h"
#include "ui/army/UnitDetailsStatEntryList.h"
#include "ui/army/UnitStatDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/crystals/CrystalModificationContainerView.h"

namespace qorv {
namespace {

using enum Enums::StatBlockType;
using Source = Enums::StatBlockSource;
using Category = Enums::CrystalModifierCategory;
using Change = Enums::CrystalModifierType;

template <class T>
Ref<T> Read(const char* a_fields) {
  const Ref<T> record = New<T>();
  ContentReader reader;
  reader.ReadFields(Json::Parse(a_fields), *record);
  return record;
}

struct Part {
  Category category;
  Change type;
  Enums::CrystalModifierOperator how;
  FixedValue value;
};
Ref<CrystalModificationContainer> Crystals(const std::vector<Part>& a_parts) {
  const auto crystals = New<CrystalModificationContainer>(std::span<const Ref<CrystalInstance>>(), 1, nullptr);
  for (const Part& part : a_parts) {
    const auto kind = New<CrystalPropertyModifierTemplate>("Test", part.category, part.type, part.how);
    const auto value = New<CrystalPropertyValueTemplate>();
    value->Rarity = Enums::RARITY::COMMON;
    value->PrimaryValues = {part.value};
    kind->PropertyValues.push_back(value);
    const auto modifier = New<CrystalPropertyPrimaryModifier>(kind, Enums::RARITY::COMMON, 1);
    const auto modification = CrystalPropertyModification::Create(modifier->GetValueType());
    modification->AddPropertyModifier(*modifier);
    crystals->ModificationMap.push_back({part.category, {{part.type, modification}}});
  }
  return crystals;
}

struct StatEntriesTest : testing::Test {
  StatEntriesTest() { list.SetUIAndParent(nullptr, screen.Find("Rows")); }

  UnitDetailsStatEntry& Row(Enums::StatBlockType a_type, Source a_source = Source::Unit) const {
    UnitDetailsStatEntry* row = list.GetStatEntry(a_type, a_source);
    if (!row) throw std::runtime_error("no row for " + Value(a_type).ToText());
    return *row;
  }
  bool Has(Enums::StatBlockType a_type, Source a_source = Source::Unit) const {
    return list.GetStatEntry(a_type, a_source) != nullptr;
  }
  // The displayed value, followed by * if crystals have changed it.
  std::string Now(Enums::StatBlockType a_type, Source a_source = Source::Unit) const {
    const SceneObject* now = Row(a_type, a_source).Owner().FindChild("Now");
    for (const LocalizedText* text : now->GetAllInChildren<LocalizedText>(true)) {
      if (text->Enabled()) return text->Text() + (text->Name() == "Modded" ? "*" : "");
    }
    return "";
  }
  std::string Next(Enums::StatBlockType a_type, Source a_source = Source::Unit) const {
    return Row(a_type, a_source).Owner().FindChild("Next")->FindChild("After")->Get<LocalizedText>()->Text();
  }
  std::string Title(Enums::StatBlockType a_type, Source a_source = Source::Unit) const {
    return Row(a_type, a_source).Owner().FindChild("Name")->Get<LocalizedText>()->Text();
  }
  // The open popups. A closing popup is still included.
  std::vector<TestScreen> Popups() const {
    std::vector<TestScreen> found;
    for (auto* popup : game.Canvas().Owner().GetAllInChildren<UnitStatDetailsUI>()) found.emplace_back(popup);
    return found;
  }

  TestGame game{"Trained"};
  TestScreen screen = game.OpenTree(R"(
{ "name": "Screen", "rect": {"anchors": [0, 0, 1, 1], "size": [0, 0]},
  "children": [ { "name": "Rows", "rect": {"anchors": [1, 0, 1, 1], "pivot": [1, 0.5], "size": [340, 0]},
      "parts": [{"type": "CellLayout", "cellSize": [310, 46], "spacing": [8, 4]}] } ] })");
  UnitDetailsStatEntryList list;
};

constexpr const char* c_unit = R"({
  "UnitTemplateID": 900, "MoveSpeed": 11, "MaxAttackRange": 22, "RateOfFireCentiSeconds": 150, "NumAttackTargets": 3,
  "TargetText": {"m_localizationSection": "Army", "m_localizationKey": "HitsGround"},
  "LevelData": [{"Health": 500}, {"Health": 550}],
  "AttackEffectData": [ { "m_internalResultEffectInfo": {"m_internalSerializedInfo": {"m_effectInfoType": "Instant"}},
      "m_effectResults": [
        {"m_baseResults": {"m_damage": {"m_damageType": "Normal", "m_baseDamage": {"m_baseValue": 100}}}},
        {"m_baseResults": {"m_damage": {"m_damageType": "Normal", "m_baseDamage": {"m_baseValue": 120}}}} ] } ] })";

TEST_F(StatEntriesTest, ShowsLevelOneForUnitsNotOwned) {
  const auto unit = Read<UnitTemplate>(c_unit);
  CrystalModificationContainerView crystals;  // ignored, because the unit is not owned
  crystals.SetBaseIntValue(5000, Change::Health);
  Crystals({{Category::Instance, Change::Health, Enums::CrystalModifierOperator::Flat, FixedValue(20)}})
      ->ApplyToContainerView(crystals, Category::Instance);
  list.InitWithCitizenData(nullptr, *unit, crystals, nullptr);
  EXPECT_EQ(Now(Health), "500");
  EXPECT_EQ(Next(Health), "550");
  EXPECT_EQ(Now(Speed), "1");
  EXPECT_EQ(Now(Range), "2");
  EXPECT_EQ(Now(RateOfFire), "1.5 s");
  EXPECT_EQ(Now(Targets), "Ground");
  // Three targets; 100 damage every 1.5 seconds.
  EXPECT_EQ(Now(Damage), "100 x 3");
  EXPECT_EQ(Next(Damage), "120 x 3");
  EXPECT_EQ(Now(DPS), "66 x 3");
  EXPECT_FALSE(Has(AOEDamage));
  EXPECT_FALSE(Has(SummonNum));
}

TEST_F(StatEntriesTest, ExplanationShowsTheBonusFromCrystals) {
  const Ref<UnitTemplate> brawler = UnitManager::Get().FindUnit(1);
  brawler->LevelData[0]->Health = 500;
  brawler->LevelData[1]->Health = 550;
  const CitizenData citizen(1, 1);
  CrystalModificationContainerView view;
  view.SetBaseIntValue(500, Change::Health);
  Crystals({{Category::Instance, Change::Health, Enums::CrystalModifierOperator::Percent, FixedValue::POINTONE},
            {Category::Instance, Change::Health, Enums::CrystalModifierOperator::Flat, FixedValue(20)}})
      ->ApplyToContainerView(view, Category::Instance);
  list.InitWithCitizenData(&citizen, *brawler, view, nullptr);
  EXPECT_EQ(Now(Health), "569*");
  EXPECT_EQ(Next(Health), "619");

  game.Settle();
  screen.Press("StatBlockUI_Health");
  game.Settle();
  ASSERT_EQ(Popups().size(), 1u);
  EXPECT_EQ(Popups()[0].Text("Title"), "Health");
  EXPECT_EQ(Popups()[0].Text("Base"), "500");
  EXPECT_EQ(Popups()[0].Text("Crystals"), "+69");
}

TEST_F(StatEntriesTest, OpensOneExplanationAtATime) {
  list.InitWithCitizenData(nullptr, *UnitManager::Get().FindUnit(1), {}, nullptr);
  game.Settle();
  screen.Press("StatBlockUI_Health");
  game.Settle();
  ASSERT_EQ(Popups().size(), 1u);
  EXPECT_FALSE(Popups()[0].IsShown("Bonus"));
  screen.Press("StatBlockUI_Speed");
  game.Settle();
  ASSERT_EQ(Popups().size(), 1u);
  EXPECT_EQ(Popups()[0].Text("Title"), "Speed");
  screen.Press("StatBlockUI_Speed");  // a second tap on the same row closes it
  game.Settle();
  EXPECT_TRUE(Popups().empty());
  screen.Press("StatBlockUI_Speed");
  game.Settle();
  ASSERT_EQ(Popups().size(), 1u);
  Display::SetSize(640, 1136);  // moves the row
  game.Settle();
  EXPECT_TRUE(Popups().empty());
}

TEST_F(StatEntriesTest, IgnoresCrystalsThatReduceTheIntervalToZero) {
  const auto unit = Read<UnitTemplate>(c_unit);
  const CitizenData citizen(1, 1);
  CrystalModificationContainerView view;
  view.SetBaseFixedValue(FixedValue(1.5f), Change::Cooldown);
  Crystals({{Category::Instance, Change::Cooldown, Enums::CrystalModifierOperator::Flat, FixedValue::FromRaw(-24576)}})
      ->ApplyToContainerView(view, Category::Instance);
  list.InitWithCitizenData(&citizen, *unit, view, nullptr);
  EXPECT_EQ(Now(DPS), "66 x 3");
}

TEST_F(StatEntriesTest, NextDamagePerSecondExcludesCrystals) {
  const auto unit = Read<UnitTemplate>(c_unit);
  const CitizenData citizen(1, 1);
  CrystalModificationContainerView view;
  view.SetBaseIntValue(100, Change::Damage);
  view.SetBaseFixedValue(FixedValue(1.5f), Change::Cooldown);
  Crystals({{Category::Instance, Change::Damage, Enums::CrystalModifierOperator::Flat, FixedValue(30)},
            {Category::Instance, Change::Cooldown, Enums::CrystalModifierOperator::Flat, FixedValue::FromRaw(-8192)}})
      ->ApplyToContainerView(view, Category::Instance);
  list.InitWithCitizenData(&citizen, *unit, view, nullptr);
  EXPECT_EQ(Next(Damage), "150 x 3");
  EXPECT_EQ(Now(DPS), "130 x 3*");
  EXPECT_EQ(Next(DPS), "80 x 3");
}

TEST_F(StatEntriesTest, ShowsTheDamageBoostAgainstWalls) {
  const auto boosts = Read<DamageBoostData>(R"({"m_boostDatas": [
      {"m_mod": "WALL", "m_boostStatText": {"m_localizationSection": "Army", "m_localizationKey": "BoostWalls"}}]})");
  list.InitWithCitizenData(nullptr, *UnitManager::Get().FindUnit(1), {}, boosts.Get());
  EXPECT_EQ(Now(DamageBoost), "Walls");
  game.Settle();
  screen.Press("StatBlockUI_DamageBoost");
  game.Settle();
  EXPECT_EQ(Popups()[0].Text("Text"), "Its damage to these counts x11.");
}

TEST_F(StatEntriesTest, CreatesEachRowOnceAndSortsRows) {
  UnitDetailsStatEntry* range = list.CreateStatEntry(Range, Source::Unit);
  UnitDetailsStatEntry* health = list.CreateStatEntry(Health, Source::Unit);
  UnitDetailsStatEntry* minion = list.CreateStatEntry(MinionHealth, Source::Minion);
  EXPECT_EQ(list.CreateStatEntry(Range, Source::Unit, New<LocalizationText>("Army", "HitsAll")), range);
  EXPECT_EQ(Title(Range), "Range");
  list.Sort();
  EXPECT_EQ(list.Entries().front(), health);
  EXPECT_EQ(health->Owner().Order(), 0);
  EXPECT_FALSE(minion->Owner().Active());
  list.SetCurrentStatSource(Source::Minion);
  list.EnableOnlyFromSameSource(nullptr);
  EXPECT_TRUE(minion->Owner().Active());
  EXPECT_FALSE(range->Owner().Active());
  list.DestroyEntries();
  game.Settle();
  EXPECT_EQ(screen.Find("Rows")->ChildCount(), 0);
}

TEST_F(StatEntriesTest, CountsUpToTheNewValue) {
  UnitDetailsStatEntry& row = *list.CreateStatEntry(Health, Source::Unit);
  row.SetCurrentValue(nullptr, FixedValue(10), FixedValue(20), {}, false, false);
  EXPECT_TRUE(row.hasUpgrade());
  row.SetShowingUpgrade(true);
  game.Settle();
  EXPECT_TRUE(screen.IsShown("StatBlockUI_Health/After"));
  row.SetShowingUpgrade(false);
  game.Settle();
  list.AnimateUpgrade({});
  std::string seen;
  for (int i = 0; i < 40; ++i) {
    TestClock::Frames(1, 0.02f);
    if (!seen.ends_with(" " + Now(Health))) seen += " " + Now(Health);
  }
  EXPECT_EQ(seen, " 10 11 12 13 14 15 16 17 18 19 20");
  EXPECT_EQ(screen.Text("StatBlockUI_Health/More"), "+10");
  row.SetCurrentValue(nullptr, FixedValue(20), FixedValue(20), {}, false, false);
  EXPECT_FALSE(row.hasUpgrade());
}

struct PowerTest : StatEntriesTest {
  void Show(const CombatDisplayDataContainer& a_power, const std::vector<Part>& a_crystals = {}) {
    const auto crystals = Crystals(a_crystals);
    list.InitWithCitizenDataCreateEntries(*UnitManager::Get().FindUnit(1), &a_power, &a_power, crystals.Get());
  }
  std::string Now(Enums::StatBlockType a_type) const { return StatEntriesTest::Now(a_type, Source::Power); }
};

TEST_F(PowerTest, CrystalsAddWholeNumbersToEachHit) {
  using enum Enums::CrystalModifierOperator;
  const auto power = New<CombatDisplayDataContainer>();
  power->Add<DoTDisplayData>(8, 1, 5);
  Show(*power, {{Category::CombatPower, Change::Damage, Flat, FixedValue(7)}});  // 47 in total
  EXPECT_EQ(Now(PowerDamage), "45*");
  EXPECT_EQ(Title(PowerDamage, Source::Power), "Power damage");
  list.DestroyEntries();
  Show(*power, {{Category::CombatPower, Change::Damage, Flat, FixedValue(3)}});  // 43 in total
  EXPECT_EQ(Now(PowerDamage), "40");
}

TEST_F(PowerTest, ShowsACooldownReducedByCrystals) {
  const auto power = New<CombatDisplayDataContainer>();
  CooldownInfo wait;
  wait.m_cooldownValue = 3;
  power->Add<CooldownDisplayData>(wait);
  Show(*power);
  EXPECT_EQ(Now(PowerCooldown), "3 s");
  list.DestroyEntries();
  Show(*power, {{Category::CombatPower, Change::Cooldown, Enums::CrystalModifierOperator::Flat, FixedValue(-15)}});
  EXPECT_EQ(Now(PowerCooldown), "2.5 s*");
  game.Settle();
  list.SetCurrentStatSource(Source::Power);
  list.EnableOnlyFromSameSource(nullptr);
  screen.Press("StatBlockUI_PowerCooldown");
  game.Settle();
  EXPECT_EQ(Popups()[0].Text("Crystals"), "-0.5");
}

TEST_F(PowerTest, ShowsTheNumberOfScalingSteps) {
  const auto power = New<CombatDisplayDataContainer>();
  power->Add<ScalablePowerDisplayData>(1, 2, 6);  // 2.5 steps, rounded to 2
  power->Add<SummonDisplayData>(101, 1, 0.0f, 0);
  Show(*power, {{Category::CombatPower, Change::Damage, Enums::CrystalModifierOperator::Flat, FixedValue(9)}});
  EXPECT_EQ(Now(PowerMaxScale), "+2");
  EXPECT_EQ(Now(PowerMaxZirur), "1 Spark") << "crystals for damage add no Sparks";
  list.DestroyEntries();
  const auto still = New<CombatDisplayDataContainer>();
  still->Add<ScalableDamageDisplayData>(5, 0, 5);
  Show(*still);
  EXPECT_EQ(Now(PowerMaxScale), "+0");
}

TEST_F(StatEntriesTest, ShowsTheNextLevelOfAnOwnedUnitsPower) {
  const Ref<UnitTemplate> kite = UnitManager::Get().FindUnit(4);
  const CitizenData citizen(4, 1);
  const auto now = kite->GetCombatPowerDisplayData(1);
  list.InitWithCitizenDataCreateEntries(*kite, now.Get(), now.Get(), nullptr);
  list.CreateCombatPowerEntries(&citizen, *kite, now.Get(), nullptr);
  const auto* damage = now->GetDisplayDataByType<DamageDisplayData>();
  const auto next = kite->GetCombatPowerDisplayData(2);
  ASSERT_TRUE(damage);
  EXPECT_EQ(Now(PowerDamage, Source::Power), std::to_string(damage->Damage));
  EXPECT_EQ(Next(PowerDamage, Source::Power), std::to_string(next->GetDisplayDataByType<DamageDisplayData>()->Damage));
}

TEST_F(StatEntriesTest, MinionRowsShowOnlyLongerAttackIntervals) {
  const Ref<UnitTemplate> spark = UnitManager::Get().FindUnit(101);
  const auto viewWith = [&](float a_more) {
    CrystalModificationContainerView view;
    view.SetBaseFixedValue(0.8f, Change::Cooldown);
    Crystals({{Category::Spawn, Change::Cooldown, Enums::CrystalModifierOperator::Flat, FixedValue(a_more)}})
        ->ApplyToContainerView(view, Category::Spawn);
    return view;
  };
  list.InitMinionUnit(*spark, 1, viewWith(0.2f), {}, Source::Minion);
  list.InitMinionUnit(*spark, 1, viewWith(-0.2f), {}, Source::Minion2);
  EXPECT_EQ(Now(MinionRateOfFire, Source::Minion), "1 s*");
  EXPECT_EQ(Now(MinionRateOfFire, Source::Minion2), "0.8 s*");
  EXPECT_EQ(Now(MinionHealth, Source::Minion), std::to_string(spark->GetMaxHealth(1)));
  EXPECT_EQ(Title(MinionDamage, Source::Minion), "Helper's damage");
}

// The row rounds the percentage, but its explanation truncates it.
TEST_F(StatEntriesTest, ExplanationOfSlowTowersMatchesTheirRow) {
  const Ref<TowerDataTemplate> chiller = BuildingManager::Get().FindTowerData(1103);
  const auto owned = New<DefenseTowerUnitData>(chiller->TemplateID);
  for (owned->Level = 1; owned->Level <= chiller->GetMaxLevel(); ++owned->Level) {
    list.InitWithTowerData(*chiller, owned.Get(), {});
    game.Settle();
    screen.Press("StatBlockUI_Slow");
    game.Settle();
    ASSERT_EQ(Popups().size(), 1u);
    EXPECT_EQ(Popups()[0].Text("Text"), "Those that it hits move " + Now(Slow) + " slower.");
    screen.Press("StatBlockUI_Slow");
    game.Settle();
  }
}

TEST_F(StatEntriesTest, ShowsTheRangeOfTowersInTiles) {
  const auto tower = Read<TowerDataTemplate>(R"({
    "TemplateID": 900, "m_healthAtLevel": [2800, 3080], "m_cooldown": 2, "m_maxRange": 68, "m_displayAttackRange": 6,
    "m_numTargets": 1, "m_targetText": {"m_localizationSection": "Army", "m_localizationKey": "HitsAll"},
    "AttackEffectData": [ { "m_internalResultEffectInfo": {"m_internalSerializedInfo": {"m_effectInfoType": "Instant"}},
      "m_effectResults": [
        {"m_baseResults": {"m_damage": {"m_damageType": "Normal", "m_baseDamage": {"m_baseValue": 321}}}} ] } ] })");
  list.InitWithTowerData(*tower, nullptr, {});
  EXPECT_EQ(Now(Health), "2,800");
  EXPECT_EQ(Next(Health), "3,080");
  EXPECT_EQ(Now(Damage), "321");
  EXPECT_EQ(Now(DPS), "160");
  EXPECT_EQ(Now(Range), "6");
  EXPECT_EQ(Now(RateOfFire), "2 s");
  EXPECT_EQ(Now(Targets), "Ground and air");
  list.InitMinionTower(*tower, nullptr, nullptr);
  EXPECT_EQ(Now(MinionRange, Source::Minion), "6");
}

}  // namespace
}  // namespace qorv
