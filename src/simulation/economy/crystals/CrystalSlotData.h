// The five places in which a citizen wears crystals. Changes are made here once the server has confirmed them.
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
  CrystalInstance* GetCrystalInSlot(int32_t a_slotIndex) const;  // from 0 on
  bool IsValid(const CrystalInstance* a_crystal) const;          // whether it fits
  bool PassesFactionRequirement(Enums::FACTION a_faction) const;
  // What was in the slot goes back to the inventory.
  bool EquipCrystal(int32_t a_inventoryIndex, CrystalInventory& a_inventory);
  bool RemoveCrystal(int32_t a_slotIndex, CrystalInventory& a_inventory);
  std::optional<std::string> GetOwnerResourceID() const;
  // a_levelUpCrystal is shown as it will be one level higher.
  Ref<CrystalModificationContainer> GetModificationContainer(int32_t a_ownerTemplateId,
                                                             CrystalInstance* a_levelUpCrystal = nullptr) const;

  // The server decides, and names the price; the callback hears whether the slots have changed.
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
  void SetSlotList(std::vector<Ref<CrystalInstance>> a_slots);  // ignores what is too much

  Slots m_crystalSlots;
};

}  // namespace qorv
