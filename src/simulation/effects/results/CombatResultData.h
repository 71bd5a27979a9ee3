// What happens when an effect lands: results of the rule engine first, then up to nine fixed steps, always in the same
// order. Content authors one such block for each level of an effect; it is shared by all effects of that level and does
// not change in play. All that a run needs to know comes with the participant (CombatResultRecords.h).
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

  // Once, after loading: drops the steps that do nothing.
  void LoadList();

  virtual void PopulateDisplayData(CombatDisplayDataContainer& a_container) const;
  // When the effect starts: what may still move its aim.
  virtual void ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant);
  // When it lands.
  virtual void RunResults(CombatEffectParticipant& a_participant);

  CombatResultSummonCreature* SummonCreature() const;
  // For how many sources of a power the block still grows. Damage sets the amount, all others can only raise it.
  void GetScalableAmount(int32_t& a_amount) const;
  int32_t GetBaseDamage() const;  // -1 without damage
  int32_t CalculateDamageForTarget(TargetableInstance* a_target) const;
  int32_t GetExpectedDamage(TargetableInstance* a_target, TargetableInstance* a_source) const;
  // Declares what the block may bring into a coming fight.
  void GatherPreloadStats(ICombatPreloader& a_preloader, IPreloadedAssetOwner& a_owner,
                          CombatResultEffectInfo* a_resultEffectInfo);
  // Calls a_action(T&) for each result that is a T, in order.
  template <class T, class Action>
  void RunOnResultType(Action a_action) const {
    for (int32_t i = 0; i < ResultCount(); ++i) {
      if (T* result = dynamic_cast<T*>(ResultAt(i))) a_action(*result);
    }
  }

  // As authored.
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
