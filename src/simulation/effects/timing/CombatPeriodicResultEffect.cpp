/*
 * Applies the results of an effect in repeated pulses, or in the scalable form once after its
 * duration and once more for each extra source. ValidateContext settles the target and checks that
 * both ends of the attack are known before an effect is built. OnStart then fills in missing
 * positions and the duration, and Begin starts the presentation and a new impact list.
 * UpdateEffect counts ticks and calls RunResults, which refreshes the positions, applies the
 * results and moves the hit targets to that list. Begin has to run before the first pulse, because
 * RunResults dereferences the list.
 */
#include "simulation/effects/timing/CombatPeriodicResultEffect.h"

#include <algorithm>

#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/status/Stunned.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

namespace {

// Together with OriginOf, this gives the two ends of the attack. With Primary the effect goes from
// source to target, with Source the two are swapped. Either end can be null.
TargetableInstance* TargetOf(const CombatResultTargetData* a_record, const CombatPeriodicEffectInfo& a_info) {
  return a_record ? a_record->GetTarget(a_info.m_targetSelector) : nullptr;
}

// Returns the source if the selector is Primary, otherwise the target.
TargetableInstance* OriginOf(const CombatResultTargetData* a_record, const CombatPeriodicEffectInfo& a_info) {
  const bool isPrimary = a_info.m_targetSelector == CombatResultTargetSelector::Primary;
  return a_record ? (isPrimary ? a_record->m_source : a_record->m_target).Get() : nullptr;
}

}  // namespace

// Each end can come from position data or from a unit, so an effect aimed at a mere position needs
// no target unit. The participant can gain a target here even if the result is false.
bool CombatPeriodicResultEffect::ValidateContext(CombatEffectParticipant& a_participant,
                                                 const CombatPeriodicEffectInfo& a_info) {
  PopulateInitialTarget(a_participant);
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  return (a_participant.GetDataByType<OriginPositionData>() || OriginOf(record, a_info)) &&
         (a_participant.GetDataByType<TargetPositionData>() || TargetOf(record, a_info));
}

CombatPeriodicResultEffect::CombatPeriodicResultEffect(Ref<CombatPeriodicEffectInfo> a_info,
                                                       CombatEffectParticipant& a_participant,
                                                       Ref<CombatEffectLevelResults> a_results)
    : CombatResultEffect(std::move(a_info), a_participant, std::move(a_results)),
      m_impactTargetData(m_participant->GetDataByType<CombatEffectTargetData>()) {
  // The base constructor has already added the CombatEffectTargetData that m_impactTargetData
  // looks up, so that lookup relies on the base being constructed first.
  m_participant->AddCombatEffectData(New<PositionSelectTimeData>(PositionSelectTime::Start));
}
CombatPeriodicResultEffect::~CombatPeriodicResultEffect() = default;

const CombatPeriodicEffectInfo& CombatPeriodicResultEffect::PeriodicInfo() const {
  return static_cast<const CombatPeriodicEffectInfo&>(*m_info);
}

void CombatPeriodicResultEffect::OnStart() {
  AddPositions(OriginOf(TargetRecord(), PeriodicInfo()), TargetOf(TargetRecord(), PeriodicInfo()));
  // The duration is virtual, so the scalable effect records its extended one. It is added before
  // Begin, so that the pre-effect results and the presentation find it in the participant.
  m_participant->AddCombatEffectData(New<CombatEffectTimeData>(GetTotalFrameDuration()));
  Begin();
}

void CombatPeriodicResultEffect::Begin() {
  // Names the base version, because a virtual call would lead back to Begin without end. After a
  // stun, this runs the pre-effect results a second time.
  CombatResultEffect::OnStart();
  m_presentationImpactList = m_impactTargetData->BeginAnew();
}

