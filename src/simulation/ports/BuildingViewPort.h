// The interface between buildings of the simulation and their views. Return values of a view must not influence a
// battle. The default implementations do nothing.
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

  // Used in place of a missing view.
  static BuildingView& None();

  // --- Position ---
  // Makes the view show this building and registers it as the building's RenderBehavior.
  virtual void InitializeBuildingData(BuildingInstance& /*a_building*/) {}
  virtual const BuildingTemplate* Template() const { return nullptr; }
  virtual void AttachToTown() {}  // as a child of the town's container for buildings
  virtual void CopyPlacementFrom(const BuildingView& /*a_other*/) {}  // copies position, rotation and tile
  virtual std::optional<IntVector2> ParentPos() const { return std::nullopt; }
  virtual void SetParentPos(IntVector2 /*a_tile*/) {}
  virtual void SetPosition(Vector3 /*a_position*/) {}
  virtual void SetBuildingRotation(float /*a_degrees*/) {}
  virtual void AssignTile() {}  // shows the ground tile for this type and size of building
  virtual void ClearGroundTile() {}
  virtual void SetTileVisible(bool /*a_visible*/) {}
  virtual void SnapBuilding() {}
  virtual void PrepareForRemove() {}
  virtual void DestroyBuilding() {}
  virtual void RefreshAppearance(bool /*a_showDestructionEffects*/) {}
  virtual void AnimateGate() {}
  virtual void RemoveRubble() {}

  // --- Placement by the player ---
  virtual bool IsBeingMoved() const { return false; }
  virtual void SetBeingMoved(bool /*a_moved*/) {}
  // Selects the building as an existing one, not as a new one.
  virtual void SelectForMoving(bool /*a_canMoveCamera*/) {}
  virtual void OnCreateGhostWall() {}
  // Created on the first call, later only enabled.
  virtual void CreateBiggerCollider(Vector3 /*a_center*/, Vector3 /*a_size*/) {}
  virtual void HideBiggerCollider() {}
  virtual void SetRenderControllerUnselected() {}
  virtual void RemoveMovementObjects() {}

  // --- Battle ---
  virtual void EnterCombat() {}
  virtual void ExitCombat() {}
  // a_collapseAfter: seconds until the building collapses; negative: it does not collapse.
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

  // Takes the view from the pool with this template id, or creates one if there is no pool. May return null.
  virtual InterfaceRef<BuildingView> AcquireView(int32_t /*a_prefabID*/) { return nullptr; }
  virtual void ReleaseView(BuildingView& /*a_view*/, int32_t /*a_prefabID*/) {}
};

}  // namespace qorv
