// Summons a unit whenever enough of the watched instances have died. These are the instances that applied the effect to
// the owner last: in the tick after an application, the new ones replace the previous ones. A death counts only once
// for each type of owner, even after a resurrection.
#pragma once

#include <string>
#include <vector>

#include "simulation/effects/summons/UnitSummonEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CreateUnitOnDeath : public UnitSummonEffect {
  QORV_TYPE(CreateUnitOnDeath, UnitSummonEffect)
 public:
  CreateUnitOnDeath();
  CreateUnitOnDeath(Ref<TargetableInstance> a_target, int32_t a_summonId, std::vector<int32_t> a_summonIds,
                    int32_t a_scaleValue, int32_t a_unitLevel, int32_t a_maxActiveUnits,
                    CombatResultTargetSelector a_spawnLocation, int32_t a_deathsRequired, int32_t a_abilityEffectID,
                    int32_t a_intervalCap, int32_t a_stateEffectID, int32_t a_deathCollectionEffectID,
                    EffectList a_deathEffects, EffectList a_abilityEffects, bool a_requiresInRange);
  ~CreateUnitOnDeath() override;

  Ref<StatusEffect> Clone() const override;
  void UpdateValuesWithContext(CombatEffectParticipant& a_part) override;
  void UpdateTick() override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override;

  int32_t MaxSummonedUnits() const override;
  int32_t LifetimeSpawnCount() const override { return c_preloadedUnits; }
  bool IgnoreOwnerForPreloadCounts() const override { return true; }
  Ref<UIDisplayData> CreateDisplayData() const override;
  void GetSummonIDs(std::vector<int32_t>& a_list) const override;

  int32_t IntervalCap() const { return m_intervalCap; }
  int32_t GetBaseStateEffectID() const { return m_stateEffectID; }
  int32_t GetDeathCollectionEffectID() const { return m_deathCollectionEffectID; }
  const EffectList& DeathEffects();  // loaded on first use
  const EffectList& StateEffects(int32_t a_stage) { return m_stages.Effects(m_stateEffectID, a_stage); }
  const EffectList& GetStateEffectsForPreload(int32_t a_stage) {
    return m_stages.EffectsForPreload(m_stateEffectID, a_stage);
  }

  // Called for every unit that dies and every building that is destroyed.
  void HandleInstanceDeath(CombatEffectParticipant& a_participant);

 private:
  static constexpr int32_t c_preloadedUnits = 40;
  using InstanceSet = std::vector<Ref<TargetableInstance>>;  // without duplicates

  void AddListener();
  void RemoveListener();
  bool IsTargetValid(TargetableInstance* a_dead);
  void UpdateValueProviders();
  void UpdateStage();
  void ShowStage(int32_t a_stage);
  void CheckForRemoval();

  int32_t m_deathsRequired = 0;
  CombatResultTargetSelector m_spawnLocation = CombatResultTargetSelector::Primary;  // Source: place of the last death
  int32_t m_intervalCap = 0;                                                         // highest stage; 0: none
  std::vector<int32_t> m_unitIDs;
  int32_t m_scaleValue = 0;  // units of the owner's type for each next entry of m_unitIDs
  int32_t m_stateEffectID = 0;
  int32_t m_deathCollectionEffectID = 0;
  EffectList m_deathEffects;
  bool m_deathEffectsCached = false;
  SummonStages m_stages;
  bool m_delegateAdded = false;
  InstanceSet m_targets;
  InstanceSet m_newTargets;  // added since the last tick
  int32_t m_unitDeaths = 0;
  int32_t m_stage = 0;
};

// Added to an instance that has died. Stores for which types of owner its death has been counted.
class ResurrectSourceContainer : public StatusEffect {
  QORV_TYPE(ResurrectSourceContainer, StatusEffect)
 public:
  ResurrectSourceContainer() = default;
  ResurrectSourceContainer(Ref<TargetableInstance> a_target, int32_t a_duration);

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override {}
  void OnInactive() override {}
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

  bool ContainsSource(const TargetableInstance* a_instance) const;
  void AddSource(const TargetableInstance* a_instance);

 private:
  struct Sources : Object {
    std::vector<std::string> identifiers;
  };
  void AddIdentifier(const std::string& a_identifier);

  Ref<Sources> m_sources = New<Sources>();  // shared by clones
};

}  // namespace qorv
