/*
 * Runs effects that need two ends, an origin and a target, and applies their results at once, on
 * arrival, or in steps while a projectile flies or an area grows. The base class puts both
 * positions on the participant in OnStart, may measure them again in OnComplete, and then hands
 * over to CombatResultEffect. Projectiles turn distance into ticks and complete that much later.
 * The stepwise classes run the base OnComplete repeatedly, each time after writing the current
 * share to TargetSelectIntervalData. OnStart must come first, because updates read the times it
 * sets.
 */
#include "simulation/effects/timing/CombatTargetResultEffect.h"

#include <algorithm>

#include "foundation/math/FixedMath.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

// --- CombatTargetResultEffect ---

bool CombatTargetResultEffect::ValidateContext(CombatEffectParticipant& a_participant, bool a_populateInitialTarget) {
  if (a_populateInitialTarget) PopulateInitialTarget(a_participant);
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  // One end is enough, because the constructor copies it to the missing one.
  return a_participant.GetDataByType<OriginPositionData>() || (record && record->m_source) ||
         a_participant.GetDataByType<TargetPositionData>() || (record && record->m_target);
}

CombatTargetResultEffect::CombatTargetResultEffect(Ref<CombatTargetedEffectInfo> a_info,
                                                   CombatEffectParticipant& a_participant,
                                                   Ref<CombatEffectLevelResults> a_results)
    : CombatResultEffect(a_info, a_participant, std::move(a_results)) {
  // a_info is read again here, so the base constructor gets a copy of the reference instead of a
  // moved one.
  m_participant->AddCombatEffectData(New<PositionSelectTimeData>(a_info->m_positionSelectTime));
  CombatResultTargetData* record = TargetRecord();
  const auto* aim = m_participant->GetDataByType<TargetPositionData>();
  const auto* origin = m_participant->GetDataByType<OriginPositionData>();
  // If only one end is defined, use it for both.
  if (!aim && !(record && record->m_target)) {
    // A unit is preferred to a bare position. Both ends then refer to the same unit, and its
    // position is only read later, in InitializePositionData.
    if (record && record->m_source) {
      record->m_target = record->m_source;
    } else if (origin) {
      m_participant->AddCombatEffectData(New<TargetPositionData>(origin->Position()));
    }
  } else if (!origin && !(record && record->m_source)) {
    if (record && record->m_target) {
      record->m_source = record->m_target;
    } else {
      // aim cannot be null here. This branch needs aim or a recorded target, and the recorded
      // target was handled just above.
      m_participant->AddCombatEffectData(New<OriginPositionData>(aim->Position()));
    }
  }
}
CombatTargetResultEffect::~CombatTargetResultEffect() = default;

const CombatTargetedEffectInfo& CombatTargetResultEffect::TargetedInfo() const {
  return static_cast<const CombatTargetedEffectInfo&>(*m_info);
}

// With the Primary selector the effect runs from m_source to m_target, and with any other selector
// it runs the opposite way. TargetInstance mirrors this choice, so both must change together. The
// result is null without a record or when that end has no unit.
TargetableInstance* CombatTargetResultEffect::OriginInstance() const {
  const CombatResultTargetData* record = TargetRecord();
  if (!record) return nullptr;
  const bool isPrimary = TargetedInfo().m_targetSelector == CombatResultTargetSelector::Primary;
  return (isPrimary ? record->m_source : record->m_target).Get();
}

TargetableInstance* CombatTargetResultEffect::TargetInstance() const {
  const CombatResultTargetData* record = TargetRecord();
  if (!record) return nullptr;
  const bool isPrimary = TargetedInfo().m_targetSelector == CombatResultTargetSelector::Primary;
  return (isPrimary ? record->m_target : record->m_source).Get();
}

// Works out only the ends for which the participant has no data yet, and keeps them in the members
// until FinalizePositionData adds them. An end without a unit leaves its member as it was.
void CombatTargetResultEffect::InitializePositionData() {
  const TargetableInstance* from = OriginInstance();
  const auto* origin = m_participant->GetDataByType<OriginPositionData>();
  if (!origin && from) m_originData = New<OriginPositionData>(from->Position());
  TargetableInstance* target = TargetInstance();
  if (m_participant->GetDataByType<TargetPositionData>() || !target) return;
  // The impact point depends on where the effect comes from: the origin unit if there is one, else
  // the origin position, else the target's own position.
  const FixedVector3 reference = from ? from->Position() : origin ? origin->Position() : target->Position();
  m_targetData = New<TargetPositionData>(target->GetClosestTargetImpactPoint(reference));
}

