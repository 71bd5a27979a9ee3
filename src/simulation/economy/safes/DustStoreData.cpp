#include "simulation/economy/safes/DustStoreData.h"

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(DustStoreMeteorSlotData) {}
QORV_DESCRIBE(DustStoreCrystalSlotData) {}
QORV_DESCRIBE(DustStoreData) {}

DustStoreMeteorSlotData::DustStoreMeteorSlotData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_selectedOptionIndex") m_selectedOptionIndex = a_reader.ValueAsInt();
    if (a_name == "m_purchaseCount") m_purchaseCount = a_reader.ValueAsInt();
  });
}

// Each stands in an object of its own, or is null.
template <class T, class Read>
static std::optional<T> ReadAttribute(QSJsonReader& a_reader, const char* a_member, Read a_read) {
  std::optional<T> result;
  a_reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == a_member) result = static_cast<T>((a_reader.*a_read)());
  });
  return result;
}

DustStoreCrystalSlotData::DustStoreCrystalSlotData(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    constexpr auto c_int = &QSJsonReader::ValueAsInt;
    if (a_name == "m_selectedOptionIndex") m_selectedOptionIndex = a_reader.ValueAsInt();
    if (a_name == "m_purchaseCount") m_purchaseCount = a_reader.ValueAsInt();
    if (a_name == "m_cost") m_cost = a_reader.ValueAsInt();
    if (a_name == "m_crystalSlotID") m_crystalSlotID = a_reader.ValueAsInt();
    if (a_name == "m_rarityData") m_rarityData = ReadAttribute<Enums::RARITY>(a_reader, "m_rarity", c_int);
    if (a_name == "m_factionData") m_factionData = ReadAttribute<Enums::FACTION>(a_reader, "m_faction", c_int);
    if (a_name == "m_setIDData") m_setIDData = ReadAttribute<int32_t>(a_reader, "m_setID", c_int);
    if (a_name == "m_primaryModNameData") {
      m_primaryModNameData = ReadAttribute<std::string>(a_reader, "m_primaryModName", &QSJsonReader::ValueAsString);
    }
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

}  // namespace qorv
