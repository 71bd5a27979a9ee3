/*
 * Calculates the damage of one hit and applies it to the target. ExecuteResult evaluates the base
 * value, lets a modification record change it, adjusts it for the damage type and then calls
 * ApplyDamage. GetDamageForTarget holds the rules for the damage types and also works without a
 * participant, so it can serve for predictions. ComputeDamage is a simpler estimate, and
 * PopulateDisplayData describes the same settings for display.
 */
#include "simulation/effects/results/CombatResultApplyDamage.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/CombatResult.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/results/ValueProvider.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatResultApplyDamage::DamageType) {
  type.In<CombatResultApplyDamage>();
  QORV_MEMBERS(CombatResultApplyDamage::DamageType, None, Normal, TypeDamage, PercentBase);
}

QORV_DESCRIBE(CombatResultApplyDamage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_damageType, m_baseDamage, m_percent, m_modifierCategory, m_modifier);
}

CombatResultApplyDamage::CombatResultApplyDamage() = default;
CombatResultApplyDamage::CombatResultApplyDamage(DamageType a_damageType, Ref<ValueProvider> a_baseDamage,
                                                 FixedValue a_percent, Enums::DAMAGEMODCAT a_modifierCategory,
                                                 FixedValue a_modifier)
    : m_damageType(a_damageType),
      m_baseDamage(std::move(a_baseDamage)),
      m_percent(a_percent),
      m_modifierCategory(a_modifierCategory),
      m_modifier(a_modifier) {}
CombatResultApplyDamage::~CombatResultApplyDamage() = default;

void CombatResultApplyDamage::ExecuteResult(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  // Without a target or a usable base value nothing happens, and the target is not registered
  // either. This holds for PercentBase too, although its result does not depend on the base value.
  if (!record || !record->m_target || !m_baseDamage || !m_baseDamage->ValidateData(a_participant)) return;
  const Ref<TargetableInstance> target = record->m_target;
  const Ref<TargetableInstance> source = record->m_source;

  int32_t damage = m_baseDamage->EvaluateValue(a_participant);
  // The modification comes before the damage type, so a TypeDamage modifier multiplies the value
  // that is already modified.
  if (const auto* modification = a_participant.GetDataByType<CombatResultModificationData>()) {
    damage = modification->GetModifiedDamage(damage);
  }
  damage = GetDamageForTarget(damage, target.Get(), source.Get());
  // Damage needs a source that may deal damage; a result of 0 or less is not applied.
  if (damage > 0 && source && source->DealDamageEnabled()) {
    target->ApplyDamage(source.Get(), damage, &a_participant);
  }
  // Registered even if no damage was applied above, so the record lists targets that were reached,
  // not only those that were hurt.
  CombatResult::RegisterEffectTarget(target.Get(), a_participant);
}

namespace {

// Returns the damage of the source's own attack at its level, or -1 if it has none.
int32_t BaseDamageOf(TargetableInstance* a_source) {
  if (auto* unit = As<UnitInstance>(a_source)) {
    const int32_t damage = unit->Template()->GetBaseAttackDamage(unit->Level());
    // A negative value counts as no attack of its own and leads on to the tower test. An attack
    // damage of 0 is a valid result.
    if (damage >= 0) return damage;
  }
  auto* building = As<BuildingInstance>(a_source);
  const auto tower = building ? As<BuildingDataDefenseTower>(building->Data) : nullptr;
  return tower ? tower->DataTemplate()->GetDamageForLevel(building->Level()) : -1;
}

}  // namespace

int32_t CombatResultApplyDamage::GetDamageForTarget(int32_t a_baseDamage, TargetableInstance* a_target,
                                                    TargetableInstance* a_source) const {
  // PercentBase replaces a_baseDamage instead of scaling it. If the source's own attack does 200
  // and m_percent is 0.5, the result is 100; a source without an attack gives 0.
  if (m_damageType == DamageType::PercentBase) {
    const int32_t base = BaseDamageOf(a_source);
    return base < 0 ? 0 : (FixedValue(base) * m_percent).ToInt();
  }
  if (m_damageType != DamageType::TypeDamage) return a_baseDamage;
  FixedValue damage(a_baseDamage);
  // With a base of 100 and a modifier of 1.5, a matching target takes 150 and other targets take
  // 100.
  if (a_target && IsMultipliedFor(*a_target, a_source)) damage *= m_modifier;
  return damage.ToInt();
}

// Returns true if the target belongs to m_modifierCategory, except for star buildings and allied units.
bool CombatResultApplyDamage::IsMultipliedFor(TargetableInstance& a_target, const TargetableInstance* a_source) const {
  if (m_modifierCategory != a_target.DamageModifierCategory()) return false;
  const auto* building = As<BuildingInstance>(&a_target);
  if (building && building->Data->StarBuilding()) return false;
  if (m_modifierCategory != Enums::DAMAGEMODCAT::ENEMYUNITS) return true;
  // For ENEMYUNITS the category alone is not enough: the target must be a unit and must not be an
  // ally of the source. Without a source no alliance can be tested, so the unit counts as an
  // enemy.
  return As<UnitInstance>(&a_target) && !(a_source && a_target.IsAlly(*a_source));
}

// Compares only the category and does not call IsMultipliedFor, so the result can differ from
// GetDamageForTarget. PercentBase returns the plain base value here, because there is no source
// whose attack could be used.
int32_t CombatResultApplyDamage::ComputeDamage(TargetableInstance* a_target) const {
  const int32_t base = GetBaseDamage();
  const bool isModified =
      a_target && m_damageType == DamageType::TypeDamage && m_modifierCategory == a_target->DamageModifierCategory();
  return isModified ? (FixedValue(base) * m_modifier).ToInt() : base;
}

int32_t CombatResultApplyDamage::GetScalableAmount() const {
  return m_baseDamage ? m_baseDamage->GetLevels() : -1;
}

int32_t CombatResultApplyDamage::GetBaseDamage() const {
  return m_baseDamage ? m_baseDamage->BaseValue() : -1;
}

void CombatResultApplyDamage::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  // DamageDisplayData also marks the container as filled: it is added at the end of this method,
  // and a container that already has it is left unchanged. The first damage step to describe
  // itself therefore wins.
  if (m_damageType == DamageType::None || a_container.GetDisplayDataByType<DamageDisplayData>()) return;
  if (m_damageType == DamageType::PercentBase) a_container.Add<PercentBaseDamageDisplayData>(m_percent);
  if (m_damageType == DamageType::TypeDamage) {
    a_container.Add<DamageTypeMultiplierDisplayData>(m_modifierCategory, m_modifier);
  }
  // Only a Scalable value has the base, scale and cap shown here; other value types are described
  // by the base damage alone.
  if (m_baseDamage && m_baseDamage->ValueTypeInfo() == ValueProvider::ValueType::Scalable) {
    a_container.Add<ScalableDamageDisplayData>(m_baseDamage->BaseValue(), m_baseDamage->ScaleValue(),
                                               m_baseDamage->CapValue());
  }
  a_container.Add<DamageDisplayData>(GetBaseDamage());
}

}  // namespace qorv
