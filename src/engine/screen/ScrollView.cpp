#include "engine/screen/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/Layout.h"
#include "engine/screen/Slider.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

std::vector<ScrollView*> s_views;  // enabled and shown scroll views

constexpr float c_slowing = 0.135f;   // factor for the speed after one second
constexpr float c_speedTime = 0.1f;   // seconds over which the speed of a finger is averaged
constexpr float c_springTime = 0.1f;  // time constant in seconds for the return of overstretched content
constexpr float c_slowest = 1;        // canvas units per second; slower content stops
constexpr float c_unseen = 0.005f;    // tolerance in canvas units
constexpr uint64_t c_settling = 3;    // frames until lists and windows have adjusted to another size of the display

// Returns how far content is moved beyond its end if a finger drags it there by a_over.
float Stretch(float a_over, float a_size) {
  if (!(a_size > 0)) return 0;
  return (1 - 1 / (std::abs(a_over) * 0.55f / a_size + 1)) * a_size * (a_over < 0 ? -1.0f : 1.0f);
}

}  // namespace

QORV_DESCRIBE_ENUM(ScrollMovement) {
  type.Namespace("Engine");
  QORV_MEMBERS(ScrollMovement, Free, Springy, Clamped);
}

QORV_DESCRIBE(ScrollView) {
  type.Namespace("Engine");
  type.Add("content", &Self::m_content);
  type.Add("view", &Self::m_view);
  type.Add("verticalBar", &Self::m_verticalBar);
  QORV_FIELDS(horizontal, vertical, movement, onMoved);
}

void ScrollView::SetContent(Ref<ScreenRect> a_content) {
  m_content = std::move(a_content);
}

void ScrollView::SetBar(Ref<ScrollBar> a_bar) {
  DisconnectBar();
  m_verticalBar = std::move(a_bar);
  if (Running()) ConnectBar();
}

void ScrollView::ConnectBar() {
  if (m_verticalBar) m_verticalBar->onChanged.Add(this, &ScrollView::SetPositionY);
  UpdateBar();
}

void ScrollView::DisconnectBar() {
  if (m_verticalBar) m_verticalBar->onChanged.Remove(this, &ScrollView::SetPositionY);
}

void ScrollView::OnEnabled() {
  ScreenPart::OnEnabled();
  s_views.push_back(this);
  m_isNew = true;
  ConnectBar();
}

void ScrollView::OnDisabled() {
  ScreenPart::OnDisabled();
  std::erase(s_views, this);
  DisconnectBar();
  m_finger = c_noFinger;
  m_velocity = {};
}

Rect ScrollView::ContentBounds() const {
  const Rect area = m_content->Area();
  const SceneObject& content = m_content->Owner();
  const SceneObject& view = View().Owner();
  if (content.Parent() == &view && content.LocalRotation() == Quaternion::Identity) {
    // The usual case. Avoids rounding errors of the conversion to world space.
    const Vector3 scale = content.LocalScale();
    const Vector2 at = content.LocalPosition().XY();
    return {at.x + area.x * scale.x, at.y + area.y * scale.y, area.width * scale.x, area.height * scale.y};
  }
  const Matrix4x4 toView = view.WorldToLocal() * content.LocalToWorld();
  Vector2 min = toView.Point(Vector3(area.Min())).XY();
  Vector2 max = min;
  for (const Vector2 corner : {Vector2(area.x, area.Max().y), area.Max(), Vector2(area.Max().x, area.y)}) {
    const Vector2 point = toView.Point(Vector3(corner)).XY();
    min = {std::min(min.x, point.x), std::min(min.y, point.y)};
    max = {std::max(max.x, point.x), std::max(max.y, point.y)};
  }
  return Rect::FromCorners(min, max);
}

Vector2 ScrollView::ContentPivot() const {
  const Rect content = ContentBounds();
  return content.Min() + Scale(m_content->Pivot(), content.Size());
}

