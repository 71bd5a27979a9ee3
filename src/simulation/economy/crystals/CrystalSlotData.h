// The five crystal slots of a citizen. The slots are only changed after the server has confirmed it.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrystalInstance;
class CrystalInventory;
class CrystalModificationContainer;
class LogSubSystem;
class PayThroughTemplate;
class QSJsonReader;

class CrystalSlotData : public Object {
  QORV_TYPE(CrystalSlotData, Object)
 public:
  static constexpr int32_t c_slotCount = 5;
  static LogSubSystem& SubSys;
  using Slots = std::array<Ref<CrystalInstance>, c_slotCount>;

  CrystalSlotData();
  explicit CrystalSlotData(Enums::FACTION a_faction);
  explicit CrystalSlotData(QSJsonReader& a_reader);
  ~CrystalSlotData() override;

  int32_t SlotCount() const { return c_slotCount; }
  const Slots& CrystalSlots() const { return m_crystalSlots; }
  CrystalInstance* GetCrystalInSlot(int32_t a_slotIndex) const;  // a_slotIndex starts at 0; null if empty
  bool IsValid(const CrystalInstance* a_crystal) const;          // true if this citizen can wear it
  bool PassesFactionRequirement(Enums::FACTION a_faction) const;
  // EquipCrystal returns the replaced crystal to the inventory.
  bool EquipCrystal(int32_t a_inventoryIndex, CrystalInventory& a_inventory);
  bool RemoveCrystal(int32_t a_slotIndex, CrystalInventory& a_inventory);
  std::optional<std::string> GetOwnerResourceID() const;
  // Treats a_levelUpCrystal as if it had one more level. Used for previews.
  Ref<CrystalModificationContainer> GetModificationContainer(int32_t a_ownerTemplateId,
                                                             CrystalInstance* a_levelUpCrystal = nullptr) const;

  // Ask the server to change a slot. The server confirms the price. a_callback receives true if the slot has changed.
  using ChangedCallback = std::function<void(bool)>;
  void RequestEquipCrystal(int32_t a_inventoryIndex, Enums::RTYPE a_primaryCostType, int32_t a_primaryAmount,
                           Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                           int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum, int32_t a_slotIndex,
                           ChangedCallback a_callback);
  void RequestUnEquipCrystal(int32_t a_slotIndex, Enums::RTYPE a_primaryCostType, int32_t a_primaryAmount,
                             Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount,
                             int32_t a_totalPrimaryCost, bool a_hasPayThroughMinimum, ChangedCallback a_callback);

  Enums::FACTION SlotFaction = Enums::FACTION::MILITARY;
  int32_t OwnerTemplateID = 0;

 private:
  void ReportFullSet() const;
  std::vector<Ref<CrystalInstance>> SlotList() const;
  void SetSlotList(std::vector<Ref<CrystalInstance>> a_slots);  // ignores surplus entries

  Slots m_crystalSlots;
};

}  // namespace qorv
