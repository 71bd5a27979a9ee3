/*
 * Turns the authored cooldown of a power into a running handler and implements those handlers.
 * CreateCooldownHandler chooses by cooldown type: the time handler moves a tick counter in
 * LogicUpdate, while the two count handlers keep a list of units that event callbacks fill and
 * empty. All of them share m_sourceCount, the number of carriers, and are not ready while it is 0.
 * Subscriptions must be undone by the matching call: RemoveSource or ClearSources for the spawn
 * handler, OnCombatEnd for the instance handler.
 */
#include "simulation/combat/powers/CooldownInfo.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/math/FixedMath.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CooldownCountHandlers.h"
#include "simulation/combat/powers/CooldownTimeHandler.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/presentation/ICombatPreloader.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CooldownType) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(CooldownType, Time, SpawnCount, InstanceCount);
}
QORV_DESCRIBE_ENUM(NoSourceOption) {
  QORV_MEMBERS(NoSourceOption, Reset, CountDown, Pause);
}
QORV_DESCRIBE(CooldownInfo) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_cooldownType", &Self::m_cooldownType).InJson();
  type.Add("m_cooldownValue", &Self::m_cooldownValue).InJson();
  type.Add("m_noSourceOption", &Self::m_noSourceOption).InJson();
  type.Add("m_intList", &Self::m_intList).InJson();
}
QORV_DESCRIBE(ICooldownHandler) {}
QORV_DESCRIBE(CooldownTimeHandler) {}
QORV_DESCRIBE(CooldownCountHandler) {}
QORV_DESCRIBE(CooldownSpawnCountHandler) {}
QORV_DESCRIBE(CooldownInstanceCountHandler) {}

// --- CooldownInfo ---

int32_t CooldownInfo::GetRequiredTicks() const {
  constexpr float c_ticksPerSecond = 30;
  // Rounds up, so that a fraction of a tick does not shorten the cooldown: 2.05 seconds are 61.5
  // ticks and give 62.
  return FixedMath::Ceiling(FixedValue(m_cooldownValue * c_ticksPerSecond)).ToInt();
}

Ref<ICooldownHandler> CooldownInfo::CreateCooldownHandler() {
  switch (m_cooldownType) {
    case CooldownType::SpawnCount:
      return New<CooldownSpawnCountHandler>(*this);
    case CooldownType::InstanceCount:
      // Passes a reference to this object instead of only reading it, because the handler looks up
      // m_intList again at each spawn.
      return New<CooldownInstanceCountHandler>(this);
    default:
      return New<CooldownTimeHandler>(*this);
  }
}

void CooldownInfo::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  if (m_cooldownType == CooldownType::InstanceCount) {
    a_displayData.AddDisplayValue(New<MinionCostDisplayData>(*this));
  } else {
    a_displayData.AddDisplayValue(New<CooldownDisplayData>(*this));
  }
}

int32_t CooldownInfo::ComputeActivateCount(const ICombatPreloader& a_preloader) const {
  const auto limit = [&] {
    switch (m_cooldownType) {
      case CooldownType::SpawnCount:
        return a_preloader.GetHighestSpawnCount();
      case CooldownType::InstanceCount:
        return a_preloader.GetHighestSpawnCountFromList(m_intList);
      default:
        return a_preloader.TotalCombatTime();
    }
  };
  // Both the value and the quotient are truncated: a limit of 180 with a value of 45.5 gives 180 /
  // 45 = 4. The minimum of 1 avoids a division by zero for values below 1.
  return limit() / std::max(1, static_cast<int32_t>(m_cooldownValue));
}

FixedValue ICooldownHandler::ProgressFraction(int32_t a_reached, int32_t a_required) {
  // The requirement must not be 0; both handler families pass at least 1. For example, 45 of 60
  // gives 0.75, and 90 of 60 is cut to 1.
  return std::clamp(FixedValue(a_reached) / FixedValue(a_required), FixedValue::ZERO, FixedValue::ONE);
}

// --- CooldownTimeHandler ---

int32_t CooldownTimeHandler::ComputeRequiredTicks() const {
  return std::max(1, m_cooldownModifier.ModifyBaseValue(FixedValue(m_requiredTicks)).ToInt());
}

void CooldownTimeHandler::LogicUpdate() {
  if (m_sourceCount >= 1) {
    // Count up to the longer of both times, because modifiers may be removed again.
    if (m_ticksPassed < m_requiredTicks || m_ticksPassed < ComputeRequiredTicks()) ++m_ticksPassed;
  } else if (m_noSourceOption == NoSourceOption::Reset) {
    // Drops positive progress but keeps a counter that AccelerateTicks has pushed below 0: 50
    // becomes 0, while -20 stays -20.
    m_ticksPassed = std::min(m_ticksPassed, 0);
  } else if (m_noSourceOption == NoSourceOption::CountDown && m_ticksPassed > 0) {
    --m_ticksPassed;
  }
}

