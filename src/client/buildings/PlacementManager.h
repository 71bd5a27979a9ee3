// Writes what the player does to his town into the town: buildings that are moved, placed, put back and removed. Walls
// take the shape that their neighbours ask for, a gate on a road becomes one. Only the town here changes; the editor
// sends the whole layout when it closes.
#pragma once

#include <vector>

#include "foundation/math/Vectors.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class BuildingInstance;
class BuildingRenderBehavior;
class BuildingTemplate;
class LogSubSystem;

class PlacementManager final : public Singleton<PlacementManager> {
  QORV_TYPE(PlacementManager, Singleton<PlacementManager>)
 public:
  // The building itself first, then those that are linked to it.
  using BuildingGroup = std::vector<Ref<BuildingInstance>>;
  static LogSubSystem& SubSys;

  static bool IsBuildingPlacementValid(SceneObject* a_GO);

  // To where its view stands; the selected one. False: not there, and nothing is changed.
  bool ChangeBuildingLocation();
  bool ChangeBuildingLocation(SceneObject* obj);

  // Back to the cards of the editor.
  void RemoveBuilding();
  void RemoveBuilding(BuildingRenderBehavior* a_buildingRenderBehavior);
  void RemoveBuilding(BuildingRenderBehavior* a_buildingRenderBehavior, bool a_sendDemolishAction);

  // Another one is moved in its place: it is placed, or put back.
  void HandleBuildingSwap();
  // Back to where it was; one that never stood anywhere is removed.
  void ReplaceBuilding();
  void ReplaceBuilding(SceneObject* a_object);

  // Empty when the template makes none.
  BuildingGroup CreateAllBuildingDataAndInstances(BuildingTemplate* a_buildingTemplate);
  // In front of the camera, or near the point. False: it does not fit, and nothing of it stands.
  bool TryPositionBuildingGroup(const BuildingGroup& a_buildingGroup, bool a_selectMainBuilding,
                                bool a_moveCameraToBuilding);
  bool TryPositionBuildingGroup(const BuildingGroup& a_buildingGroup, Vector3 a_startPosition,
                                bool a_selectMainBuilding, bool a_moveCameraToBuilding);

 private:
  struct Move;
  static void Place(Move& a_move);
};

}  // namespace qorv