void CombatPeriodicResultEffect::UpdateEffect() {
  if (ResultInfo().m_frameDuration < 0) {
    TargetableInstance* source = Source();
    const bool isStunned = source && source->StatusEffects()->Contains<Stunned>();
    // A source that died while stunned does not resume the effect; IsComplete ends it instead.
    if (m_isSuspended && source && !isStunned && source->IsAlive()) {
      m_isSuspended = false;
      Begin();
    } else if (isStunned) {
      m_isSuspended = true;
      StopPresentation();
    }
  }
  // The count stands still during a suspension. With an interval of 30 and a stun after 12 ticks,
  // the next pulse comes on the 18th tick after it, counting the tick that resumes. An interval of
  // 0 or 1 pulses on each tick.
  if (m_isSuspended || ++m_deltaTickCount < GetRequiredTicks()) return;
  RunResults();
  m_deltaTickCount = 0;
}

void CombatPeriodicResultEffect::RunResults() {
  const TargetableInstance* target = TargetOf(TargetRecord(), PeriodicInfo());
  const TargetableInstance* origin = OriginOf(TargetRecord(), PeriodicInfo());
  if (auto* aim = m_participant->GetDataByType<TargetPositionData>(); aim && target) {
    aim->SetPosition(target->Position());
  }
  if (origin) {
    m_participant->RemoveDataByType<OriginPositionData>();
    m_participant->AddCombatEffectData(New<OriginPositionData>(origin->Position()));
  }
  // Applies the results through the base version, because the override in this class is empty so
  // that the end of the effect adds no further pulse.
  CombatResultEffect::OnComplete();
  // Each pulse can hit all targets again.
  m_impactTargetData->MoveTo(*m_presentationImpactList);
}

bool CombatPeriodicResultEffect::IsComplete() {
  return IsCompleteOrSourceDied();
}

int32_t CombatPeriodicResultEffect::GetTotalFrameDuration() const {
  return ResultInfo().m_frameDuration;
}

int32_t CombatPeriodicResultEffect::GetRequiredTicks() const {
  return PeriodicInfo().m_tickInterval;
}

// --- CombatScalablePeriodicResultEffect ---

CombatScalablePeriodicResultEffect::CombatScalablePeriodicResultEffect(Ref<CombatScalablePeriodicEffectInfo> a_info,
                                                                       CombatEffectParticipant& a_participant,
                                                                       Ref<CombatEffectLevelResults> a_results)
    : CombatPeriodicResultEffect(a_info, a_participant, std::move(a_results)),
      m_pulseData(New<CombatEffectPulseData>()) {
  m_participant->AddCombatEffectData(m_pulseData);
  const auto* power = m_participant->GetDataByType<PowerSourcesEventData>();
  if (power && a_info->m_extraSourceCap != 0 && power->NumSources() > 1) {
    // The first source is covered by the normal pulse. With a cap of 3, five sources give 3 extra
    // pulses and three sources give 2.
    m_extraSources = std::min(power->NumSources() - 1, a_info->m_extraSourceCap);
  }
}
CombatScalablePeriodicResultEffect::~CombatScalablePeriodicResultEffect() = default;

int32_t CombatScalablePeriodicResultEffect::GetTotalFrameDuration() const {
  // A duration of 90 with an interval of 15 and 3 extra sources gives 90 + 15 * 3 = 135 ticks.
  return ResultInfo().m_frameDuration + PeriodicInfo().m_tickInterval * m_extraSources;
}

int32_t CombatScalablePeriodicResultEffect::GetRequiredTicks() const {
  // With a duration of 90 and an interval of 15, this requires 90 ticks up to an elapsed time of
  // 90, and 15 from 91 on.
  const bool isFirstOver = m_elapsedTime > ResultInfo().m_frameDuration;
  return isFirstOver ? PeriodicInfo().m_tickInterval : ResultInfo().m_frameDuration;
}

// Completes one tick later than other effects, so that the last pulse still runs.
bool CombatScalablePeriodicResultEffect::IsComplete() {
  // With a start of 0 and a total of 135, this is false at 135 and true at 136. The death of the
  // source plays no part.
  return m_effectState != CombatEffectState::Initialized &&
         ResultInfo().m_frameStart + GetTotalFrameDuration() < m_elapsedTime;
}

void CombatScalablePeriodicResultEffect::RunResults() {
  CombatPeriodicResultEffect::RunResults();
  m_pulseData->m_triggerPulse = true;
}

}  // namespace qorv
