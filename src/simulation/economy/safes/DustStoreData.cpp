#include "simulation/economy/safes/DustStoreData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/safes/DustStorePriceTableTemplate.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

QORV_DESCRIBE(DustStoreMeteorSlotData) {
  QORV_FIELDS(m_selectedOptionIndex, m_purchaseCount);
}
QORV_DESCRIBE(DustStoreCrystalSlotData) {
  QORV_FIELDS(m_selectedOptionIndex, m_purchaseCount, m_cost, m_crystalSlotID);
  type.Add("m_rarityData", &Self::m_rarityData).With(New<MayBeNone>());
  type.Add("m_factionData", &Self::m_factionData).With(New<MayBeNone>());
  type.Add("m_setIDData", &Self::m_setIDData).With(New<MayBeNone>());
  type.Add("m_primaryModNameData", &Self::m_primaryModNameData).With(New<MayBeNone>());
}
QORV_DESCRIBE(DustStoreData) {
  QORV_FIELDS(m_dailyResetTime, m_categoryTemplateLevel, m_meteorSlotData, m_crystalSlotData);
}

DustStoreMeteorSlotData::DustStoreMeteorSlotData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

DustStoreCrystalSlotData::DustStoreCrystalSlotData() = default;
DustStoreCrystalSlotData::~DustStoreCrystalSlotData() = default;
DustStoreCrystalSlotData::DustStoreCrystalSlotData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

DustStoreData::DustStoreData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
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
