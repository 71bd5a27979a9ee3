/*
 * Chooses the attach targets of popups by asking the screens for the view of a unit, crystal or
 * safe. CanStart sets m_attachTarget and fails if it is null; the inherited Start then creates the
 * popup and places it there. CanStart can run again while the popup is shown, for example after a
 * resize, so it searches from scratch instead of relying on an earlier result.
 */
#include "tutorial/popups/ScreenPopups.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/player/CitizenData.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/EquippedCrystalEntry.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(AttachPopupToArmyUnitAction) {
  QORV_FIELDS(m_citizenID);
}
QORV_DESCRIBE(AttachMovingPopupToArmyUnitAction) {
  QORV_FIELDS(m_citizenID, m_worldPos, m_endOnDeploymentZone);
}
QORV_DESCRIBE(AttachPopupToCrystalAction) {
  QORV_FIELDS(m_slotNum, m_rarity, m_modCat, m_modType);
}
QORV_DESCRIBE(AttachPopupToUnitCrystalSlotAction) {
  QORV_FIELDS(m_unitID, m_slotID);
}
QORV_DESCRIBE(AttachPopupToSafeAction) {
  QORV_FIELDS(m_safeID);
}
QORV_DESCRIBE(AttachPopupToUnitViewAction) {
  QORV_FIELDS(m_unitID, m_unitType);
}

static SceneObject* ObjectOf(const Component* a_view) {
  return a_view ? &a_view->Owner() : nullptr;
}

// --- Army bar ---

bool AttachPopupToArmyUnitAction::CanStart() {
  m_attachTarget = ObjectOf(TutorialTargets::InArmyBar(m_citizenID));
  return m_attachTarget != nullptr;
}

bool AttachMovingPopupToArmyUnitAction::CanStart() {
  m_attachTarget = ObjectOf(TutorialTargets::InArmyBar(m_citizenID));
  return m_attachTarget != nullptr;
}
// The result is zero if there is no canvas or, when the movement ends at the deployment zone, no
// zone. m_positionOffset shifts the zone's position along the ground, its y becoming the world's
// z; it does not affect m_worldPos.
Vector2 AttachMovingPopupToArmyUnitAction::End() const {
  Vector3 end;
  if (const MainUICanvas* canvas = MainUICanvas::Instance()) {
    if (!m_endOnDeploymentZone) {
      end = canvas->WorldToCanvas({m_worldPos.x, 0, m_worldPos.y});
    } else if (const auto zone = TutorialTargets::DeploymentZone()) {
      end = canvas->WorldToCanvas(*zone + Vector3(m_positionOffset.x, 0, m_positionOffset.y));
    }
  }
  return end.XY();
}

// --- Crystals ---

bool AttachPopupToCrystalAction::CanStart() {
  m_attachTarget = ObjectOf(TutorialTargets::InInventory(m_slotNum, m_rarity, m_modCat, m_modType));
  return m_attachTarget != nullptr;
}
bool AttachPopupToUnitCrystalSlotAction::CanStart() {
  m_attachTarget = TutorialTargets::CrystalSlot(m_unitID, m_slotID);
  return m_attachTarget != nullptr;
}

// --- Safes ---

bool AttachPopupToSafeAction::CanStart() {
  // Cleared first, because the loop takes null to mean that no locked safe was found yet.
  m_attachTarget = nullptr;
  const TownHUDUI* town = Screens::TownHUD();
  const LocksmithPanel* locksmith = town ? town->GetLocksmithPanel().Get() : nullptr;
  if (!locksmith || !locksmith->Owner().Shown()) return false;
  for (const Ref<SafeSlot>& slot : locksmith->SafeSlots()) {
    const SafeData* safe = slot ? slot->SafeData() : nullptr;
    if (!safe) continue;
    const bool isMeant = safe->TemplateID == m_safeID;
    // With locked safes in the first two slots and the wanted one in the third, the first is
    // taken, the second is ignored and the third then replaces the first. The wanted safe counts
    // in any state.
    if (isMeant || (!m_attachTarget && slot->State() == SafeSlot::SlotStatus::Locked)) m_attachTarget = &slot->Owner();
    if (isMeant) break;
  }
  return m_attachTarget != nullptr;
}

// --- Units and towers ---

bool AttachPopupToUnitViewAction::CanStart() {
  m_attachTarget = nullptr;
  const ArsenalUI* arsenal = ArsenalUI::Instance();
  if (!arsenal || !arsenal->Running()) return false;
  const bool isTower = m_unitType == LockUnitViewsAction::UnitType::Tower;
  // The slot goes first, as the library hides the card of a unit that is in a slot. The unit type
  // matters only for the library.
  m_attachTarget = ObjectOf(arsenal->GetUnitSlotByID(m_unitID));
  if (!m_attachTarget) m_attachTarget = ObjectOf(TutorialTargets::InLibrary(m_unitID, isTower));
  return m_attachTarget != nullptr;
}

}  // namespace qorv