Vector2 ScrollView::Position() const {
  Vector2 position(0, 1);
  if (!m_content) return position;
  const Rect content = ContentBounds();
  const Rect view = View().Area();
  const Vector2 hidden = content.Size() - view.Size();
  if (hidden.x > c_unseen) position.x = (view.x - content.x) / hidden.x;
  if (hidden.y > c_unseen) position.y = (view.y - content.y) / hidden.y;
  return position;
}

void ScrollView::SetPosition(Vector2 a_position) {
  m_velocity = {};
  if (!m_content) return;
  Layout::Run();  // include the size of rows that were just added
  const Rect content = ContentBounds();
  const Rect view = View().Area();
  const Vector2 hidden = content.Size() - view.Size();
  // Content that fits into the view is aligned according to its pivot.
  const Vector2 pivot = m_content->Pivot();
  const Vector2 position(hidden.x > c_unseen ? a_position.x : pivot.x, hidden.y > c_unseen ? a_position.y : pivot.y);
  Shift(view.Min() - Scale(position, hidden) - content.Min());
  m_place = a_position;
}

void ScrollView::Shift(Vector2 a_by) {
  if (!(std::abs(a_by.x) > 0 || std::abs(a_by.y) > 0)) return;
  // Convert from the view's space to that of the content's parent.
  const SceneObject* parent = m_content->Owner().Parent();
  Vector3 by = View().Owner().VectorToWorld(Vector3(a_by));
  if (parent) by = parent->VectorToLocal(by);
  m_content->SetAt(m_content->At() + by.XY());
}

void ScrollView::Turn(Vector2 a_rows) {
  constexpr float c_row = 60;  // canvas units
  const bool isSideways = std::abs(a_rows.x) > std::abs(a_rows.y);
  if (ScrollView* outer = isSideways ? nullptr : OuterList(&ScrollView::vertical)) return outer->Turn(a_rows);
  if (!Running() || !m_content || IsHeld()) return;
  m_velocity = {};
  if (!vertical) a_rows.x -= a_rows.y;
  const Vector2 start = ContentBounds().Min();
  const Vector2 end = start - Vector2(horizontal ? a_rows.x : 0, vertical ? a_rows.y : 0) * c_row;
  Shift(end + Gap(end) - start);
}

Vector2 ScrollView::Gap(Vector2 a_min) const {
  const Vector2 size = ContentBounds().Size();
  const Rect view = View().Area();
  const Vector2 pivot = m_content->Pivot();
  auto gap = [](float a_low, float a_size, float a_viewLow, float a_viewSize, float a_pivot) {
    const float spare = a_viewSize - a_size;
    if (spare >= -c_unseen) return a_viewLow + spare * a_pivot - a_low;
    if (a_low > a_viewLow) return a_viewLow - a_low;
    return std::max(a_viewLow + spare - a_low, 0.0f);
  };
  return {horizontal ? gap(a_min.x, size.x, view.x, view.width, pivot.x) : 0,
          vertical ? gap(a_min.y, size.y, view.y, view.height, pivot.y) : 0};
}

bool ScrollView::ToView(Vector2 a_pixel, Vector2& a_local) const {
  Canvas* canvas = Place().GetCanvas();
  return Canvas::ScreenToLocal(View(), a_pixel, canvas ? canvas->Root().GetCamera() : nullptr, a_local);
}

// The main direction of a drag.
static auto AxisOf(Vector2 a_way) {
  return std::abs(a_way.x) > std::abs(a_way.y) ? &ScrollView::horizontal : &ScrollView::vertical;
}

// For a list within another one: returns the outer one if only that one scrolls along the axis, otherwise null.
ScrollView* ScrollView::OuterList(bool ScrollView::* a_axis) const {
  const SceneObject* parent = Owner().Parent();
  ScrollView* outer = parent && !(this->*a_axis) ? parent->GetInParents<ScrollView>() : nullptr;
  return outer && outer->Running() && outer->*a_axis ? outer : nullptr;
}

