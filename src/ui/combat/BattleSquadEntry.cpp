#include "ui/combat/BattleSquadEntry.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Material.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BattleSquadEntry) {
  type.Add("m_portraitIcon", &Self::m_portraitIcon);
  type.Add("m_greyPortraitIcon", &Self::m_greyPortraitIcon);
  type.Add("m_levelPanel", &Self::m_levelPanel);
  type.Add("m_levelText", &Self::m_levelText);
  type.Add("m_deployCostText", &Self::m_deployCostText);
  type.Add("m_deployCostTextOutline", &Self::m_deployCostTextOutline);
  type.Add("m_deployEnergyIcon", &Self::m_deployEnergyIcon);
  type.Add("m_highlight_Ready", &Self::m_highlight_Ready);
  type.Add("m_highlight_NotReady", &Self::m_highlight_NotReady);
  type.Add("m_powerAttachPoint", &Self::m_powerAttachPoint);
  type.Add("m_infoButtonObj", &Self::m_infoButtonObj);
  type.Add("m_backgroundImage", &Self::m_backgroundImage);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_lockObject", &Self::m_lockObject);
  type.Add("m_radiatedObject", &Self::m_radiatedObject);
  type.Add("m_cleanseRadiationFX", &Self::m_cleanseRadiationFX);
  type.Add("m_efficiencyGO", &Self::m_efficiencyGO);
  type.Add("m_efficiencyFill", &Self::m_efficiencyFill);
  type.Add("m_citNameText", &Self::m_citNameText);
  type.Add("m_activePowerInfoBtn", &Self::m_activePowerInfoBtn);
  type.Add("m_defaultMaterial", &Self::m_defaultMaterial);
  type.Add("m_powerTID", &Self::m_powerTID);
  type.Method("ClickOnArmyElement", &Self::ClickOnArmyElement);
  type.Method("ShowClickAllBlocker", &Self::ShowClickAllBlocker);
}

void BattleSquadEntry::LoadCitizenData(CitizenData* /*a_citizen*/, const std::vector<int32_t>& /*a_towers*/,
                                       int32_t /*a_slotNumber*/) {
  NotBuilt("BattleSquadEntry::LoadCitizenData");
}
void BattleSquadEntry::LoadReplayCitizenTemplate(UnitTemplate* /*a_template*/, int32_t /*a_level*/,
                                                 int32_t /*a_slotNumber*/) {
  NotBuilt("BattleSquadEntry::LoadReplayCitizenTemplate");
}
bool BattleSquadEntry::Selected() const {
  NotBuilt("BattleSquadEntry::Selected");
}
void BattleSquadEntry::SetSelected(bool /*a_selected*/) {
  NotBuilt("BattleSquadEntry::SetSelected");
}
void BattleSquadEntry::SetRaised(bool /*a_raised*/) {
  NotBuilt("BattleSquadEntry::SetRaised");
}
void BattleSquadEntry::SetGrayscale(bool /*a_value*/, bool /*a_force*/) {
  NotBuilt("BattleSquadEntry::SetGrayscale");
}
void BattleSquadEntry::PlayerEnergyUpdate(int32_t /*a_energy*/, bool /*a_startingCombat*/) {
  NotBuilt("BattleSquadEntry::PlayerEnergyUpdate");
}
void BattleSquadEntry::SetAvailableGooLevel(float /*a_energy*/) {
  NotBuilt("BattleSquadEntry::SetAvailableGooLevel");
}
void BattleSquadEntry::SetRadiated(bool /*a_radiated*/) {
  NotBuilt("BattleSquadEntry::SetRadiated");
}
void BattleSquadEntry::ShowCitizenAbility() {
  NotBuilt("BattleSquadEntry::ShowCitizenAbility");
}
void BattleSquadEntry::ShowCitizenAbility(int32_t /*a_powerTID*/) {
  NotBuilt("BattleSquadEntry::ShowCitizenAbility");
}
void BattleSquadEntry::CheckInteractiveState() {
  NotBuilt("BattleSquadEntry::CheckInteractiveState");
}
void BattleSquadEntry::CheckInteractiveState(CombatManager::Stage /*a_stage*/) {
  NotBuilt("BattleSquadEntry::CheckInteractiveState");
}
void BattleSquadEntry::UpdateEfficiencyBar() {
  NotBuilt("BattleSquadEntry::UpdateEfficiencyBar");
}
void BattleSquadEntry::SetInfoButtonActive(bool /*a_active*/) {
  NotBuilt("BattleSquadEntry::SetInfoButtonActive");
}
void BattleSquadEntry::HideQuickDetails() {
  NotBuilt("BattleSquadEntry::HideQuickDetails");
}
void BattleSquadEntry::HideLevelAndEffciency() {
  NotBuilt("BattleSquadEntry::HideLevelAndEffciency");
}
void BattleSquadEntry::HideLevel() {
  NotBuilt("BattleSquadEntry::HideLevel");
}
void BattleSquadEntry::PlayReveal() {
  NotBuilt("BattleSquadEntry::PlayReveal");
}
void BattleSquadEntry::ClickOnArmyElement() {
  NotBuilt("BattleSquadEntry::ClickOnArmyElement");
}
void BattleSquadEntry::ShowClickAllBlocker() {
  NotBuilt("BattleSquadEntry::ShowClickAllBlocker");
}
void BattleSquadEntry::OnCreated() {
  NotBuilt("BattleSquadEntry::OnCreated");
}
void BattleSquadEntry::OnEnabled() {
  NotBuilt("BattleSquadEntry::OnEnabled");
}
void BattleSquadEntry::OnDisabled() {
  NotBuilt("BattleSquadEntry::OnDisabled");
}
void BattleSquadEntry::OnDestroyed() {
  NotBuilt("BattleSquadEntry::OnDestroyed");
}
void BattleSquadEntry::DestroyAbilityButton() {
  NotBuilt("BattleSquadEntry::DestroyAbilityButton");
}

}  // namespace qorv
