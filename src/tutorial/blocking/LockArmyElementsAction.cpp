/*
 * Restricts the army bar to a single unit while the HUD is in its deploy-and-combat mode. Start
 * deals with the current selection first, dropping it or remembering its index, and then switches
 * off the buttons of the other entries through m_buttons. CleanUp restores those buttons before it
 * selects the remembered unit again.
 */
#include "tutorial/blocking/LockArmyElementsAction.h"

#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/player/CitizenData.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/DraggableBattleSquadEntry.h"
#include "ui/flow/FightScreens.h"

namespace qorv {

QORV_DESCRIBE(LockArmyElementsAction) {
  QORV_FIELDS(m_citizenID, m_keepSelectedUnit, m_disallowDeployment);
}

bool LockArmyElementsAction::CanStart() {
  const CombatHUDUI* hud = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  return hud && hud->Mode() == BattleHUD::HUDMode::DEPLOY_AND_COMBAT;
}

static void CancelDrag(const Ref<BattleSquadEntry>& a_entry) {
  if (const auto dragged = As<DraggableBattleSquadEntry>(a_entry)) dragged->CancelIconDrag();
}

void LockArmyElementsAction::Start() {
  BattleSquadPanel* army = TutorialTargets::ArmyBar();
  if (!army) return;
  const CitizenData* selected = army->SelectedCitizen();
  // Another unit loses its selection unless m_keepSelectedUnit is set. If both flags are set, the
  // selection stays, its drag ends and its index is kept for CleanUp.
  if (selected && selected->TemplateID() != m_citizenID && !m_keepSelectedUnit) {
    CancelDrag(army->Selected());
    army->ClearSelection();
  } else if (IsHeldBack()) {
    m_selectedUnitHolder = army->SelectedIndex();
    CancelDrag(army->Selected());
  }
  for (const Ref<BattleSquadEntry>& entry : army->Entries()) {
    if (!entry || !entry->BackgroundImage()) continue;
    const Ref<CitizenData>& citizen = entry->GetCitizenData();
    // An entry without citizen data does not pass this test, so it is locked too.
    if (citizen && citizen->TemplateID() == m_citizenID) continue;
    m_buttons.SwitchOff(entry->BackgroundImage()->Owner().GetAllInChildren<Button>());
  }
}

void LockArmyElementsAction::CleanUp() {
  m_buttons.Restore();
  BattleSquadPanel* army = TutorialTargets::ArmyBar();
  // A selection made in the meantime wins over the remembered one.
  if (army && m_selectedUnitHolder >= 0 && IsHeldBack() && army->SelectedIndex() < 0) {
    army->SelectByIndex(m_selectedUnitHolder);
  }
}

}  // namespace qorv
