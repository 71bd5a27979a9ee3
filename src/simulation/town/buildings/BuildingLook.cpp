// Changes the appearance of a placed building: shapes of walls, other appearances, upgrades and the enemy's town hall.
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/WallTileOccupant.h"

namespace qorv {

static void TellUpdated(BuildingInstance& a_building) {
  TownViewPort::Get().UpdatedBuilding(a_building);
}

// Returns false and keeps the old view if a_newView is null.
bool BuildingInstance::ReplaceView(InterfaceRef<BuildingView> a_newView, GridData& a_grid) {
  if (!a_newView) return false;
  // The building still holds its old view here, so the placement is read from it before the grid
  // gets the new one.
  a_newView->CopyPlacementFrom(View());
  a_newView->AttachToTown();
  a_newView->InitializeBuildingData(*this);
  a_grid.ChangeBuilding(a_newView, this);
  return true;
}

void BuildingInstance::ChangeWall(WallType a_shape, int32_t a_rotation) {
  GridData& grid = *Game->CurrentTown->Data->Grid;
  const Ref<WallTileOccupant> wall = grid.FindWall(this);
  const Ref<BuildingTemplate> shape = BuildingManager::Get().GetWallTemplate(a_shape);
  // A building without a wall occupant on this grid, or a shape without a template, changes
  // nothing.
  if (!wall || !shape) return;
  const bool changesShape = a_shape != Template()->m_WallType;
  if (!changesShape && a_rotation == wall->RotationIndex()) return;

  // The occupant leaves the path nodes while it still has its old shape and rotation, and returns
  // after both are set. In another order the removal would work with the new values.
  grid.RemovePathNodeOccupant(*wall, false);
  if (changesShape) {
    // Only a change of shape draws a random appearance. Turning a wall of the same shape takes
    // nothing from Game->Random.
    const Ref<BuildingAppearanceTemplate> look =
        BuildingManager::Get().GetRandomAppearanceTemplate(shape->TemplateID, *Game->Random);
    Data->SetTemplate(shape);
    if (look) Data->SetAppearanceTemplate(look);
    const TownInstance* playerTown = Game->PlayerTown.Get();
    // The result is ignored, so the rotation and the path data are updated even without a new
    // view.
    ReplaceView(Data->Instantiate(), playerTown ? *playerTown->Data->Grid : grid);
  }
  wall->SetRotationIndex(a_rotation);
  grid.AddPathNodeOccupant(*wall, false);
  grid.RebuildPathData();
  TellUpdated(*this);
}

void BuildingInstance::SwapTemplate(int32_t a_newAppearanceID) {
  if (const Ref<BuildingAppearanceTemplate> found = BuildingManager::Get().GetAppearanceTemplate(a_newAppearanceID)) {
    SwapTemplate(found);
  }
}
void BuildingInstance::SwapTemplate(const Ref<BuildingAppearanceTemplate>& a_appearance) {
  // Missions hear only of a real change of the id, and before ChangeTemplate, because
  // OldAppearanceID is read from Data. The view is replaced even for the same id.
  if (a_appearance->m_templateID != Data->AppearanceID()) {
    const auto building = New<MissionBuildingData>();
    building->Building = this;
    const auto swap = New<MissionBuildingAppearanceSwapData>();
    swap->OldAppearanceID = Data->AppearanceID();
    swap->NewAppearanceID = a_appearance->m_templateID;
    TellMissions({building, swap}, ToldTo::Missions);
  }
  AnalyticsPort::Get().FodderChanged();
  Data->ChangeTemplate(*a_appearance);
  ReplaceView(Data->Instantiate(), *Game->PlayerTown->Data->Grid);
}

void BuildingInstance::SetUpgradedBuildingTemplate(int32_t a_appearanceID) {
  // Keeps hold of the former template, which UpdateAfterUpgrade needs next to the new one.
  const Ref<BuildingTemplate> oldTemplate = Template();
  Data->SetAppearanceID(a_appearanceID);
  // Without a new view the appearance id stays set, but the steps below are skipped.
  if (!ReplaceView(Data->Instantiate(), *Game->CurrentTown->Data->Grid)) return;
  Data->UpdateAfterUpgrade(oldTemplate.Get(), Template());
  TellUpdated(*this);
}

void BuildingInstance::ChangeEnemyTownHall() {
  // An AltPrefabID below 1 means that there is no other view. Data is not touched, so only the
  // look changes.
  if (Template()->AltPrefabID < 1 || !BuildingViewPort::IsInstalled()) return;
  ReplaceView(BuildingViewPort::Get().AcquireView(Template()->AltPrefabID), *Game->CurrentTown->Data->Grid);
}

}  // namespace qorv
