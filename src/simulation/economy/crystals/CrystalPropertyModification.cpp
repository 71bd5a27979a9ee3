/*
 * Collects crystal modifiers and hands their sums to powers, units and views as delegates. Create
 * picks an integer or a fixed-point variant, AddPropertyModifier sorts modifiers into a flat and a
 * scalar sum, and the ApplyTo methods register both sums with the property of the target that fits
 * the modifier type. For powers and instances, a type that the variant doesn't handle is skipped
 * silently.
 */
#include "simulation/economy/crystals/CrystalPropertyModification.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

using CrystalModifierType = Enums::CrystalModifierType;

QORV_DESCRIBE(CrystalPropertyModification) {}
QORV_DESCRIBE(CrystalIntPropertyModification) {}
QORV_DESCRIBE(CrystalFixedValuePropertyModification) {}

Ref<CrystalPropertyModification> CrystalPropertyModification::Create(Enums::CrystalPropertyValueType a_valueType) {
  // CrystalPropertyModifier::GetValueType gives Int for Damage and Health, the two types that only
  // the integer variant applies below. Other value types get the fixed-point variant.
  if (a_valueType == Enums::CrystalPropertyValueType::Int) return New<CrystalIntPropertyModification>();
  return New<CrystalFixedValuePropertyModification>();
}

void CrystalPropertyModification::AddPropertyModifier(CrystalPropertyModifier& a_modifier) {
  if (a_modifier.Operator() == Enums::CrystalModifierOperator::Flat) {
    InitializeBaseModifier(a_modifier);
  } else {
    // Other operators, including the Percent of a modifier without a template, are summed as
    // FixedValue in both variants, so an integer property can still have fractional percentages.
    m_scalarModifier.AddModifier(ModifierOf<&CrystalPropertyModifier::ModifyFixedValue>(&a_modifier));
  }
}

void CrystalIntPropertyModification::InitializeBaseModifier(CrystalPropertyModifier& a_modifier) {
  // ModifyIntValue converts each amount to an integer before adding it, so fractions aren't
  // carried from one modifier to the next.
  m_baseModifier.AddModifier(ModifierOf<&CrystalPropertyModifier::ModifyIntValue>(&a_modifier));
}

void CrystalFixedValuePropertyModification::InitializeBaseModifier(CrystalPropertyModifier& a_modifier) {
  m_baseModifier.AddModifier(ModifierOf<&CrystalPropertyModifier::ModifyFixedValue>(&a_modifier));
}

template <class Modification, class Modifier>
static void Join(Modification& a_modification, Modifier& a_target) {
  // ModifyProperty comes from the concrete class because its value type differs, int32_t or
  // FixedValue. The scalar function is shared by both variants in the base class.
  a_target.AddModifier(ModifierOf<&Modification::ModifyProperty>(&a_modification));
  a_target.AddScalarModifier(ModifierOf<&CrystalPropertyModification::ModifyPropertyScalar>(&a_modification));
}

// --- CrystalIntPropertyModification ---

void CrystalIntPropertyModification::ApplyToCombatPower(CombatPower* a_power, CrystalModifierType a_type) {
  // Health has no effect on a power.
  if (a_power && a_type == CrystalModifierType::Damage) Join(*this, a_power->AbilityPowerModifier());
}

void CrystalIntPropertyModification::ApplyToInstance(TargetableInstance& a_instance, CrystalModifierType a_type) {
  if (a_type == CrystalModifierType::Health) Join(*this, a_instance.MaxHPModifier());
  if (a_type == CrystalModifierType::Damage) Join(*this, a_instance.DamageModifier());
}

void CrystalIntPropertyModification::ApplyToContainerView(CrystalModificationView& a_view, CrystalModifierType a_type) {
  // The view gets the type along with the delegates, and no type is filtered out here, unlike in
  // the two methods above.
  a_view.AddIntPropertyModifier(a_type, ModifierOf<&CrystalIntPropertyModification::ModifyProperty>(this),
                                ModifierOf<&CrystalPropertyModification::ModifyPropertyScalar>(this));
}

// --- CrystalFixedValuePropertyModification ---

void CrystalFixedValuePropertyModification::ApplyToCombatPower(CombatPower* a_power, CrystalModifierType a_type) {
  if (!a_power) return;
  if (a_type == CrystalModifierType::Cooldown) {
    // Cooldown takes its two parts through separate functions instead of one modifier object, so
    // Join doesn't fit.
    a_power->AddCooldownFlatModifier(ModifierOf<&CrystalFixedValuePropertyModification::ModifyProperty>(this));
    a_power->AddCooldownPercentModifier(ModifierOf<&CrystalPropertyModification::ModifyPropertyScalar>(this));
  }
  if (a_type == CrystalModifierType::AreaRange) Join(*this, a_power->RadiusModifier());
}

void CrystalFixedValuePropertyModification::ApplyToInstance(TargetableInstance& a_instance,
                                                            CrystalModifierType a_type) {
  if (a_type == CrystalModifierType::MoveSpeed) {
    // Move speed is applied to a UnitInstance only; for other targets the cast gives null and the
    // modifier is skipped.
    if (auto* unit = As<UnitInstance>(&a_instance)) Join(*this, unit->MoveSpeedModifier());
  }
  if (a_type == CrystalModifierType::AttackRange) {
    a_instance.AddMaxRangeFlatModifier(ModifierOf<&CrystalFixedValuePropertyModification::ModifyProperty>(this));
    a_instance.AddMaxRangeScalarModifier(ModifierOf<&CrystalPropertyModification::ModifyPropertyScalar>(this));
  }
  if (a_type == CrystalModifierType::AreaRange) Join(*this, a_instance.AreaRangeModifier());
}

void CrystalFixedValuePropertyModification::ApplyToContainerView(CrystalModificationView& a_view,
                                                                 CrystalModifierType a_type) {
  a_view.AddFixedValuePropertyModifier(a_type, ModifierOf<&CrystalFixedValuePropertyModification::ModifyProperty>(this),
                                       ModifierOf<&CrystalPropertyModification::ModifyPropertyScalar>(this));
}

}  // namespace qorv
