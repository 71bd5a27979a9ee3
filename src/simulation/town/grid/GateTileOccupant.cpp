#include "simulation/town/grid/GateTileOccupant.h"

#include "foundation/types/Describe.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(GateTileOccupant) {
  type.Namespace("QorvSim.Common");
}

GateTileOccupant::GateTileOccupant(IntVector2 a_gridPos, int32_t a_rotation, Ref<RoadTileOccupant> a_roadTile,
                                   TownInstance& a_town)
    : WallTileOccupant(CreateWall(qorv::WallType::Gate, a_town), a_gridPos, a_rotation) {
  SetRoadTile(std::move(a_roadTile));
  if (TownViewPort::IsInstalled()) GateTileOccupant::CreateMesh();
}
GateTileOccupant::GateTileOccupant(Ref<qorv::BuildingInstance> a_instance, IntVector2 a_gridPos, int32_t a_rotation,
                                   Ref<RoadTileOccupant> a_roadTile)
    : WallTileOccupant(std::move(a_instance), a_gridPos, a_rotation) {
  SetRoadTile(std::move(a_roadTile));
}

void GateTileOccupant::SetRoadTile(Ref<RoadTileOccupant> a_roadTile) {
  m_roadTile = a_roadTile && !a_roadTile->IsEmptyPlot() ? std::move(a_roadTile) : nullptr;
}

std::string GateTileOccupant::ToString() const {
  const std::string gate = (m_roadTile ? "GateTile tile @ " : "Gate tile @ ") + GridPos.ToString();
  return m_roadTile ? gate + ", over road tile " + m_roadTile->ShapeName() : gate;
}

int32_t GateTileOccupant::RoadValue() const {
  if (!m_roadTile || m_roadTile->IsEmptyPlot()) return WallTileOccupant::RoadValue();
  int32_t wallValue = 0;
  int32_t roadValue = 0;
  m_roadTile->EncodeTileValues(wallValue, roadValue);
  return roadValue;
}

void GateTileOccupant::CreateMesh() {
  WallTileOccupant::CreateMesh();
  if (!m_roadTile) return;
  m_roadTile->SetShape(m_roadTile->OccupantShape());
  if (BuildingInstance()) BuildingInstance()->View().SetTileVisible(false);
}
void GateTileOccupant::ReplaceObject(InterfaceRef<BuildingView> a_object) {
  WallTileOccupant::ReplaceObject(std::move(a_object));
  if (m_roadTile && BuildingInstance()) BuildingInstance()->View().SetTileVisible(false);
}
void GateTileOccupant::Destroy() {
  WallTileOccupant::Destroy();
  DestroyRoad();
}
void GateTileOccupant::DestroyRoad() {
  if (m_roadTile) m_roadTile->Destroy();
}

void GateTileOccupant::Update(GridData& a_grid) {
  if (BuildingInstance()) BuildingInstance()->ChangeWall(WallType(), a_grid.GetGateRotation(GridPos));
}

Ref<TileOccupant> GateTileOccupant::Clone() const {
  return New<GateTileOccupant>(*this);
}

}  // namespace qorv
