#include "ui/town/TownEditDraggableEntry.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "engine/screen/Picture.h"
#include "engine/view/Camera.h"
#include "engine/view/Rays.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/BuildingInstance.h"
#include "simulation/town/GridData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/SpriteDisplayData.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(TownEditDraggableEntry) {
  type.Add("m_portrait", &Self::m_portrait);
  type.Add("m_bg", &Self::m_bg);
}

TownEditDraggableEntry::TownEditDraggableEntry() = default;
TownEditDraggableEntry::~TownEditDraggableEntry() = default;

void TownEditDraggableEntry::Init(TownEditEntry* a_parentCard, TownEditHUDUI* a_townEditHUD) {
  m_parentCard = a_parentCard;
  m_townEditHUD = a_townEditHUD;
  SpriteDisplayData::UpdateImage(m_portrait, a_parentCard->CardTemplate()->GetInspectionIcon());
  Owner().SetPosition(a_parentCard->Owner().Position());
  InputManager::Instance()->SetExternalDraggedObject(&Owner());  // the view stays where it is
}

void TownEditDraggableEntry::OnDrag(PointerData& a_data) {
  const Camera* eye = QorvSimCamera::MainCamera();
  const RayHit hit = eye ? Rays::First(eye->PixelRay(a_data.at), ~0u) : RayHit();
  if (!hit || !m_parentCard) return;
  const Vector2 moved = MainUICanvas::Instance()->CorrectedScreen2DPoint(a_data.moved, false);
  Owner().SetLocalPosition(Owner().LocalPosition() + Vector3(moved.x, moved.y, 0));

  const Vector3 ground = InputManager::MousePositionToGroundPosition(a_data.at);
  if (!m_draggedBldg && m_bldgInstances.empty()) {
    const GridData& grid = *QorvSimClient::Game()->PlayerTown->Data->Grid;
    const IntVector2 tile = GridData::WorldToGridCoordinates({hit.point.x, hit.point.y, hit.point.z});
    if (grid.WithinGridBounds(tile)) CreateBuilding();
  }
  if (m_draggedBldg) m_draggedBldg->MoveBuilding(ground);
}

void TownEditDraggableEntry::CreateBuilding() {
  PlacementManager& placement = *PlacementManager::Instance();
  m_bldgInstances = placement.CreateAllBuildingDataAndInstances(m_parentCard->CardTemplate());
  if (m_bldgInstances.empty()) return;
  InputManager::Instance()->SetExternalDraggedObject(nullptr);  // from here on it follows at the edges
  UIUtils::SetEnabled(m_bg, false);
  UIUtils::SetActive(m_portrait, false);
  if (placement.TryPositionBuildingGroup(m_bldgInstances, true, false)) {
    m_draggedBldg = BuildingRenderBehavior::Of(*m_bldgInstances.front());
  }
  m_parentCard->UpdateBldgCounts(m_parentCard->CardTemplate(), m_parentCard->AppearanceID(), 0);
  m_townEditHUD->UpdateFillBars(true);
}

void TownEditDraggableEntry::OnDragEnd(PointerData& /*a_data*/) {
  InputManager::Instance()->SetExternalDraggedObject(nullptr);
  if (m_parentCard && m_townEditHUD) {
    if (!m_draggedBldg) {
      QorvUICentralizer::Instance()->CloseAndCreateBuilding(m_parentCard->CardTemplate(), m_parentCard->AppearanceID(),
                                                            std::nullopt);
    }
    m_townEditHUD->RefreshAllCards();
  }
  Destroy(&Owner());
}

}  // namespace qorv
