#include "tutorial/blocking/DragBlocks.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/blocking/NamedParts.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/DraggableBattleSquadEntry.h"
#include "ui/crystals/CrystalDragger.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/town/ItemDragIcon.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(DragBlockAction) {}
QORV_DESCRIBE(BlockBldgCardDragAction) {
  QORV_FIELDS(m_exceptions);
}
QORV_DESCRIBE(BlockBuildingDragAndDropAction) {}
QORV_DESCRIBE(BlockDragAndDropAction) {
  QORV_FIELDS(m_exceptions);
}
QORV_DESCRIBE(TurnOffDraggableUnitsAction) {}
QORV_DESCRIBE(TurnOffExtendedInputAction) {
  QORV_FIELDS(m_buttonNames);
}
QORV_DESCRIBE(TurnOffUnitManagementSlotAction) {
  QORV_FIELDS(m_slotNames);
}
QORV_DESCRIBE(TurnOffCrystalDragAction) {}

// --- Town editor ---

static const TownEditHUDUI* Editor() {
  return Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
}

bool BlockBldgCardDragAction::CanStart() {
  return Editor() && Editor()->Running();
}
void BlockBldgCardDragAction::Start() {
  if (!Editor()) return;
  for (const Ref<TownEditEntry>& card : Editor()->Cards()) {
    if (!card || std::ranges::count(m_exceptions, card->Name()) > 0) continue;
    m_draggers.SwitchOff(card->Owner().GetInChildren<ItemDragIcon>(true));
  }
}

bool BlockBuildingDragAndDropAction::CanStart() {
  return Editor() != nullptr;
}
void BlockBuildingDragAndDropAction::Start() {
  if (!Editor()) return;
  for (const Ref<TownEditEntry>& card : Editor()->Cards()) {
    if (card && card->Running()) m_draggers.SwitchOff(card->Owner().GetInChildren<ItemDragIcon>(true));
  }
}

// --- Army bar ---

bool BlockDragAndDropAction::CanStart() {
  return Screens::Flow();
}
void BlockDragAndDropAction::Start() {
  const BattleSquadPanel* army = TutorialTargets::ArmyBar();
  if (!army) return;
  for (const Ref<BattleSquadEntry>& entry : army->Entries()) {
    CitizenDragIcon* icon = entry ? entry->Owner().GetInChildren<CitizenDragIcon>(true) : nullptr;
    if (icon && std::ranges::count(m_exceptions, icon->GetCitTemplateID()) == 0) m_draggers.SwitchOffAnyway(icon);
  }
}

// --- Arsenal ---

bool TurnOffDraggableUnitsAction::CanStart() {
  return TutorialTargets::Arsenal() != nullptr;
}
void TurnOffDraggableUnitsAction::Start() {
  const ArsenalUI* arsenal = ArsenalUI::Instance();
  if (!arsenal) return;
  for (const Ref<ArsenalTokenEntry>& card : arsenal->TokenEntries()) {
    if (card) m_draggers.SwitchOff(card->UnitDragger().Get());
  }
  for (const Ref<ArsenalSelectedUnitEntry>& seat : arsenal->ArsenalSlots()) {
    if (seat) m_draggers.SwitchOff(seat->UnitDragger().Get());
  }
}

bool TurnOffExtendedInputAction::CanStart() {
  return AreAllThere<ArsenalTokenDragger>(m_buttonNames);
}
void TurnOffExtendedInputAction::Start() {
  m_draggers.SwitchOff(FindAllNamed<ArsenalTokenDragger>(m_buttonNames));
}

bool TurnOffUnitManagementSlotAction::CanStart() {
  return AreAllThere<ArsenalSelectedUnitEntry>(m_slotNames);
}
void TurnOffUnitManagementSlotAction::Start() {
  m_draggers.SwitchOff(FindAllNamed<ArsenalSelectedUnitEntry>(m_slotNames));
}

bool TurnOffCrystalDragAction::CanStart() {
  return TutorialTargets::Crystals() && TutorialTargets::Crystals()->Running();
}
void TurnOffCrystalDragAction::Start() {
  if (!TutorialTargets::Crystals()) return;
  if (const CrystalInventoryPanel* panel = TutorialTargets::Crystals()->InventoryPanel().Get()) {
    for (const auto& node : panel->Entries()) {
      if (node->Entry) m_draggers.SwitchOff(node->Entry->Dragger().Get());
    }
  }
  if (const CrystalInventoryUnitPanel* units = TutorialTargets::Crystals()->UnitPanel().Get()) {
    for (const auto& node : units->Entries()) {
      if (!node->Entry) continue;
      for (const Ref<EquippedCrystalEntry>& slot : node->Entry->EquippedCrystals()) {
        if (slot) m_draggers.SwitchOff(slot->Dragger().Get());
      }
    }
  }
}

}  // namespace qorv
