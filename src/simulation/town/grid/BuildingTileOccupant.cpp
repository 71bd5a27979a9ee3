/*
 * Ties a building to its tile on the grid and keeps its instance, record and view together.
 * SetBuildingInstance links the instance back to the tile and takes over its record, and the
 * destructor undoes the link. CreateMesh makes the view, and Destroy gives it up. Changing GridPos
 * alone moves neither view nor instance, so SyncPositionToTile has to follow.
 * FindReachablePosition moves a target to the border of the building for path finding.
 */
#include "simulation/town/grid/BuildingTileOccupant.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

QORV_DESCRIBE(BuildingTileOccupant) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  // The setter writes only GridPos and does not move the view or the instance.
  type.Property(
          "GridPos", [](const BuildingTileOccupant& a_self) { return a_self.GridPos; },
          [](BuildingTileOccupant& a_self, IntVector2 a_value) { a_self.GridPos = a_value; })
      .JsonName("POS")
      .AlsoRead("GridPos");
  // Sets the record directly, without SetBuildingInstance, so the instance is not updated with it.
  type.Add("BuildingData", &Self::m_buildingData).JsonName("BLD").AlsoRead("BuildingData");
}

// Starts with an empty instance, so the back link exists from the beginning.
BuildingTileOccupant::BuildingTileOccupant() {
  SetBuildingInstance(New<qorv::BuildingInstance>());
}
BuildingTileOccupant::BuildingTileOccupant(Ref<qorv::BuildingInstance> a_instance, IntVector2 a_gridPos,
                                           bool a_dontSerialize)
    : TileOccupant(a_gridPos), m_dontSerialize(a_dontSerialize) {
  if (!a_instance) return;
  // Must come before the next line, which moves a_instance away.
  m_buildingRenderBehavior = a_instance->RenderBehavior();
  SetBuildingInstance(std::move(a_instance));
  SyncPositionToTile();
}
// A copy refers to the same instance, but the Tile of that instance still points to the original.
BuildingTileOccupant::BuildingTileOccupant(const BuildingTileOccupant&) = default;
BuildingTileOccupant::~BuildingTileOccupant() {
  // The check matters when the instance has moved to another occupant or when a copy is destroyed:
  // their link must survive.
  if (m_instance && m_instance->Tile == this) m_instance->Tile = nullptr;
}

BuildingInstance* BuildingTileOccupant::BuildingInstance() const {
  return m_instance.Get();
}
// Releases the old instance before linking the new one. A null instance leaves m_buildingData
// unchanged, so the record can outlast the instance.
void BuildingTileOccupant::SetBuildingInstance(Ref<qorv::BuildingInstance> a_instance) {
  if (m_instance && m_instance->Tile == this) m_instance->Tile = nullptr;
  m_instance = std::move(a_instance);
  if (!m_instance) return;
  m_instance->Tile = this;
  m_buildingData = m_instance->Data;
}
BuildingData* BuildingTileOccupant::BuildingData() const {
  return m_buildingData.Get();
}
void BuildingTileOccupant::SetBuildingData(Ref<qorv::BuildingData> a_data) {
  m_buildingData = std::move(a_data);
}

// The view receives the tile, the instance the centre of the footprint in the world. Either is
// skipped if it is missing.
void BuildingTileOccupant::SyncPositionToTile() {
  if (m_buildingRenderBehavior) m_buildingRenderBehavior->SetParentPos(GridPos);
  const BuildingTemplate* kind = Template();
  if (m_instance && kind) m_instance->SetPosition(kind->GetBuildingPositionForTilePosition(GridPos));
}

std::string BuildingTileOccupant::ToString() const {
  const std::string identifier = !m_buildingData ? "no building data"
                                 : !Template()   ? "no building template"
                                                 : Template()->Identifier();
  return "Building " + identifier + " @ " + GridPos.ToString();
}
// Requires a template, as does Height. The rotation of the building is not applied.
int32_t BuildingTileOccupant::Width() const {
  return Template()->Dimension.X;
}
int32_t BuildingTileOccupant::Height() const {
  return Template()->Dimension.Y;
}
bool BuildingTileOccupant::ShouldAddToPathGraph() const {
  return m_instance && m_buildingData && !As<BuildingDataTowerSupportSatellite>(m_buildingData.Get());
}

// The ground tile is cleared even if this occupant holds no view. Resetting the reference at the
// end keeps a second call from destroying the view twice.
void BuildingTileOccupant::Destroy() {
  if (m_instance) m_instance->View().ClearGroundTile();
  if (!m_buildingRenderBehavior) return;
  m_buildingRenderBehavior->PrepareForRemove();
  m_buildingRenderBehavior->DestroyBuilding();
  m_buildingRenderBehavior = nullptr;
}

bool BuildingTileOccupant::NeedCreateMesh() const {
  return !m_buildingRenderBehavior;
}
void BuildingTileOccupant::CreateMesh() {
  if (!m_instance || !Template()) return;
  if (InterfaceRef<BuildingView> view = m_buildingData->Instantiate()) {
    view->AttachToTown();
    view->InitializeBuildingData(*m_instance);
    // Stored before SyncPositionToTile runs, so that the new view receives its tile too.
    m_buildingRenderBehavior = std::move(view);
  }
  SyncPositionToTile();  // also without a view, because battles depend on the position
}
void BuildingTileOccupant::ReplaceObject(InterfaceRef<BuildingView> a_object) {
  Destroy();  // also clears the ground tile of the new view, which AssignTile restores
  m_buildingRenderBehavior = std::move(a_object);
  if (m_instance) m_instance->View().AssignTile();
}

Ref<TileOccupant> BuildingTileOccupant::Clone() const {
  return Ref<TileOccupant>::Adopt(new BuildingTileOccupant(*this));
}

// Returns false only if a border position was found and its path node is clear. True means that
// there is no instance, no border position or a blocked node; in the last case a_position and
// a_pathNode have been changed all the same.
bool BuildingTileOccupant::FindReachablePosition(const GridData& a_grid, const NodePassageRules& a_rules,
                                                 FixedVector2& a_position, IntVector2& a_pathNode,
                                                 bool& a_retestAdjacent) {
  if (!m_instance) return true;
  // Kept for the comparison below, because the calls that follow overwrite both parameters.
  const FixedVector2 oldPosition = a_position;
  const IntVector2 oldNode = a_pathNode;
  if (!m_instance->FindClosestBorderNode(a_rules, nullptr, a_position, a_position)) return true;
  GridData::FindClosestNode(a_position, a_pathNode);
  const bool isClear = a_grid.IsNodeClear(GridData::PathGridToWorldCoordinates(a_pathNode).x_y(), a_rules);
  // The flag can only change from true to false. It stays true if the node is blocked, the
  // building has no skirt and both the position and the node have moved. The early returns above
  // leave it untouched.
  a_retestAdjacent =
      a_retestAdjacent && !isClear && !Template()->m_hasSkirt && a_position != oldPosition && a_pathNode != oldNode;
  return !isClear;
}

}  // namespace qorv
