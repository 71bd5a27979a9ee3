// What the simulation tells the views of buildings, and how a building gets its view. Nothing that a view answers
// changes a battle. Every operation does nothing unless a view gives it a body.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Port.h"
#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingInstance;
class BuildingTemplate;
class SceneObject;

class BuildingView {
 public:
  virtual ~BuildingView() = default;

  // Stands in for a missing view.
  static BuildingView& None();

  // --- Its place ---
  // Shows that building from now on, as its RenderBehavior.
  virtual void InitializeBuildingData(BuildingInstance& /*a_building*/) {}
  virtual const BuildingTemplate* Template() const { return nullptr; }
  virtual void PutIntoTown() {}                                 // below the town's container for buildings
  virtual void TakePlaceOf(const BuildingView& /*a_other*/) {}  // position, rotation and tile
  virtual std::optional<IntVector2> ParentPos() const { return std::nullopt; }
  virtual void SetParentPos(IntVector2 /*a_tile*/) {}
  virtual void SetPosition(Vector3 /*a_position*/) {}
  virtual void SetBuildingRotation(float /*a_degrees*/) {}
  virtual void AssignTile() {}  // that of its occupant
  virtual void ClearGroundTile() {}
  virtual void SetTileVisible(bool /*a_visible*/) {}
  virtual void SnapBuilding() {}
  virtual void PrepareForRemove() {}
  virtual void DestroyBuilding() {}
  virtual void RefreshAppearance(bool /*a_showDestructionEffects*/) {}
  virtual void AnimateGate() {}
  virtual void RemoveRubble() {}

  // --- While the player places it ---
  virtual bool IsBeingMoved() const { return false; }
  virtual void SetBeingMoved(bool /*a_moved*/) {}
  // Selects it as no new building.
  virtual void SelectForMoving(bool /*a_canMoveCamera*/) {}
  virtual void OnCreateGhostWall() {}
  virtual void CreateBiggerCollider(Vector3 /*a_center*/, Vector3 /*a_size*/) {}  // made once, then switched on again
  virtual void HideBiggerCollider() {}
  virtual void SetRenderControllerUnselected() {}
  virtual void RemoveMovementObjects() {}

  // --- In battle ---
  virtual void EnterCombat() {}
  virtual void ExitCombat() {}
  // a_collapseAfter: seconds into the cinematic; below 0 it stays.
  virtual void EnterCinematicMode(float /*a_collapseAfter*/) {}
  virtual void ExitCinematicMode() {}
  virtual void OnDamageApplied() {}
  virtual void ShowHealthBar(bool /*a_show*/) {}
  virtual void DisplayStunnedFX() {}
  virtual void RemoveStunnedFX() {}
  virtual void DisplayTauntedFX() {}
  virtual void RemoveTauntedFX() {}
  virtual void OnShieldApplied() {}
  virtual void OnShieldRemoved() {}
  virtual void OnShieldDamageApplied(float /*a_percent*/) {}
  virtual void ShowShield() {}
  virtual void HideShield() {}
  virtual void ShowStatusEffectIndicator(int32_t /*a_iconTID*/) {}
  virtual void StartTintCurve(const std::string& /*a_name*/, float /*a_duration; -1: the curve's own*/) {}
  virtual void StopTintCurve(const std::string& /*a_name*/) {}

  virtual std::optional<Vector3> GetChatNodePosition() const { return std::nullopt; }
  virtual SceneObject* GetChatNode() const { return nullptr; }
  virtual SceneObject* GetAttachNode(const std::string& /*a_nodeName*/, int32_t /*a_effectIndex*/,
                                     Vector3 /*a_location*/) {
    return nullptr;
  }
  virtual void RegisterAttachNodeOverrides(const std::string& /*a_nodeKey*/,
                                           std::vector<Ref<SceneObject>> /*a_transforms*/) {}
  virtual void UnregisterAttachNodeOverrides(const std::string& /*a_nodeKey*/) {}
  virtual SceneObject* Object() const { return nullptr; }
};

class BuildingViewPort : public PortOf<BuildingViewPort> {
 public:
  virtual ~BuildingViewPort() = default;

  // From the pool of that template id where there is one; may be none.
  virtual InterfaceRef<BuildingView> TakeView(int32_t /*a_prefabID*/) { return nullptr; }
  virtual void ReleaseView(BuildingView& /*a_view*/, int32_t /*a_prefabID*/) {}

  static BuildingViewPort& None();
};

}  // namespace qorv
