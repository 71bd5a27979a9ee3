// The damage of a result block, the same for every target that the block reaches.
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
    TypeDamage,   // multiplied against one kind of target
    PercentBase,  // a share of what the source's own attack deals
  };

  CombatResultApplyDamage();
  CombatResultApplyDamage(DamageType a_damageType, Ref<ValueProvider> a_baseDamage, FixedValue a_percent,
                          Enums::DAMAGEMODCAT a_modifierCategory, FixedValue a_modifier);
  ~CombatResultApplyDamage() override;

  bool IsDataValid() const { return m_damageType != DamageType::None; }
  void ExecuteResult(CombatEffectParticipant& a_participant);
  int32_t GetDamageForTarget(int32_t a_baseDamage, TargetableInstance* a_target, TargetableInstance* a_source) const;
  // What screens tell: it spares neither allies nor star buildings.
  int32_t ComputeDamage(TargetableInstance* a_target) const;
  int32_t GetScalableAmount() const override;  // -1 without a value
  int32_t GetBaseDamage() const;               // -1 without a value
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  bool IsMultipliedFor(TargetableInstance& a_target, const TargetableInstance* a_source) const;

  DamageType m_damageType = DamageType::None;
  Ref<ValueProvider> m_baseDamage;
  FixedValue m_percent;  // of PercentBase; 1.0 is all of it
  Enums::DAMAGEMODCAT m_modifierCategory = Enums::DAMAGEMODCAT::NONE;
  FixedValue m_modifier;  // of TypeDamage
};

QORV_ENUM(CombatResultApplyDamage::DamageType)

}  // namespace qorv
