/*
 * Checks the store's prices, its daily offers and its option lookup. A price is multiplied from
 * one factor per attribute collection, and Factors builds such collections with a single key. The
 * offers are read from the same JSON text in two ways and must come out alike. Options are reached
 * from the manager through the manifest, the category of a level and the slot, and a step that
 * finds nothing yields null.
 */
#include <gmock/gmock.h>

#include "foundation/time/DateTime.h"
#include "net/QVServiceClient.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/DustStoreManager.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {
namespace {

using enum Enums::RTYPE;

// The one key gets the factors 2, 3 and a_factor, of which the price test sees 2 for TP and
// a_factor for DUST. Other values of the attribute fall back to a_default, and 9 stands for an
// attribute that is not exposed.
template <class Collection, class T>
Ref<Collection> Factors(const char* a_name, T a_value, FixedValue a_factor, FixedValue a_default) {
  const auto collection = New<Collection>();
  collection->m_name = a_name;
  collection->m_costKeys = {a_value};
  collection->m_costValues = {New<DustStoreCostEntry>(FixedValue(2), FixedValue(3), a_factor)};
  collection->m_defaultValue = New<DustStoreCostEntry>(FixedValue(), FixedValue(), a_default);
  collection->m_notExposedValue = New<DustStoreCostEntry>(FixedValue(), FixedValue(), FixedValue(9));
  return collection;
}

}  // namespace

TEST(DustStore, MeteorPriceIsProductOfFactors) {
  SafeTemplate meteor;
  meteor.Rarity = Enums::RARITY::RARE;
  meteor.Faction = Enums::FACTION::TECH;
  DustStorePriceTableTemplate table;
  // Without collections the product is empty, so the price is 1.
  EXPECT_EQ(DustStoreData::ComputeCostForMeteorSlot(meteor, DUST, table), 1);
  table.m_rarityAttributeCollections->m_attributeCollections = {
      Factors<DustStoreRarityAttributeValueCollection>("Rarity", Enums::RARITY::RARE, FixedValue(50), FixedValue(7))};
  EXPECT_EQ(DustStoreData::ComputeCostForMeteorSlot(meteor, DUST, table), 50);
  table.m_factionAttributeCollections->m_attributeCollections = {Factors<DustStoreFactionAttributeValueCollection>(
      "Faction", Enums::FACTION::TECH, FixedValue(1.5f), FixedValue(1))};
  EXPECT_EQ(DustStoreData::ComputeCostForMeteorSlot(meteor, DUST, table), 75);
  // Both collections contribute their TP factor, 2 x 2. FOOD has no factor in them and stays at 1.
  EXPECT_EQ(DustStoreData::ComputeCostForMeteorSlot(meteor, TP, table), 4);
  EXPECT_EQ(DustStoreData::ComputeCostForMeteorSlot(meteor, FOOD, table), 1);
  meteor.Rarity = Enums::RARITY::EPIC;
  // EPIC is not among the keys, so the default 7 replaces 50, and the fraction of 10.5 is dropped.
  EXPECT_EQ(DustStoreData::ComputeCostForMeteorSlot(meteor, DUST, table), 10);  // 7 x 1.5
  EXPECT_EQ(table.GetNotExposedRarityValue("Rarity", DUST, FixedValue(1)), FixedValue(9));
  // The name "Rarity" exists only among the rarity collections, so the lookup of an int attribute
  // returns the fallback that was passed.
  EXPECT_EQ(table.GetNotExposedIntValue("Rarity", DUST, FixedValue(1)), FixedValue(1));
}

