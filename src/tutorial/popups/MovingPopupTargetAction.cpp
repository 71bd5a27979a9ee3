/*
 * Finds both ends of a movement before the popup is created: CanStart stores the start in
 * m_attachTarget and the end in m_endTarget, and fails while a required object is missing. The
 * tower card variant only supplies a name for the inherited lookup, while the arsenal variant asks
 * the arsenal for its cards and slots.
 */
#include "tutorial/popups/MovingPopupTargetAction.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(MovingPopupTargetAction) {
  QORV_FIELDS(m_endTargetName);
}
QORV_DESCRIBE(MovingPopupTowerCardAction) {}
QORV_DESCRIBE(MovingPopupUMVAction) {
  QORV_FIELDS(m_startingUnitID, m_endUnitID, m_startIsUnitManagementSlot, m_endIsUnitManagementSlot, m_type);
}

// The base class accepts an empty m_objectToAttachTo, so in that case only the end must exist.
bool MovingPopupTargetAction::CanStart() {
  m_endTarget = TutorialTargets::Find(m_endTargetName);
  return m_endTarget && PopupAction::CanStart();
}

// Writes the card's name into m_objectToAttachTo, so that the inherited lookup finds the card.
// This replaces a configured name.
bool MovingPopupTowerCardAction::CanStart() {
  const TownEditHUDUI* editor = Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
  const int32_t slot = std::max(TutorialTargets::UnbuiltTowerSlot(), 0);
  const TownEditEntry* card = editor ? editor->GetTowerInSlot(slot) : nullptr;
  if (!card) return false;
  m_objectToAttachTo = card->Name();
  return MovingPopupTargetAction::CanStart();
}

bool MovingPopupUMVAction::CanStart() {
  if (!TutorialTargets::Arsenal()) return false;
  m_attachTarget = GetUnitCard(m_startingUnitID, m_type, m_startIsUnitManagementSlot);
  m_endTarget = GetUnitCard(m_endUnitID, m_type, m_endIsUnitManagementSlot);
  return m_attachTarget && m_attachTarget->Shown() && m_endTarget;  // the library hides cards that are in a slot
}

// a_type matters only in the library; slots are searched by id alone.
SceneObject* MovingPopupUMVAction::GetUnitCard(int32_t a_unitID, LockUnitViewsAction::UnitType a_type,
                                               bool a_isUnitSlot) {
  const ArsenalUI* arsenal = TutorialTargets::Arsenal();
  if (!arsenal) return nullptr;
  const Component* card = nullptr;
  if (a_isUnitSlot) {
    card = arsenal->GetUnitSlotByID(a_unitID);
  } else {
    card = TutorialTargets::InLibrary(a_unitID, a_type == LockUnitViewsAction::UnitType::Tower);
  }
  return card ? &card->Owner() : nullptr;
}

}  // namespace qorv
