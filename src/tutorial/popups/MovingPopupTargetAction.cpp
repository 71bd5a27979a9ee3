#include "tutorial/popups/MovingPopupTargetAction.h"

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/flow/FlowServices.h"

namespace qorv {

QORV_DESCRIBE(MovingPopupTargetAction) {
  QORV_FIELDS(m_endTargetName);
}
QORV_DESCRIBE(MovingPopupUMVAction) {
  QORV_FIELDS(m_startingUnitID, m_endUnitID, m_startIsUnitManagementSlot, m_endIsUnitManagementSlot, m_type);
}

bool MovingPopupTargetAction::CanStart() {
  m_endTarget = TutorialTargets::Find(m_endTargetName);
  return m_endTarget && PopupAction::CanStart();
}
void MovingPopupTargetAction::Start() {
  SetDestination(m_endTarget);
  MovingPopupAction::Start();
}

bool MovingPopupUMVAction::CanStart() {
  if (!TutorialTargets::Arsenal()) return false;
  m_attachTarget = GetUnitCard(m_startingUnitID, m_type, m_startIsUnitManagementSlot);
  m_endTarget = GetUnitCard(m_endUnitID, m_type, m_endIsUnitManagementSlot);
  return m_attachTarget && m_endTarget;
}
void MovingPopupUMVAction::Start() {
  SetDestination(m_endTarget);
  MovingPopupAction::Start();
}

SceneObject* MovingPopupUMVAction::GetUnitCard(int32_t a_unitID, LockUnitViewsAction::UnitType a_type,
                                               bool a_isUnitSlot) {
  const ArsenalUI* arsenal = ArsenalUI::Instance();
  if (!arsenal) return nullptr;
  const Component* card = nullptr;
  if (a_isUnitSlot) {
    card = arsenal->GetUnitSlotByID(a_unitID);
  } else if (a_type == LockUnitViewsAction::UnitType::Tower) {
    const TownInstance* town = FlowServices::PlayerTown();
    DefenseTowerUnitData* tower = town ? town->Data->GetTowerDataByID(a_unitID) : nullptr;
    card = tower ? arsenal->GetArsenalTokenEntry(tower) : nullptr;
  } else {
    const Ref<UnitTemplate> unit = UnitManager::Instance()->FindUnit(a_unitID);
    card = unit ? arsenal->GetArsenalTokenEntry(unit.Get()) : nullptr;
  }
  return card ? &card->Owner() : nullptr;
}

}  // namespace qorv
