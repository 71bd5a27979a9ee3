// Base class of the status effects that let their target (the owner) summon units during a battle. Determines when it
// can summon, where the units appear, and how they join the town. The subclasses are PeriodicUnitSummon,
// ReinforceUnitSummon and CreateUnitOnDeath.
#pragma once

#include <vector>

#include "foundation/math/FixedVectors.h"
#include "simulation/effects/CombatEffectData.h"
#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class CombatEffect;
class LogSubSystem;
class PresentationEffectInfo;
class TownData;
class UIDisplayData;

class UnitSummonEffect : public StatusEffect {
  QORV_TYPE(UnitSummonEffect, StatusEffect)
 public:
  using EffectList = std::vector<Ref<PresentationEffectInfo>>;

  static LogSubSystem& SubSys;

  ~UnitSummonEffect() override;

  AvoidanceFlags GetAvoidanceFlags() const override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

  // Used by the preloader.
  virtual int32_t MaxSummonedUnits() const { return m_maxActiveUnits; }
  virtual int32_t LifetimeSpawnCount() const = 0;
  virtual bool IgnoreOwnerForPreloadCounts() const { return false; }

  virtual Ref<UIDisplayData> CreateDisplayData() const = 0;
  virtual void GetSummonIDs(std::vector<int32_t>& a_list) const = 0;  // appends the template ids
  const EffectList& AbilityEffects();                                 // loaded on first use

  int32_t SummonID() const { return m_summonID; }

  bool CanSpawnUnit(TargetableInstance* a_engagedTarget) const;
  bool EngagedTargetInRange(TargetableInstance* a_engagedTarget) const;
  int32_t SpawnCount() const;
  void SpawnUnit(FixedVector3 a_position);
  // Returns the position at which units appear that a_instance has summoned.
  static FixedVector3 GetEntryNodePosition(TownData& a_townData, TargetableInstance& a_instance);

 protected:
  UnitSummonEffect();
  UnitSummonEffect(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_summonId, int32_t a_unitLevel,
                   int32_t a_maxActiveUnits, int32_t a_abilityEffectID, EffectList a_abilityEffects, bool a_isRessable,
                   bool a_requiresInRange);

  FixedVector3 EntryPosition() const;
  const EffectList& LoadedAbilityEffects() const { return m_abilityEffects; }
  // Returns how many times the interval fits into the longest battle, or 0 if it is less than 1.
  static int32_t SpawnsInBattle(int32_t a_summonInterval);

  int32_t m_summonID = 0;
  int32_t m_unitLevel = 0;
  int32_t m_maxActiveUnits = 0;  // negative: no limit
  int32_t m_abilityEffectID = 0;
  bool m_spawnedUnitsAreRessable = false;
  bool m_requiresTargetInRange = false;

 private:
  EffectList m_abilityEffects;
  bool m_abilityEffectsCached = false;
};

// Plays the presentation effects of an owner that prepares to summon. There is one collection of effects for each
// stage.
class SummonStages {
 public:
  SummonStages();
  ~SummonStages();

  const std::vector<Ref<PresentationEffectInfo>>& Effects(int32_t a_baseID, int32_t a_stage);
  // The next use loads the effects again.
  const std::vector<Ref<PresentationEffectInfo>>& EffectsForPreload(int32_t a_baseID, int32_t a_stage);
  void Show(TargetableInstance& a_owner, int32_t a_baseID, int32_t a_stage);
  void Stop(TargetableInstance& a_owner);

 private:
  std::vector<Ref<CombatEffect>> m_activeEffects;
  std::vector<Ref<PresentationEffectInfo>> m_stateEffects;
  int32_t m_stateEffectsStage = -1;  // stage of the loaded effects
};

// Makes CombatResultSummonCreature select the level of a creature by its source: the creature is as many levels below
// its maximum as the source is below its own.
class SummonCreatueLevelOverrideData : public CombatEffectData {
  QORV_TYPE(SummonCreatueLevelOverrideData, CombatEffectData)
 public:
  bool ShouldBeForwarded() const override { return true; }
  int32_t GetSummonedCreatureLevelData(const TargetableInstance& a_source, int32_t a_creatureTemplateID) const;
};

}  // namespace qorv
