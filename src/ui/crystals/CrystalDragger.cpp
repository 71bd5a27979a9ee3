/*
 * Lets the player drag a crystal onto a unit to equip it, or onto a removal area to take it off.
 * OnDragBegin decides by the angle of the drag whether to pick up the crystal or to hand the drag
 * to the surrounding list. A picked-up crystal moves under the overlay, and the visuals below the
 * pointer decide what a move or a drop does. FinishMove puts it back where OnEnabled found it,
 * after a drop without a target or once a request is answered. CrystalUnequipDragger shares this
 * path but has its own angle test, drop target and end event.
 */
#include "ui/crystals/CrystalDragger.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/crystals/CrystalEntry.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalManager.h"
#include "ui/crystals/UnitAndEquippedCrystalsEntry.h"

namespace qorv {

QORV_DESCRIBE(CrystalDragger) {
  QORV_FIELDS(m_draggedCrystalTransform, m_scaleTarget);
}
QORV_DESCRIBE(CrystalUnequipDragger) {}

// These are static, so listeners hear the drags of all instances and tell them apart by the
// crystal.
Event<CrystalInstance*> CrystalDragger::OnStartCrystalDrag;
Event<CrystalInstance*, bool> CrystalDragger::OnEndCrystalDrag;
Event<CrystalInstance*, bool> CrystalUnequipDragger::OnEndUnequipCrystalDrag;

CrystalDragger::CrystalDragger() = default;
CrystalDragger::~CrystalDragger() = default;

void CrystalDragger::Init(CrystalEntry* a_crystalUI, SceneObject* a_transform) {
  m_crystalEntry = a_crystalUI;
  SetOverlayTransform(a_transform);
}
CrystalInstance* CrystalDragger::Crystal() const {
  return m_crystalEntry ? m_crystalEntry->Data() : nullptr;
}

void CrystalDragger::OnEnabled() {
  SceneObject* parent = m_draggedCrystalTransform ? m_draggedCrystalTransform->Parent() : nullptr;
  if (!parent || parent == m_overlayTransform.Get()) return;  // disabled and enabled again during a request
  // FinishMove returns the crystal to this parent and order. Recording the overlay here would
  // leave the crystal there.
  m_originalParent = parent;
  m_originalOrder = m_draggedCrystalTransform->Order();
}
void CrystalDragger::OnDisabled() {
  // Ends a drag that is cut short. While a request runs, m_dragging is already false, so the
  // answer puts the crystal back instead.
  if (std::exchange(m_dragging, false)) FinishMove();
}

// --- Drag events ---

void CrystalDragger::OnDragBegin(PointerData& a_data) {
  const CrystalInventoryUI* screen = CrystalInventoryUI::Instance();
  if (screen && screen->InventoryDraggingCrystal()) {
    a_data.dragTarget = nullptr;  // only one crystal can be dragged at a time
    return;
  }
  // Points from the pointer back to where it was pressed. Pressed at (100, 100) and now at (100,
  // 80), it is (0, 20), an angle of 90; a move toward larger y gives -90.
  const Vector2 back = a_data.pressedAt - a_data.at;
  const float angle = std::atan2(back.y, back.x) * 180 / std::numbers::pi_v<float>;
  // Crystal() is tested first, because IsPickUpAngle uses m_crystalEntry without a check.
  if (Crystal() && m_overlayTransform && m_draggedCrystalTransform && IsPickUpAngle(angle)) {
    PickUp(a_data);
  } else {
    ForwardDragToList(a_data);
  }
}

// The list becomes the target of the later events, but this first one has already arrived here, so
// the list's OnDragBegin is called directly.
void CrystalDragger::ForwardDragToList(PointerData& a_data) const {
  ScrollView* list = Owner().GetInParents<ScrollView>();
  a_data.dragTarget = list ? &list->Owner() : nullptr;
  if (list) list->OnDragBegin(a_data);
}

void CrystalDragger::PickUp(const PointerData& a_data) {
  m_dragging = true;
  if (MainUICanvas* canvas = MainUICanvas::Instance()) canvas->UpdateScreenRatios();
  UIUtils::SetParentWorldPositionStays(m_draggedCrystalTransform, m_overlayTransform);
  m_draggedCrystalTransform->SetLocalRotation({});
  m_draggedCrystalTransform->SetLocalScale({m_scaleTarget, m_scaleTarget, 1});
  // Catches up with the distance covered before the pick-up, except for the latest step, since
  // OnDrag applies such steps itself. Pressed at y 100 and now at y 70 with a last step of -10,
  // the crystal moves by -20 here.
  MoveBy(a_data.at - a_data.pressedAt - a_data.moved);
  OnStartCrystalDrag.Raise(Crystal());
}

void CrystalDragger::MoveBy(Vector2 a_pixels) {
  ScreenRect* rect = m_draggedCrystalTransform->Rect();
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!rect || !canvas) return;
  canvas->MoveByPixels(*rect, a_pixels);
  const Vector3 place = m_draggedCrystalTransform->LocalPosition();
  m_draggedCrystalTransform->SetLocalPosition({place.x, place.y, 0});
}

void CrystalDragger::OnDrag(PointerData& a_data) {
  if (!m_dragging) return;
  MoveBy(a_data.moved);
  Pointers::HitAll(a_data.at, m_raycastResults);
  MovedOver(m_raycastResults);
}

