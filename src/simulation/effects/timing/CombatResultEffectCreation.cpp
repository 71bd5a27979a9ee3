// CombatResultEffectInfo: creates the effect for each type of timing. The functions return null if the participant
// lacks data that the effect needs.
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/timing/CombatHealthIncrementResultEffect.h"
#include "simulation/effects/timing/CombatNoTargetResultEffect.h"
#include "simulation/effects/timing/CombatPeriodicResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"
#include "simulation/effects/timing/CombatTargetResultEffect.h"
#include "simulation/effects/timing/CombatToggleResultEffect.h"

namespace qorv {

using Results = Ref<CombatEffectLevelResults>;

// Shared last step of the CreateResultEffect functions. InfoT is deduced from the caller's this
// pointer, so the effect's constructor receives a reference to the exact info type. The casts in
// ResultInfo and PeriodicInfo rely on that.
template <class EffectT, class InfoT>
static Ref<CombatEffect> Make(bool a_isValid, InfoT* a_info, CombatEffectParticipant& a_participant,
                              const Results& a_results) {
  // The validity is an argument, so the caller's ValidateContext has finished before this test,
  // including changes it makes to the participant. A null result therefore does not mean that the
  // participant is unchanged.
  if (!a_isValid) return nullptr;
  // The effect refers to the info object itself and not to a copy, so effects made from one info
  // share its loaded presentation collection.
  return New<EffectT>(Ref<InfoT>(a_info), a_participant, a_results);
}

// --- Effects with a target ---

Ref<CombatEffect> CombatTargetedEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                               const Results& a_results) {
  // The selector decides what validation is told: true for Primary, where the effect goes to the
  // target of the attack, and false for Source, where it goes to the source itself.
  const bool choosesTarget = m_targetSelector == CombatResultTargetSelector::Primary;
  return Make<CombatTargetResultEffect>(CombatTargetResultEffect::ValidateContext(a_participant, choosesTarget), this,
                                        a_participant, a_results);
}
Ref<CombatEffect> CombatProjectileEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                 const Results& a_results) {
  // Passes true whatever m_targetSelector says, unlike the plain targeted effect, although the
  // field is inherited from it.
  return Make<CombatProjectileResultEffect>(CombatTargetResultEffect::ValidateContext(a_participant, true), this,
                                            a_participant, a_results);
}
Ref<CombatEffect> CombatIntervalProjectileEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                         const Results& a_results) {
  // Validated exactly like a simple projectile. The difference between the two lies in the effect
  // class that is created.
  return Make<CombatIntervalProjectileResultEffect>(CombatTargetResultEffect::ValidateContext(a_participant, true),
                                                    this, a_participant, a_results);
}
Ref<CombatEffect> CombatExpandingEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                const Results& a_results) {
  // An expanding effect also passes true regardless of its selector, so a selector of Source does
  // not change its validation.
  return Make<CombatExpandingResultEffect>(CombatTargetResultEffect::ValidateContext(a_participant, true), this,
                                           a_participant, a_results);
}

// --- Effects without a target ---

Ref<CombatEffect> CombatClusterEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                              const Results& a_results) {
  // This validation receives just the participant. The radius and the cluster count have no
  // influence on whether the effect is created.
  return Make<CombatClusterResultEffect>(CombatNoTargetResultEffect::ValidateContext(a_participant), this,
                                         a_participant, a_results);
}
Ref<CombatEffect> CombatRandomEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                             const Results& a_results) {
  // Same check as for a cluster; the radius is left to the effect, which gets it through the info.
  return Make<CombatRandomResultEffect>(CombatNoTargetResultEffect::ValidateContext(a_participant), this, a_participant,
                                        a_results);
}
Ref<CombatEffect> CombatRandomTileEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                 const Results& a_results) {
  // Separate from the random effect because it creates another class, though both infos hold the
  // same kind of data.
  return Make<CombatRandomTileResultEffect>(CombatNoTargetResultEffect::ValidateContext(a_participant), this,
                                            a_participant, a_results);
}
Ref<CombatEffect> CombatSourceDirectionEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                      const Results& a_results) {
  // The direction and range are not part of the check, so a direction of None does not prevent the
  // creation here.
  return Make<CombatSourceDirectionResultEffect>(CombatNoTargetResultEffect::ValidateContext(a_participant), this,
                                                 a_participant, a_results);
}
Ref<CombatEffect> CombatUnitGroupPlacementResultEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                               const Results& a_results) {
  // Neither the units per tile nor the radius is checked here, so their default values also pass.
  return Make<CombatUnitGroupPlacementResultEffect>(CombatNoTargetResultEffect::ValidateContext(a_participant), this,
                                                    a_participant, a_results);
}

// --- Effects over time ---

Ref<CombatEffect> CombatPeriodicEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                               const Results& a_results) {
  // Passes the info as well, because its selector decides which end of the attack is the origin
  // and which the target.
  return Make<CombatPeriodicResultEffect>(CombatPeriodicResultEffect::ValidateContext(a_participant, *this), this,
                                          a_participant, a_results);
}
Ref<CombatEffect> CombatScalablePeriodicEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                       const Results& a_results) {
  // Uses the check of the simple periodic effect. Data about power sources is not required:
  // without it, the effect's constructor leaves the number of extra sources at 0.
  return Make<CombatScalablePeriodicResultEffect>(CombatPeriodicResultEffect::ValidateContext(a_participant, *this),
                                                  this, a_participant, a_results);
}
Ref<CombatEffect> CombatToggleEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                             const Results& a_results) {
  // The duration is not part of this check, so a toggle effect with a negative duration is not
  // turned away here.
  return Make<CombatToggleResultEffect>(CombatToggleResultEffect::ValidateContext(a_participant), this, a_participant,
                                        a_results);
}
Ref<CombatEffect> CombatHealthIncrementEffectInfo::CreateResultEffect(CombatEffectParticipant& a_participant,
                                                                      const Results& a_results) {
  // The breakpoints are not passed to the check, so an empty list does not by itself make this
  // return null.
  return Make<CombatHealthIncrementResultEffect>(CombatHealthIncrementResultEffect::ValidateContext(a_participant),
                                                 this, a_participant, a_results);
}

}  // namespace qorv
