// Places walls in the town editor. Ghost walls next to the moved wall can be tapped to place them. The player can also
// draw lines of walls, and move, rotate and remove whole rows.
//
// Implemented in WallPlacementManager.cpp (ghosts and lines) and WallGroups.cpp (rows).
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class BuildingInstance;
class BuildingRenderBehavior;
class LogSubSystem;
class TownInstance;

class WallPlacementManager final : public Singleton<WallPlacementManager> {
  QORV_TYPE(WallPlacementManager, Singleton<WallPlacementManager>)
 public:
  // A preview of a wall that is not part of the town.
  struct GhostWall {
    GhostWall();
    BuildingRenderBehavior* View() const;  // may be null
    bool IsActive() const;
    void Show(bool a_show) const;
    void End();

    Ref<SceneObject> m_gameObject;
    int32_t m_wallTemplateID = 0;
    Ref<BuildingInstance> m_instance;
  };
  static LogSubSystem& SubSys;

  WallPlacementManager();
  ~WallPlacementManager() override;

  void DoNothing() {}      // creates the instance if it does not exist yet
  Event<> del_WallPlaced;  // raised when a wall is placed on the grid
  void WallPlaced() { del_WallPlaced.Raise(); }

  // --- Ghost walls next to the moved wall ---
  bool Placing() const { return m_placingMultiples; }
  void SetupPreviewWalls(Vector3 a_lastWallPos, bool a_isValidPos);
  void CreatePreviewWall(int32_t a_posX, int32_t a_posY, int32_t a_rot, int32_t a_idx, float a_tintTime);
  void TurnOffPreviewWall(int32_t a_idx);
  void ClearPreviewWalls();
  void PlacePreviewWall(BuildingInstance* a_instance);
  BuildingInstance* PlaceGhostWall(GhostWall& a_ghostWall);  // may be null

  // --- Drawing a line of walls ---
  bool DraggingWalls() const { return m_draggingWalls; }
  void UpdateWallDrag(Vector3 a_dragPos);
  void EvaluateDragLocation(IntVector2 a_pos);
  void DrawDragWalls(Vector3 a_startPos, Vector3 a_dir, int32_t a_numWalls);
  void CreateDragWall();
  void EndWallDrag();

  // --- Suggested position for the next wall ---
  void WallPlaced(IntVector2 a_pos);
  void ClearWallQueue() { m_lastPos.clear(); }
  std::optional<Vector3> GetNextWallPos();
  bool IsValidPosition(int32_t a_posX, int32_t a_posY) const;
  bool WallAtPos(int32_t a_posX, int32_t a_posY) const;

  // --- Rows of walls ---
  bool MovingWallGroup() const { return !m_selectedWalls.empty(); }
  void SelectWalls(BuildingRenderBehavior* a_wall);
  void SelectWalls(BuildingRenderBehavior* a_wall, IntVector2 a_gridPos);  // as if a_wall stood at a_gridPos
  static bool HasSurroundingWalls(const BuildingRenderBehavior* a_wall);
  // As if a_wall stood at a_gridPos.
  static bool HasSurroundingWalls(const BuildingRenderBehavior& a_wall, IntVector2 a_gridPos);
  void DeselectWalls();
  bool IsSelectedWall(const BuildingInstance* a_bldg) const;
  bool IsPartOfWallGroup(const SceneObject* a_go) const;
  void BeginMoveWallGroup();
  void SetupArrows();
  void WallGroupDragged(Vector3 a_delta);  // a_delta is the distance from the start of the drag
  void GetValidDelta(Vector3& a_delta, int32_t a_idx);
  bool WallGroupPositionValid() const;
  void ResetWallGroupDrag();
  void RotateWallGroup();
  void CenterRotate();
  bool PlaceWallGroup();
  void ReplaceWallGroup();
  void RemoveWallGroupFromTown();

 private:
  BuildingRenderBehavior& MiddleWall() const;
  Vector3 DragStart(size_t a_idx);
  void MarkGround() const;
  void EndWallGroup();
  static void HideNameplate();
  static void ReturnToCards(TownInstance& a_town, BuildingInstance& a_wall);

  std::vector<Ref<BuildingRenderBehavior>> m_selectedWalls;  // in the order of their positions
  std::vector<GhostWall> m_dragWalls;                        // nearest to the moved wall first
  std::vector<float> m_originalRot;                          // degrees, for each selected wall
  std::vector<std::optional<Vector3>> m_prevWallPos;
  bool m_placingMultiples = false;
  bool m_placingWalls = false;
  bool m_wallGroupDeselected = true;
  std::array<std::optional<GhostWall>, 4> m_previewWalls;  // on the sides +x, +y, -x, -y of the moved wall
  bool m_draggingWalls = false;
  std::vector<IntVector2> m_lastPos;  // tiles of the last two placed walls, the older one first
};

}  // namespace qorv
