#include "engine/screen/ScreenRect.h"

#include "engine/scene/SceneTree.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Layout.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

// Resized rectangles whose components override OnRectChanged.
std::vector<Ref<ScreenRect>> s_resized;

float& Part(Vector2& a_v, Axis a_axis) {
  return a_axis == Axis::Horizontal ? a_v.x : a_v.y;
}

bool HandlesResize(const Component& a_component) {
  return a_component.Type().Facts().hooks & Component::HookRectChanged;
}

}  // namespace

QORV_DESCRIBE_ENUM(Axis) {
  type.Namespace("Engine");
  QORV_MEMBERS(Axis, Horizontal, Vertical);
}

QORV_DESCRIBE(ScreenRect) {
  type.Namespace("Engine");
  type.Add("anchorMin", &Self::m_anchorMin).Then<&Self::FieldWasWritten>();
  type.Add("anchorMax", &Self::m_anchorMax).Then<&Self::FieldWasWritten>();
  type.Add("pivot", &Self::m_pivot).Then<&Self::FieldWasWritten>();
  type.Add("at", &Self::m_at).Then<&Self::FieldWasWritten>();
  type.Add("sizeDelta", &Self::m_sizeDelta).Then<&Self::FieldWasWritten>();
  type.Add("m_size", &Self::m_size).Private().JsonIgnore();  // copies start with the size of the original
}

int ScreenRect::Change::s_depth = 0;

ScreenRect::Change::~Change() {
  m_rect.InvalidateCanvas();
  if (--s_depth > 0 || s_resized.empty()) return;
  std::vector<Ref<ScreenRect>> resized;
  resized.swap(s_resized);
  for (const Ref<ScreenRect>& rect : resized) {
    rect.Peek()->m_isResized = false;
    if (rect) SceneTree::NotifyRectChanged(rect->Owner());
  }
}

ScreenRect::~ScreenRect() {
  if (m_isAttached && Owner().m_rect == this) Owner().m_rect = nullptr;
}

void ScreenRect::OnAttached() {
  m_isAttached = true;
  Owner().m_rect = this;
  const Change change(*this);
  if (Owner().m_localPosition.XY() == Vector2()) {
    Follow();  // its position was not set yet
  } else {
    OnPositionSet();
  }
  FollowChildren();
  if (ScreenRect* parent = Parent()) parent->OnChildrenSet();
}

void ScreenRect::SetAnchors(Vector2 a_min, Vector2 a_max) {
  if (a_min == m_anchorMin && a_max == m_anchorMax) return;
  const Change change(*this);
  m_anchorMin = a_min;
  m_anchorMax = a_max;
  Follow();
}

void ScreenRect::SetPivot(Vector2 a_pivot) {
  if (a_pivot == m_pivot) return;
  const Change change(*this);
  m_pivot = a_pivot;
  Follow();
  FollowChildren();  // children and visuals are positioned relative to the pivot
  for (const Ref<Component>& component : Owner().Components()) {
    if (!component.Peek()->Type().Is(Visual::StaticType())) continue;
    static_cast<ScreenPart*>(component.Peek())->OnResized(false, false);
  }
}

void ScreenRect::SetAt(Vector2 a_at) {
  if (a_at == m_at) return;
  const Change change(*this);
  m_at = a_at;
  Follow();
}

void ScreenRect::SetSizeDelta(Vector2 a_delta) {
  if (a_delta == m_sizeDelta) return;
  const Change change(*this);
  m_sizeDelta = a_delta;
  Follow();
}

void ScreenRect::SetOffsets(Vector2 a_lower, Vector2 a_upper) {
  const Change change(*this);
  m_sizeDelta = a_upper - a_lower;
  m_at = a_lower + Scale(m_sizeDelta, m_pivot);
  Follow();
}

void ScreenRect::SetSize(Axis a_axis, float a_size) {
  const ScreenRect* parent = Parent();
  Vector2 anchored = parent ? Scale(parent->m_size, m_anchorMax - m_anchorMin) : Vector2();
  Vector2 delta = m_sizeDelta;
  Part(delta, a_axis) = a_size - Part(anchored, a_axis);
  SetSizeDelta(delta);
}

void ScreenRect::PutAlong(Axis a_axis, float a_start, float a_size) {
  const bool isRow = a_axis == Axis::Horizontal;
  const float anchor = isRow ? 0 : 1;
  const float at = isRow ? a_start + a_size * m_pivot.x : -a_start - a_size * (1 - m_pivot.y);
  float& anchorMin = Part(m_anchorMin, a_axis);
  float& anchorMax = Part(m_anchorMax, a_axis);
  float& sizeDelta = Part(m_sizeDelta, a_axis);
  float& place = Part(m_at, a_axis);
  if (place == at && sizeDelta == a_size && anchorMin == anchor && anchorMax == anchor) return;
  anchorMin = anchorMax = anchor;
  sizeDelta = a_size;
  place = at;
  Follow(true);
}

