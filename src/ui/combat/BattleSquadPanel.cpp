#include "ui/combat/BattleSquadPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BattleSquadPanel) {
  type.Add("m_battleSquadEntryTID", &Self::m_battleSquadEntryTID);
}

void BattleSquadPanel::SetAttachPoints(CombatHUDUI* /*a_hud*/, SceneObject* /*a_node*/) {
  NotBuilt("BattleSquadPanel::SetAttachPoints");
}
void BattleSquadPanel::SetInScoutingMode(bool /*a_scouting*/) {
  NotBuilt("BattleSquadPanel::SetInScoutingMode");
}
void BattleSquadPanel::UpdateArmyList() {
  NotBuilt("BattleSquadPanel::UpdateArmyList");
}
BattleSquadEntry* BattleSquadPanel::GetArmyElementScript(int32_t /*a_index*/) const {
  NotBuilt("BattleSquadPanel::GetArmyElementScript");
}
void BattleSquadPanel::SetSelected(BattleSquadEntry* /*a_entry*/) {
  NotBuilt("BattleSquadPanel::SetSelected");
}
int32_t BattleSquadPanel::SelectedIndex() const {
  NotBuilt("BattleSquadPanel::SelectedIndex");
}
CitizenData* BattleSquadPanel::SelectedCitizen() const {
  NotBuilt("BattleSquadPanel::SelectedCitizen");
}
void BattleSquadPanel::SelectByIndex(int32_t /*a_index*/) {
  NotBuilt("BattleSquadPanel::SelectByIndex");
}
void BattleSquadPanel::ClearSelection() {
  NotBuilt("BattleSquadPanel::ClearSelection");
}
void BattleSquadPanel::UnSelect() {
  NotBuilt("BattleSquadPanel::UnSelect");
}
void BattleSquadPanel::SelectLastUnit() {
  NotBuilt("BattleSquadPanel::SelectLastUnit");
}
void BattleSquadPanel::SelectFirstEntry() {
  NotBuilt("BattleSquadPanel::SelectFirstEntry");
}
void BattleSquadPanel::EnableArmyBar() {
  NotBuilt("BattleSquadPanel::EnableArmyBar");
}
void BattleSquadPanel::DisableArmyBar() {
  NotBuilt("BattleSquadPanel::DisableArmyBar");
}
void BattleSquadPanel::Cleanup() {
  NotBuilt("BattleSquadPanel::Cleanup");
}
void BattleSquadPanel::RemoveEmptiesAndShowPower() {
  NotBuilt("BattleSquadPanel::RemoveEmptiesAndShowPower");
}
void BattleSquadPanel::HandleCombatEnding() {
  NotBuilt("BattleSquadPanel::HandleCombatEnding");
}
void BattleSquadPanel::ResetArmyBackgroundInteractive() {
  NotBuilt("BattleSquadPanel::ResetArmyBackgroundInteractive");
}
bool BattleSquadPanel::NoCitizenSoldiers() const {
  NotBuilt("BattleSquadPanel::NoCitizenSoldiers");
}
void BattleSquadPanel::ClickedOnCitizenInArmyBar(BattleSquadEntry* /*a_entry*/) {
  NotBuilt("BattleSquadPanel::ClickedOnCitizenInArmyBar");
}
void BattleSquadPanel::OnCombatStateChange(CombatManager::Stage /*a_stage*/) {
  NotBuilt("BattleSquadPanel::OnCombatStateChange");
}
void BattleSquadPanel::OnCreated() {
  NotBuilt("BattleSquadPanel::OnCreated");
}
void BattleSquadPanel::OnDisabled() {
  NotBuilt("BattleSquadPanel::OnDisabled");
}
void BattleSquadPanel::OnDestroyed() {
  NotBuilt("BattleSquadPanel::OnDestroyed");
}

}  // namespace qorv