void CombatTargetResultEffect::FinalizePositionData() {
  if (m_originData) m_participant->AddCombatEffectData(m_originData);
  if (m_targetData) m_participant->AddCombatEffectData(m_targetData);
}

// Overwrites an interval that is already there. Otherwise it creates one only if a_adds is true,
// so a completion without earlier steps can run with no interval at all.
void CombatTargetResultEffect::SetInterval(FixedValue a_start, FixedValue a_end, bool a_adds) {
  auto* interval = m_participant->GetDataByType<TargetSelectIntervalData>();
  if (interval) {
    interval->Start = a_start;
    interval->End = a_end;
  } else if (a_adds) {
    m_participant->AddCombatEffectData(New<TargetSelectIntervalData>(a_start, a_end));
  }
}

void CombatTargetResultEffect::OnStart() {
  InitializePositionData();
  FinalizePositionData();
  // Time data that is already present is kept. CombatProjectileResultEffect::OnStart uses this
  // entry without a null check, so it must exist from here on.
  if (!m_participant->GetDataByType<CombatEffectTimeData>()) {
    m_participant->AddCombatEffectData(New<CombatEffectTimeData>(ResultInfo().m_frameDuration));
  }
  CombatResultEffect::OnStart();
}

void CombatTargetResultEffect::OnComplete() {
  // With Impact the ends are measured again where the units are now. The effect's own data has to
  // go first, since InitializePositionData skips an end that has data. If a unit is gone by then,
  // the member still holds the earlier position, and FinalizePositionData puts that back.
  if (TargetedInfo().m_positionSelectTime == PositionSelectTime::Impact) {
    // Update the positions that this effect has added itself.
    if (m_originData) m_participant->RemoveDataByType<OriginPositionData>();
    if (m_targetData) m_participant->RemoveDataByType<TargetPositionData>();
    InitializePositionData();
  }
  FinalizePositionData();
  CombatResultEffect::OnComplete();
}

// --- CombatProjectileResultEffect ---

CombatProjectileResultEffect::CombatProjectileResultEffect(Ref<CombatProjectileEffectInfo> a_info,
                                                           CombatEffectParticipant& a_participant,
                                                           Ref<CombatEffectLevelResults> a_results)
    : CombatTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}
CombatProjectileResultEffect::~CombatProjectileResultEffect() = default;

FixedVector3 CombatProjectileResultEffect::Origin() const {
  const OriginPositionData* origin =
      m_originData ? m_originData.Get() : m_participant->GetDataByType<OriginPositionData>();
  return origin ? origin->Position() : FixedVector3::ZERO;
}

// Rounds up, so a started tick counts in full: a computed time of 7.2 gives 8 ticks.
int32_t CombatProjectileResultEffect::FlightTicks(FixedVector3 a_origin, FixedVector3 a_target) const {
  const auto& info = static_cast<const CombatProjectileEffectInfo&>(*m_info);
  return FixedMath::Ceiling(info.ComputeProjectileTime((a_target - a_origin).Magnitude())).ToInt();
}

// The base has to run first, as it fills m_targetData and makes sure that the time data exists.
// The flight time then replaces the duration in that data, and the kept reference lets
// UpdateEffect change it later.
void CombatProjectileResultEffect::OnStart() {
  CombatTargetResultEffect::OnStart();
  const TargetPositionData* aim =
      m_targetData ? m_targetData.Get() : m_participant->GetDataByType<TargetPositionData>();
  m_projectileTime = aim ? FlightTicks(Origin(), aim->Position()) : 0;
  m_projectileTimeData = Ref<CombatEffectTimeData>(m_participant->GetDataByType<CombatEffectTimeData>());
  m_projectileTimeData->FrameDuration = m_projectileTime;
}

