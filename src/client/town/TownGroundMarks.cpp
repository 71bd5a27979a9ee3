// The part of TownClientManager for console commands that show where units can walk and where buildings stand on the
// grid.
#include "client/camera/QorvSimCamera.h"
#include "client/town/TownClientManager.h"
#include "engine/debug/DebugPanel.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/navigation/NodeGraphUtils.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

// Green nodes are open to all units.
static void MarkNodes(const QuadNode& a_node) {
  if (!a_node.IsLeaf) {
    for (const QuadNode* child : {a_node.UpRt, a_node.UpLf, a_node.LoLf, a_node.LoRt}) MarkNodes(*child);
    return;
  }
  const bool isOpen = HasAny(a_node.LeafNodeFlags(), LeafFlags::DefaultOpen);
  NodeGraphUtils::DrawPoint(static_cast<FixedVector2>(a_node.Position()).ToVector(),
                            isOpen ? Color(0, 1, 0) : Color(1, 0, 0));
}
void TownClientManager::MarkPathNodes() const {
  const TownInstance* town = Current::Town();
  if (town) MarkNodes(*town->Data->Grid->NavTree()->Root);
}

void TownClientManager::OnDebugPanel() {
  const TownInstance* town = DisplayGridCoordinates ? Current::Town() : nullptr;
  const Camera* camera = QorvSimCamera::MainCamera();
  if (!town || !camera) return;
  for (const Ref<BuildingTileOccupant>& tile : town->Data->Grid->GetBuildings(false)) {
    const BuildingInstance* building = tile->BuildingInstance();
    const Vector3 pixel = building ? camera->WorldToPixel(building->Position().ToVector()) : Vector3();
    if (pixel.z <= 0) continue;  // behind the camera
    DebugPanel::Text({pixel.x, static_cast<float>(Display::Facts().height) - pixel.y, 100, 20},
                     tile->GridPos.ToString());
  }
}

}  // namespace qorv
