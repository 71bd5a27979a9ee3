// Status effects that protect an instance: invulnerability, immunity to being targeted, and immunity to other status
// effects.
#pragma once

#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

// When two effects are combined, the longer duration stays. An unlimited duration counts as 0.
class ProtectionEffect : public StatusEffect {
  QORV_TYPE(ProtectionEffect, StatusEffect)
 public:
  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

  ProtectionEffect();
  ProtectionEffect(Ref<TargetableInstance> a_target, int32_t a_duration);
  ProtectionEffect(Ref<TargetableInstance> a_target, Ref<TargetableInstance> a_source, int32_t a_duration);

 protected:
  Ref<StatusEffect> JoinedFor(const StatusEffect& a_oper, int32_t a_duration) const;
};

class Invulnerable : public ProtectionEffect {
  QORV_TYPE(Invulnerable, ProtectionEffect)
 public:
  Invulnerable() = default;
  using ProtectionEffect::ProtectionEffect;
  void OnActive() override;
  void OnInactive() override;
};

class AvoidanceAll : public ProtectionEffect {
  QORV_TYPE(AvoidanceAll, ProtectionEffect)
 public:
  AvoidanceAll() = default;
  using ProtectionEffect::ProtectionEffect;
  void OnActive() override;
  void OnInactive() override;
};

class AvoidanceGeneral : public ProtectionEffect {
  QORV_TYPE(AvoidanceGeneral, ProtectionEffect)
 public:
  AvoidanceGeneral() = default;
  using ProtectionEffect::ProtectionEffect;
  void OnActive() override;
  void OnInactive() override;
};

// Unlike in the base class, an unlimited effect stays unlimited when it is combined with another one.
class IgnoreTargetingEffect : public ProtectionEffect {
  QORV_TYPE(IgnoreTargetingEffect, ProtectionEffect)
 public:
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;

  using ProtectionEffect::ProtectionEffect;
};

class IgnoreTargetingAll : public IgnoreTargetingEffect {
  QORV_TYPE(IgnoreTargetingAll, IgnoreTargetingEffect)
 public:
  IgnoreTargetingAll() = default;
  using IgnoreTargetingEffect::IgnoreTargetingEffect;
  void OnActive() override;
  void OnInactive() override;
};

class IgnoreTargetingDirect : public IgnoreTargetingEffect {
  QORV_TYPE(IgnoreTargetingDirect, IgnoreTargetingEffect)
 public:
  IgnoreTargetingDirect() = default;
  using IgnoreTargetingEffect::IgnoreTargetingEffect;
  void OnActive() override;
  void OnInactive() override;
};

class IgnoreTargetingAOE : public IgnoreTargetingEffect {
  QORV_TYPE(IgnoreTargetingAOE, IgnoreTargetingEffect)
 public:
  IgnoreTargetingAOE() = default;
  using IgnoreTargetingEffect::IgnoreTargetingEffect;
  void OnActive() override;
  void OnInactive() override;
};

}  // namespace qorv
