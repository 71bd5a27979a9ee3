/*
 * Fires an effect's results when the health fraction of its source falls to listed breakpoints.
 * OnStart picks the first breakpoint to wait for, and UpdateEffect then compares health with it
 * through CheckBreakpoints, which runs the base class's start and completion once per breakpoint
 * reached. m_currentBreakpoint only moves forward, so no breakpoint fires twice. The breakpoints
 * must be listed from high to low, because both loops stop at the first one below the current
 * health.
 */
#include "simulation/effects/timing/CombatHealthIncrementResultEffect.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

namespace {

bool HasHealth(const TargetableInstance* a_source) {
  return a_source && a_source->MaxHP() != 0;
}

// Call this only after HasHealth, which rules out a division by zero. For example, 150 of 600 HP
// gives 0.25.
FixedValue HealthFraction(const TargetableInstance& a_source) {
  return static_cast<float>(a_source.HP) / static_cast<float>(a_source.MaxHP());
}

}  // namespace

bool CombatHealthIncrementResultEffect::ValidateContext(const CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  return a_participant.GetDataByType<OriginPositionData>() || (record && record->m_source);
}

CombatHealthIncrementResultEffect::CombatHealthIncrementResultEffect(Ref<CombatHealthIncrementEffectInfo> a_info,
                                                                     CombatEffectParticipant& a_participant,
                                                                     Ref<CombatEffectLevelResults> a_results)
    : CombatResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}
CombatHealthIncrementResultEffect::~CombatHealthIncrementResultEffect() = default;

const CombatHealthIncrementEffectInfo& CombatHealthIncrementResultEffect::HealthInfo() const {
  return static_cast<const CombatHealthIncrementEffectInfo&>(*m_info);
}

// Does not play the presentation yet. Skips the breakpoints that have already been passed, except the last one.
void CombatHealthIncrementResultEffect::OnStart() {
  const TargetableInstance* source = Source();
  // Positions already on the participant are kept. The two members are set only for records
  // created here, and so only those follow the source later.
  if (source && !m_participant->GetDataByType<OriginPositionData>()) {
    m_instanceOriginPosition = New<OriginPositionData>(source->Position());
    m_participant->AddCombatEffectData(m_instanceOriginPosition);
  }
  if (source && !m_participant->GetDataByType<TargetPositionData>()) {
    m_instanceTargetPosition = New<TargetPositionData>(source->Position());
    m_participant->AddCombatEffectData(m_instanceTargetPosition);
  }
  m_participant->AddCombatEffectData(New<CombatEffectTimeData>(ResultInfo().m_frameDuration));
  if (!HasHealth(source)) return;
  const FixedValue health = HealthFraction(*source);
  const std::vector<FixedValue>& breakpoints = HealthInfo().m_breakpoints;
  // With breakpoints 0.75, 0.5, 0.25 and health 0.6, the loop stops at index 1. With health 0.2 it
  // runs out at index 2, so 0.25 still fires at the next check.
  for (size_t i = 0; i < breakpoints.size(); ++i) {
    m_currentBreakpoint = i;
    if (breakpoints[i] < health) break;
  }
}

void CombatHealthIncrementResultEffect::UpdateEffect() {
  if (ResultInfo().m_frameDuration < 0 && !HealthInfo().m_ignoreStun) {
    TargetableInstance* source = Source();
    const bool isStunned = source && source->StatusEffects()->Contains<Stunned>();
    // The base OnStart resumes what StopPresentation ended. Breakpoints passed during the stun are
    // not lost: the index stands still while suspended, and the check below catches up in the same
    // update.
    if (m_isSuspended && !isStunned) {
      m_isSuspended = false;
      CombatResultEffect::OnStart();
    } else if (isStunned) {
      m_isSuspended = true;
      StopPresentation();
    }
  }
  CheckBreakpoints();
}

void CombatHealthIncrementResultEffect::CheckBreakpoints() {
  const TargetableInstance* source = Source();
  if (m_isSuspended || !HasHealth(source)) return;
  const FixedValue health = HealthFraction(*source);
  const std::vector<FixedValue>& breakpoints = HealthInfo().m_breakpoints;
  // If health drops from 0.8 to 0.4 with breakpoints 0.75, 0.5, 0.25, this fires the first two and
  // leaves the index at 2.
  while (m_currentBreakpoint < breakpoints.size() && breakpoints[m_currentBreakpoint] >= health) {
    if (m_instanceTargetPosition) m_instanceTargetPosition->SetPosition(source->Position());
    if (m_instanceOriginPosition) m_instanceOriginPosition->OverrideOriginalOrigin(source->Position());
    // The calls must name the base class. The overrides here would reset the index and re-enter
    // this loop before it is incremented.
    CombatResultEffect::OnStart();
    CombatResultEffect::OnComplete();
    ++m_currentBreakpoint;
  }
}

bool CombatHealthIncrementResultEffect::IsComplete() {
  const TargetableInstance* source = Source();
  // An empty breakpoint list completes at once.
  if (!HasHealth(source) || m_currentBreakpoint >= HealthInfo().m_breakpoints.size()) return true;
  return !source->IsAlive();
}

void CombatHealthIncrementResultEffect::OnComplete() {
  // Gives breakpoints reached since the last update a final chance. At 0 HP the fraction is 0, so
  // all remaining breakpoints of 0 or more fire, unless the effect is suspended.
  if (CombatOf(*m_participant).InCombat()) CheckBreakpoints();
}

}  // namespace qorv
