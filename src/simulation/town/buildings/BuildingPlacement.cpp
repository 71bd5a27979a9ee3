// The placement of a building by the player.
#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/TowerDataTemplate.h"

namespace qorv {

// Returns the centre of the footprint. Without a tile it returns the zero vector, so node
// positions computed from it are then relative to the world origin.
FixedVector3 BuildingInstance::GetWorldGridPos() const {
  return Tile ? Template()->GetBuildingPositionForTilePosition(Tile->GridPos) : FixedVector3();
}

bool BuildingInstance::IsValidPosition(int32_t a_x, int32_t a_y) const {
  return Game->CurrentTown->Data->Grid->IsValidBuildingPlacement(this, {a_x, a_y});
}

// Ordinary buildings, and towers in a town without deployment areas, search for a valid tile
// starting from a_tile. Towers in a town with areas ignore a_tile and take the first valid tile in
// the order of the areas and their tiles. If no area offers one, a_tile comes back unchecked, so
// callers must still test the result with IsValidPosition.
IntVector2 BuildingInstance::ChooseGridTilePosition(IntVector2 a_tile) const {
  const auto& areas = Game->CurrentTown->m_towerDeployAreas;
  if (!Template()->RequiresTowerDeploymentArea() || areas.empty()) {
    return GridData::FindInSquares(a_tile, [this](IntVector2 a_at) { return IsValidPosition(a_at.X, a_at.Y); });
  }
  for (const Ref<TowerDeploymentAreaInstance>& area : areas) {
    // Areas without an energy limit are not filtered here; only the validity of their tiles
    // decides.
    if (area->HasEnergyLimit() && area->GetRemainingEnergy() <= Template()->PlacementCost()) continue;
    for (const IntVector2 tile : area->m_tiles) {
      if (IsValidPosition(tile.X, tile.Y)) return tile;
    }
  }
  return a_tile;
}

// a_tile is the lowest tile of the footprint, and a tile is 11 world units wide. Tile 3 with size
// 2 gives 3 * 11 + 2 * 0.5 * 11 = 44, the border between tiles 3 and 4.
static Vector3 CenterOf(const BuildingTemplate& a_template, IntVector2 a_tile) {
  const auto center = [](int32_t a_at, int32_t a_size) {
    return static_cast<float>(a_at) * 11.0f + static_cast<float>(a_size) * 0.5f * 11.0f;
  };
  return {center(a_tile.X, a_template.Dimension.X), 0, center(a_tile.Y, a_template.Dimension.Y)};
}
// Rounds the world position down to a tile, then returns the centre of the footprint at the chosen
// tile, which can be far from the given position for towers.
Vector3 BuildingInstance::ChooseTilePosition(Vector3 a_worldPosition) const {
  const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(a_worldPosition.x, a_worldPosition.z);
  return CenterOf(*Template(), ChooseGridTilePosition(tile));
}

// The view gets its position and its building data before it is selected, and snaps last.
// a_canMoveCamera matters only if a_selectBuilding is set.
void BuildingInstance::InitializeBuildingObject(IntVector2 a_tile, bool a_selectBuilding, bool a_canMoveCamera) {
  const InterfaceRef<BuildingView> view = Data->Instantiate();
  if (!view) return;
  view->SetPosition(CenterOf(*Template(), a_tile));
  view->AttachToTown();
  view->InitializeBuildingData(*this);
  view->SetBeingMoved(a_selectBuilding);
  if (a_selectBuilding) view->SelectForMoving(a_canMoveCamera);
  view->SnapBuilding();
}

// Takes the view from the appearance and uses the world position as given, without converting it
// to a tile or snapping.
void BuildingInstance::OnCreateTransientBuilding(Vector3 a_worldPosition) {
  const BuildingAppearanceTemplate* appearance = AppearanceTemplate();
  const InterfaceRef<BuildingView> view = appearance ? appearance->Instantiate() : nullptr;
  if (!view) return;
  view->SetPosition(a_worldPosition);
  view->AttachToTown();
  view->InitializeBuildingData(*this);
}
void BuildingInstance::OnCreateGhostWall(Vector3 a_worldPosition) {
  OnCreateTransientBuilding(a_worldPosition);
  // These flags are set even if no view was created. m_isGhostWall also keeps
  // CreateBiggerColliderObject from enlarging the collider.
  Data->m_isPlaced = false;
  Data->m_isGhostWall = true;
  View().OnCreateGhostWall();
}

static bool InMoveMode() {
  return TownViewPort::Get().InMoveMode();
}
void BuildingInstance::OnBuildingAdded() {
  const auto* tower = As<TowerDataTemplate>(Template());
  // Outside of move mode nothing happens, and neither for buildings that are not towers, for
  // towers without the scouting option or for those without a control.
  if (!InMoveMode() || !tower || !tower->PlayScoutingEffectInMoveMode || !TowerControl) return;
  TowerControl->OnEnterScoutingMode();
  Game->Logic->AddProcess(Game->Combat->m_combatEffects);  // runs the effect outside of a battle
}
void BuildingInstance::OnBuildingRemoved() {
  // Clears the whole set, not just an effect started by OnBuildingAdded.
  if (InMoveMode()) m_statusEffects->ClearStatusEffects();
}

void BuildingInstance::CreateBiggerColliderObject() {
  if (Data->m_isGhostWall) return;
  // Walls use a size of their own and a collider without an offset.
  View().CreateBiggerCollider(IsWall() ? Vector3() : c_biggerColliderPos,
                              IsWall() ? c_biggerColliderWallSize : c_biggerColliderSize);
}
void BuildingInstance::HideBiggerColliderObject() {
  View().HideBiggerCollider();
}

}  // namespace qorv
