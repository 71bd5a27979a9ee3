#include "simulation/effects/status/BuffBuildingsEffect.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/status/AvoidanceFlags.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(BuffBuildingsEffect) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_effectToApply, m_buildingType, m_radius);
}

BuffBuildingsEffect::BuffBuildingsEffect() = default;
BuffBuildingsEffect::BuffBuildingsEffect(Enums::BuildingType a_buildingType, Ref<StatusEffect> a_effectToApply,
                                         FixedValue a_radius)
    : m_effectToApply(std::move(a_effectToApply)), m_buildingType(a_buildingType), m_radius(a_radius) {}
BuffBuildingsEffect::~BuffBuildingsEffect() = default;

Ref<StatusEffect> BuffBuildingsEffect::Clone() const {
  return New<BuffBuildingsEffect>(m_buildingType, m_effectToApply, m_radius);
}

AvoidanceFlags BuffBuildingsEffect::GetAvoidanceFlags() const {
  return AvoidanceFlags::None;
}

bool BuffBuildingsEffect::Qualifies(BuildingInstance& a_building) const {
  if (!m_effectToApply || a_building.HP < 1 || m_target == &a_building) return false;
  const auto includes = [&](Enums::BuildingType a_type) {
    return (static_cast<int32_t>(m_buildingType) & static_cast<int32_t>(a_type)) != 0;
  };
  const auto category = a_building.Template()->m_targetingCategory;
  const bool isStar = a_building.Data->StarBuilding();
  const bool isTower =
      category == Enums::TARGETINGCATEGORY::DEFENSE || category == Enums::TARGETINGCATEGORY::AIRDEFENSE;
  return (isStar && includes(Enums::BuildingType::STAR)) || (isTower && includes(Enums::BuildingType::TOWER)) ||
         (!isStar && !isTower && includes(Enums::BuildingType::FODDER));
}

void BuffBuildingsEffect::ApplyEffectTo(BuildingInstance& a_building) {
  const Ref<StatusEffect> copy = m_effectToApply->Clone();
  copy->SetSource(m_target);
  copy->SetTarget(Ref<TargetableInstance>(&a_building));
  a_building.StatusEffects()->Add(copy);
  const bool isKnown = std::any_of(m_effectTargets.begin(), m_effectTargets.end(),
                                   [&](const auto& a_known) { return a_known.Peek() == &a_building; });
  if (!isKnown) m_effectTargets.emplace_back(&a_building);
}

void BuffBuildingsEffect::OnActive() {
  const TargetableInstance* owner = m_parentSet ? m_parentSet->Parent : nullptr;
  if (!owner || !owner->Game || !owner->Game->CurrentTown) return;
  for (const Ref<BuildingTileOccupant>& occupant : owner->Game->CurrentTown->Data->Grid->GetBuildings(true)) {
    BuildingInstance& building = *occupant->BuildingInstance();
    if (Qualifies(building) && building.DistanceFromPoint(m_target->Position()) < m_radius) ApplyEffectTo(building);
  }
  owner->Game->Combat->OnBuildingAdded.Add(this, &BuffBuildingsEffect::OnBuildingAdded);
}

void BuffBuildingsEffect::OnBuildingAdded(BuildingInstance* a_building) {
  if (m_source && Qualifies(*a_building) && a_building->DistanceFromPoint(m_source->Position()) < m_radius) {
    ApplyEffectTo(*a_building);
  }
}

void BuffBuildingsEffect::UpdateTick() {
  StatusEffect::UpdateTick();
  const bool isStunned = IsStunned(m_target.Get());
  if (isStunned == m_isStunned) return;
  m_isStunned = isStunned;
  const std::vector<Ref<BuildingInstance>> buildings = m_effectTargets;
  for (const Ref<BuildingInstance>& building : buildings) {
    if (building->HP < 0) continue;
    if (isStunned) {
      building->StatusEffects()->Remove(*m_effectToApply);
    } else {
      ApplyEffectTo(*building);
    }
  }
}

void BuffBuildingsEffect::OnInactive() {
  for (const Ref<BuildingInstance>& building : m_effectTargets) {
    if (building->HP > 0) building->StatusEffects()->Remove(*m_effectToApply);
  }
  m_effectTargets.clear();
  const TargetableInstance* owner = m_parentSet ? m_parentSet->Parent : nullptr;
  if (owner && owner->Game && owner->Game->Combat) {
    owner->Game->Combat->OnBuildingAdded.Remove(this, &BuffBuildingsEffect::OnBuildingAdded);
  }
}

void BuffBuildingsEffect::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  if (m_effectToApply) m_effectToApply->PopulateDisplayData(a_displayData);
}

}  // namespace qorv
