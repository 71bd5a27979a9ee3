// The results of an effect when it lands: first the results of the rule engine, then up to nine fixed steps, always in
// the same order. Content defines one such block for each level of an effect. All effects of that level share it, and
// it does not change during a battle. The data of each run is stored in the participant (CombatResultRecords.h).
//
// TargetSelectCombatResultData runs the same block once for each target that it selects.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

namespace ServerShared {
class ResultList;
}

class CombatDisplayDataContainer;
class CombatEffectParticipant;
class CombatResultApplyDamage;
class CombatResultChangeUnitPosition;
class CombatResultCreateDeploymentArea;
class CombatResultDestroyUnit;
class CombatResultEffectInfo;
class CombatResultPauseLogic;
class CombatResultReactivate;
class CombatResultReducePowerCooldown;
class CombatResultResumeLogic;
class CombatResultSetPosition;
class CombatResultSummonCreature;
class ICombatPreloader;
class IPreloadedAssetOwner;
class TargetableInstance;

class CombatResultData : public Object {
  QORV_TYPE(CombatResultData, Object)
 public:
  CombatResultData();
  ~CombatResultData() override;

  // Call once after loading. Removes the steps that do nothing.
  void LoadList();

  virtual void PopulateDisplayData(CombatDisplayDataContainer& a_container) const;
  // Called when the effect starts, for steps that may change its aim.
  virtual void ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant);
  // Applies the results. Depending on its timing, an effect calls this once or several times.
  virtual void RunResults(CombatEffectParticipant& a_participant);

  CombatResultSummonCreature* SummonCreature() const;
  // Updates a_amount, the number of power sources up to which the results grow (see IScalablePower): damage replaces
  // it, all other results can only increase it.
  void GetScalableAmount(int32_t& a_amount) const;
  int32_t GetBaseDamage() const;  // -1 if there is no damage
  int32_t CalculateDamageForTarget(TargetableInstance* a_target) const;
  int32_t GetExpectedDamage(TargetableInstance* a_target, TargetableInstance* a_source) const;
  // Reports everything that the block may add to a coming fight.
  void GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner,
                          CombatResultEffectInfo* a_resultEffectInfo);
  // Calls a_action(T&) for each result that is a T, in order.
  template <class T, class Action>
  void RunOnResultType(Action a_action) const {
    for (int32_t i = 0; i < ResultCount(); ++i) {
      if (T* result = dynamic_cast<T*>(ResultAt(i))) a_action(*result);
    }
  }

  // Authored fields.
  Ref<ServerShared::ResultList> m_effectResults;
  Ref<CombatResultSetPosition> m_setTargetPositionData;
  Ref<CombatResultCreateDeploymentArea> m_createDeploymentArea;
  Ref<CombatResultResumeLogic> m_resumeLogic;
  Ref<CombatResultPauseLogic> m_pauseLogic;
  Ref<CombatResultSummonCreature> m_summonCreature;
  Ref<CombatResultReducePowerCooldown> m_reducePowerCooldown;
  Ref<CombatResultReactivate> m_reactivate;
  Ref<CombatResultApplyDamage> m_damage;
  Ref<CombatResultDestroyUnit> m_destroyUnit;
  Ref<CombatResultChangeUnitPosition> m_changeUnitPosition;

 private:
  int32_t ResultCount() const;
  Object* ResultAt(int32_t a_index) const;
};

}  // namespace qorv
