#include "ui/army/ArsenalTokenDragger.h"

#include <algorithm>
#include <cmath>

#include "client/sound/SoundGroup.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(ArsenalTokenDragger) {
  QORV_FIELDS(m_canDragAnyDirection, m_viewRectTransform, m_moveTime, m_scaleTime, m_scaleTarget, m_beginDragSound,
              m_endDragSound);
}

static constexpr const char* c_libraryCard = "AvailableUnitTemplate";  // tag of library cards

ArsenalTokenDragger::ArsenalTokenDragger() = default;
ArsenalTokenDragger::~ArsenalTokenDragger() = default;

ArsenalTokenEntry* ArsenalTokenDragger::GetArsenalTokenEntry() const {
  return Get<ArsenalTokenEntry>();
}

void ArsenalTokenDragger::OnEnabled() {
  m_originalParent = m_viewRectTransform ? m_viewRectTransform->Parent() : nullptr;
}

// OnDragEnd is not called if the card is disabled during a drag, for example because the library is closed or reloaded.
void ArsenalTokenDragger::OnDisabled() {
  m_glide.Finish();
  if (m_isDragging) EndDrag();
}

// --- Picking up ---

void ArsenalTokenDragger::OnDragBegin(PointerData& a_data) {
  if (!m_arsenalUI) m_arsenalUI = Owner().GetInParents<ArsenalUI>();
  if (CanPickUp(a_data)) return PickUp();
  ScrollView* list = Owner().GetInParents<ScrollView>();
  a_data.dragTarget = list ? &list->Owner() : nullptr;
  if (list) list->OnDragBegin(a_data);
}

bool ArsenalTokenDragger::CanPickUp(const PointerData& a_data) const {
  if (!m_overlayTransform || !m_viewRectTransform || !m_originalParent || s_draggingUnit) return false;
  const ArsenalSelectedUnitEntry* seat = Get<ArsenalSelectedUnitEntry>();
  if (seat && !seat->GetCitizen()) return false;
  if (m_canDragAnyDirection) return true;
  const ArsenalTokenEntry* card = GetArsenalTokenEntry();
  if (card && card->RequestTokenState()) return false;
  const GameDataContainer* game = GameDataContainer::Instance();
  const float least = game ? game->m_unitMinDragXAngle : 0;
  const Vector2 back = a_data.pressedAt - a_data.at;
  const float angle = std::atan2(back.y, back.x) * 57.29578f;
  return least < angle && angle < 180 - least;
}

void ArsenalTokenDragger::PickUp() {
  m_isDragging = true;
  s_draggingUnit = true;
  if (m_beginDragSound) m_beginDragSound->Play();
  if (MainUICanvas* canvas = MainUICanvas::Instance()) canvas->UpdateScreenRatios();
  m_glide.Finish();
  if (ArsenalTokenEntry* card = GetArsenalTokenEntry()) card->FinishSwapMove();
  m_viewRectTransform->SetParent(m_overlayTransform.Get(), Keep::World);
  UIUtils::SetInteractive(TapButton(), false);
  if (m_arsenalUI) {
    m_arsenalUI->SetClickBlockerActive(true);
    m_arsenalUI->DraggingUnit(true);
  }
  Start(GrowCR());
}

Routine ArsenalTokenDragger::GrowCR() {
  for (float time = 0; m_isDragging; time += Clock::Step()) {
    const float scale = 1 + (m_scaleTarget - 1) * std::min(1.0f, m_scaleTime > 0 ? time / m_scaleTime : 1);
    m_viewRectTransform->SetLocalScale({scale, scale, 1});
    if (time >= m_scaleTime) break;
    co_await NextFrame();
  }
}

// --- Moving ---

static ArsenalSelectedUnitEntry* SeatOf(const Visual& a_hit) {
  ArsenalSelectedUnitEntry* seat = a_hit.Owner().GetInParents<ArsenalSelectedUnitEntry>();
  return seat && seat->Running() ? seat : nullptr;
}

