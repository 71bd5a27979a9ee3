// Walls in the editor of the town: ghosts beside the wall that is placed, which a tap makes real; lines that are drawn
// with a finger; and whole rows that are moved, turned and removed as one.
//
// The bodies stand in WallPlacementManager.cpp (ghosts and lines) and WallGroups.cpp (rows).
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
  // A wall that is only shown.
  struct GhostWall {
    GhostWall();
    BuildingRenderBehavior* View() const;  // may be none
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

  void DoNothing() {}      // makes the instance early
  Event<> del_WallPlaced;  // into the grid
  void WallPlaced() { del_WallPlaced.Raise(); }

  // --- Ghosts beside the wall that is placed ---
  bool Placing() const { return m_placingMultiples; }
  void SetupPreviewWalls(Vector3 a_lastWallPos, bool a_isValidPos);
  void CreatePreviewWall(int32_t a_posX, int32_t a_posY, int32_t a_rot, int32_t a_idx, float a_tintTime);
  void TurnOffPreviewWall(int32_t a_idx);
  void ClearPreviewWalls();
  void PlacePreviewWall(BuildingInstance* a_instance);
  BuildingInstance* PlaceGhostWall(GhostWall& a_ghostWall);  // may be none

  // --- A line that is drawn ---
  bool DraggingWalls() const { return m_draggingWalls; }
  void UpdateWallDrag(Vector3 a_dragPos);
  void EvaluateDragLocation(IntVector2 a_pos);
  void DrawDragWalls(Vector3 a_startPos, Vector3 a_dir, int32_t a_numWalls);
  void CreateDragWall();
  void EndWallDrag();

  // --- Where the next wall from the cards would go on ---
  void WallPlaced(IntVector2 a_pos);
  void ClearWallQueue() { m_lastPos.clear(); }
  std::optional<Vector3> GetNextWallPos();
  bool IsValidPosition(int32_t a_posX, int32_t a_posY) const;
  bool WallAtPos(int32_t a_posX, int32_t a_posY) const;

  // --- A row ---
  bool MovingWallGroup() const { return !m_selectedWalls.empty(); }
  void SelectWalls(BuildingRenderBehavior* a_wall);
  void SelectWalls(BuildingRenderBehavior* a_wall, IntVector2 a_gridPos);  // as if it stood there
  static bool HasSurroundingWalls(const BuildingRenderBehavior* a_wall);
  static bool HasSurroundingWalls(IntVector2 a_gridPos);
  void DeselectWalls();
  bool IsSelectedWall(const BuildingInstance* a_bldg) const;
  bool IsPartOfWallGroup(const SceneObject* a_go) const;
  void BeginMoveWallGroup();
  void SetupArrows();
  void WallGroupDragged(Vector3 a_delta);  // since the drag began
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
  static void ReturnToCards(TownInstance& a_town, BuildingInstance& a_wall);

  std::vector<Ref<BuildingRenderBehavior>> m_selectedWalls;  // along the row
  std::vector<GhostWall> m_dragWalls;                        // the nearest first
  std::vector<float> m_originalRot;                          // degrees, for each selected wall
  std::vector<std::optional<Vector3>> m_prevWallPos;
  bool m_placingMultiples = false;
  bool m_placingWalls = false;
  bool m_wallGroupDeselected = true;
  std::array<std::optional<GhostWall>, 4> m_previewWalls;  // towards +x, +y, -x, -y
  bool m_draggingWalls = false;
  std::vector<IntVector2> m_lastPos;  // of the last two walls, the older first
};

}  // namespace qorv
