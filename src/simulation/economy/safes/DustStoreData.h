// The daily offers of the dust store, chosen by the server for the player.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrystalSlotFactionData;
class CrystalSlotPrimaryModData;
class CrystalSlotRarityData;
class CrystalSlotSetIDData;
class DustStorePriceTableTemplate;
class QSJsonReader;
class SafeTemplate;

class DustStoreMeteorSlotData : public Object {
  QORV_TYPE(DustStoreMeteorSlotData, Object)
 public:
  DustStoreMeteorSlotData() = default;
  explicit DustStoreMeteorSlotData(QSJsonReader& a_reader);
  int32_t m_selectedOptionIndex = -1;  // index in the options of the slot; -1: no offer
  int32_t m_purchaseCount = 0;
};

class DustStoreCrystalSlotData : public Object {
  QORV_TYPE(DustStoreCrystalSlotData, Object)
 public:
  DustStoreCrystalSlotData();
  explicit DustStoreCrystalSlotData(QSJsonReader& a_reader);
  ~DustStoreCrystalSlotData() override;
  int32_t m_selectedOptionIndex = -1;
  int32_t m_purchaseCount = 0;
  int32_t m_cost = -1;
  int32_t m_crystalSlotID = -1;  // starts at 0
  // The visible attributes of the crystal. Hidden ones are null.
  Ref<CrystalSlotRarityData> m_rarityData;
  Ref<CrystalSlotFactionData> m_factionData;
  Ref<CrystalSlotSetIDData> m_setIDData;
  Ref<CrystalSlotPrimaryModData> m_primaryModNameData;
};

class DustStoreData : public Object {
  QORV_TYPE(DustStoreData, Object)
 public:
  DustStoreData() = default;
  explicit DustStoreData(QSJsonReader& a_reader);

  bool IsExpired(const QorvTime& a_currentTime) const { return !m_dailyResetTime || *m_dailyResetTime < a_currentTime; }
  bool IsExpired(const DateTime& a_currentTime) const { return IsExpired(QorvTime(a_currentTime)); }
  DustStoreMeteorSlotData* GetMeteorSlotData(int32_t a_index) const;  // null if there is none
  DustStoreCrystalSlotData* GetCrystalSlotData(int32_t a_index) const;
  // The server sends the prices of crystals, but not those of meteors.
  static int32_t ComputeCostForMeteorSlot(const SafeTemplate& a_safeTemplate, Enums::RTYPE a_resourceType,
                                          const DustStorePriceTableTemplate& a_priceTableTemplate);

  std::optional<QorvTime> m_dailyResetTime;
  int32_t m_categoryTemplateLevel = 0;  // level of the town that determined the offers
  std::vector<Ref<DustStoreMeteorSlotData>> m_meteorSlotData;
  std::vector<Ref<DustStoreCrystalSlotData>> m_crystalSlotData;
};

}  // namespace qorv
