/*
 * Implements the modifications of combat powers and the results that apply them. A result finds
 * its power, either by template id in the current battle or from the event of a used power, and
 * hands it a new modification. The power then calls ApplyModification(), which connects the
 * modifier to the property it changes. Between applying and removing, m_modifiedPower is set, and
 * the OnApply() and OnRemove() methods rely on it.
 */
#include "simulation/combat/powers/CombatPowerResults.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/game/GameInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatPowerModification) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(PowerAreaSizeModification) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modifier);
}
QORV_DESCRIBE(PowerDamageModification) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modifier);
}
QORV_DESCRIBE(PowerCooldownPercentModification) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modifier);
}
QORV_DESCRIBE(InternalIgnoreCooldown) {}
QORV_DESCRIBE(ActivePowerResult) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_powerTemplateId);
}
QORV_DESCRIBE(ResModifyCombatPower) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_modification);
}
QORV_DESCRIBE(ResResetCombatPowerCooldown) {
  type.Namespace("QorvSim.Common");
}

// --- Modifications ---

void CombatPowerModification::ApplyModification(CombatPower* a_power) {
  // Set before OnApply(), which reads the power to reach its modifiers.
  m_modifiedPower = a_power;
  OnApply();
}
void CombatPowerModification::RemoveModification() {
  // OnRemove() still needs the power, so the reference is cleared last. A second call then finds
  // null and removes nothing.
  OnRemove();
  m_modifiedPower = nullptr;
}

void PowerAreaSizeModification::OnApply() {
  if (m_modifiedPower) m_modifiedPower->RadiusModifier().AddModifier(ModifierOf<&Self::ApplyModifier>(this));
}
void PowerAreaSizeModification::OnRemove() {
  // Names the same method and object as OnApply(), so that exactly this modifier is taken out
  // again.
  if (m_modifiedPower) m_modifiedPower->RadiusModifier().RemoveModifier(ModifierOf<&Self::ApplyModifier>(this));
}
void PowerDamageModification::OnApply() {
  if (m_modifiedPower) m_modifiedPower->AbilityPowerModifier().AddModifier(ModifierOf<&Self::ApplyModifier>(this));
}
void PowerDamageModification::OnRemove() {
  if (m_modifiedPower) m_modifiedPower->AbilityPowerModifier().RemoveModifier(ModifierOf<&Self::ApplyModifier>(this));
}
// ApplyModifier() adds the fraction to the value it gets, so 0.25 and -0.5 together change a value
// of 0 to -0.25.
void PowerCooldownPercentModification::OnApply() {
  if (m_modifiedPower) m_modifiedPower->AddCooldownPercentModifier(ModifierOf<&Self::ApplyModifier>(this));
}
void PowerCooldownPercentModification::OnRemove() {
  if (m_modifiedPower) m_modifiedPower->RemoveCooldownPercentModifier(ModifierOf<&Self::ApplyModifier>(this));
}

void InternalIgnoreCooldown::OnApply() {
  // The inherited part adds the fraction of -1 that the constructor has set.
  PowerCooldownPercentModification::OnApply();
  // Listens for used powers, so that the modification can end itself.
  if (m_modifiedPower) m_gameInstance->Combat->OnCombatPowerUsed.Add(this, &Self::OnCombatPowerUsed);
}
void InternalIgnoreCooldown::OnRemove() {
  PowerCooldownPercentModification::OnRemove();
  // m_modifiedPower is still set at this point, because RemoveModification() clears it only after
  // OnRemove().
  if (m_modifiedPower) m_gameInstance->Combat->OnCombatPowerUsed.Remove(this, &Self::OnCombatPowerUsed);
}
void InternalIgnoreCooldown::OnCombatPowerUsed(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatPowerData>();
  // The event may concern a different power, which must leave this modification in place. The null
  // check keeps an event without a power from matching a modification that is no longer applied.
  if (record && record->m_combatPower && record->m_combatPower == m_modifiedPower) RemoveModification();
}

// --- Results ---

CombatPower* ResModifyCombatPower::FindPower(ServerShared::EventParticipant& a_participant) const {
  // Gives null for participants that do not belong to a game event, and for powers that are not
  // registered in the battle.
  const auto* participant = dynamic_cast<GameEventParticipant*>(&a_participant);
  return participant ? participant->Game->Combat->Powers().GetPower(m_powerTemplateId) : nullptr;
}
bool ResModifyCombatPower::TestConditions(ServerShared::EventParticipant& a_participant) {
  return FindPower(a_participant) != nullptr;
}
bool ResModifyCombatPower::RunResult(ServerShared::EventParticipant& a_participant) {
  // The result may run several times, and a modification remembers only one power. The clone is
  // applied, and m_modification itself stays unapplied as the pattern.
  if (CombatPower* power = FindPower(a_participant)) power->AddPowerModification(m_modification->Clone());
  return true;
}

// The power comes from the CombatPowerData of the event. Without that data there is no used power,
// and the reset does nothing.
static CombatPower* UsedPower(ServerShared::EventParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatPowerData>();
  return record ? record->m_combatPower.Get() : nullptr;
}
bool ResResetCombatPowerCooldown::TestConditions(ServerShared::EventParticipant& a_participant) {
  // The inherited conditions are tested last, only once the event is known to have a game and a
  // used power.
  return dynamic_cast<GameEventParticipant*>(&a_participant) && UsedPower(a_participant) &&
         Result::TestConditions(a_participant);
}
bool ResResetCombatPowerCooldown::RunResult(ServerShared::EventParticipant& a_participant) {
  const auto* participant = dynamic_cast<GameEventParticipant*>(&a_participant);
  CombatPower* power = UsedPower(a_participant);
  // The participant supplies the game whose combat events the new modification listens to.
  if (participant && power) power->AddPowerModification(New<InternalIgnoreCooldown>(participant->Game));
  return true;
}

}  // namespace qorv
