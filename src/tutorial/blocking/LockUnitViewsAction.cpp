/*
 * Locks the arsenal down to the units or towers that a step names. The base class does the work:
 * Start goes through the cards and then the slots, and asks the derived class through IsFree and
 * AreTowersFree what stays usable. Whatever it switches off is held in m_buttons and m_images,
 * from which CleanUp restores it.
 */
#include "tutorial/blocking/LockUnitViewsAction.h"

#include <algorithm>

#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"

namespace qorv {

QORV_DESCRIBE(LockUnitViewsBase) {}
QORV_DESCRIBE_ENUM(LockUnitViewsAction::UnitType) {
  type.In<LockUnitViewsAction>();
  QORV_MEMBERS(LockUnitViewsAction::UnitType, Citizen, Tower);
}
QORV_DESCRIBE(LockUnitViewsAction) {
  QORV_FIELDS(m_unitID, m_unitType);
}
QORV_DESCRIBE_ENUM(UnitViewIteractableAction::UnitType) {
  type.In<UnitViewIteractableAction>();
  QORV_MEMBERS(UnitViewIteractableAction::UnitType, Citizen, Tower);
}
QORV_DESCRIBE(UnitViewIteractableAction) {
  QORV_FIELDS(m_unitIDs, m_unitType);
}

// An empty list frees nothing, so Start then locks every card.
bool UnitViewIteractableAction::IsFree(int32_t a_unitID) const {
  return std::ranges::count(m_unitIDs, a_unitID) > 0;
}

bool LockUnitViewsBase::CanStart() {
  return TutorialTargets::Arsenal() != nullptr;
}

// A card is judged by one kind of data only, since a unit and a tower could have the same ID. If
// tower 7 is free, a card that only has citizen 7 is still locked.
bool LockUnitViewsBase::StaysUsable(const ArsenalTokenEntry& a_card) const {
  if (AreTowersFree()) return a_card.GetTowerData() && IsFree(a_card.GetTowerData()->TowerDataTemplateID);
  return a_card.GetCitizenData() && IsFree(a_card.GetCitizenData()->TemplateID());
}

void LockUnitViewsBase::Start() {
  const ArsenalUI* arsenal = ArsenalUI::Instance();
  if (!arsenal) return;
  for (const Ref<ArsenalTokenEntry>& card : arsenal->TokenEntries()) {
    if (!card || StaysUsable(*card)) continue;
    m_buttons.SwitchOff(card->Get<Button>());
    m_images.SwitchOff(card->Owner().GetAllInChildren<Visual>());
  }
  // Slots are matched by their unit ID, and only their visuals are switched off, not their
  // buttons.
  for (const Ref<ArsenalSelectedUnitEntry>& seat : arsenal->ArsenalSlots()) {
    if (seat && !IsFree(seat->GetUnitID())) m_images.SwitchOff(seat->Owner().GetAllInChildren<Visual>());
  }
}

void LockUnitViewsBase::CleanUp() {
  m_buttons.Restore();
  m_images.Restore();
}

}  // namespace qorv
