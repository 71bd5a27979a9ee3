// Status effects that change how units move and where attackers can be deployed.
#pragma once

#include <functional>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

// Closes the deployment zones that can be suppressed, except while its target is stunned.
class SuppressDeployment : public StatusEffect {
  QORV_TYPE(SuppressDeployment, StatusEffect)
 public:
  SuppressDeployment() = default;
  SuppressDeployment(Ref<TargetableInstance> a_target, int32_t a_duration);

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void UpdateTick() override;
  void OnActive() override { Suppress(true); }
  void OnInactive() override { Suppress(false); }
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 private:
  void Suppress(bool a_isSuppressing);

  bool m_isSuppressing = false;
};

// Lets a unit jump over walls.
class WallJump : public StatusEffect {
  QORV_TYPE(WallJump, StatusEffect)
 public:
  WallJump() = default;
  WallJump(Ref<TargetableInstance> a_target, int32_t a_duration, int32_t a_wallCount, FixedValue a_jumpSpeed,
           FixedValue a_jumpStartDuration, FixedValue a_jumpEndDuration);

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 private:
  int32_t m_wallCount = 0;
  FixedValue m_jumpSpeed;
  FixedValue m_jumpStartDuration;
  FixedValue m_jumpEndDuration;
};

// Delays the move of a unit. Calls a_callback when the effect is removed for any reason.
class ChangePositionDelay : public StatusEffect {
  QORV_TYPE(ChangePositionDelay, StatusEffect)
 public:
  ChangePositionDelay() = default;
  ChangePositionDelay(Ref<TargetableInstance> a_target, int32_t a_duration, std::function<void()> a_callback);

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  // Keeps the effect whose source holds the target's priority lock. If an effect is replaced, its callback is not
  // called.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override {}
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 private:
  std::function<void()> m_callback;
};

// Prevents the unit from pushing others.
class UnitPushingDisabled : public StatusEffect {
  QORV_TYPE(UnitPushingDisabled, StatusEffect)
 public:
  UnitPushingDisabled() = default;
  UnitPushingDisabled(Ref<TargetableInstance> a_target, int32_t a_duration);

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}
};

}  // namespace qorv
