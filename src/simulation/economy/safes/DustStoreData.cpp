#include "simulation/economy/safes/DustStoreData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/safes/DustStorePriceTableTemplate.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

QORV_DESCRIBE(DustStoreMeteorSlotData) {
  QORV_FIELDS(m_selectedOptionIndex, m_purchaseCount);
}
QORV_DESCRIBE(DustStoreCrystalSlotData) {
  QORV_FIELDS(m_selectedOptionIndex, m_purchaseCount, m_cost, m_crystalSlotID, m_rarityData, m_factionData, m_setIDData,
              m_primaryModNameData);
}
QORV_DESCRIBE(DustStoreData) {
  QORV_FIELDS(m_dailyResetTime, m_categoryTemplateLevel, m_meteorSlotData, m_crystalSlotData);
}

DustStoreMeteorSlotData::DustStoreMeteorSlotData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_selectedOptionIndex") m_selectedOptionIndex = a_reader.ValueAsInt();
    if (a_name == "m_purchaseCount") m_purchaseCount = a_reader.ValueAsInt();
  });
}

template <class T>
static Ref<T> ReadAttribute(QSJsonReader& a_reader) {
  return a_reader.IsValueNull() ? nullptr : New<T>(a_reader);
}

DustStoreCrystalSlotData::DustStoreCrystalSlotData() = default;
DustStoreCrystalSlotData::~DustStoreCrystalSlotData() = default;
DustStoreCrystalSlotData::DustStoreCrystalSlotData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_selectedOptionIndex") m_selectedOptionIndex = a_reader.ValueAsInt();
    if (a_name == "m_purchaseCount") m_purchaseCount = a_reader.ValueAsInt();
    if (a_name == "m_cost") m_cost = a_reader.ValueAsInt();
    if (a_name == "m_crystalSlotID") m_crystalSlotID = a_reader.ValueAsInt();
    if (a_name == "m_rarityData") m_rarityData = ReadAttribute<CrystalSlotRarityData>(a_reader);
    if (a_name == "m_factionData") m_factionData = ReadAttribute<CrystalSlotFactionData>(a_reader);
    if (a_name == "m_setIDData") m_setIDData = ReadAttribute<CrystalSlotSetIDData>(a_reader);
    if (a_name == "m_primaryModNameData") m_primaryModNameData = ReadAttribute<CrystalSlotPrimaryModData>(a_reader);
  });
}

DustStoreData::DustStoreData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_dailyResetTime") m_dailyResetTime = a_reader.ValueAsQorvTime();
    if (a_name == "m_categoryTemplateLevel") m_categoryTemplateLevel = a_reader.ValueAsInt();
    if (a_name == "m_meteorSlotData") m_meteorSlotData = a_reader.ReadList<DustStoreMeteorSlotData>();
    if (a_name == "m_crystalSlotData") m_crystalSlotData = a_reader.ReadList<DustStoreCrystalSlotData>();
  });
}

template <class T>
static T* At(const std::vector<Ref<T>>& a_list, int32_t a_index) {
  const auto index = static_cast<size_t>(a_index);
  return index < a_list.size() ? a_list[index].Get() : nullptr;
}

DustStoreMeteorSlotData* DustStoreData::GetMeteorSlotData(int32_t a_index) const {
  return At(m_meteorSlotData, a_index);
}
DustStoreCrystalSlotData* DustStoreData::GetCrystalSlotData(int32_t a_index) const {
  return At(m_crystalSlotData, a_index);
}

int32_t DustStoreData::ComputeCostForMeteorSlot(const SafeTemplate& a_safeTemplate, Enums::RTYPE a_resourceType,
                                                const DustStorePriceTableTemplate& a_priceTableTemplate) {
  const FixedValue rarity =
      a_priceTableTemplate.GetValueForExposedAtribute("Rarity", a_safeTemplate.Rarity, a_resourceType, FixedValue::ONE);
  const FixedValue faction = a_priceTableTemplate.GetValueForExposedAtribute("Faction", a_safeTemplate.Faction,
                                                                             a_resourceType, FixedValue::ONE);
  return (rarity * faction).ToInt();
}

}  // namespace qorv
