#include "client/buildings/TownEdit.h"

#include <unordered_set>
#include <utility>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/game/Current.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"

namespace qorv {

// Returns null if the player does not edit the town.
static TownInstance* EditedTown() {
  TownInstance* town = Current::PlayerTown();
  return town && town->HasTownSnapshot() ? town : nullptr;
}

bool TownEdit::PlaceHeld() {
  const InputManager* input = InputManager::Instance();
  if (!input || !input->InMoveMode) return true;
  WallPlacementManager& walls = WallPlacementManager::Get();
  walls.EndWallDrag();  // selects the last wall of the line
  if (!input->SelectedObject()) return true;
  const bool isPlaced =
      walls.MovingWallGroup() ? walls.PlaceWallGroup() : PlacementManager::Get().ChangeBuildingLocation();
  if (isPlaced) TownScreensPort::Get().HideBuildingMovePanel();
  return isPlaced;
}

// Returns the ids of the new buildings that the player still holds, and of the buildings linked to them. They are on
// the grid already, but not where the player has moved them.
static std::unordered_set<int32_t> FindHeldNewBuildings(const GridData& a_grid) {
  std::unordered_set<int32_t> ids;
  for (const Ref<BuildingTileOccupant>& building : a_grid.GetBuildings(true)) {
    const auto* view = BuildingRenderBehavior::Of(building->BuildingInstance());
    if (!view || !view->InitialPlacement) continue;
    ids.insert(building->BuildingData()->m_buildingId);
    const auto* tower = As<BuildingDataDefenseTower>(building->BuildingData());
    if (!tower) continue;
    for (const int32_t id : tower->LinkedBuildingIDs()) ids.insert(id);
  }
  return ids;
}

void TownEdit::Store(std::function<void()> a_onStored) {
  const TownInstance* town = EditedTown();
  if (!town) return;
  PlaceHeld();
  const Ref<GridData> grid = town->Data->Grid;
  const std::unordered_set<int32_t> held = FindHeldNewBuildings(*grid);
  if (town->IsIncomplete(held)) return;
  const auto action = New<UpdateTownAction>();
  action->m_grid = held.empty() ? grid : grid->PackWithout(held);
  action->m_towerSlots = *town->Data->m_towerSlots;
  town->Data->Version = TownDataManager::Get().CurrentTownVersion();  // the server does the same
  action->OnActionProcessed = [grid, onStored = std::move(a_onStored)](ServerAction&, const Value&) {
    // If the player data was reloaded before the server had received this layout, it contains the old layout until it
    // is reloaded again.
    if (Current::PlayerTown()->Data->Grid != grid) ClientPort::Get().ReloadWhenIdle();
    if (onStored) onStored();
  };
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
}

void TownEdit::Finish(std::function<void()> a_onStored) {
  Store(std::move(a_onStored));
  Discard();
}

void TownEdit::Discard() {
  TownInstance* town = EditedTown();
  if (!town) return;
  if (!PlaceHeld()) ScreensPort::Get().CancelBuildingMove();
  if (town->IsIncomplete()) town->ResetTown();
  town->ClearTownSnapShot();
}

}  // namespace qorv
