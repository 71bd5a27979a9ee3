// The step of a result block that damages the target.
#pragma once

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/effects/results/CombatResultInterfaces.h"

namespace qorv {

class ValueProvider;

class CombatResultApplyDamage : public Object, public IScalablePower, public IResultDisplayDataProvider {
  QORV_TYPE(CombatResultApplyDamage, Object)
 public:
  enum class DamageType : int32_t {
    None,
    Normal,
    TypeDamage,   // multiplied for one category of targets
    PercentBase,  // a share of the damage of the source's own attack
  };

  CombatResultApplyDamage();
  CombatResultApplyDamage(DamageType a_damageType, Ref<ValueProvider> a_baseDamage, FixedValue a_percent,
                          Enums::DAMAGEMODCAT a_modifierCategory, FixedValue a_modifier);
  ~CombatResultApplyDamage() override;

  bool IsDataValid() const { return m_damageType != DamageType::None; }
  void ExecuteResult(CombatEffectParticipant& a_participant);
  int32_t GetDamageForTarget(int32_t a_baseDamage, TargetableInstance* a_target, TargetableInstance* a_source) const;
  // Returns an estimate that ignores the source, and the exceptions for allies and star buildings.
  int32_t ComputeDamage(TargetableInstance* a_target) const;
  int32_t GetScalableAmount() const override;  // -1 if there is no value
  int32_t GetBaseDamage() const;               // -1 if there is no value
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  bool IsMultipliedFor(TargetableInstance& a_target, const TargetableInstance* a_source) const;

  DamageType m_damageType = DamageType::None;
  Ref<ValueProvider> m_baseDamage;
  FixedValue m_percent;  // for PercentBase; 1.0 is 100 %
  Enums::DAMAGEMODCAT m_modifierCategory = Enums::DAMAGEMODCAT::NONE;
  FixedValue m_modifier;  // for TypeDamage
};

QORV_ENUM(CombatResultApplyDamage::DamageType)

}  // namespace qorv
