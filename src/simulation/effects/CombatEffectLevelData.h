// An authored effect of an attack, shot, power or death: its timing (CombatResultEffectInfo) and its results for each
// level. CombatEffectsHelper creates running effects from it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class CombatDisplayDataContainer;
class CombatEffectParticipant;
class CombatResultData;
class CombatResultEffectInfo;
class ICombatPreloader;
class IPreloadedAssetOwner;
class SerializedCombatResultEffectInfo;
class TargetableInstance;
class TargetSelectCombatResultData;

// The results of an effect at one level. Both parts may be null.
class CombatEffectLevelResults : public Object {
  QORV_TYPE(CombatEffectLevelResults, Object)
 public:
  CombatEffectLevelResults();
  CombatEffectLevelResults(Ref<TargetSelectCombatResultData> a_targetSelectResults,
                           Ref<CombatResultData> a_baseResults);
  ~CombatEffectLevelResults() override;

  void LoadLists();  // call once after loading
  void ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant);
  void RunResults(CombatEffectParticipant& a_participant);
  void PreviewTargets(CombatEffectParticipant& a_participant);
  void PopulateTargetingEffectData(CombatEffectParticipant& a_participant);
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData);
  void GetScalableAmount(int32_t& a_amount);

  int32_t CalculateDamageForTarget(TargetableInstance* a_target);
  int32_t GetBaseDamage();  // -1 if there is no damage
  int32_t GetExpectedDamage(TargetableInstance* a_target, TargetableInstance* a_source);
  void GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner, CombatResultEffectInfo* a_info);

  const Ref<TargetSelectCombatResultData>& TargetSelectResults() const { return m_targetSelectResults; }
  const Ref<CombatResultData>& BaseResults() const { return m_baseResults; }

 private:
  Ref<TargetSelectCombatResultData> m_targetSelectResults;  // run for each target that it selects
  Ref<CombatResultData> m_baseResults;                      // run once
};

class CombatEffectLevelData : public Object {
  QORV_TYPE(CombatEffectLevelData, Object)
 public:
  enum class CombatEffectType : int32_t {
    Instant,
    Projectile,
    Cluster,
    Random,
    Periodic,
    Toggle,
    IntervalProjectile,
    RandomTile,
    SourceDirection,
    Expanding,
    HealthIncrement,
    UnitGroupPlacement,
    ScalablePeriodic,
    None,
  };

  CombatEffectLevelData();
  CombatEffectLevelData(std::vector<Ref<CombatEffectLevelResults>> a_effectResults,
                        Ref<SerializedCombatResultEffectInfo> a_info);
  ~CombatEffectLevelData() override;

  // Returns null if the definition has no timing.
  CombatResultEffectInfo* ResultEffectInfo() const;
  // Levels start at 1 and are clamped to the authored levels. Returns null if there are none.
  Ref<CombatEffectLevelResults> GetResults(int32_t a_level) const;
  void LoadLists();  // call once after loading
  const std::vector<Ref<CombatEffectLevelResults>>& AllResults() const { return m_effectResults; }
  int32_t GetDamageForLevel(int32_t a_level, TargetableInstance* a_target = nullptr) const;

  // a_useCount: how many of these effects may run at the same time; -1 if unknown.
  void GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner, int32_t a_useCount);
  // For all effects of an attack. The use count is the number of effects that overlap when the attacker fires without a
  // pause.
  static void GatherAttackPreloadStats(const std::vector<Ref<CombatEffectLevelData>>& a_effects,
                                       FixedValue a_cooldownInSeconds, FixedValue a_range,
                                       ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner);
  static void GatherPreloadStats(CombatEffectLevelResults* a_results, ICombatPreloader& a_preloader,
                                 IPreloadedAssetOwner& a_owner, CombatResultEffectInfo* a_info);

 private:
  std::vector<Ref<CombatEffectLevelResults>> m_effectResults;
  Ref<SerializedCombatResultEffectInfo> m_internalResultEffectInfo;
};

QORV_ENUM(CombatEffectLevelData::CombatEffectType)

}  // namespace qorv