std::array<Vector3, 4> ScreenRect::Corners() const {
  const Rect area = Area();
  const Vector2 min = area.Min();
  const Vector2 max = area.Max();
  const Matrix4x4& toWorld = Owner().LocalToWorld();
  return {toWorld.Point({min.x, min.y}), toWorld.Point({min.x, max.y}), toWorld.Point({max.x, max.y}),
          toWorld.Point({max.x, min.y})};
}

ScreenRect* ScreenRect::Parent() const {
  const SceneObject* parent = Owner().Parent();
  return parent ? parent->Rect() : nullptr;
}

int ScreenRect::Depth() const {
  int depth = 0;
  for (const SceneObject* parent = Owner().Parent(); parent; parent = parent->Parent()) ++depth;
  return depth;
}

Canvas* ScreenRect::GetCanvas() const {
  for (const SceneObject* object = &Owner(); object; object = object->Parent()) {
    Canvas* canvas = object->Rect() ? object->Rect()->m_canvas.Get() : nullptr;
    if (canvas && canvas->Enabled()) return canvas;
  }
  return nullptr;
}

Vector2 ScreenRect::AnchorPoint() const {
  const ScreenRect* parent = Parent();
  if (!parent) return {};
  return Scale(parent->m_size, m_anchorMin + Scale(m_anchorMax - m_anchorMin, m_pivot) - parent->m_pivot);
}

void ScreenRect::Follow(bool a_isPutByGroup) {
  const Vector2 place = AnchorPoint() + m_at;
  Vector3& local = Owner().m_localPosition;
  if (place != local.XY()) {
    local = Vector3(place, local.z);
    Owner().Moved();
  }
  const ScreenRect* parent = Parent();
  const Vector2 size = parent ? Scale(parent->m_size, m_anchorMax - m_anchorMin) + m_sizeDelta : m_sizeDelta;
  if (size != m_size) ResizeTo(size, a_isPutByGroup);
}

void ScreenRect::ResizeTo(Vector2 a_size, bool a_isPutByGroup) {
  const bool isWider = a_size.x != m_size.x;
  const bool isHigher = a_size.y != m_size.y;
  m_size = a_size;
  FollowChildren();

  bool isHandled = false;
  for (const Ref<Component>& component : Owner().Components()) {
    const TypeInfo& type = component.Peek()->Type();
    isHandled |= HandlesResize(*component.Peek());
    if (type.Is(ScreenPart::StaticType())) static_cast<ScreenPart*>(component.Peek())->OnResized(isWider, isHigher);
  }
  if (isHandled && !m_isResized && Owner().Shown()) {
    m_isResized = true;
    s_resized.push_back(this);
  }
  ScreenRect* parent = a_isPutByGroup ? nullptr : Parent();
  if (LayoutGroup* group = parent ? parent->ActiveGroup() : nullptr) group->ChildWasResized(*this, isWider, isHigher);
}

void ScreenRect::FollowChildren() {
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    if (ScreenRect* child = Owner().Child(i)->Rect()) child->Follow();
  }
}

void ScreenRect::OnPositionSet() {
  m_at = Owner().m_localPosition.XY() - AnchorPoint();
  InvalidateCanvas();
}

void ScreenRect::DetachFromEdges() {
  const Vector2 held = m_anchorMin + Scale(m_anchorMax - m_anchorMin, m_pivot);
  if (m_anchorMin.x != m_anchorMax.x) m_sizeDelta.x = m_size.x;
  if (m_anchorMin.y != m_anchorMax.y) m_sizeDelta.y = m_size.y;
  m_anchorMin = m_anchorMax = held;
}

void ScreenRect::OnParentSet() {
  const Change change(*this);
  Follow();
  Layout::MarkForRebuild(*this);
}

void ScreenRect::OnChildrenSet() {
  if (m_group) m_group->ItemsChanged();
  InvalidateCanvas();
}

void ScreenRect::FieldWasWritten() {
  const Change change(*this);
  Follow();
  FollowChildren();
}

void ScreenRect::OnEnabled() {
  if (ScreenRect* parent = Parent()) {
    if (parent->m_group) parent->m_group->ItemsChanged();
  }
  InvalidateCanvas();
}

void ScreenRect::OnDisabled() {
  OnEnabled();
}

void ScreenRect::InvalidateCanvas() {
  Canvas::LooksChanged(Owner());
}

LayoutGroup* ScreenRect::ActiveGroup() const {
  LayoutGroup* group = m_group.Get();
  return group && group->Enabled() ? group : nullptr;
}

FitToContent* ScreenRect::ActiveFitter() const {
  FitToContent* fitter = m_fitter.Get();
  return fitter && fitter->Enabled() ? fitter : nullptr;
}

bool ScreenRect::TakesPartInLayout() const {
  return Owner().Active() && !(m_hint && m_hint->Enabled() && m_hint->IgnoresLayout());
}

}  // namespace qorv
