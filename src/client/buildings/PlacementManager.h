// Applies the player's changes to the layout of the town: places, moves, returns and removes buildings. The piece of a
// wall depends on its neighbors, and a gate becomes a wall unless it is placed on a road. Only changes the town on this
// device; the town editor sends the whole layout when it closes.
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
  // The building itself, followed by the buildings that are linked to it.
  using BuildingGroup = std::vector<Ref<BuildingInstance>>;
  static LogSubSystem& SubSys;

  static bool IsBuildingPlacementValid(SceneObject* a_GO);

  // Moves the selected building to the tile below its view. Returns false and changes nothing if it cannot be placed
  // there.
  bool ChangeBuildingLocation();
  bool ChangeBuildingLocation(SceneObject* obj);

  // Removes the building from the town. It becomes available again among the cards of the town editor.
  void RemoveBuilding();
  void RemoveBuilding(BuildingRenderBehavior* a_buildingRenderBehavior);
  void RemoveBuilding(BuildingRenderBehavior* a_buildingRenderBehavior, bool a_sendDemolishAction);

  // Ends the move of the selected building, because another one is moved next. Places it if possible; otherwise it
  // returns to its previous tile.
  void HandleBuildingSwap();
  // Returns the building to its previous tile. Removes it if it was never placed.
  void ReplaceBuilding();
  void ReplaceBuilding(SceneObject* a_object);

  // Returns an empty group if the template cannot create a building.
  BuildingGroup CreateAllBuildingDataAndInstances(BuildingTemplate* a_buildingTemplate);
  // Places the group in front of the camera, or near a_startPosition. Returns false and places nothing if it does not
  // fit.
  bool TryPositionBuildingGroup(const BuildingGroup& a_buildingGroup, bool a_selectMainBuilding,
                                bool a_moveCameraToBuilding);
  bool TryPositionBuildingGroup(const BuildingGroup& a_buildingGroup, Vector3 a_startPosition,
                                bool a_selectMainBuilding, bool a_moveCameraToBuilding);

 private:
  struct Move;
  static void Place(Move& a_move);
};

}  // namespace qorv
