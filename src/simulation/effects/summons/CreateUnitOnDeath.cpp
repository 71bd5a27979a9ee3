/*
 * Counts the deaths of watched instances and summons a unit when the count reaches
 * m_deathsRequired. Sources enter through OnActive or Plus, become the watched group in
 * UpdateTick, and leave it when they die. HandleInstanceDeath is called by the combat's delegates,
 * which are registered only while there may be something to watch. ResurrectSourceContainer is the
 * marker left on the dead, by which a later death of the same instance is recognised. The stage
 * display follows the death count from tick to tick.
 */
#include "simulation/effects/summons/CreateUnitOnDeath.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/PowerSourcesEventData.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/summons/CombatResultSummonCreature.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(CreateUnitOnDeath) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_deathsRequired, m_spawnLocation, m_intervalCap, m_unitIDs, m_scaleValue, m_stateEffectID,
              m_deathCollectionEffectID);
}
QORV_DESCRIBE(ResurrectSourceContainer) {
  type.Namespace("QorvSim.Common");
}

namespace {

// Compares object identity, so two instances of the same template are different entries.
bool Contains(const std::vector<Ref<TargetableInstance>>& a_set, const TargetableInstance* a_instance) {
  return std::any_of(a_set.begin(), a_set.end(), [&](const auto& a_held) { return a_held.Peek() == a_instance; });
}

}  // namespace

CreateUnitOnDeath::CreateUnitOnDeath() = default;
// Death effects that are passed in count as loaded, and DeathEffects() then skips the search.
// m_deathEffectsCached is computed from m_deathEffects, so it must stay declared after it in the
// class.
CreateUnitOnDeath::CreateUnitOnDeath(Ref<TargetableInstance> a_target, int32_t a_summonId,
                                     std::vector<int32_t> a_summonIds, int32_t a_scaleValue, int32_t a_unitLevel,
                                     int32_t a_maxActiveUnits, CombatResultTargetSelector a_spawnLocation,
                                     int32_t a_deathsRequired, int32_t a_abilityEffectID, int32_t a_intervalCap,
                                     int32_t a_stateEffectID, int32_t a_deathCollectionEffectID,
                                     EffectList a_deathEffects, EffectList a_abilityEffects, bool a_requiresInRange)
    : UnitSummonEffect(std::move(a_target), 0, a_summonId, a_unitLevel, a_maxActiveUnits, a_abilityEffectID,
                       std::move(a_abilityEffects), false, a_requiresInRange),
      m_deathsRequired(a_deathsRequired),
      m_spawnLocation(a_spawnLocation),
      m_intervalCap(a_intervalCap),
      m_unitIDs(std::move(a_summonIds)),
      m_scaleValue(a_scaleValue),
      m_stateEffectID(a_stateEffectID),
      m_deathCollectionEffectID(a_deathCollectionEffectID),
      m_deathEffects(std::move(a_deathEffects)),
      m_deathEffectsCached(!m_deathEffects.empty()) {}
CreateUnitOnDeath::~CreateUnitOnDeath() = default;

// The clone gets the configuration and the effects loaded so far, but not the watched instances,
// the death count, the stage or the listener.
Ref<StatusEffect> CreateUnitOnDeath::Clone() const {
  return New<CreateUnitOnDeath>(m_target, m_summonID, m_unitIDs, m_scaleValue, m_unitLevel, m_maxActiveUnits,
                                m_spawnLocation, m_deathsRequired, m_abilityEffectID, m_intervalCap, m_stateEffectID,
                                m_deathCollectionEffectID, m_deathEffects, LoadedAbilityEffects(),
                                m_requiresTargetInRange);
}

// --- Watched instances ---

void CreateUnitOnDeath::OnActive() {
  // Watches the effect's own source from the start. The sources of further applications arrive
  // through Plus.
  if (m_source && m_source->ValidTarget() && !Contains(m_targets, m_source.Get())) m_targets.push_back(m_source);
  AddListener();
  UpdateStage();
}

void CreateUnitOnDeath::OnInactive() {
  RemoveListener();
  m_stages.Stop(*m_target);
}

// Merges a further application into this effect, which goes on with its death count. The new
// source is only collected here, so that all sources applied between two ticks form one group. If
// A and B are watched and C and D are applied, the next tick watches C and D only.
Ref<StatusEffect> CreateUnitOnDeath::Plus(StatusEffect& a_oper) {
  const Ref<TargetableInstance> source(SameEffect<CreateUnitOnDeath>(a_oper).m_source);
  if (source && source->ValidTarget() && !Contains(m_newTargets, source.Get())) m_newTargets.push_back(source);
  return Ref<StatusEffect>(this);
}

