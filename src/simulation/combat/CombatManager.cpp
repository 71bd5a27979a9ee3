#include "simulation/combat/CombatManager.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/world/PvPData.h"

namespace qorv {

QORV_DESCRIBE(CombatManager) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& CombatManager::SubSys = LogSubSystem::Create("CombatManager", LogLevel::All, LogLevel::Status);
bool CombatManager::s_damageEnabled = true;
bool CombatManager::s_floatingTextEnabled = false;
bool CombatManager::s_cinematicsEnabled = true;
Event<const CombatCompletionState&> CombatManager::OnCombatComplete;

CombatManager::CombatManager()
    : m_combatEffects(New<CombatEffectContainer>()),
      m_combatStatusEffects(New<StatusEffectSet>()),
      m_powers(New<CombatPowerContainer>(*this)) {
  Runnable::Run(WaitForCombatRulesManagerCR(this), "WaitForCombatRulesManager");
}
CombatManager::~CombatManager() = default;

Routine CombatManager::WaitForCombatRulesManagerCR(Ref<CombatManager> a_self) {
  while (!CombatRulesManager::Instance()) co_await NextFrame();
  a_self->LoadCombatRules();
}

void CombatManager::LoadCombatRules() {
  const CombatRulesManager* manager = CombatRulesManager::Instance();
  m_combatRules = manager ? manager->GetGenericRules() : nullptr;
  if (m_combatRules) CombatTimer = New<FixedTimer>(m_combatRules->m_initialCombatDuration * 30);
}

int32_t CombatManager::TOTAL_COMBAT_TIME() {
  const CombatRulesManager* manager = CombatRulesManager::Instance();
  const CombatRulesTemplate* rules = manager ? manager->GetGenericRules() : nullptr;
  return rules ? rules->TotalCombatTime() : 0;
}

void CombatManager::SetStage(Stage a_stage) {
  CurrentStage = a_stage;
  OnCurrentStageChanged.Raise(a_stage);
}
void CombatManager::Set(UpdateFlags a_flag, bool a_on) {
  const int32_t others = int32_t(m_updateFlags) & ~int32_t(a_flag);
  m_updateFlags = UpdateFlags(others | (a_on ? int32_t(a_flag) : 0));
}

TownArmyList* CombatManager::LocationArmyList() const {
  if (m_location.TownArmyOverride) return m_location.TownArmyOverride.Get();
  return Game->Player ? Game->Player->Army() : nullptr;
}

StatusEffectSet& CombatManager::CombatStatusEffects() {
  return *m_combatStatusEffects;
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

// --- Combat events ---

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
