// Actions that change crystals. See ServerAction.h for their use.
#pragma once

#include "foundation/types/Enums.h"
#include "net/server_actions/ServerAction.h"

namespace qorv {

// A default-built action holds index 0, level 0, slot 0 and STARTER, which cannot be told from the
// same values set on purpose, so fill in all four. The member names are spelled again in
// QORV_FIELDS, so a rename has to be made in both places.
class SellCrystalInInventoryAction : public ServerAction {
  QORV_TYPE(SellCrystalInInventoryAction, ServerAction)
 public:
  SellCrystalInInventoryAction() = default;

  int32_t m_crystalInventoryIndex = 0;
  int32_t m_crystalInstanceLevel = 0;
  int32_t m_crystalSlot = 0;
  Enums::RARITY m_crystalRarity = Enums::RARITY::STARTER;
};
class LevelCrystalInventory : public ServerAction {
  QORV_TYPE(LevelCrystalInventory, ServerAction)
 public:
  LevelCrystalInventory() = default;
};
class EquipRarityAction : public ServerAction {
  QORV_TYPE(EquipRarityAction, ServerAction)
 public:
  EquipRarityAction() = default;

  Enums::RARITY m_equippedRarity = Enums::RARITY::STARTER;
};
class MarkInventoryCrystalAsViewedAction : public ServerAction {
  QORV_TYPE(MarkInventoryCrystalAsViewedAction, ServerAction)
 public:
  MarkInventoryCrystalAsViewedAction() = default;

  int32_t m_crystalInventoryIndex = 0;
};
// Identifies a slot by two values, the inherited m_slotOwnerTemplateID and its own m_slotIndex,
// whereas the inventory variant above needs one index.
class MarkSlotCrystalAsViewedAction : public CrystalSlotAction {
  QORV_TYPE(MarkSlotCrystalAsViewedAction, CrystalSlotAction)
 public:
  // Must be written out, because the constructor below stops the compiler from supplying a default
  // one.
  MarkSlotCrystalAsViewedAction() = default;
  // Both parameters are int32_t, so swapped arguments still compile. The owner comes first: (501,
  // 2) gives owner template 501 and slot 2.
  MarkSlotCrystalAsViewedAction(int32_t a_ownerTemplateID, int32_t a_slotIndex) : m_slotIndex(a_slotIndex) {
    // Assigned in the body because an initializer list cannot name an inherited member.
    m_slotOwnerTemplateID = a_ownerTemplateID;
  }

  int32_t m_slotIndex = 0;
};
class MarkAllPlayerCrystalsViewedAction : public ServerAction {
  QORV_TYPE(MarkAllPlayerCrystalsViewedAction, ServerAction)
 public:
  MarkAllPlayerCrystalsViewedAction() = default;
};
class CrystalsAccessedAction : public ServerAction {
  QORV_TYPE(CrystalsAccessedAction, ServerAction)
 public:
  CrystalsAccessedAction() = default;
};
class SetUseSmartFilter : public ServerAction {
  QORV_TYPE(SetUseSmartFilter, ServerAction)
 public:
  SetUseSmartFilter() = default;

  bool UseSmartFilter = false;
};

}  // namespace qorv