void CreateUnitOnDeath::UpdateTick() {
  if (!m_newTargets.empty()) {
    // The swap installs the new group, and the clear then drops the old one. The listener may have
    // been removed when the last watched instance died, so it is requested again.
    m_targets.swap(m_newTargets);
    m_newTargets.clear();
    AddListener();
  }
  CheckForRemoval();
  // A death only raises the count. The display catches up here, in the next tick.
  UpdateStage();
}

// The flag makes repeated calls harmless: OnActive and UpdateTick can both ask for the listener,
// but it is registered once.
void CreateUnitOnDeath::AddListener() {
  if (m_delegateAdded) return;
  CombatManager& combat = *m_target->Game->Combat;
  combat.OnUnitDeath.Add(this, &CreateUnitOnDeath::HandleInstanceDeath);
  combat.OnBuildingDestroyed.Add(this, &CreateUnitOnDeath::HandleInstanceDeath);
  m_delegateAdded = true;
}

void CreateUnitOnDeath::RemoveListener() {
  if (!m_delegateAdded) return;
  CombatManager& combat = *m_target->Game->Combat;
  combat.OnUnitDeath.Remove(this, &CreateUnitOnDeath::HandleInstanceDeath);
  combat.OnBuildingDestroyed.Remove(this, &CreateUnitOnDeath::HandleInstanceDeath);
  m_delegateAdded = false;
}

// A partly filled death count keeps the effect on its owner even when nothing is watched, because
// a later application can still complete it.
void CreateUnitOnDeath::CheckForRemoval() {
  if (SpawnCount() == 0 && m_targets.empty() && m_newTargets.empty() && m_unitDeaths == 0) RemoveFromTarget();
}

// --- Deaths ---

void CreateUnitOnDeath::HandleInstanceDeath(CombatEffectParticipant& a_participant) {
  // CheckForRemoval can take the effect off its owner while this method still runs. This reference
  // keeps the object alive until the end.
  const Ref<CreateUnitOnDeath> self(this);
  const Ref<TargetableInstance> dead(CombatResultTargetData::GetTargetFromParticipant(a_participant));
  if (IsTargetValid(dead.Get())) {
    // The count stops at m_deathsRequired. If three deaths are required and the third cannot spawn
    // a unit, the count stays at 3 and the next valid death tries again. A successful spawn sets
    // it to 0, so surplus deaths are not carried over.
    m_unitDeaths = std::min(m_unitDeaths + 1, m_deathsRequired);
    if (m_deathCollectionEffectID > 0) {
      CombatEffectsHelper::PlayPresentationEffects(m_target.Get(), dead.Get(), DeathEffects());
    }
    if (m_unitDeaths >= m_deathsRequired && CanSpawnUnit(dead.Get())) {
      // Chooses the unit to summon just before the spawn, so that m_summonID reflects how many
      // units of the owner's type there are now.
      if (As<UnitInstance>(m_target)) UpdateValueProviders();
      SpawnUnit(m_spawnLocation == CombatResultTargetSelector::Source ? dead->Position() : EntryPosition());
      m_unitDeaths = 0;
      // UpdateStage only moves upwards, so the return to stage 0 has to be made and shown here.
      m_stage = 0;
      if (m_intervalCap > 0) m_stages.Show(*m_target, m_stateEffectID, 0);
    }
  }
  if (m_targets.empty()) RemoveListener();
  CheckForRemoval();
}

// Also changes state: a watched instance is taken off the list before the other checks, so its
// death is used up even if it does not count. Null matches no entry, which is why a_dead can be
// used without a check further down.
bool CreateUnitOnDeath::IsTargetValid(TargetableInstance* a_dead) {
  const auto found = std::find_if(m_targets.begin(), m_targets.end(),
                                  [&](const auto& a_watched) { return a_dead && a_watched.Peek() == a_dead; });
  if (found == m_targets.end()) return false;
  m_targets.erase(found);
  if (!m_active || !m_target->ValidTarget()) return false;

  StatusEffectSet& effects = *a_dead->StatusEffects();
  if (const auto fed = effects.TryGet<ResurrectSourceContainer>()) {
    if (fed->ContainsSource(m_target.Get())) return false;
    fed->AddSource(m_target.Get());
  } else {
    // The constructor records the template of the instance it is given, here this effect's owner,
    // so no AddSource call is needed.
    effects.Add(New<ResurrectSourceContainer>(m_target, 0));
  }
  return true;
}

const UnitSummonEffect::EffectList& CreateUnitOnDeath::DeathEffects() {
  // The flag, not the list, tells whether the search was made. A search that finds nothing is
  // therefore not repeated at every death.
  if (!m_deathEffectsCached) {
    DelayedEffectManager::Find(m_deathCollectionEffectID, m_deathEffects);
    CombatEffectsHelper::PreloadEffect(m_deathEffects);
    m_deathEffectsCached = true;
  }
  return m_deathEffects;
}

