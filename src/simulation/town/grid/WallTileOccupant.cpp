#include "simulation/town/grid/WallTileOccupant.h"

#include "foundation/types/Describe.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(WallTileOccupant) {
  type.Namespace("QorvSim.Common");
}

// Indexed by WallType. Each string lists the squares along z, the strings follow each other along x. Without rotation.
static constexpr const char* s_wallShapes[6][4] = {
    {"0000", "0000", "0000", "0000"},  // NotAWall
    {"0000", "1111", "1111", "0000"},  // Straight
    {"0000", "0111", "0111", "0110"},  // Corner
    {"0110", "1111", "1111", "0110"},  // Cross
    {"0110", "0111", "0111", "0110"},  // Tee
    {"0000", "1111", "1111", "0000"},  // Gate
};

WallTileOccupant::WallTileOccupant(Ref<qorv::BuildingInstance> a_instance, IntVector2 a_gridPos, int32_t a_rotation)
    : BuildingTileOccupant(std::move(a_instance), a_gridPos) {
  if (a_rotation >= 0) SetRotationIndex(a_rotation);
}

int32_t WallTileOccupant::RotationIndex() const {
  return BuildingInstance() ? BuildingInstance()->QuarterTurns() : -1;
}
void WallTileOccupant::SetRotationIndex(int32_t a_rotation) {
  if (BuildingInstance()) BuildingInstance()->SetQuarterTurns(a_rotation);
}
WallType WallTileOccupant::WallType() const {
  return Template() ? Template()->m_WallType : qorv::WallType::NotAWall;
}
bool WallTileOccupant::IsStraightWall() const {
  return WallType() == qorv::WallType::Straight || WallType() == qorv::WallType::Gate;
}

bool WallTileOccupant::Covers(int32_t i, int32_t j) const {
  const auto& shape = s_wallShapes[static_cast<size_t>(WallType())];
  switch (RotationIndex()) {
    case 0:
      return shape[i][j] == '1';
    case 1:
      return shape[3 - j][i] == '1';
    case 2:
      return shape[3 - i][3 - j] == '1';
    default:
      return shape[j][3 - i] == '1';
  }
}

std::string WallTileOccupant::ToString() const {
  return "Wall tile @ " + GridPos.ToString();
}

void WallTileOccupant::CreateMesh() {
  if (View()) {
    if (const BuildingAppearanceTemplate* appearance = BuildingData()->AppearanceTemplate()) {
      appearance->DoneWithObject(View().Get());
    }
    ClearView();
  }
  BuildingTileOccupant::CreateMesh();
  if (!View()) return;
  BuildingData()->m_isPlaced = true;
  View()->SetBuildingRotation(BuildingData()->m_buildingRotation);
}

void WallTileOccupant::Update(GridData& a_grid) {
  int32_t rotation;
  const BuildingTemplate* shape = a_grid.FindWallTemplateAndRotation(GridPos, rotation, false);
  if (shape && BuildingInstance()) BuildingInstance()->ChangeWall(shape->m_WallType, rotation);
}

Ref<BuildingInstance> WallTileOccupant::CreateWall(qorv::WallType a_type, TownInstance& a_town) {
  const Ref<BuildingTemplate> shape = BuildingManager::Get().GetWallTemplate(a_type);
  if (!shape) return nullptr;
  Ref<qorv::BuildingInstance> wall = shape->CreateInstance(a_town.Game);
  wall->Data->SetAppearanceTemplate(
      BuildingManager::Get().GetBuildingAppearanceForLevel(shape->TemplateID, a_town.TownLevel()));
  return wall;
}

void WallTileOccupant::ChangeShape(qorv::WallType a_type, TownInstance& a_town, int32_t a_rotation) {
  SetBuildingInstance(CreateWall(a_type, a_town));
  CreateMesh();
  if (a_rotation >= 0) SetRotationIndex(a_rotation);
}

Ref<TileOccupant> WallTileOccupant::Clone() const {
  return Ref<TileOccupant>::Adopt(new WallTileOccupant(*this));
}

bool WallTileOccupant::EncodeTileValues(int32_t& a_wallValue, int32_t& /*a_roadValue*/) const {
  if (Template()) {
    a_wallValue = (static_cast<int32_t>(WallType()) & ENCODING_SHAPEMASK) |
                  ((RotationIndex() & ENCODING_ROTMASK) << ENCODING_ROTOFFSET);
  }
  a_wallValue |= RoadValue() << ENCODING_ROADOFFSET;
  return true;
}

}  // namespace qorv
