/*
 * Carries out three results that act on the battle itself: one trades a unit for energy, one
 * changes the timer and one adds a shield. Each ExecuteResult returns true even if the target is
 * of the wrong kind and nothing happens. The objects hold only authored values and do not change
 * them while running, so one object can serve many runs.
 */
#include "simulation/effects/results/CombatRuleResults.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/BuildingShield.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(ResRefundGoo) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(ResRemoveCombatTime) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_secondsToRemove);
}
QORV_DESCRIBE(ResSpawnShield) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_healthPercent, m_respawnTime);
}

bool ResRefundGoo::ValidateTargetData(const CombatResultTargetData* a_targetData) const {
  // Tests only that there is a target. Whether it is a unit is decided in ExecuteResult, which
  // gives no refund for anything else.
  return a_targetData && a_targetData->m_target;
}

bool ResRefundGoo::ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                                 CombatEffectParticipant& a_participant) {
  auto* unit = As<UnitInstance>(a_target);
  if (!unit) return true;
  // Position and cost are read before the damage, while the unit is still alive. The damage equals
  // its current HP, so that it dies whatever its health.
  const FixedVector3 position = unit->Position();
  const int32_t cost = unit->Template()->DeploymentCost;
  unit->ApplyDamage(a_source, unit->HP, &a_participant);
  const bool isChanged = CombatOf(a_participant).AddGoo(cost);
  CombatHudPort& hud = CombatHudPort::Get();
  hud.EmitEnergyGain(cost, position);
  hud.UpdateEnergyDeployment(FixedValue(cost), isChanged, nullptr);
  RegisterEffectTarget(unit, a_participant);
  return true;
}

bool ResRemoveCombatTime::ExecuteResult(TargetableInstance*, TargetableInstance*,
                                        CombatEffectParticipant& a_participant) {
  // Truncates first and then converts to ticks: 2.9 seconds become -2 and then -60 ticks, and
  // anything below one second removes nothing.
  CombatOf(a_participant).CombatTimerAdjust(FixedValue::Truncate(-m_secondsToRemove) * 30);
  return true;
}

bool ResSpawnShield::TestConditions(ServerShared::EventParticipant& a_participant) {
  // The record may be missing, so ValidateTargetData has to accept null.
  return ValidateTargetData(a_participant.GetDataByType<CombatResultTargetData>()) &&
         CombatResult::TestConditions(a_participant);
}

bool ResSpawnShield::ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                                   CombatEffectParticipant&) {
  const Ref<BuildingInstance> building(As<BuildingInstance>(a_target));
  if (!building || !building->IsAlive()) return true;
  // A building with 1000 maximum HP and a share of 0.25 gets a shield of 250. Current damage to
  // the building does not matter.
  const int32_t shieldHP = (FixedValue(static_cast<float>(building->MaxHP())) * m_healthPercent).ToInt();
  building->StatusEffects()->Add(
      New<BuildingShield>(building, Ref<TargetableInstance>(a_source), shieldHP, m_respawnTime, 0));
  return true;
}

void ResSpawnShield::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  // Passes the share and not an amount of HP, since no building is known here.
  a_container.Add<ShieldDisplayData>(m_healthPercent.ToFloat(), m_respawnTime);
}

}  // namespace qorv
