// Steps that disable all crystals or crystal slots in the arsenal's inventory except one. While a
// BlockCrystalInteractionAction or BlockCrystalSlotInteractionAction waits for its start or changes the controls, the
// arsenal ignores all taps.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "tutorial/StatefulAction.h"
#include "tutorial/blocking/SwitchedOff.h"

namespace qorv {

class Button;
class CrystalInstance;
class CrystalInventoryEntry;
class CrystalInventoryPanel;

class BlockCrystalInteractionAction : public StatefulAction {
  QORV_TYPE(BlockCrystalInteractionAction, StatefulAction)
 public:
  BlockCrystalInteractionAction();
  ~BlockCrystalInteractionAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  std::string m_exception;  // the object name of the crystal that stays usable; empty: none

  Ref<CrystalInventoryEntry> m_exceptionCrystal;
  LockedControls m_buttons;
  DisabledParts m_draggers;
};

class BlockCrystalSlotInteractionAction : public StatefulAction {
  QORV_TYPE(BlockCrystalSlotInteractionAction, StatefulAction)
 public:
  BlockCrystalSlotInteractionAction();
  ~BlockCrystalSlotInteractionAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  void Block(Button* a_button);

  int32_t m_exceptionUnitID = 0;
  int32_t m_exceptionSlotID = 0;
  bool m_allowDrag = false;  // allows dragging the crystals of the unit m_exceptionUnitID

  std::vector<Ref<Button>> m_buttons;
  DisabledParts m_draggers;
};

// Waits until the player has selected the first matching crystal. All other crystals are disabled.
class CrystalInteractionAction : public StatefulAction {
  QORV_TYPE(CrystalInteractionAction, StatefulAction)
 public:
  CrystalInteractionAction();
  ~CrystalInteractionAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  int32_t m_slotNum = 0;                            // below 1: any
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;  // NONE: any
  Enums::CrystalModifierCategory m_modCat = Enums::CrystalModifierCategory::CombatPower;
  Enums::CrystalModifierType m_modType = Enums::CrystalModifierType::AreaRange;

  Ref<CrystalInventoryPanel> m_panel;
  Ref<CrystalInstance> m_exceptionCrystal;
  LockedControls m_buttons;
  DisabledParts m_draggers;
};

}  // namespace qorv
