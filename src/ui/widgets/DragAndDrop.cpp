/*
 * A drag either goes to a list that can scroll that way or lifts the card into a temporary hand
 * under the screen, while a placeholder keeps its room in the layout. Each move shifts the hand
 * and looks for a drop handler below the finger. Settle ends it by putting the card back where the
 * placeholder is by then: at once for a drop, after a short glide otherwise. m_isHeld covers only
 * the time in the hand, but m_place stays set during the glide too and so blocks a new drag.
 */
#include "ui/widgets/DragAndDrop.h"

#include <algorithm>
#include <cmath>

#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/Visual.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIPrefab.h"

namespace qorv {

namespace {

constexpr double c_restTime = 0.3;    // of a finger that means the card and not the list
constexpr float c_inHand = 1.06f;     // so much larger it is
constexpr double c_glideTime = 0.15;  // on its way home

// The nearest UIPrefab above wins, then the canvas root. With neither the result is null, and Take
// leaves the card alone.
SceneObject* ScreenOf(const SceneObject& a_object) {
  if (UIPrefab* screen = a_object.GetInParents<UIPrefab>()) return &screen->Owner();
  const Canvas* canvas = a_object.Rect() ? a_object.Rect()->GetCanvas() : nullptr;
  return canvas ? &canvas->Root().Owner() : nullptr;
}

}  // namespace

QORV_DESCRIBE(Draggable) {
  QORV_FIELDS(onTaken, onHome);
}

Draggable::Draggable() = default;
Draggable::~Draggable() = default;

void Draggable::OnDragReady(PointerData&) {
  // A second finger must not restart the time of the one that holds the card.
  if (!m_isHeld) m_pressedAt = Clock::Real();
}

void Draggable::OnDragBegin(PointerData& a_data) {
  if (m_place) {  // by another finger, or on its way home
    a_data.dragTarget = nullptr;
    return;
  }
  // Time between the press and the first movement. Pressed at 10.0, now 10.45 and moving for 0.05
  // gives 0.4, so the card is taken even in a list.
  const bool hasRested = Clock::Real() - a_data.movingFor - m_pressedAt >= c_restTime;
  ScrollView* list = hasRested ? nullptr : ListThatScrolls(a_data.at - a_data.pressedAt);
  if (list) {
    a_data.dragTarget = &list->Owner();
    return list->OnDragBegin(a_data);
  }
  Take(a_data);
}

// Takes the nearest running list that scrolls along the main direction and has more than one unit
// of content hidden. A drag of (30, 10) is sideways, so it passes over a vertical list and may
// reach a horizontal one further out. A tie counts as vertical.
ScrollView* Draggable::ListThatScrolls(Vector2 a_way) const {
  const bool isSideways = std::abs(a_way.x) > std::abs(a_way.y);
  for (const SceneObject* object = &Owner(); object; object = object->Parent()) {
    ScrollView* list = object->Get<ScrollView>();
    if (!list || !list->Running() || !list->Content() || !(isSideways ? list->horizontal : list->vertical)) continue;
    const Vector2 hidden = list->Content()->Size() - list->View().Size();
    if ((isSideways ? hidden.x : hidden.y) > 1) return list;
  }
  return nullptr;
}

void Draggable::Take(const PointerData& a_data) {
  ScreenRect* rect = Owner().Rect();
  SceneObject* home = Owner().Parent();
  SceneObject* screen = ScreenOf(Owner());
  // Nothing has changed yet and m_isHeld is still false, so the later events of this drag are
  // ignored.
  if (!rect || !home || !screen) return;
  m_isHeld = true;
  m_finger = a_data.finger;
  m_anchorMin = rect->AnchorMin();
  m_anchorMax = rect->AnchorMax();
  m_at = rect->At();
  m_sizeDelta = rect->SizeDelta();
  const Vector2 size = rect->Size();
  const Vector3 scale = home->WorldScale();
  const Vector3 middle = Owner().PointToWorld(Vector3(rect->Area().Center()));

  m_place = SceneObject::New("PlaceOf" + Owner().Name(), home);
  ScreenRect& place = m_place->MakeRect();
  place.SetPivot(rect->Pivot());
  place.SetAnchors(m_anchorMin, m_anchorMax);
  place.SetAt(m_at);
  place.SetSizeDelta(m_sizeDelta);
  auto* hint = m_place->Add<SizeHint>();
  hint->SetPreferredWidth(size.x);
  hint->SetPreferredHeight(size.y);
  if (const SizeHint* own = Get<SizeHint>()) {
    hint->SetFlexibleWidth(own->FlexibleWidth());
    hint->SetFlexibleHeight(own->FlexibleHeight());
    hint->SetIgnoresLayout(own->IgnoresLayout());
  }
  // Settle reads the order back from the placeholder, so the card follows if its siblings change
  // meanwhile.
  m_place->SetOrder(Owner().Order());

  m_hand = SceneObject::New("Hand", screen);
  m_hand->MakeRect();
  m_hand->Add<SizeHint>()->SetIgnoresLayout(true);
  m_hand->Add<FadeGroup>()->SetBlocksHits(false);  // what lies below it is asked for
  const Vector3 screenScale = screen->WorldScale();
  // The hand hangs under the screen, not under the old parent, so the ratio of their scales keeps
  // the card's apparent size. 0.5 at home and 0.25 on the screen give 2, times 1.06 is 2.12.
  m_hand->SetLocalScale(Vector3(scale.x / screenScale.x, scale.y / screenScale.y, 1) * c_inHand);
  m_hand->SetPosition(middle);
  Owner().SetParent(m_hand.Get(), Keep::Local);
  // With both anchors in one point the size delta is the full size. The offset then centres the
  // card on the hand whatever its pivot: pivot (0, 0) and size 100 by 40 give (-50, -20).
  rect->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  rect->SetSizeDelta(size);
  rect->SetAt(Scale(rect->Pivot() - Vector2(0.5f, 0.5f), size));

  // With no grip MoveTo puts the hand exactly at the press point, and the distance back to where
  // it started is the grip. Start (200, 100) and press (180, 90) give (20, 10).
  m_grip = {};
  const Vector2 start = m_hand->LocalPosition().XY();
  MoveTo(a_data.pressedAt);
  m_grip = start - m_hand->LocalPosition().XY();
  Start(WatchPlaceCR());
  onTaken.Raise();
}

void Draggable::MoveTo(Vector2 a_pixel) {
  const SceneObject* screen = m_hand->Parent();
  const Canvas* canvas = m_hand->Rect()->GetCanvas();
  Vector2 at;
  if (!screen->Rect() || !canvas) return;
  if (!Canvas::ScreenToLocal(*screen->Rect(), a_pixel, canvas->Root().GetCamera(), at)) return;
  m_hand->SetLocalPosition(Vector3(at + m_grip));
}

void Draggable::OnDrag(PointerData& a_data) {
  if (!m_isHeld || a_data.finger != m_finger || !m_hand) return;
  MoveTo(a_data.at);
  LookBelow(a_data.at);
}

// Only the topmost hit counts. The search climbs from it through the parents, past handlers that
// refuse, to the first object with one that accepts; among several on that object the last one
// wins.
void Draggable::LookBelow(Vector2 a_pixel) {
  std::vector<Visual*> hits;
  Pointers::HitAll(a_pixel, hits);
  Component* found = nullptr;
  for (SceneObject* object = hits.empty() ? nullptr : &hits[0]->Owner(); object && !found; object = object->Parent()) {
    for (const Ref<Component>& component : object->Components()) {
      auto* handler = component && component->Running() ? dynamic_cast<DropHandler*>(component.Get()) : nullptr;
      if (handler && handler->TakesDrop(*this)) found = component.Get();
    }
  }
  // Handlers hear only of changes, and the old one is told before the new one.
  if (m_below == found) return;
  if (DropHandler* left = Below()) left->OnDragOver(nullptr);
  m_below = found;
  if (DropHandler* entered = Below()) entered->OnDragOver(this);
}

DropHandler* Draggable::Below() const {
  return dynamic_cast<DropHandler*>(m_below.Get());
}

void Draggable::OnDragEnd(PointerData& a_data) {
  if (!m_isHeld || a_data.finger != m_finger) return;
  if (a_data.cancelled) return GoHome();
  // The finger may have moved since the last OnDrag.
  LookBelow(a_data.at);
  // Settle clears m_below, so the target is kept here. The card is already home when OnDrop runs.
  const Ref<Component> target = m_below;
  if (!target) return GoHome();
  Settle(true);
  dynamic_cast<DropHandler&>(*target).OnDrop(*this);
}

void Draggable::GoHome() {
  // Clearing the flag makes a second call do nothing and lets WatchPlaceCR end without settling,
  // which is left to GlideCR.
  if (!std::exchange(m_isHeld, false)) return;
  if (DropHandler* left = Below()) left->OnDragOver(nullptr);
  m_below = nullptr;
  Start(GlideCR());
}

Routine Draggable::GlideCR() {
  const Vector3 from = m_hand->Position();
  const double begin = Clock::Real();
  while (m_place && m_place->Shown() && m_hand && Clock::Real() - begin < c_glideTime) {
    const auto share = static_cast<float>((Clock::Real() - begin) / c_glideTime);
    // Asked anew in each frame, as the placeholder may move. The glide slows towards its end: at
    // half the time it has covered 1 - 0.5 * 0.5 = 0.75 of the way.
    const Vector3 to = m_place->PointToWorld(Vector3(m_place->Rect()->Area().Center()));
    m_hand->SetPosition(Lerp(from, to, 1 - (1 - share) * (1 - share)));
    co_await NextFrame();
  }
  Settle(false);
}

// The list may be closed, or show something else, while the card is in the hand.
Routine Draggable::WatchPlaceCR() {
  while (m_isHeld && m_place && m_place->Shown()) co_await NextFrame();
  if (m_isHeld) Settle(false);
}

void Draggable::OnDisabled() {
  // The hand exists both during the drag and during the glide, so this ends either.
  if (m_hand) Settle(false);
}

void Draggable::Settle(bool a_isDropped) {
  m_isHeld = false;
  if (DropHandler* left = Below()) left->OnDragOver(nullptr);
  m_below = nullptr;
  // Emptied before anything is moved or destroyed, so that an OnDisabled caused by it finds no
  // hand and does not settle twice.
  const Ref<SceneObject> place = std::exchange(m_place, nullptr);
  const Ref<SceneObject> hand = std::exchange(m_hand, nullptr);
  if (!place) {  // its list is gone
    // The card is still a child of the hand and goes with it; onHome is not raised.
    Destroy(hand.Get());
    return;
  }
  const int order = place->Order();
  // Hidden before the card returns, so that the two do not take up room together.
  place->SetActive(false);
  Owner().SetParent(place->Parent(), Keep::Local);
  Owner().SetOrder(order);
  ScreenRect& rect = *Owner().Rect();
  rect.SetAnchors(m_anchorMin, m_anchorMax);
  rect.SetSizeDelta(m_sizeDelta);
  rect.SetAt(m_at);
  Destroy(place.Get());
  Destroy(hand.Get());
  onHome.Raise(a_isDropped);
}

}  // namespace qorv
