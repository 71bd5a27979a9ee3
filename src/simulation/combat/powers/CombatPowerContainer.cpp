/*
 * Owns the powers of one battle and passes registration, use, update and end of combat on to them.
 * A power has to be registered before its carriers, because a unit whose power is not found is
 * skipped. A use takes two steps: ActivatePower() only records the input, and
 * ReplayActivatePower() carries it out. Calls with an unknown template id do nothing.
 */
#include "simulation/combat/powers/CombatPowerContainer.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/recording/PowerActivatedRecord.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/units/CitizenInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatPowerContainer) {
  type.Namespace("QorvSim.Common");
}

CombatPowerContainer::CombatPowerContainer(CombatManager& a_combat) : m_combat(a_combat) {}
CombatPowerContainer::~CombatPowerContainer() = default;

CombatPower* CombatPowerContainer::GetPower(int32_t a_templateID) const {
  const auto found = std::ranges::find(m_powers, a_templateID, [](const auto& a_entry) { return a_entry.first; });
  return found == m_powers.end() ? nullptr : found->second.Get();
}

void CombatPowerContainer::RegisterActivePower(int32_t a_templateID, int32_t a_powerLevel) {
  // Ids below 1 are rejected. A second registration keeps the existing power and its level, even
  // if a_powerLevel differs.
  if (a_templateID < 1 || GetPower(a_templateID)) return;
  const Ref<CombatPowerTemplate> found = CombatPowerManager::Get().FindActivePower(a_templateID);
  if (!found) return;
  const auto power = New<CombatPower>(found, a_powerLevel);
  m_powers.emplace_back(a_templateID, power);
  power->OnCombatStart(m_combat);
}
void CombatPowerContainer::UnRegisterActivePower(int32_t a_templateID) {
  CombatPower* power = GetPower(a_templateID);
  if (!power) return;
  // Modifications and their power hold references to each other, so erasing the entry alone would
  // not release them.
  power->ClearPowerModifications();
  std::erase_if(m_powers, [&](const auto& a_entry) { return a_entry.first == a_templateID; });
}
void CombatPowerContainer::RegisterCitizenWithPower(UnitInstance& a_unit) {
  if (CombatPower* power = GetPower(a_unit.Template()->ActivePowerTID)) power->AddSourceToAbility(a_unit);
}

void CombatPowerContainer::ActivatePower(int32_t a_templateID, FixedVector3 a_position) {
  CombatPower* power = GetPower(a_templateID);
  if (!power) return;
  // Nothing is played here. Playing the effect directly as well would apply the use twice, once
  // now and once from the record.
  m_combat.Game->Input->Record(New<PowerActivatedRecord>(m_combat.Game, a_position, a_templateID));
  // The check for carriers protects front(), which is undefined on an empty list. Only the first
  // carrier is reported, and only if it is a citizen.
  const auto citizen = power->HasSources() ? As<CitizenInstance>(power->AbilitySources().front()) : nullptr;
  if (citizen) AnalyticsPort::Get().InvokePower(*citizen);
}
void CombatPowerContainer::ReplayActivatePower(int32_t a_templateID, FixedVector3 a_position) {
  if (CombatPower* power = GetPower(a_templateID)) {
    // The position is passed on for all powers. CombatPower::Aim() ignores it for types that are
    // not aimed.
    power->ActivatePower(m_combat, New<TargetPositionData>(a_position));
  }
}
void CombatPowerContainer::ResetCooldowns() {
  for (const auto& [id, power] : m_powers) power->ReadyHandler()->EndCooldown();
}

void CombatPowerContainer::LogicUpdate() {
  for (const auto& [id, power] : m_powers) power->LogicUpdate();
}
void CombatPowerContainer::ClearPowers() {
  // Each power ends its combat while it is still registered, which also drops its modifications
  // and carriers.
  for (const auto& [id, power] : m_powers) power->OnCombatEnd(m_combat);
  m_powers.clear();
}

}  // namespace qorv