bool ScrollView::CanScroll(Vector2 a_way) const {
  const auto axis = AxisOf(a_way);
  if (const ScrollView* outer = OuterList(axis)) return outer->CanScroll(a_way);
  if (!Running() || !m_content || !(this->*axis)) return false;
  const Vector2 hidden = ContentBounds().Size() - View().Size();
  return movement == ScrollMovement::Free || (axis == &ScrollView::horizontal ? hidden.x : hidden.y) > c_unseen;
}

void ScrollView::OnDragReady(PointerData&) {
  m_velocity = {};
}

void ScrollView::OnDragBegin(PointerData& a_data) {
  if (IsHeld()) return;
  if (ScrollView* outer = OuterList(AxisOf(a_data.at - a_data.pressedAt))) {
    a_data.dragTarget = &outer->Owner();
    return outer->OnDragBegin(a_data);
  }
  StartDrag(a_data, a_data.pressedAt);
  m_lastTime = 0;  // includes the movement before the drag started in the speed
}

// Checks the input instead of waiting for OnDragEnd, which is not called if the object that has passed on the drag is
// gone.
bool ScrollView::IsHeld() const {
  if (m_finger < 0) return m_finger != c_noFinger && (Input::Held() || Input::Up());
  return std::ranges::any_of(Input::Fingers(), [&](const Finger& a) { return a.id == m_finger; });
}

void ScrollView::StartDrag(const PointerData& a_data, Vector2 a_from) {
  // The view may be disabled, since other components can pass on drags to it.
  if (!Running() || !m_content || !ToView(a_from, m_dragStart)) return;
  m_finger = a_data.finger;
  m_contentStart = m_lastPivot = ContentPivot();
  m_lastTime = a_data.movingFor;
}

void ScrollView::OnDrag(PointerData& a_data) {
  if (!IsHeld()) StartDrag(a_data, a_data.at - a_data.moved);  // the previous finger was lifted
  Vector2 at;
  if (m_finger != a_data.finger || !m_content || !ToView(a_data.at, at)) return;
  const Vector2 way = at - m_dragStart;
  const Vector2 start = ContentBounds().Min();
  Vector2 min = start + m_contentStart - ContentPivot() + Vector2(horizontal ? way.x : 0, vertical ? way.y : 0);
  if (movement != ScrollMovement::Free) {
    const Vector2 gap = Gap(min);
    min += gap;
    if (movement == ScrollMovement::Springy) {
      const Vector2 view = View().Size();
      min -= Vector2(Stretch(gap.x, view.x), Stretch(gap.y, view.y));
    }
  }
  Shift(min - start);
  MeasureSpeed(a_data);
}

void ScrollView::OnDragEnd(PointerData& a_data) {
  if (m_finger != a_data.finger) return;
  if (m_content) MeasureSpeed(a_data);  // the finger may have stopped before it was lifted
  m_finger = c_noFinger;
}

// Calculates a moving average that does not depend on the frame rate.
void ScrollView::MeasureSpeed(const PointerData& a_data) {
  const float seconds = a_data.movingFor - m_lastTime;
  if (!(seconds > 0)) return;
  const Vector2 pivot = ContentPivot();
  m_velocity = Lerp(m_velocity, (pivot - m_lastPivot) / seconds, 1 - std::exp(-seconds / c_speedTime));
  m_lastPivot = pivot;
  m_lastTime = a_data.movingFor;
}

