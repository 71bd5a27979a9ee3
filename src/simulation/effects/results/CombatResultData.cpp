/*
 * Runs one result block: a list of rule-engine results followed by optional fixed steps. LoadList
 * prepares the list and drops steps with invalid data, so the other methods only test a step for
 * null. ExecuteOnPreEffectResults adjusts the aim, and RunResults carries out the effects on the
 * same participant, which is how the steps share their data. The remaining methods describe the
 * block or estimate its damage without running it.
 */
#include "simulation/effects/results/CombatResultData.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/results/CombatResultApplyDamage.h"
#include "simulation/effects/results/CombatResultCreateDeploymentArea.h"
#include "simulation/effects/results/CombatResultInterfaces.h"
#include "simulation/effects/results/CombatResultSteps.h"
#include "simulation/effects/results/UnitLogicSteps.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

QORV_DESCRIBE(CombatResultData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_effectResults, m_setTargetPositionData, m_createDeploymentArea, m_resumeLogic, m_pauseLogic,
              m_summonCreature, m_reducePowerCooldown, m_reactivate, m_damage, m_destroyUnit, m_changeUnitPosition);
}

CombatResultData::CombatResultData() = default;
CombatResultData::~CombatResultData() = default;

namespace {

template <class Step>
void DropUnlessValid(Ref<Step>& a_step) {
  // An authored step may be present but switched off by its values, such as a damage step of type
  // None. Setting it to null makes it equal to a step that was never authored.
  if (a_step && !a_step->IsDataValid()) a_step = nullptr;
}

}  // namespace

void CombatResultData::LoadList() {
  if (m_effectResults) m_effectResults->Initialize();
  DropUnlessValid(m_setTargetPositionData);
  DropUnlessValid(m_createDeploymentArea);
  DropUnlessValid(m_resumeLogic);
  DropUnlessValid(m_pauseLogic);
  DropUnlessValid(m_summonCreature);
  DropUnlessValid(m_reducePowerCooldown);
  DropUnlessValid(m_reactivate);
  DropUnlessValid(m_damage);
  DropUnlessValid(m_destroyUnit);
  DropUnlessValid(m_changeUnitPosition);
}

int32_t CombatResultData::ResultCount() const {
  return m_effectResults ? m_effectResults->GetResultCount() : 0;
}

Object* CombatResultData::ResultAt(int32_t a_index) const {
  // The list must exist and the index must be below ResultCount(). A loop up to that count keeps
  // this rule, since the count is 0 without a list.
  return m_effectResults->GetResult(a_index);
}

void CombatResultData::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  // The damage step goes first, so its entries are already in the container when the results of
  // the list add theirs.
  if (m_damage) m_damage->PopulateDisplayData(a_container);
  RunOnResultType<IResultDisplayDataProvider>([&](auto& a_result) { a_result.PopulateDisplayData(a_container); });
  if (m_summonCreature) m_summonCreature->PopulateDisplayData(a_container);
  if (m_createDeploymentArea) m_createDeploymentArea->PopulateDisplayData(a_container);
}

void CombatResultData::ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant) {
  RunOnResultType<IPreEffectResult>([&](auto& a_result) { a_result.PreEffectExecute(a_participant); });
  if (m_setTargetPositionData) m_setTargetPositionData->SetPosition(a_participant);
  // Comes last because it rounds the aim in the participant to a tile, and the calls before it may
  // still change that aim.
  if (m_createDeploymentArea) m_createDeploymentArea->PreEffectExecute(a_participant);
}

// The order matters: pausing takes the lock that is required to move a unit, and resuming releases it. Damage is
// applied before the unit is destroyed.
void CombatResultData::RunResults(CombatEffectParticipant& a_participant) {
  // The participant passes through all steps in turn, so records that the list leaves in it are
  // visible to the fixed steps. The target position step is absent here because it belongs to the
  // pre-effect phase.
  if (m_effectResults) m_effectResults->RunResults(a_participant);
  if (m_pauseLogic) m_pauseLogic->PauseLogic(a_participant);
  if (m_changeUnitPosition) m_changeUnitPosition->ExecuteResult(a_participant);
  if (m_resumeLogic) m_resumeLogic->ResumeLogic(a_participant);
  if (m_summonCreature) m_summonCreature->SummonCreature(a_participant);
  if (m_createDeploymentArea) m_createDeploymentArea->RunResult(a_participant);
  if (m_reducePowerCooldown) m_reducePowerCooldown->ReducePowerCooldown(a_participant);
  if (m_damage) m_damage->ExecuteResult(a_participant);
  if (m_reactivate) m_reactivate->Reactivate(a_participant);
  if (m_destroyUnit) m_destroyUnit->DestroyUnit(a_participant);
}

CombatResultSummonCreature* CombatResultData::SummonCreature() const {
  return m_summonCreature.Get();
}

void CombatResultData::GetScalableAmount(int32_t& a_amount) const {
  // The damage step replaces the caller's amount, even with a lower one, while the later sources
  // can only raise it. Starting at 10, a damage step with 5 gives 5, and a list result with 8 then
  // gives 8. A value of -1 means that the step has no base value, and the caller's amount is kept.
  if (m_damage && m_damage->GetScalableAmount() != -1) a_amount = m_damage->GetScalableAmount();
  RunOnResultType<IScalablePower>([&](auto& a_result) { a_amount = std::max(a_amount, a_result.GetScalableAmount()); });
  if (m_summonCreature) a_amount = std::max(a_amount, m_summonCreature->GetScalableAmount());
}

int32_t CombatResultData::GetBaseDamage() const {
  return m_damage ? m_damage->GetBaseDamage() : -1;
}

int32_t CombatResultData::CalculateDamageForTarget(TargetableInstance* a_target) const {
  // Uses the estimate that ignores the source. GetExpectedDamage takes the source into account and
  // is the closer prediction if one is known.
  return m_damage ? m_damage->ComputeDamage(a_target) : 0;
}

int32_t CombatResultData::GetExpectedDamage(TargetableInstance* a_target, TargetableInstance* a_source) const {
  const int32_t base = GetBaseDamage();
  // The base is -1 if the damage step is missing, so this test also protects the access to
  // m_damage. A step without a base value gives 0 as well, which agrees with ExecuteResult doing
  // nothing in that case.
  return base < 0 ? 0 : m_damage->GetDamageForTarget(base, a_target, a_source);
}

}  // namespace qorv
