#include "simulation/combat/CombatManager.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/NotBuilt.h"
#include "simulation/combat/CombatPower.h"
#include "simulation/combat/CombatPowerContainer.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/state/BuildingData.h"
#include "simulation/state/BuildingInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatManager) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& CombatManager::SubSys = LogSubSystem::Create("CombatManager", LogLevel::All, LogLevel::Status);
bool CombatManager::s_damageEnabled = true;
bool CombatManager::s_floatingTextEnabled = false;
bool CombatManager::s_cinematicsEnabled = true;

CombatManager::CombatManager()
    : m_combatEffects(New<CombatEffectContainer>()),
      m_combatStatusEffects(New<StatusEffectSet>()),
      m_powers(New<CombatPowerContainer>(*this)) {}
CombatManager::~CombatManager() = default;

void CombatManager::SetStage(Stage a_stage) {
  CurrentStage = a_stage;
  OnCurrentStageChanged.Raise(a_stage);
}

StatusEffectSet& CombatManager::CombatStatusEffects() {
  return *m_combatStatusEffects;
}

// --- Energy and the hit points of the town ---

bool CombatManager::DeductGoo(int32_t a_cost) {
  if (Goo <= FixedValue::ZERO) return false;
  Goo = std::max(FixedValue::ZERO, Goo - FixedValue(a_cost));
  return true;
}
bool CombatManager::AddGoo(int32_t a_amount) {
  if (Goo >= FixedValue(MAX_GOO)) return false;
  Goo = std::min(FixedValue(MAX_GOO), Goo + FixedValue(a_amount));
  return true;
}

int32_t CombatManager::RemainingTownHealthPercent() const {
  if (m_precombatTownHP == 0) return 0;
  const float percent = static_cast<float>(m_currentTownHP) * 100.0f / static_cast<float>(m_precombatTownHP);
  return std::clamp(static_cast<int32_t>(percent), 0, 100);
}
int32_t CombatManager::TOTAL_COMBAT_TIME() {
  NotBuilt("CombatManager::TOTAL_COMBAT_TIME");
}
void CombatManager::ReportBuildingDestroyed(BuildingInstance& a_building, TargetableInstance* a_source) {
  --SurvivingBuildings;
  if (a_building.Data->StarBuilding()) StarsAwarded += a_building.Data->StarValue();
  if (OnBuildingDestroyed.Has()) {
    OnBuildingDestroyed.Raise(*CreateNewCombatEffectParticipant(&a_building, a_source));
  }
}
void CombatManager::ReportBuildingDamage(BuildingInstance& /*a_building*/, int32_t a_damageAmount) {
  m_currentTownHP -= a_damageAmount;
  m_healthChanged = true;
}
void CombatManager::AddTempBuilding(Ref<BuildingInstance> a_building) {
  m_tempBuildings.push_back(a_building);
  UpdateCombatTownHPBuildingAdded(*a_building, a_building->HP, true);
}
void CombatManager::UpdateCombatTownHPBuildingAdded(BuildingInstance& a_instance, int32_t a_amount,
                                                    bool a_newBuilding) {
  if (a_amount < 0) return;
  if (a_newBuilding) m_precombatTownHP += a_amount;
  m_currentTownHP += a_amount;
  ++SurvivingBuildings;
  OnBuildingAdded.Raise(&a_instance);
}

// --- Effects and their participants ---

void CombatManager::AddCombatEffect(Ref<CombatEffect> a_effect) {
  m_combatEffects->AddEffect(std::move(a_effect));
}
Ref<CombatEffectParticipant> CombatManager::CreateNewCombatEffectParticipant() {
  return New<CombatEffectParticipant>(GetNextCombatEffectID(), Game);
}
Ref<CombatEffectParticipant> CombatManager::CreateNewCombatEffectParticipant(TargetableInstance* a_target,
                                                                             TargetableInstance* a_source) {
  Ref<CombatEffectParticipant> participant = CreateNewCombatEffectParticipant();
  participant->AddCombatEffectData(New<CombatResultTargetData>(a_target, a_source));
  return participant;
}

Ref<CombatEffectParticipant> CombatManager::CreateNewCombatEffectParticipant(CombatPower* a_power) {
  Ref<CombatEffectParticipant> participant = CreateNewCombatEffectParticipant();
  participant->AddCombatEffectData(New<CombatPowerData>(a_power));
  return participant;
}

// --- What happens ---

void CombatManager::NotifyInstanceActivate(TargetableInstance* a_instance) {
  if (OnInstanceActivate.Has()) OnInstanceActivate.Raise(*CreateNewCombatEffectParticipant(a_instance, a_instance));
}
void CombatManager::NotifyInstanceAttack(TargetableInstance* a_attacker, TargetableInstance* a_target) {
  if (OnInstanceAttack.Has()) OnInstanceAttack.Raise(*CreateNewCombatEffectParticipant(a_target, a_attacker));
}
void CombatManager::NotifyInstanceSpawned(TargetableInstance* a_spawn, TargetableInstance* a_source) {
  if (OnInstanceSpawned.Has()) OnInstanceSpawned.Raise(*CreateNewCombatEffectParticipant(a_spawn, a_source));
}
void CombatManager::NotifyCombatPowerUsed(CombatPower* a_power) {
  if (OnCombatPowerUsed.Has()) OnCombatPowerUsed.Raise(*CreateNewCombatEffectParticipant(a_power));
}
void CombatManager::NotifyUnitDeath(TargetableInstance* a_target, TargetableInstance* /*a_source*/) {
  if (OnUnitDeath.Has()) OnUnitDeath.Raise(*CreateNewCombatEffectParticipant(a_target, nullptr));
}
void CombatManager::ReportAttackingUnitDeath(UnitInstance& a_unit, TargetableInstance* a_source) {
  NotifyUnitDeath(&a_unit, a_source);
}
void CombatManager::ReportDefenderDeath(UnitInstance& a_unit, TargetableInstance* a_source) {
  NotifyUnitDeath(&a_unit, a_source);
}
void CombatManager::ReportCitizenDeath(UnitInstance& a_citizen, TargetableInstance* a_source) {
  ++m_unitsKilled[a_citizen.TemplateID()];
  NotifyUnitDeath(&a_citizen, a_source);
}

CombatPowerContainer& CombatManager::Powers() {
  return *m_powers;
}
CombatPower* CombatManager::FindCombatPower(int32_t a_templateID) const {
  return m_powers->GetPower(a_templateID);
}

}  // namespace qorv