void CrystalDragger::OnDragEnd(PointerData& a_data) {
  if (!std::exchange(m_dragging, false)) return;
  m_draggedCrystalTransform->SetLocalScale(Vector3::One);
  m_raycastResults.clear();
  // A cancelled drag leaves the list empty, so Drop finds no target and sends the crystal back.
  if (!a_data.cancelled) Pointers::HitAll(a_data.at, m_raycastResults);
  Drop(m_raycastResults);
}

const Visual* CrystalDragger::FindTagged(const Hits& a_below, const char* a_tag) {
  const auto found = std::ranges::find_if(a_below, [&](const Visual* a) { return a->Owner().Tag() == a_tag; });
  return found == a_below.end() ? nullptr : *found;
}

// --- Dropping onto a unit ---

float CrystalDragger::MinAngle() {
  return GameSettings::Game().m_crystalMinDragYAngle;
}
bool CrystalDragger::IsPickUpAngle(float a_angle) const {
  const float edge = MinAngle();
  return !m_crystalEntry->IsSellMode() && a_angle > MIN_VERT_ANGLE + edge && a_angle < MAX_VERT_ANGLE - edge;
}

// Tells a bar once when the crystal arrives over it; later moves skip the current bar, which is
// cleared when no visual with EQUIP_TAG is left below.
void CrystalDragger::MovedOver(const Hits& a_below) {
  for (const Visual* visual : a_below) {
    auto* bar = visual->Owner().Tag() == EQUIP_TAG ? visual->Get<UnitAndEquippedCrystalsEntry>() : nullptr;
    if (!bar || bar == m_currentEntry.Get()) continue;
    m_currentEntry = bar;
    bar->DraggedCrystalOverUnit();
  }
  if (m_currentEntry && !FindTagged(a_below, EQUIP_TAG)) {
    m_currentEntry->ClearDragSelected();
    m_currentEntry = nullptr;
  }
}

void CrystalDragger::Drop(const Hits& a_below) {
  m_currentEntry = nullptr;
  for (const Visual* visual : a_below) {
    const auto* bar = visual->Owner().Tag() == EQUIP_TAG ? visual->Get<UnitAndEquippedCrystalsEntry>() : nullptr;
    if (bar && bar->Citizen()) return RequestEquip(*bar);
  }
  FinishMove();
}

void CrystalDragger::RequestEquip(const UnitAndEquippedCrystalsEntry& a_bar) {
  const Enums::FACTION faction = Crystal()->AttributeData->Faction;
  const UnitTemplate* unit = a_bar.Citizen()->Template();
  // Generic crystals pass for units of each faction, and a unit without a template skips the test.
  if (faction != Enums::FACTION::GENERIC && unit && faction != unit->Faction) {
    const auto arguments = New<MadlibBlock>();
    LocalizationText* name = GameSettings::Tokens().GetTextForFaction(faction);
    arguments->AddArg("FACTION", name ? name->Text() : "");
    HUDFloatyTxt::EmitFloatyTextFromObject(New<LocalizationText>("CrystalInventory", "FactionMismatch"), &Owner(), {},
                                           2, HUDFloatyTxt::MsgType::GENERIC_LIMITER, arguments);
    return FinishMove();
  }
  // The answer may come after this object is gone, so the callbacks check a Ref. Until then the
  // crystal stays under the overlay.
  const Ref<CrystalDragger> self = this;
  CrystalManager::Get().RequestEquipCrystal(
      Crystal(), a_bar.Citizen()->CrystalSlotData.Get(),
      [self](bool a_success) {
        if (self) self->OnCrystalEquipped(a_success);
      },
      [self] {
        if (self) self->FinishMove();
      });
}

// --- End of a drag ---

void CrystalDragger::OnCrystalEquipped(bool a_success) {
  if (m_draggedCrystalTransform->Rect()) m_draggedCrystalTransform->Rect()->SetAt({});
  FinishDrag(a_success);
  FinishMove();
}

void CrystalDragger::FinishMove() {
  if (m_draggedCrystalTransform && m_originalParent) {
    m_draggedCrystalTransform->SetParent(m_originalParent.Get(), Keep::Local);
    // Set after the parent, since the order counts among the children of that parent.
    m_draggedCrystalTransform->SetOrder(m_originalOrder);
    m_draggedCrystalTransform->SetLocalPosition({});
    m_draggedCrystalTransform->SetLocalScale(Vector3::One);
  }
  FinishDrag(false);
}

void CrystalDragger::FinishDrag(bool a_success) {
  OnEndCrystalDrag.Raise(Crystal(), a_success);
}

// --- CrystalUnequipDragger ---

bool CrystalUnequipDragger::IsPickUpAngle(float a_angle) const {
  // A move toward smaller x gives an angle of 0 and one toward larger x gives 180, so only drags
  // close to the direction of smaller x go to the list. Sell mode plays no part here.
  return std::abs(a_angle) > ALLOWED_VERT_ANGLE;
}
void CrystalUnequipDragger::MovedOver(const Hits& a_below) {
  m_crystalEntry->ShowRemoveCost(FindTagged(a_below, UNEQUIP_TAG));
}
void CrystalUnequipDragger::Drop(const Hits& a_below) {
  // Hidden first, so the cost disappears whether or not the drop hits the removal area.
  m_crystalEntry->ShowRemoveCost(false);
  if (!FindTagged(a_below, UNEQUIP_TAG)) return FinishMove();
  m_crystalEntry->RequestRemove([self = Ref<CrystalUnequipDragger>(this)](bool a_success) {
    if (self) self->OnCrystalEquipped(a_success);
  });
}
void CrystalUnequipDragger::FinishDrag(bool a_success) {
  OnEndUnequipCrystalDrag.Raise(Crystal(), a_success);
}

}  // namespace qorv
