// A shield whose size is a share of its target's hit points. It absorbs damage until it is used up, and is then
// removed.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/status/StatusEffect.h"
#include "simulation/units/IShield.h"

namespace qorv {

class CombatEffect;
class PresentationEffectInfo;

enum class ShieldScaleMethod : int32_t { None, SourceGooCost };
QORV_ENUM(ShieldScaleMethod)

class ShieldHP : public StatusEffect, public IShield {
  QORV_TYPE(ShieldHP, StatusEffect)
 public:
  ShieldHP();
  ShieldHP(Ref<TargetableInstance> a_target, int32_t a_fxID, std::vector<Ref<PresentationEffectInfo>> a_fx,
           FixedValue a_baseHPPercent, ShieldScaleMethod a_scaleMethod, int32_t a_duration);
  ~ShieldHP() override;

  int32_t MaxHP() const override { return m_maxAbsorbAmount; }
  int32_t HP() const override { return m_absorbAmount; }
  int32_t AbsorbDamage(int32_t a_damage) override;

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  // The larger shield stays. If both are equal, the duration restarts, but the shield is not refilled.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

  const std::vector<Ref<PresentationEffectInfo>>& ShieldFX();  // loaded on first use

 private:
  int32_t ComputeSize() const;
  void ShowPercent();

  int32_t m_shieldFXID = 0;
  std::vector<Ref<PresentationEffectInfo>> m_shieldFX;
  bool m_shieldFXCached = false;
  std::vector<Ref<CombatEffect>> m_presentationEffects;
  int32_t m_maxAbsorbAmount = 100;
  FixedValue m_baseHPPercent;
  ShieldScaleMethod m_scaleMethod = ShieldScaleMethod::None;
  int32_t m_absorbAmount = -1;  // -1: not calculated yet
};

}  // namespace qorv
