/*
 * Lets zones open in response to destroyed buildings. Register subscribes a zone to the combat
 * event, and OnEvent takes the building out of the event data and passes it to the virtual
 * OnBuildingDestroyed. The derived classes use their override as a filter and call the base
 * version on a match, which unsubscribes the zone, adds it to the current town and refreshes the
 * view.
 */
#include "simulation/combat/deployment/DeploymentZone.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(DeploymentZone) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_rectangle, ID, m_type, m_priority, DebugName);
}
QORV_DESCRIBE(ActivatableDeploymentZone) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(BuildingDestroyedDeploymentZone) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(BuildingIDDeploymentZone) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_buildinInstanceIDs);
}
QORV_DESCRIBE(BuildingIdentifierDeploymentZone) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_buildingIdentifiers);
}
QORV_DESCRIBE(BuildingAliveDeploymentZone) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_buildinInstanceID);
}

LogSubSystem& DeploymentZone::SubSys = LogSubSystem::Create("DeploymentZone");

void RefreshShownDeploymentZones() {
  TownViewPort::Get().HideDeploymentZones(false);
  TownViewPort::Get().ShowDeploymentZones();
}

void ActivatableDeploymentZone::AddZone(TownInstance& a_town) {
  a_town.AddActiveDeploymentZone(this);
}

void BuildingDestroyedDeploymentZone::Register(CombatManager& a_combat) {
  m_combat = &a_combat;
  a_combat.OnBuildingDestroyed.Add(this, &BuildingDestroyedDeploymentZone::OnEvent);
}

void BuildingDestroyedDeploymentZone::Clear() {
  // m_combat is null until Register has run, so clearing a zone that was never registered does
  // nothing.
  if (m_combat) m_combat->OnBuildingDestroyed.Remove(this, &BuildingDestroyedDeploymentZone::OnEvent);
}

void BuildingDestroyedDeploymentZone::OnEvent(CombatEffectParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatResultTargetData>();
  // Events without target data, or whose target is not a building, are ignored.
  if (auto* building = data ? As<BuildingInstance>(data->m_target.Get()) : nullptr) OnBuildingDestroyed(*building);
}

void BuildingDestroyedDeploymentZone::OnBuildingDestroyed(BuildingInstance& a_building) {
  // Unsubscribing here is what limits the zone to one opening per battle.
  Clear();
  AddZone(*a_building.Game->CurrentTown);
  RefreshShownDeploymentZones();
}

void BuildingIDDeploymentZone::OnBuildingDestroyed(BuildingInstance& a_building) {
  // Returning before the base version keeps the zone subscribed, so a later building can still
  // open it.
  if (std::ranges::find(m_buildinInstanceIDs, a_building.InstanceID()) == m_buildinInstanceIDs.end()) return;
  BuildingDestroyedDeploymentZone::OnBuildingDestroyed(a_building);
}

void BuildingIdentifierDeploymentZone::OnBuildingDestroyed(BuildingInstance& a_building) {
  // The identifier comes from the template, so any building with that template matches, not just
  // one particular instance.
  const std::string& identifier = a_building.Template()->Identifier();
  if (std::ranges::find(m_buildingIdentifiers, identifier) == m_buildingIdentifiers.end()) return;
  BuildingDestroyedDeploymentZone::OnBuildingDestroyed(a_building);
}

}  // namespace qorv