FixedValue CooldownTimeHandler::Progress() const {
  // Reports the loss of the last carrier at once, even before the next LogicUpdate has cleared the
  // counter.
  if (m_sourceCount == 0 && m_noSourceOption == NoSourceOption::Reset) return FixedValue::ZERO;
  return ProgressFraction(m_ticksPassed, ComputeRequiredTicks());
}

// --- CooldownCountHandler ---

CooldownCountHandler::CooldownCountHandler(const CooldownInfo& a_info)
    : m_baseRequiredSpawns(static_cast<int32_t>(a_info.m_cooldownValue)) {}

// Erases at most one entry. Units that were not counted are left alone, so death callbacks may
// pass them in.
bool CooldownCountHandler::RemoveSpawnedUnit(const TargetableInstance* a_unit) {
  const auto found = std::find(m_spawnedUnits.begin(), m_spawnedUnits.end(), a_unit);
  if (found == m_spawnedUnits.end()) return false;
  m_spawnedUnits.erase(found);
  return true;
}

void CooldownSpawnCountHandler::AddSource(TargetableInstance& a_unit) {
  ++m_sourceCount;
  a_unit.OnChildSpawned.Add(this, &CooldownSpawnCountHandler::OnChildSpawned);
}
// Units that this carrier has already spawned stay in the list until they die.
void CooldownSpawnCountHandler::RemoveSource(TargetableInstance& a_unit) {
  --m_sourceCount;
  a_unit.OnChildSpawned.Remove(this, &CooldownSpawnCountHandler::OnChildSpawned);
}
// Expects the units that were added as sources, since each one is unsubscribed and lowers the
// count. Unlike RemoveSource, this also forgets the spawned units, whose death callbacks must go
// before the list does.
void CooldownSpawnCountHandler::ClearSources(const Sources& a_units) {
  for (const Ref<TargetableInstance>& unit : a_units) RemoveSource(*unit);
  for (const Ref<TargetableInstance>& child : m_spawnedUnits) {
    child->OnInstanceDied.Remove(this, &CooldownSpawnCountHandler::OnChildDied);
  }
  m_spawnedUnits.clear();
}
void CooldownSpawnCountHandler::OnChildSpawned(TargetableInstance* a_child) {
  m_spawnedUnits.emplace_back(a_child);
  a_child->OnInstanceDied.Add(this, &CooldownSpawnCountHandler::OnChildDied);
}
void CooldownSpawnCountHandler::OnChildDied(TargetableInstance* a_child) {
  // Unsubscribes first, while the entry in the list still holds its reference to the child.
  a_child->OnInstanceDied.Remove(this, &CooldownSpawnCountHandler::OnChildDied);
  RemoveSpawnedUnit(a_child);
}

void CooldownInstanceCountHandler::OnCombatStart(CombatManager& a_combat) {
  a_combat.OnInstanceSpawned.Add(this, &CooldownInstanceCountHandler::OnSpawned);
  a_combat.OnUnitDeath.Add(this, &CooldownInstanceCountHandler::OnDied);
  // Buildings report their end through a separate event, so both are needed to keep the count
  // right.
  a_combat.OnBuildingDestroyed.Add(this, &CooldownInstanceCountHandler::OnDied);
}
void CooldownInstanceCountHandler::OnCombatEnd(CombatManager& a_combat) {
  a_combat.OnInstanceSpawned.Remove(this, &CooldownInstanceCountHandler::OnSpawned);
  a_combat.OnUnitDeath.Remove(this, &CooldownInstanceCountHandler::OnDied);
  a_combat.OnBuildingDestroyed.Remove(this, &CooldownInstanceCountHandler::OnDied);
}
void CooldownInstanceCountHandler::ClearSources(const Sources& a_units) {
  // Carriers were only counted here, not subscribed to, so adjusting the number is enough. The
  // battle events stay connected and later spawns are still counted.
  m_sourceCount -= static_cast<int32_t>(a_units.size());
  m_spawnedUnits.clear();
}
// Counts matching units even while the power has no carrier; IsReady checks for one separately. An
// empty m_intList matches nothing.
void CooldownInstanceCountHandler::OnSpawned(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  if (!record || !record->m_target) return;
  const std::vector<int32_t>& kinds = m_info->m_intList;
  if (std::find(kinds.begin(), kinds.end(), record->m_target->TemplateID()) == kinds.end()) return;
  m_spawnedUnits.push_back(record->m_target);
}
void CooldownInstanceCountHandler::OnDied(CombatEffectParticipant& a_participant) {
  if (const auto* record = a_participant.GetDataByType<CombatResultTargetData>())
    RemoveSpawnedUnit(record->m_target.Get());
}

}  // namespace qorv