TEST(DustStore, ReadsDailyOffersInBothFormats) {
  // The crystal slot has a null m_setIDData, no m_factionData, no selected option and an unknown
  // "Other". Null and absent objects must both read as null, the option as -1, and the unknown
  // member must not stop the reader.
  const std::string text = R"({"m_dailyResetTime":1500000000000.0,"m_categoryTemplateLevel":4,
      "m_meteorSlotData":[{"m_selectedOptionIndex":1,"m_purchaseCount":2}],
      "m_crystalSlotData":[{"m_cost":40,"m_crystalSlotID":2,"m_rarityData":{"m_rarity":3},"m_setIDData":null,
                            "m_primaryModNameData":{"m_primaryModName":"P"},"Other":[1]}]})";
  QSJsonReader reader(text);
  const auto read = New<DustStoreData>(reader);
  const auto refreshed = QVServiceClient::ServiceResponse(0, text).Get<Ref<DustStoreData>>();
  for (const Ref<DustStoreData>& data : {read, refreshed}) {
    ASSERT_TRUE(data);
    const DateTime reset = data->m_dailyResetTime->AsDateTime();
    // The moment of the reset still belongs to the old offers; they expire one millisecond later.
    EXPECT_FALSE(data->IsExpired(reset));
    EXPECT_TRUE(data->IsExpired(reset + TimeSpan::FromMilliseconds(1)));
    EXPECT_EQ(data->m_categoryTemplateLevel, 4);
    EXPECT_EQ(data->GetMeteorSlotData(0)->m_selectedOptionIndex, 1);
    EXPECT_FALSE(data->GetMeteorSlotData(1));
    const DustStoreCrystalSlotData* crystal = data->GetCrystalSlotData(0);
    ASSERT_TRUE(crystal);
    EXPECT_EQ(crystal->m_selectedOptionIndex, -1);
    EXPECT_EQ(crystal->m_rarityData->m_rarity, Enums::RARITY::EPIC);
    EXPECT_EQ(crystal->m_primaryModNameData->m_primaryModName, "P");
    EXPECT_FALSE(crystal->m_setIDData);
    EXPECT_FALSE(crystal->m_factionData);
  }
  // Without a reset time the data counts as expired, even at the default DateTime.
  EXPECT_TRUE(DustStoreData().IsExpired(DateTime()));
}

TEST(DustStore, FindsOptionsByTownLevel) {
  const auto container = New<DustStoreManifestContainer>();
  container->CrystalCategoryTemplates = {New<DustStoreCrystalCategoryTemplate>()};
  container->CrystalCategoryTemplates[0]->m_playerLevel = 3;
  const auto slot = New<DustStoreCrystalSlotTemplate>();
  slot->m_slotOptions = {New<DustStoreCrystalSlotOption>()};
  container->CrystalCategoryTemplates[0]->m_slots = {slot};
  const auto manager = New<DustStoreManager>();
  EXPECT_FALSE(manager->GetCrystalCategoryTemplate(3));
  manager->Manifest = New<DustStoreManager::DustStoreManifest>();
  // A container of another type is refused, so the manifest has to report failure here before it
  // is filled properly.
  EXPECT_FALSE(manager->Manifest->InitFromAsset(New<SafeManifestContainer>().Get()));
  ASSERT_TRUE(manager->Manifest->InitFromAsset(container.Get()));
  EXPECT_FALSE(manager->GetCrystalCategoryTemplate(2));
  ASSERT_TRUE(manager->GetCrystalCategoryTemplate(3));
  EXPECT_FALSE(manager->GetCrystalCategoryTemplate(3)->GetSlotTemplate(1));
  EXPECT_FALSE(slot->GetSlotOption(-1));
  EXPECT_FALSE(slot->GetSlotOption(1));

  using Exposed = DustStoreCrystalSlotOption::ExposedProperties;
  DustStoreCrystalSlotOption& option = *slot->GetSlotOption(0);
  option.m_exposedProperties = Exposed::Rarity;
  // None counts as exposed whatever the option exposes. The value 3 is not covered by Rarity
  // alone.
  EXPECT_TRUE(option.IsPropertyExposed(Exposed::None));
  EXPECT_TRUE(option.IsPropertyExposed(Exposed::Rarity));
  EXPECT_FALSE(option.IsPropertyExposed(static_cast<Exposed>(3)));
}

}  // namespace qorv
