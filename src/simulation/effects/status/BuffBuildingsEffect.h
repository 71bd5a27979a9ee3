// Adds copies of another status effect to the buildings around its target, including buildings that are added during
// the battle. The copies are removed while the target is stunned.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"
#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class BuildingInstance;

class BuffBuildingsEffect : public StatusEffect {
  QORV_TYPE(BuffBuildingsEffect, StatusEffect)
 public:
  BuffBuildingsEffect();
  BuffBuildingsEffect(Enums::BuildingType a_buildingType, Ref<StatusEffect> a_effectToApply, FixedValue a_radius);
  ~BuffBuildingsEffect() override;

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void UpdateTick() override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

 private:
  bool Qualifies(BuildingInstance& a_building) const;
  void ApplyEffectTo(BuildingInstance& a_building);
  void OnBuildingAdded(BuildingInstance* a_building);

  Ref<StatusEffect> m_effectToApply;
  Enums::BuildingType m_buildingType = Enums::BuildingType::None;
  FixedValue m_radius;
  std::vector<Ref<BuildingInstance>> m_effectTargets;
  bool m_isStunned = false;
};

}  // namespace qorv