void ArsenalTokenDragger::OnDrag(PointerData& a_data) {
  if (!m_isDragging) return;
  ScreenRect* view = m_viewRectTransform->Rect();
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (view && canvas) canvas->MoveByPixels(*view, a_data.moved);
  if (m_arsenalUI) m_arsenalUI->ShowHighlights(false);
  std::vector<Visual*> hits;
  Pointers::HitAll(a_data.at, hits);
  for (const Visual* hit : hits) {
    ArsenalSelectedUnitEntry* seat = SeatOf(*hit);
    if (!seat) continue;
    if (&seat->Owner() != &Owner()) seat->ShowHighlight(true);
    return;
  }
}

// --- Dropping ---

void ArsenalTokenDragger::OnDragEnd(PointerData& a_data) {
  if (!m_isDragging) return;
  const bool isTap = a_data.mayBeTap && !a_data.cancelled;
  if (!isTap && !a_data.cancelled) Drop(a_data.at);
  EndDrag();
  if (m_endDragSound) m_endDragSound->Play();
  if (isTap) Pointers::CountAsTap(a_data);
}

void ArsenalTokenDragger::Drop(Vector2 a_pixel) {
  if (!m_arsenalUI) return;
  ArsenalTokenEntry* card = GetArsenalTokenEntry();
  ArsenalSelectedUnitEntry* from = Get<ArsenalSelectedUnitEntry>();
  std::vector<Visual*> hits;
  Pointers::HitAll(a_pixel, hits);
  for (const Visual* hit : hits) {
    if (ArsenalSelectedUnitEntry* seat = SeatOf(*hit)) {
      if (card) DropFromLibrary(*card, *seat);
      if (from && from != seat && m_arsenalUI->Swap(from, seat)) GlideBack();
      return;
    }
    if (!from || hit->Owner().Tag() != c_libraryCard) continue;
    ArsenalTokenEntry* target = hit->Owner().GetInParents<ArsenalTokenEntry>();
    if (!target) continue;
    if (!target->IsCitizenFound()) return;
    m_arsenalUI->Swap(target, from);
    GlideBack();
    return;
  }
}

// The unit or tower that was in the slot glides back to its card in the library.
void ArsenalTokenDragger::DropFromLibrary(ArsenalTokenEntry& a_card, ArsenalSelectedUnitEntry& a_seat) {
  const Ref<CitizenData> unit = a_seat.GetCitizen();
  const Ref<DefenseTowerUnitData> tower = a_seat.GetTower();
  const Ref<SceneObject> overlay = m_overlayTransform;
  if (!m_arsenalUI->Swap(&a_card, &a_seat) || !(unit || tower)) return;
  ArsenalTokenEntry* displaced =
      unit ? m_arsenalUI->GetArsenalTokenEntry(unit->Template()) : m_arsenalUI->GetArsenalTokenEntry(tower.Get());
  if (displaced) {
    displaced->SwapSmoothMove(displaced->Container().Get(), m_moveTime, overlay.Get(), a_seat.Owner().Position());
  }
}

void ArsenalTokenDragger::GlideBack() {
  if (Running()) m_glide.Begin(*this, *m_viewRectTransform, *m_originalParent, m_moveTime);
}

void ArsenalTokenDragger::EndDrag() {
  m_isDragging = false;
  s_draggingUnit = false;
  if (!m_glide.Running()) TokenGlide::AttachCentered(*m_viewRectTransform, *m_originalParent);
  m_viewRectTransform->SetLocalScale(Vector3::One);
  if (m_arsenalUI) {
    m_arsenalUI->SetClickBlockerActive(false);
    m_arsenalUI->DraggingUnit(false);
    m_arsenalUI->ShowHighlights(false);
  }
  const bool isSeat = Get<ArsenalSelectedUnitEntry>() != nullptr;
  if (isSeat || !m_blockButtonReactivate) UIUtils::SetInteractive(TapButton(), true);
}

Button* ArsenalTokenDragger::TapButton() const {
  if (const ArsenalSelectedUnitEntry* seat = Get<ArsenalSelectedUnitEntry>()) return seat->SlotButton().Get();
  return m_originalParent ? m_originalParent->Get<Button>() : nullptr;
}

}  // namespace qorv