void ScrollView::OnLateFrame() {
  const float seconds = Clock::RealStep();
  if (!m_content || IsHeld() || !(seconds > 0)) return;
  Vector2 min = ContentBounds().Min();
  const Vector2 start = min;
  if (m_velocity != Vector2()) {
    m_velocity *= std::pow(c_slowing, seconds);
    if (std::abs(m_velocity.x) < c_slowest) m_velocity.x = 0;
    if (std::abs(m_velocity.y) < c_slowest) m_velocity.y = 0;
    min += m_velocity * seconds;
  }
  if (movement != ScrollMovement::Free) {
    const Vector2 gap = Gap(min);
    if (std::abs(gap.x) > c_unseen) m_velocity.x = 0;
    if (std::abs(gap.y) > c_unseen) m_velocity.y = 0;
    const bool isSlow = movement == ScrollMovement::Springy;
    const float share = isSlow ? 1 - std::exp(-seconds / c_springTime) : 1;
    min += Vector2(std::abs(gap.x) < c_unseen * 10 ? gap.x : gap.x * share,
                   std::abs(gap.y) < c_unseen * 10 ? gap.y : gap.y * share);
  }
  Shift(min - start);
}

void ScrollView::KeepPlace() {
  const Vector2 display(static_cast<float>(Display::Width()), static_cast<float>(Display::Height()));
  const Vector2 previous = std::exchange(m_display, display);
  if (previous != display && previous != Vector2()) {
    m_settledFrame = Clock::Frame() + c_settling;
    m_finger = c_noFinger;  // the next OnDrag starts a new drag
    m_velocity = {};
  }
  const Vector2 size = ContentBounds().Size();
  const Vector2 hidden = size - View().Size();
  const Vector2 position = Position();
  // Otherwise, the content was moved on purpose.
  const bool isResized = size != m_notifiedContent.Size() || View().Size() != m_notifiedView.Size();
  if (isResized && Clock::Frame() < m_settledFrame && !IsHeld()) {
    // Fitting content is aligned by Gap.
    Shift({horizontal && hidden.x > c_unseen ? (position.x - m_place.x) * hidden.x : 0,
           vertical && hidden.y > c_unseen ? (position.y - m_place.y) * hidden.y : 0});
    return;
  }
  const bool isFree = movement == ScrollMovement::Free;
  if (hidden.x > c_unseen) m_place.x = isFree ? position.x : std::clamp(position.x, 0.0f, 1.0f);
  if (hidden.y > c_unseen) m_place.y = isFree ? position.y : std::clamp(position.y, 0.0f, 1.0f);
}

bool ScrollView::RaiseMoved() {
  bool hasNotified = false;
  const std::vector<Ref<ScrollView>> views(s_views.begin(), s_views.end());
  for (const Ref<ScrollView>& view : views) {
    if (!view || !view->Running() || !view->m_content) continue;
    view->KeepPlace();
    if (view->movement == ScrollMovement::Clamped && !view->IsHeld()) {
      view->Shift(view->Gap(view->ContentBounds().Min()));
    }
    if (view->IsNotified() || view->m_notifiedFrame == Clock::Frame()) continue;
    view->StoreNotified();
    view->UpdateBar();
    if (std::exchange(view->m_isNew, false)) continue;
    view->m_notifiedFrame = Clock::Frame();
    hasNotified = true;
    Guarded(view.Get(), "onMoved", [&] { view->onMoved.Raise(view->Position()); });
  }
  return hasNotified;
}

bool ScrollView::IsNotified() const {
  auto areAlike = [](const Rect& a_one, const Rect& a_other) {
    return std::abs(a_one.x - a_other.x) < c_unseen && std::abs(a_one.y - a_other.y) < c_unseen &&
           std::abs(a_one.width - a_other.width) < c_unseen && std::abs(a_one.height - a_other.height) < c_unseen;
  };
  return !m_isNew && areAlike(ContentBounds(), m_notifiedContent) && areAlike(View().Area(), m_notifiedView);
}

void ScrollView::StoreNotified() {
  m_notifiedContent = ContentBounds();
  m_notifiedView = View().Area();
}

void ScrollView::UpdateBar() {
  if (!m_content || !m_verticalBar) return;
  const float content = ContentBounds().height;
  const float view = View().Size().y;
  m_verticalBar->Owner().SetActive(content > view + c_unseen);
  m_verticalBar->SetSize(content > view ? view / content : 1);
  m_verticalBar->SetQuietly(Position().y);
}

}  // namespace qorv
