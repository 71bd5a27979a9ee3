#include "simulation/economy/safes/DustStoreManager.h"

#include "foundation/collections/FindIn.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DustStoreCrystalSlotOption::ExposedProperties) {
  type.In<DustStoreCrystalSlotOption>();
  QORV_MEMBERS(DustStoreCrystalSlotOption::ExposedProperties, None, Rarity, Faction, SetID, PrimaryMod);
}
QORV_DESCRIBE(DustStoreMeteorSlotOption) {
  QORV_FIELDS(m_weight, m_dustStorePriceTableID, m_resourceType, m_safeID);
}
QORV_DESCRIBE(DustStoreCrystalSlotOption) {
  QORV_FIELDS(m_weight, m_dustStorePriceTableID, m_resourceType, m_exposedProperties, m_generatorID);
}
QORV_DESCRIBE(DustStoreMeteorSlotTemplate) {
  QORV_FIELDS(m_slotOptions, m_dailyPurchaseLimit);
}
QORV_DESCRIBE(DustStoreCrystalSlotTemplate) {
  QORV_FIELDS(m_slotOptions, m_dailyPurchaseLimit);
}
QORV_DESCRIBE(DustStoreMeteorCategoryTemplate) {
  QORV_FIELDS(m_playerLevel, m_slots);
}
QORV_DESCRIBE(DustStoreCrystalCategoryTemplate) {
  QORV_FIELDS(m_playerLevel, m_slots);
}
QORV_DESCRIBE(DustStoreManifestContainer) {
  QORV_FIELDS(PriceTables, MeteorCategoryTemplates, CrystalCategoryTemplates);
}
QORV_DESCRIBE(DustStoreManager) {}
QORV_DESCRIBE(DustStoreManager::DustStoreManifest) {
  type.In<DustStoreManager>();
  QORV_FIELDS(PriceTables, MeteorCategories, CrystalCategories);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}

bool DustStoreManager::DustStoreManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<DustStoreManifestContainer>(a_asset);
  if (!container) return false;
  PriceTables = container->PriceTables;
  MeteorCategories = container->MeteorCategoryTemplates;
  CrystalCategories = container->CrystalCategoryTemplates;
  OnPostLoad();
  return true;
}

void DustStoreManager::DustStoreManifest::OnPostLoad() {
  MeteorCategoryDictionary.clear();
  PriceTableDictionary.clear();
  CrystalCategoryDictionary.clear();
  for (const auto& category : MeteorCategories) MeteorCategoryDictionary.emplace(category->m_playerLevel, category);
  for (const auto& table : PriceTables) PriceTableDictionary.emplace(table->m_templateID, table);
  for (const auto& category : CrystalCategories) CrystalCategoryDictionary.emplace(category->m_playerLevel, category);
}

DustStoreManager::DustStoreManager() {
  InitializeManager();
}
DustStoreManager::~DustStoreManager() = default;

void DustStoreManager::InitializeManager() {
  Manifest = LoadManifestJSON<DustStoreManifest>(DUST_STORE_MANIFEST_TID);
}

DustStorePriceTableTemplate* DustStoreManager::GetPriceTableTemplate(int32_t a_tableID) const {
  return Manifest ? FindIn(Manifest->PriceTableDictionary, a_tableID) : nullptr;
}
DustStoreMeteorCategoryTemplate* DustStoreManager::GetMeteorCategoryTemplate(int32_t a_townLevel) const {
  return Manifest ? FindIn(Manifest->MeteorCategoryDictionary, a_townLevel) : nullptr;
}
DustStoreCrystalCategoryTemplate* DustStoreManager::GetCrystalCategoryTemplate(int32_t a_townLevel) const {
  return Manifest ? FindIn(Manifest->CrystalCategoryDictionary, a_townLevel) : nullptr;
}

}  // namespace qorv
