// Ghost walls next to the moved wall, and lines of walls.
#include "client/buildings/WallPlacementManager.h"

#include <limits>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/input/InputManager.h"
#include "client/ports/TownScreensPort.h"
#include "client/town/TownClientManager.h"
#include "foundation/logging/Log.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/town/grid/WallTileOccupant.h"

namespace qorv {

// Previews new walls as ghosts and turns them into real buildings, either beside the moved wall or
// in a line that the player draws from it. A ghost has its own building instance outside the town;
// PlaceGhostWall creates a separate building at its position and then destroys the ghost. Both
// ways place the moved wall first, and no ghost becomes a wall if that fails. The ghosts beside
// the wall are kept in four fixed slots and those of a line in a growing list, and both are hidden
// and reused until the move or the drag ends. The last part suggests where the next wall could go,
// from the tiles of the last two.
QORV_DESCRIBE(WallPlacementManager) {}

LogSubSystem& WallPlacementManager::SubSys = LogSubSystem::Create("WallPlacementManager", LogLevel::All);

WallPlacementManager::WallPlacementManager() = default;
WallPlacementManager::~WallPlacementManager() = default;

static IntVector2 TileAt(Vector3 a_position) {
  return GridData::WorldToGridCoordinatesFloorInt(a_position.x, a_position.z);
}

// Returns how many straight walls the town can afford with its remaining construction points.
static int32_t AffordableWalls() {
  const TownInstance* town = Current::PlayerTown();
  const Ref<BuildingTemplate> wall = BuildingManager::Get().GetWallTemplate(WallType::Straight);
  const TownDataTemplate* level = town ? TownDataManager::Get().FindTownData(town->TownLevel()) : nullptr;
  if (!wall || !level) return 0;
  // A free wall has no limit, and the division below would fail for a cost of zero.
  if (wall->m_placementCost <= 0) return std::numeric_limits<int32_t>::max();
  return (level->m_totalConstructionPts - town->ConstructPts()) / wall->m_placementCost;
}

// --- GhostWall ---

WallPlacementManager::GhostWall::GhostWall() {
  const Ref<BuildingTemplate> wall = BuildingManager::Get().GetWallTemplate(WallType::Straight);
  if (!wall) return;
  m_wallTemplateID = wall->TemplateID;
  m_instance = wall->CreateInstance(Current::Game());
  if (!m_instance) return;
  m_instance->OnCreateGhostWall({});
  if (BuildingRenderBehavior* view = View()) m_gameObject = &view->Owner();
}
BuildingRenderBehavior* WallPlacementManager::GhostWall::View() const {
  return BuildingRenderBehavior::Of(m_instance.Get());
}
bool WallPlacementManager::GhostWall::IsActive() const {
  return m_gameObject && m_gameObject->Shown();
}
void WallPlacementManager::GhostWall::Show(bool a_show) const {
  if (m_gameObject) m_gameObject->SetActive(a_show);
}
// Must be called for a ghost that is no longer needed, as the struct has no destructor that does
// it. Copies of a ghost share one scene object, so only one of them may be used further. A second
// call on the same ghost does nothing.
void WallPlacementManager::GhostWall::End() {
  if (BuildingRenderBehavior* view = m_gameObject ? View() : nullptr) view->DestroyBuilding();
  m_gameObject = nullptr;
}

// Ends the ghost whether or not the wall could be placed, so the caller must not use it again.
// Returns null on failure, and raises del_WallPlaced only on success.
BuildingInstance* WallPlacementManager::PlaceGhostWall(GhostWall& a_ghostWall) {
  BuildingInstance* placed = nullptr;
  const Ref<BuildingTemplate> kind = BuildingManager::Get().FindBuilding(a_ghostWall.m_wallTemplateID);
  if (kind && a_ghostWall.m_gameObject) {
    PlacementManager& placement = PlacementManager::Get();
    const PlacementManager::BuildingGroup group = placement.CreateAllBuildingDataAndInstances(kind.Get());
    if (!group.empty() &&
        placement.TryPositionBuildingGroup(group, a_ghostWall.m_gameObject->Position(), false, false)) {
      placed = group[0].Get();
      WallPlaced();
    }
  }
  a_ghostWall.End();
  return placed;
}

// Selects a newly placed wall, so that the player can go on moving it.
static void SelectPlacedWall(const BuildingInstance& a_wall) {
  const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(a_wall);
  InputManager* input = InputManager::Instance();
  if (!view || !input) return;
  SceneObject* object = &view->Owner();
  input->OnBuildingSelected(object, false);
  input->OnBuildingMoving(object);
}

// --- Ghost walls next to the moved wall ---

void WallPlacementManager::SetupPreviewWalls(Vector3 a_lastWallPos, bool a_isValidPos) {
  // A moved row gets no ghosts, and neither does a wall if there are not enough points for another
  // one.
  if (MovingWallGroup() || AffordableWalls() < 1) return;
  // Keep all blinking animations in step.
  float tintTime = -1;
  for (const std::optional<GhostWall>& ghost : m_previewWalls) {
    const bool isActive = ghost && ghost->IsActive() && ghost->View();
    if (const TintCurveBehaviour* tint = isActive ? ghost->View()->TintCurve() : nullptr) tintTime = tint->DeltaTime();
  }
  struct Side {
    IntVector2 offset;
    int32_t rotation;
  };
  // The order must match the slots of m_previewWalls. For a wall at (4, 4), the tiles are (5, 4),
  // (4, 5), (3, 4) and (4, 3).
  static constexpr Side c_sides[]{{{1, 0}, 1}, {{0, 1}, 2}, {{-1, 0}, 3}, {{0, -1}, 0}};
  const IntVector2 wall = TileAt(a_lastWallPos);
  for (int32_t i = 0; i < 4; ++i) {
    const IntVector2 tile = wall + c_sides[i].offset;
    // If the moved wall itself does not fit, all four ghosts are hidden, since they could not be
    // placed without it.
    if (a_isValidPos && IsValidPosition(tile.X, tile.Y)) {
      CreatePreviewWall(tile.X, tile.Y, c_sides[i].rotation, i, tintTime);
      m_placingMultiples = true;
    } else {
      TurnOffPreviewWall(i);
    }
  }
}

// Reuses the ghost in the slot a_idx if there is one. Rotation and arrow are set only when it is
// created, so a_rot must be the same in each call for a slot.
void WallPlacementManager::CreatePreviewWall(int32_t a_posX, int32_t a_posY, int32_t a_rot, int32_t a_idx,
                                             float a_tintTime) {
  const Vector3 middle = GridData::GridToWorldCoordinatesCentered(a_posX, a_posY).ToVector();
  std::optional<GhostWall>& slot = m_previewWalls[static_cast<size_t>(a_idx)];
  if (slot) {
    slot->Show(true);
  } else {
    GhostWall ghost;
    // The slot stays empty, so the next call tries again.
    if (!ghost.m_instance || !ghost.m_gameObject) return;
    ghost.View()->SetBuildingRotationFromIndex(a_rot);
    ghost.View()->AddGhostWallArrow(a_rot);
    slot = ghost;
  }
  slot->m_instance->SetPosition({middle.x, middle.y, middle.z});
  BuildingRenderBehavior* view = slot->View();
  if (view) view->FitGhostWallBox();
  TintCurveBehaviour* tint = a_tintTime >= 0 && view ? view->TintCurve() : nullptr;
  if (tint) tint->SetDeltaTime(a_tintTime);
}
void WallPlacementManager::TurnOffPreviewWall(int32_t a_idx) {
  // The ghost is only hidden and keeps its slot, so that it need not be created again at the next
  // step of the move.
  if (const std::optional<GhostWall>& ghost = m_previewWalls[static_cast<size_t>(a_idx)]) ghost->Show(false);
}
void WallPlacementManager::ClearPreviewWalls() {
  for (std::optional<GhostWall>& ghost : m_previewWalls) {
    if (ghost) ghost->End();
    ghost.reset();
  }
  m_placingMultiples = false;
}

// Places the moved wall, then the tapped ghost, and goes on with the new wall as the moved one. An
// instance that is in none of the slots is ignored.
void WallPlacementManager::PlacePreviewWall(BuildingInstance* a_instance) {
  const auto slot = std::ranges::find_if(
      m_previewWalls, [&](const auto& a_ghost) { return a_ghost && a_ghost->m_instance == a_instance; });
  if (slot == m_previewWalls.end()) return;
  // Placing the moved wall destroys the ghosts in m_previewWalls, so take the tapped one out first.
  GhostWall tapped = *std::exchange(*slot, std::nullopt);
  // The moved wall does not fit, so the tapped ghost goes back to its slot and the player can go
  // on moving.
  if (!PlacementManager::Get().ChangeBuildingLocation()) {
    *slot = tapped;
    return;
  }
  TownScreensPort::Get().HideBuildingMovePanel();
  const Ref<BuildingInstance> placed = PlaceGhostWall(tapped);
  // Before the new wall is selected, so that no ghost of the old wall is left beside it.
  ClearPreviewWalls();
  if (placed) SelectPlacedWall(*placed);
}

// --- Drawing a line of walls ---

void WallPlacementManager::UpdateWallDrag(Vector3 a_dragPos) {
  // Only at the first call of a drag: the line replaces the panel, the ghosts and the arrows of
  // the moved wall.
  if (!m_draggingWalls) {
    TownScreensPort::Get().HideBuildingMovePanel();
    HideNameplate();  // would cover the line
    ClearPreviewWalls();
    if (BuildingRenderBehavior* moved = InputManager::Get().GetSelectedObjectBuildingClientData()) {
      moved->RemoveMovementObjects();
      moved->SetIsBeingMoved(true);
    }
  }
  m_draggingWalls = true;
  EvaluateDragLocation(GridData::WorldToGridCoordinates({a_dragPos.x, a_dragPos.y, a_dragPos.z}));
}

// Draws the line along the axis on which a_pos is farther from the moved wall, with one ghost per
// tile up to what the town can afford. A drag of (5, -2) gives 5 walls towards +x, or 3 if only 3
// are affordable. The order of the cases settles diagonals: (3, 3) goes towards +x, but (-3, 3)
// towards +y.
void WallPlacementManager::EvaluateDragLocation(IntVector2 a_pos) {
  const SceneObject* moved = InputManager::Get().SelectedObject();
  if (!moved) return;
  const Vector3 start = moved->Position();
  const IntVector2 drag = a_pos - GridData::WorldToGridCoordinates({start.x, start.y, start.z});
  const int32_t affordable = AffordableWalls();
  if (drag == IntVector2(0, 0)) {
    // Back on the moved wall, no direction is needed; the call only hides the ghosts.
    DrawDragWalls(start, {}, 0);
  } else if (drag.X > 0 && std::abs(drag.Y) <= drag.X) {
    DrawDragWalls(start, {1, 0, 0}, std::min(drag.X, affordable));
  } else if (drag.Y > 0 && std::abs(drag.X) <= drag.Y) {
    DrawDragWalls(start, {0, 0, 1}, std::min(drag.Y, affordable));
  } else if (drag.X < 0 && std::abs(drag.X) >= std::abs(drag.Y)) {
    DrawDragWalls(start, {-1, 0, 0}, std::min(-drag.X, affordable));
  } else {
    DrawDragWalls(start, {0, 0, -1}, std::min(-drag.Y, affordable));
  }
}

void WallPlacementManager::DrawDragWalls(Vector3 a_startPos, Vector3 a_dir, int32_t a_numWalls) {
  while (static_cast<int32_t>(m_dragWalls.size()) < a_numWalls) CreateDragWall();
  // The list does not shrink while the player draws. Ghosts beyond a_numWalls are hidden below and
  // shown again when the line grows.
  const bool isAlongX = a_dir.z == 0;
  bool isFree = true;
  for (size_t i = 0; i < m_dragWalls.size(); ++i) {
    const GhostWall& ghost = m_dragWalls[i];
    // The moved wall is the start of the line, so the first ghost stands one tile away from it and
    // the third one three tiles.
    const Vector3 place = a_startPos + a_dir * (static_cast<float>(i + 1) * TownClientManager::c_tileSize);
    // The line ends at the first obstacle.
    isFree = isFree && static_cast<int32_t>(i) < a_numWalls && Current::Grid()->CanPlaceWallGroup(TileAt(place), 1, 1);
    if (isFree && ghost.m_gameObject) {
      ghost.m_gameObject->SetPosition(place);
      ghost.m_gameObject->SetAngles({0, isAlongX ? 90.0f : 0.0f, 0});
    }
    ghost.Show(isFree);
  }
}
void WallPlacementManager::CreateDragWall() {
  // Adds an entry even if the ghost could not be created. DrawDragWalls counts entries, so its
  // loop ends in that case too.
  m_dragWalls.emplace_back();
}

void WallPlacementManager::EndWallDrag() {
  if (!m_draggingWalls) return;
  const bool isPlaced = PlacementManager::Get().ChangeBuildingLocation();
  Ref<BuildingInstance> last;
  // The list is emptied before the first wall is placed, so nothing called from there finds ghosts
  // that are about to be destroyed.
  for (GhostWall& ghost : std::exchange(m_dragWalls, {})) {
    if (isPlaced && ghost.IsActive()) {
      // The ghosts run outwards from the moved wall, so this ends up with the far end of the line,
      // where the player can go on. It is null if that wall could not be placed, and then the
      // selection is dropped below.
      last = PlaceGhostWall(ghost);
    } else {
      ghost.End();
    }
  }
  TownInstance& town = *Current::PlayerTown();
  const WallTileOccupant* wall = nullptr;
  if (last && last->Tile) {
    // The tile is remembered because the instance in last may no longer stand there once the roads
    // are built.
    const IntVector2 tile = last->Tile->GridPos;
    RoadBuilder(town).Build();  // may replace the wall with a gate
    wall = As<WallTileOccupant>(town.Data->Grid->GetOccupant(tile));
  }
  if (wall && wall->BuildingInstance()) {
    SelectPlacedWall(*wall->BuildingInstance());
  } else {
    InputManager::Get().DeselectCurrentObject();
  }
  m_draggingWalls = false;
}

// --- Suggested position for the next wall ---

bool WallPlacementManager::IsValidPosition(int32_t a_posX, int32_t a_posY) const {
  const GridData& grid = *Current::Grid();
  return grid.IsWithinGridPlacementBounds({a_posX, a_posY}, 1, 1) &&
         As<RoadTileOccupant>(grid.GetOccupant(a_posX, a_posY));
}
bool WallPlacementManager::WallAtPos(int32_t a_posX, int32_t a_posY) const {
  const GridData& grid = *Current::Grid();
  return grid.IsWithinGridPlacementBounds({a_posX, a_posY}, 1, 1) && grid.IsWall({a_posX, a_posY});
}

void WallPlacementManager::WallPlaced(IntVector2 a_pos) {
  // Keeps two tiles at most: after A and B, placing C leaves B and C.
  if (m_lastPos.size() > 1) m_lastPos.erase(m_lastPos.begin());
  m_lastPos.push_back(a_pos);
}

// Tries to continue the line of the last two walls, then a row through the last wall, and then
// takes the first free side. Returns the corner of the tile in world coordinates at height 0, or
// nothing if no wall was placed or no side is free.
std::optional<Vector3> WallPlacementManager::GetNextWallPos() {
  if (m_lastPos.empty()) return std::nullopt;
  const auto isFree = [this](IntVector2 a_tile) { return IsValidPosition(a_tile.X, a_tile.Y); };
  const auto corner = [](IntVector2 a_tile) {
    return Vector3(static_cast<float>(a_tile.X), 0, static_cast<float>(a_tile.Y)) * TownClientManager::c_tileSize;
  };
  const IntVector2 last = m_lastPos.back();
  if (m_lastPos.size() > 1) {
    const IntVector2 step = last - m_lastPos.front();
    // The direction is used up by this call. Unless another wall is placed in between, the next
    // call knows only the last tile and goes by its neighbors.
    m_lastPos.erase(m_lastPos.begin());
    // A squared length of 1 means that the walls are direct neighbors. After (3, 5) and (4, 5),
    // the step is (1, 0) and the suggestion (5, 5); walls farther apart or diagonal give no
    // direction.
    if (step.X * step.X + step.Y * step.Y == 1 && isFree(last + step)) return corner(last + step);
  }
  static constexpr IntVector2 c_sides[]{{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
  for (const IntVector2 side : c_sides) {
    // A wall on one side suggests the opposite side: with a wall at (3, 5) and the last one at (4,
    // 5), that is again (5, 5).
    if (WallAtPos(last.X + side.X, last.Y + side.Y) && isFree(last - side)) return corner(last - side);
  }
  for (const IntVector2 side : c_sides) {
    if (isFree(last + side)) return corner(last + side);
  }
  return std::nullopt;
}

}  // namespace qorv
