/*
 * Holds the data that travels with one run of an effect, so that results and steps need no
 * parameters of their own for it. They fetch a record from the participant by its type and must
 * expect that it is absent or that its target is null. Modifiers are copied from the launcher
 * once, when the record is created, and are then shared by the clones of that record. The getters
 * for modified values work without modifiers too.
 */
#include "simulation/effects/results/CombatResultRecords.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatResultTargetData) {}
QORV_DESCRIBE(CombatPowerData) {}
QORV_DESCRIBE(CombatResultModificationData) {}
QORV_DESCRIBE(CombatEffectIconData) {}

CombatResultTargetData::CombatResultTargetData() = default;
CombatResultTargetData::CombatResultTargetData(Ref<TargetableInstance> a_target, Ref<TargetableInstance> a_source)
    : m_target(std::move(a_target)), m_source(std::move(a_source)) {}
CombatResultTargetData::~CombatResultTargetData() = default;

// Both overloads return plain pointers that do not keep the instance alive. A caller that may
// destroy the instance must hold a Ref to it first, as CombatResultReactivate does.
TargetableInstance* CombatResultTargetData::GetTarget(CombatResultTargetSelector a_selector) const {
  if (a_selector == CombatResultTargetSelector::Primary) return m_target.Get();
  return a_selector == CombatResultTargetSelector::Source ? m_source.Get() : nullptr;
}

TargetableInstance* CombatResultTargetData::GetTarget(Enums::CombatEffectTarget a_target) const {
  if (a_target == Enums::CombatEffectTarget::Primary) return m_target.Get();
  return a_target == Enums::CombatEffectTarget::Source ? m_source.Get() : nullptr;
}

// Null means either that the participant has no target record or that the record has no target;
// the caller cannot tell which.
TargetableInstance* CombatResultTargetData::GetTargetFromParticipant(const GameEventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatResultTargetData>();
  return data ? data->m_target.Get() : nullptr;
}

CombatPowerData::CombatPowerData(Ref<CombatPower> a_combatPower) : m_combatPower(std::move(a_combatPower)) {}
CombatPowerData::~CombatPowerData() = default;

// Creates new modifier objects from those of the launcher. The constructor below takes over the
// given Refs instead, so there the caller decides who else shares them.
CombatResultModificationData::CombatResultModificationData(const TargetableInstance& a_launcher)
    : m_damageModifier(New<ScalableIntPropertyModifier>(a_launcher.DamageModifier())),
      m_areaRadiusModifier(New<ScalableFixedValuePropertyModifier>(a_launcher.AreaRangeModifier())),
      m_presentationIDModifiers(New<PropertyModifier<int32_t>>(a_launcher.PresentationIDModifier())) {}

CombatResultModificationData::CombatResultModificationData(Ref<ScalableIntPropertyModifier> a_damageModifier,
                                                           Ref<ScalableFixedValuePropertyModifier> a_areaRadiusModifier,
                                                           Ref<PropertyModifier<int32_t>> a_presentationIDModifiers)
    : m_damageModifier(std::move(a_damageModifier)),
      m_areaRadiusModifier(std::move(a_areaRadiusModifier)),
      m_presentationIDModifiers(std::move(a_presentationIDModifiers)) {}

// A change inside a modifier is visible in the original and in all its clones, while assigning
// another Ref to a member affects only that one record.
Ref<ServerShared::EventData> CombatResultModificationData::Clone() const {
  return New<CombatResultModificationData>(m_damageModifier, m_areaRadiusModifier, m_presentationIDModifiers);
}

// A record made by the default constructor has no modifiers at all, so a base damage of 100 stays
// 100. The next two getters follow the same rule.
int32_t CombatResultModificationData::GetModifiedDamage(int32_t a_baseDamage) const {
  return m_damageModifier ? m_damageModifier->ModifyBaseValue(a_baseDamage) : a_baseDamage;
}

FixedValue CombatResultModificationData::GetAreaRadius(FixedValue a_baseAreaRadius) const {
  return m_areaRadiusModifier ? m_areaRadiusModifier->ModifyBaseValue(a_baseAreaRadius) : a_baseAreaRadius;
}

int32_t CombatResultModificationData::GetPresentationID(int32_t a_collectionID) const {
  return m_presentationIDModifiers ? m_presentationIDModifiers->ModifyBaseValue(a_collectionID) : a_collectionID;
}

}  // namespace qorv
