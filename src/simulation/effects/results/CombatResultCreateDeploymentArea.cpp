/*
 * Opens a rectangular deployment zone around the aimed tile and closes it on the next run.
 * PreEffectExecute first moves the aim to the centre of its tile, and RunResult later derives the
 * zone's corners from that aim. The participant carries the open zone between runs in an
 * InternalDeploymentZoneData record, so the presence of this record decides between opening and
 * closing.
 */
#include "simulation/effects/results/CombatResultCreateDeploymentArea.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/combat/deployment/InternalDeploymentZoneData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(CombatResultCreateDeploymentArea) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_width, m_height, m_deploymentType, m_priority);
}

namespace {

IntVector2 AimedTile(const TargetPositionData& a_aim) {
  return GridData::WorldToGridCoordinatesFloorInt(a_aim.Position().x.ToFloat(), a_aim.Position().z.ToFloat());
}

}  // namespace

void CombatResultCreateDeploymentArea::PreEffectExecute(CombatEffectParticipant& a_participant) {
  auto* aim = a_participant.GetDataByType<TargetPositionData>();
  if (!aim) return;
  const IntVector2 tile = AimedTile(*aim);
  // A tile is 11 units wide and its centre is 5.5 from the edge. Tile (3, 2) gives x = 38.5 and z
  // = 27.5; the height is set to 0.
  aim->SetPosition({static_cast<float>(tile.X) * 11.0f + 5.5f, 0.0f, static_cast<float>(tile.Y) * 11.0f + 5.5f});
}

void CombatResultCreateDeploymentArea::RunResult(CombatEffectParticipant& a_participant) {
  TownInstance& town = TownOf(a_participant);
  if (const Ref<InternalDeploymentZoneData> open{a_participant.GetDataByType<InternalDeploymentZoneData>()}) {
    // The zone is taken from the record before the record is removed, because the town needs that
    // same zone object. Without the removal of the record, the next run would try to close the
    // zone again.
    town.RemoveActiveDeploymentZone(open->Zone);
    a_participant.RemoveDataByType<InternalDeploymentZoneData>();
  } else {
    const auto* aim = a_participant.GetDataByType<TargetPositionData>();
    if (!aim) return;
    // Integer division puts the extra tile of an even size on the low side. Around tile 10, a
    // width of 5 covers 8 to 12 and a width of 4 covers 8 to 11.
    const IntVector2 first = AimedTile(*aim) - IntVector2(m_width / 2, m_height / 2);
    // Both corners belong to the zone, hence the minus 1: with a width of 1, both lie on the same
    // column.
    const IntVector2 second = first + IntVector2(m_width - 1, m_height - 1);
    const auto zone = New<DeploymentZone>(first, second, m_deploymentType, m_priority, -1);
    town.AddActiveDeploymentZone(zone);
    a_participant.AddCombatEffectData(New<InternalDeploymentZoneData>(zone));
  }
  // Reached after opening and after closing, so that the view is refreshed in both cases. Without
  // an aim the zones have not changed and the method has already returned.
  TownViewPort::Get().HideDeploymentZones(false);
  TownViewPort::Get().ShowDeploymentZones();
}

void CombatResultCreateDeploymentArea::PopulateDisplayData(CombatDisplayDataContainer& a_container) const {
  a_container.Add<ToggleDeploymentZoneDisplayData>(m_width, m_height);
}

}  // namespace qorv