// Follows a moving target, but only if positions are chosen on impact and this effect found the
// target position itself. The new time covers the whole way from the origin, not the rest of the
// flight. Without a target unit the last time stays.
void CombatProjectileResultEffect::UpdateEffect() {
  if (TargetedInfo().m_positionSelectTime != PositionSelectTime::Impact || !m_targetData) return;
  TargetableInstance* target = TargetInstance();
  if (!target) return;
  const FixedVector3 origin = Origin();
  m_projectileTime = FlightTicks(origin, target->GetClosestTargetImpactPoint(origin));
  m_projectileTimeData->FrameDuration = m_projectileTime;
}

// Start frame, flight and duration add up: 5, 12 and 3 complete at tick 20. The sum is made in 64
// bits so that it cannot overflow.
bool CombatProjectileResultEffect::IsComplete() {
  return m_effectState != CombatEffectState::Initialized &&
         m_elapsedTime >= int64_t{ResultInfo().m_frameStart} + m_projectileTime + ResultInfo().m_frameDuration;
}

// --- CombatIntervalProjectileResultEffect ---

CombatIntervalProjectileResultEffect::CombatIntervalProjectileResultEffect(
    Ref<CombatIntervalProjectileEffectInfo> a_info, CombatEffectParticipant& a_participant,
    Ref<CombatEffectLevelResults> a_results)
    : CombatProjectileResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}

void CombatIntervalProjectileResultEffect::OnStart() {
  m_previousTime = 0;
  CombatProjectileResultEffect::OnStart();
}

// Applies the section flown since the last step. With a flight of 10 ticks, 3 already handled and
// 5 flown, the interval is 0.3 to 0.5. The base update comes first because it may change
// m_projectileTime.
void CombatIntervalProjectileResultEffect::UpdateEffect() {
  CombatProjectileResultEffect::UpdateEffect();
  const int32_t flown = std::min(m_elapsedTime - ResultInfo().m_frameStart, m_projectileTime);
  // Also returns before the start frame and for a flight of zero ticks, which keeps the division
  // below from dividing by zero.
  if (flown < 1 || flown == m_previousTime) return;
  const FixedValue whole(m_projectileTime);
  SetInterval(FixedValue(m_previousTime) / whole, FixedValue(flown) / whole, true);
  // Calls the base version by name, since this class's own OnComplete would stretch the interval
  // to the end of the path.
  CombatTargetResultEffect::OnComplete();
  m_previousTime = flown;
}

// Handles what the updates left over: with 8 of 10 ticks done, the interval is 0.8 to 1. Nothing
// remains if the last update reached the end.
void CombatIntervalProjectileResultEffect::OnComplete() {
  if (m_projectileTime == m_previousTime) return;
  SetInterval(FixedValue(m_previousTime) / FixedValue(std::max(m_projectileTime, 1)), FixedValue::ONE, false);
  CombatTargetResultEffect::OnComplete();
  m_previousTime = m_projectileTime;
}

// --- CombatExpandingResultEffect ---

CombatExpandingResultEffect::CombatExpandingResultEffect(Ref<CombatExpandingEffectInfo> a_info,
                                                         CombatEffectParticipant& a_participant,
                                                         Ref<CombatEffectLevelResults> a_results)
    : CombatTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}

void CombatExpandingResultEffect::OnStart() {
  m_previousTime = 0;
  CombatTargetResultEffect::OnStart();
}

void CombatExpandingResultEffect::UpdateEffect() {
  const int32_t duration = ResultInfo().m_frameDuration;
  const int32_t passed = std::min(m_elapsedTime - ResultInfo().m_frameStart, duration);
  // Skips the time before the start frame and a tick that was already applied. A duration of zero
  // also ends here, before the division.
  if (passed < 1 || passed == m_previousTime) return;
  SetInterval(FixedValue::ZERO, FixedValue(passed) / FixedValue(duration), true);
  CombatTargetResultEffect::OnComplete();
  m_previousTime = passed;
}

void CombatExpandingResultEffect::OnComplete() {
  const int32_t duration = ResultInfo().m_frameDuration;
  if (duration == m_previousTime) return;
  SetInterval(FixedValue(m_previousTime) / FixedValue(std::max(duration, 1)), FixedValue::ONE, false);
  CombatTargetResultEffect::OnComplete();
}

}  // namespace qorv