// --- Summoned units ---

void CreateUnitOnDeath::UpdateValueProviders() {
  // Counts the units on the owner's side that share its template and puts the number into a
  // temporary participant. UpdateValuesWithContext then picks the unit by the same path as for any
  // other context.
  const TownInstance& town = TownOf(*m_target->Game);
  const bool isAttacker = m_target->Side() == TargetableInstance::BattleSide::Attacker;
  int32_t likeUnits = 0;
  for (const Ref<UnitInstance>& unit : isAttacker ? town.Attackers() : town.Defenders()) {
    if (unit->TemplateID() == m_target->TemplateID()) ++likeUnits;
  }
  const Ref<CombatEffectParticipant> participant = m_target->Game->Combat->CreateNewCombatEffectParticipant();
  participant->AddCombatEffectData(New<PowerSourcesEventData>(likeUnits));
  UpdateValuesWithContext(*participant);
}

void CreateUnitOnDeath::UpdateValuesWithContext(CombatEffectParticipant& a_part) {
  UnitSummonEffect::UpdateValuesWithContext(a_part);
  // Without a list of units or a number of power sources, the current m_summonID stays in use.
  if (!m_unitIDs.empty() && a_part.GetDataByType<PowerSourcesEventData>()) {
    m_summonID = SelectByPowerSources(m_unitIDs, m_scaleValue, a_part);
  }
}

int32_t CreateUnitOnDeath::MaxSummonedUnits() const {
  // A limit of 3 gives 3, while 0 or less gives the 40 of c_preloadedUnits.
  return m_maxActiveUnits < 1 ? c_preloadedUnits : m_maxActiveUnits;
}
Ref<UIDisplayData> CreateUnitOnDeath::CreateDisplayData() const {
  return New<SummonDeathDisplayData>(m_summonID, m_unitLevel, m_deathsRequired, m_maxActiveUnits);
}
void CreateUnitOnDeath::GetSummonIDs(std::vector<int32_t>& a_list) const {
  // Reports all candidates instead of m_summonID, which can change during the battle.
  a_list.insert(a_list.end(), m_unitIDs.begin(), m_unitIDs.end());
}

void CreateUnitOnDeath::UpdateStage() {
  if (m_intervalCap < 1) return;
  const int32_t deathsPerStage = m_deathsRequired / m_intervalCap;
  // With 10 deaths required and 4 stages, a stage takes 10 / 4 = 2 deaths: 5 deaths give stage 2,
  // and 10 deaths would give 5 but are capped at 4. With fewer deaths than stages the quotient is
  // 0, and the highest stage is shown at once instead of dividing by zero.
  const int32_t stage = deathsPerStage == 0 ? m_intervalCap : std::min(m_unitDeaths / deathsPerStage, m_intervalCap);
  if (m_stage >= stage) return;
  m_stages.Show(*m_target, m_stateEffectID, stage);
  m_stage = stage;
}

// --- ResurrectSourceContainer ---

ResurrectSourceContainer::ResurrectSourceContainer(Ref<TargetableInstance> a_target, int32_t a_duration)
    : StatusEffect(std::move(a_target), a_duration) {
  AddSource(m_target.Get());
}

Ref<StatusEffect> ResurrectSourceContainer::Clone() const {
  auto clone = NewOfThisClass<ResurrectSourceContainer>();
  // Replaces the clone's new list by a reference to this one. A source added through either effect
  // is then known to both.
  clone->m_sources = m_sources;
  return clone;
}

AvoidanceFlags ResurrectSourceContainer::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

Ref<StatusEffect> ResurrectSourceContainer::Plus(StatusEffect& a_oper) {
  // If both effects share one list, every identifier is already known, so AddIdentifier does not
  // change the vector while this loop reads it.
  for (const std::string& identifier : SameEffect<ResurrectSourceContainer>(a_oper).m_sources->identifiers) {
    AddIdentifier(identifier);
  }
  return Ref<StatusEffect>(this);
}

// Compares template identifiers, so another instance of the same template also counts as known.
// Null is never contained.
bool ResurrectSourceContainer::ContainsSource(const TargetableInstance* a_instance) const {
  const std::vector<std::string>& known = m_sources->identifiers;
  return a_instance && std::find(known.begin(), known.end(), a_instance->GetTemplateIdentifier()) != known.end();
}

void ResurrectSourceContainer::AddSource(const TargetableInstance* a_instance) {
  if (a_instance) AddIdentifier(a_instance->GetTemplateIdentifier());
}

void ResurrectSourceContainer::AddIdentifier(const std::string& a_identifier) {
  std::vector<std::string>& known = m_sources->identifiers;
  if (std::find(known.begin(), known.end(), a_identifier) == known.end()) known.push_back(a_identifier);
}

}  // namespace qorv
