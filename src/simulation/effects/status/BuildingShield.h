// A shield on a building that another building maintains. A broken shield returns after some time. The shield absorbs
// nothing while its source is stunned, and is removed when the source is destroyed.
#pragma once

#include "simulation/effects/status/StatusEffect.h"
#include "simulation/units/IShield.h"

namespace qorv {

class BuildingInstance;

class BuildingShield : public StatusEffect, public IShield {
  QORV_TYPE(BuildingShield, StatusEffect)
 public:
  BuildingShield();
  // a_respawnTime is in ticks. If it is 0, a broken shield does not return.
  BuildingShield(Ref<BuildingInstance> a_target, Ref<TargetableInstance> a_source, int32_t a_maxHP,
                 int32_t a_respawnTime, int32_t a_duration);
  ~BuildingShield() override;

  int32_t MaxHP() const override { return m_maxHP; }
  int32_t HP() const override { return m_hp; }
  int32_t AbsorbDamage(int32_t a_damage) override;

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void UpdateTick() override;
  // Returns a new, full shield with the higher values of both.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer&) const override {}

 private:
  void RefreshView();

  Ref<BuildingInstance> m_buildingTarget;
  int32_t m_maxHP = 0;
  int32_t m_hp = 0;
  int32_t m_respawnTime = 0;
  int32_t m_respawnCounter = 0;
  bool m_stunned = false;
};

}  // namespace qorv
