#include "ui/town/TownEditDraggableEntry.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "engine/screen/Picture.h"
#include "engine/view/Camera.h"
#include "engine/view/Rays.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

static constexpr float c_push = 0.1f;  // speed of the camera while the finger is at the edge of the display

QORV_DESCRIBE(TownEditDraggableEntry) {
  QORV_FIELDS(m_portrait, m_bg);
}

TownEditDraggableEntry::TownEditDraggableEntry() = default;
TownEditDraggableEntry::~TownEditDraggableEntry() = default;

void TownEditDraggableEntry::Init(TownEditEntry* a_parentCard, TownEditHUDUI* a_townEditHUD) {
  m_parentCard = a_parentCard;
  m_townEditHUD = a_townEditHUD;
  SpriteDisplayData::UpdateImage(m_portrait, a_parentCard->CardTemplate()->GetInspectionIcon());
  Owner().SetPosition(a_parentCard->Owner().Position());
  InputManager::Get().SetExternalDraggedObject(&Owner());  // prevents the drag from moving the camera
}

void TownEditDraggableEntry::OnDrag(PointerData& a_data) {
  const Camera* eye = QorvSimCamera::MainCamera();
  const RayHit hit = eye ? Rays::First(eye->PixelRay(a_data.at), ~0u) : RayHit();
  if (!hit || !m_parentCard) return;
  const Vector2 moved = MainUICanvas::Instance()->CorrectedScreen2DPoint(a_data.moved, false);
  Owner().SetLocalPosition(Owner().LocalPosition() + Vector3(moved.x, moved.y, 0));

  m_finger = a_data.at;
  if (CarriedBuilding()) return Carry();
  if (!m_bldgInstances.empty() || IsOverEditor(a_data.at)) return;
  const GridData& grid = *Current::PlayerTown()->Data->Grid;
  const IntVector2 tile = GridData::WorldToGridCoordinates({hit.point.x, hit.point.y, hit.point.z});
  if (grid.WithinGridBounds(tile)) CreateBuilding();
}

// Returns null if there is no building yet, or if it was placed or removed during the drag, for example by another
// finger.
BuildingRenderBehavior* TownEditDraggableEntry::CarriedBuilding() const {
  return m_draggedBldg && m_draggedBldg->IsBeingMoved() ? m_draggedBldg.Get() : nullptr;
}

void TownEditDraggableEntry::Carry() {
  m_draggedBldg->MoveBuilding(InputManager::MousePositionToGroundPosition(m_finger));
  InputManager::Get().WaitForRelease();  // the end of the drag must not count as a tap on the town
}
// Moves the camera while the finger is at the edge of the display.
void TownEditDraggableEntry::OnFrame() {
  if (!CarriedBuilding()) return;
  const Vector3 ground = InputManager::MousePositionToGroundPosition(m_finger);
  if (InputManager::Get().PushCamera(m_finger, ground, c_push)) Carry();
}

// Checks the widgets at the pixel, because the town continues behind the editor's cards.
bool TownEditDraggableEntry::IsOverEditor(Vector2 a_pixel) const {
  std::vector<Visual*> hits;
  Pointers::HitAll(a_pixel, hits);
  return std::ranges::any_of(hits,
                             [this](const Visual* a_hit) { return a_hit->Owner().IsInside(&m_townEditHUD->Owner()); });
}

void TownEditDraggableEntry::CreateBuilding() {
  PlacementManager& placement = PlacementManager::Get();
  m_bldgInstances = placement.CreateAllBuildingDataAndInstances(m_parentCard->CardTemplate());
  if (m_bldgInstances.empty()) return;
  UIUtils::SetEnabled(m_bg, false);
  UIUtils::SetActive(m_portrait, false);
  if (placement.TryPositionBuildingGroup(m_bldgInstances, true, false)) {
    m_isCreated = true;
    m_draggedBldg = BuildingRenderBehavior::Of(*m_bldgInstances.front());
  }
  if (m_draggedBldg) Carry();
  m_parentCard->UpdateBldgCounts(m_parentCard->CardTemplate(), m_parentCard->AppearanceID(), 0);
  m_townEditHUD->UpdateFillBars(true);
}

void TownEditDraggableEntry::OnDragEnd(PointerData& a_data) {
  InputManager& input = InputManager::Get();
  input.SetExternalDraggedObject(nullptr);
  input.ResetDragging();
  if (m_parentCard && m_townEditHUD) {
    if (BuildingRenderBehavior* building = CarriedBuilding()) {
      building->SnapBuilding();
    } else if (!m_isCreated && !a_data.cancelled) {
      PlaceAsByTap();
    }
    m_townEditHUD->RefreshAllCards();
  }
  Destroy(&Owner());
}
void TownEditDraggableEntry::PlaceAsByTap() {
  if (BuildingPanels* panels = Screens::Buildings()) {
    panels->CloseAndCreateBuilding(m_parentCard->CardTemplate(), m_parentCard->AppearanceID(), std::nullopt);
  }
}
// Breaks the reference cycle with the card.
void TownEditDraggableEntry::OnDestroyed() {
  m_parentCard = nullptr;
  m_townEditHUD = nullptr;
}

}  // namespace qorv
