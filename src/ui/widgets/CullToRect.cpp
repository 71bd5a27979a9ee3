/*
 * Keeps only those entries of a list active that overlap m_cullRect. Each record has a placeholder
 * child whose SizeHint reserves its space in the layout; a pooled record borrows an instance while
 * visible, and an object record switches its own object on and off. Changes to children or size
 * queue one check for the end of the frame, while scrolling checks at once; both lead to
 * UpdateCull. m_nodes ties placeholders to records, so the two must be added and removed together.
 */
#include "ui/widgets/CullToRect.h"

#include <algorithm>
#include <cfloat>
#include <ranges>
#include <utility>

#include "engine/screen/Canvas.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "foundation/collections/StableSort.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(CullNodeData) {}

QORV_DESCRIBE(PoolCullNodeData) {}

QORV_DESCRIBE(ObjectCullNodeData) {}

QORV_DESCRIBE(CullGameObjectPool) {}

QORV_DESCRIBE(CullToRect) {
  QORV_FIELDS(m_cullRect, m_padding);
}

// --- CullNodeData and derived classes ---

CullNodeData::CullNodeData() = default;
CullNodeData::~CullNodeData() = default;

bool CullNodeData::IsActive() const {
  // Refers to the placeholder: an entry that is merely scrolled out of view still counts as
  // active.
  return m_cullNode && m_cullNode->Active();
}

void CullNodeData::SetCullNode(Ref<SceneObject> a_cullNode) {
  if (a_cullNode == m_cullNode) return;
  // Must come before the assignment, because a pooled record gives its instance back only while
  // m_cullNode is set. With a null argument, the steps after it have nothing to fill or attach to.
  DetachObject();
  m_cullNode = std::move(a_cullNode);
  UpdateLayout();
  AttachObject();
}

void CullNodeData::CopyLayout(SceneObject* a_copyFrom, SizeHint* a_copyTo) {
  if (!a_copyFrom || !a_copyTo) return;
  const SizeHint* hint = a_copyFrom->Get<SizeHint>();
  const ScreenRect* rect = a_copyFrom->Rect();
  const auto set = [&](RequiredSize a_width, RequiredSize a_height) {
    a_copyTo->SetMinimumWidth(a_width.minimum);
    a_copyTo->SetPreferredWidth(a_width.preferred);
    a_copyTo->SetFlexibleWidth(a_width.flexible);
    a_copyTo->SetMinimumHeight(a_height.minimum);
    a_copyTo->SetPreferredHeight(a_height.preferred);
    a_copyTo->SetFlexibleHeight(a_height.flexible);
  };
  // A hint that takes part in the layout wins. Otherwise the current size becomes the minimum: a
  // rectangle of 300 by 80 gives minimums of 300 and 80, with preferred and flexible sizes of 0.
  if (hint && !hint->IgnoresLayout()) {
    set({hint->MinimumWidth(), hint->PreferredWidth(), hint->FlexibleWidth()},
        {hint->MinimumHeight(), hint->PreferredHeight(), hint->FlexibleHeight()});
  } else if (rect) {
    set({rect->Width(), 0, 0}, {rect->Height(), 0, 0});
  }
}

static SizeHint* HintOf(const Ref<SceneObject>& a_cullNode) {
  return a_cullNode ? a_cullNode->Get<SizeHint>() : nullptr;
}

PoolCullNodeData::PoolCullNodeData(Ref<CullGameObjectPool> a_pool) : m_pool(std::move(a_pool)) {}
PoolCullNodeData::~PoolCullNodeData() = default;

void PoolCullNodeData::SetCullState(bool a_bShow) {
  // The base call comes first because AttachObject depends on m_isVisible.
  CullNodeData::SetCullState(a_bShow);
  if (a_bShow) {
    AttachObject();
  } else {
    DetachObject();
  }
}

void PoolCullNodeData::UpdateLayout() {
  // Measured from the template, so that the placeholder has its size before any instance exists.
  if (m_pool) CopyLayout(m_pool->Template(), HintOf(m_cullNode));
}

void PoolCullNodeData::AttachObject() {
  // SetCullNode also calls this for records out of view, which must not take an instance. One that
  // already holds an instance keeps it.
  if (!m_isVisible || !m_cullNode || m_instance) return;
  GetPoolInstance();
  if (!m_instance) return;
  m_instance->SetParent(m_cullNode.Get(), Keep::Local);
  m_instance->SetActive(true);
}
void PoolCullNodeData::DetachObject() {
  if (m_instance && m_cullNode) ReleasePoolInstance();
}

void PoolCullNodeData::GetPoolInstance() {
  if (!m_instance && m_pool) m_instance = m_pool->Get();
}
void PoolCullNodeData::ReleasePoolInstance() {
  if (m_pool) m_pool->Release(m_instance.Get());
  // Forgotten at once, because the pool may hand the object to another record.
  m_instance = nullptr;
}

ObjectCullNodeData::ObjectCullNodeData(Ref<SceneObject> a_object) : m_object(std::move(a_object)) {}
ObjectCullNodeData::~ObjectCullNodeData() = default;

void ObjectCullNodeData::SetObject(Ref<SceneObject> a_object) {
  if (a_object == m_object) return;
  DetachObject();
  m_object = std::move(a_object);
  UpdateLayout();
  AttachObject();
}
bool ObjectCullNodeData::Contains(const Object* a_object) const {
  return a_object && a_object == m_object.Get();
}
void ObjectCullNodeData::SetCullState(bool a_bShow) {
  CullNodeData::SetCullState(a_bShow);
  // Unlike a pooled instance, the object stays under its placeholder while hidden.
  UIUtils::SetActive(m_object, a_bShow);
}
void ObjectCullNodeData::UpdateLayout() {
  CopyLayout(m_object.Get(), HintOf(m_cullNode));
}
void ObjectCullNodeData::AttachObject() {
  if (!m_object || !m_cullNode) return;
  m_object->SetParent(m_cullNode.Get(), Keep::Local);
  // Clears the offset that the object had under its former parent.
  m_object->SetLocalPosition({});
  m_object->SetActive(m_isVisible);
}

// --- CullGameObjectPool ---

CullGameObjectPool::CullGameObjectPool(Ref<SceneObject> a_template, Ref<SceneObject> a_defaultParent)
    : m_template(std::move(a_template)), m_defaultParent(std::move(a_defaultParent)) {}
CullGameObjectPool::~CullGameObjectPool() = default;

SceneObject* CullGameObjectPool::Get() {
  // Reuses the instance released last and skips entries whose object no longer exists.
  while (!m_stack.empty()) {
    const Ref<SceneObject> idle = std::move(m_stack.back());
    m_stack.pop_back();
    if (idle) return idle.Get();
  }
  if (!m_template) return nullptr;
  // Every clone stays listed here, so that Release can recognise its own objects and Clear can
  // destroy those still in use.
  return m_instances.emplace_back(SceneObject::Clone(*m_template)).Get();
}

void CullGameObjectPool::Release(SceneObject* a_object) {
  const Ref<SceneObject> object = a_object;
  const auto holds = [&](const std::vector<Ref<SceneObject>>& a_list) {
    return std::ranges::find(a_list, object) != a_list.end();
  };
  // Ignores objects of other origin and those already idle. An object stacked twice would be
  // handed to two records.
  if (!object || holds(m_stack) || !holds(m_instances)) return;
  object->SetActive(false);
  // Moves the instance out of the placeholder, which may be destroyed right afterwards.
  if (m_defaultParent) object->SetParent(m_defaultParent.Get(), Keep::Local);
  m_stack.push_back(object);
}

void CullGameObjectPool::Clear() {
  m_stack.clear();
  for (const Ref<SceneObject>& entry : std::views::reverse(std::exchange(m_instances, {}))) Destroy(entry);
}

// --- CullToRect: records ---

CullToRect::CullToRect() = default;
CullToRect::~CullToRect() = default;

std::vector<CullToRect::Node>::iterator CullToRect::Find(const SceneObject* a_placeholder) {
  return std::ranges::find(m_nodes, a_placeholder, [](const Node& a) { return a.placeholder.Peek(); });
}
SceneObject* CullToRect::ChildAt(int32_t a_nIndex) const {
  // An index out of range gives null instead of a child, so the methods that take an index need no
  // check of their own.
  return a_nIndex >= 0 && a_nIndex < Owner().ChildCount() ? Owner().Child(a_nIndex) : nullptr;
}

void CullToRect::InsertCullNode(Ref<CullNodeData> a_data, int32_t a_nIndex) {
  if (!a_data) return;
  SceneObject* placeholder = SceneObject::New(NODE_NAME, &Owner());
  // Needed before SetCullNode, which copies the layout into this hint.
  placeholder->Add<SizeHint>();
  m_nodes.push_back({placeholder, a_data});
  a_data->SetCullNode(placeholder);
  // A negative index leaves the placeholder last. The record itself is always appended to m_nodes,
  // so the list can differ from the order of the children until SortNodes runs.
  if (a_nIndex >= 0) placeholder->SetOrder(a_nIndex);
}

void CullToRect::RemoveCullNode(CullNodeData* a_data) {
  const auto found = a_data && a_data->CullNode() ? Find(a_data->CullNode()) : m_nodes.end();
  if (found == m_nodes.end()) return;
  // Copied because erasing invalidates the iterator.
  const Node node = *found;
  m_nodes.erase(found);
  // Detached before the placeholder is destroyed, or a pooled instance would be destroyed with it
  // instead of returning to its pool.
  node.data->SetCullNode(nullptr);
  DestroyNow(node.placeholder);
}
void CullToRect::RemoveCullNodeOf(const Object* a_object) {
  RemoveCullNode(GetCullNodeData(a_object));
}
Ref<CullNodeData> CullToRect::RemoveCullNodeAt(int32_t a_nIndex) {
  const auto found = Find(ChildAt(a_nIndex));
  // This reference keeps the record alive for the caller after its removal from the list.
  const Ref<CullNodeData> data = found == m_nodes.end() ? nullptr : found->data;
  RemoveCullNode(data.Get());
  return data;
}

void CullToRect::SetCullNodeActive(CullNodeData* a_data, bool a_bActive) {
  SceneObject* placeholder = a_data ? a_data->CullNode() : nullptr;
  if (!placeholder || placeholder->Parent() != &Owner() || placeholder->Active() == a_bActive) return;
  placeholder->SetActive(a_bActive);
  // UpdateCull skips inactive placeholders, so the entry has to be hidden here.
  if (!a_bActive) a_data->SetCullState(false);
  QueueCullCheck();
}
void CullToRect::SetCullNodeActiveOf(const Object* a_object, bool a_bActive) {
  SetCullNodeActive(GetCullNodeData(a_object), a_bActive);
}
void CullToRect::SetCullNodeActiveAt(int32_t a_nIndex, bool a_bActive) {
  const auto found = Find(ChildAt(a_nIndex));
  if (found != m_nodes.end()) SetCullNodeActive(found->data.Get(), a_bActive);
}

CullNodeData* CullToRect::GetCullNodeData(const Object* a_object) const {
  const auto found = std::ranges::find_if(m_nodes, [&](const Node& a) { return a.data->Contains(a_object); });
  return found == m_nodes.end() ? nullptr : found->data.Get();
}
int32_t CullToRect::GetIndex(const Object* a_object) const {
  const CullNodeData* data = GetCullNodeData(a_object);
  // The position among the children, not in m_nodes, or -1 if no record contains the object.
  return data && data->CullNode() ? data->CullNode()->Order() : -1;
}
std::vector<Ref<CullNodeData>> CullToRect::CullNodes() const {
  std::vector<Ref<CullNodeData>> nodes;
  for (const Node& node : m_nodes) nodes.push_back(node.data);
  return nodes;
}

void CullToRect::SortNodes(const Comparer& a_comparer) {
  if (!a_comparer) return;
  StableSort(m_nodes, [&](const Node& a, const Node& b) { return a_comparer(a.data.Get(), b.data.Get()); });
  // Placeholders before the first misplaced one are already in order.
  const auto isInPlace = [this](const Node& a_node) {
    // Derives the index from the address, so a_node must be the element in m_nodes itself and not
    // a copy.
    return ChildAt(static_cast<int32_t>(&a_node - m_nodes.data())) == a_node.placeholder.Peek();
  };
  for (auto node = std::ranges::find_if_not(m_nodes, isInPlace); node != m_nodes.end(); ++node) {
    // Moving each remaining placeholder to the end in turn produces the sorted order. If A, C, B
    // should become A, B, C, moving B leaves A, C, B, and moving C then gives A, B, C.
    if (node->placeholder) node->placeholder->MoveLast();
  }
}

void CullToRect::Clear() {
  // The list is emptied first, so that anything called during the removal finds no half-removed
  // records.
  for (const Node& node : std::exchange(m_nodes, {})) {
    node.data->SetCullNode(nullptr);
    DestroyNow(node.placeholder);
  }
}

// --- CullToRect: visibility ---

// Hides all records that left the view before showing new ones, so that their entries can be reused.
void CullToRect::UpdateCull() {
  if (!m_cullRect || !m_cullRect->Rect()) return;
  const Rect view = m_cullRect->Rect()->Area();
  // The padding widens the view on both sides: x from 0 to 200 with a padding of 50 accepts
  // entries between -50 and 250. Entries can thus appear shortly before they scroll into view.
  const Vector2 low{view.x - m_padding.x, view.y - m_padding.y};
  const Vector2 high{view.x + view.width + m_padding.x, view.y + view.height + m_padding.y};
  // Placeholders are children of this object, so their positions go from its space through world
  // space into that of the view.
  const Matrix4x4 toView = m_cullRect->WorldToLocal() * Owner().LocalToWorld();

  std::vector<Ref<CullNodeData>> shown;
  const std::vector<Node> nodes = m_nodes;  // copied because showing or hiding entries may change the list
  for (const Node& node : nodes) {
    if (!node.placeholder || !node.placeholder->Active() || !node.placeholder->Rect()) continue;
    const Vector3 place = node.placeholder->LocalPosition();
    const Rect area = node.placeholder->Rect()->Area();
    Vector2 min{FLT_MAX, FLT_MAX}, max{-FLT_MAX, -FLT_MAX};
    // All four corners are converted, because a rotation or mirroring between the two spaces can
    // change which one is lowest.
    for (const Vector2 share : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
      const Vector3 corner =
          toView.Point({place.x + area.x + area.width * share.x, place.y + area.y + area.height * share.y, place.z});
      min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
      max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
    }
    // The comparisons are strict, so an entry that only touches the edge is hidden.
    if (max.x > low.x && min.x < high.x && max.y > low.y && min.y < high.y) {
      shown.push_back(node.data);
    } else {
      node.data->SetCullState(false);
    }
  }
  for (const Ref<CullNodeData>& data : shown) data->SetCullState(true);
}

void CullToRect::QueueCullCheck() {
  // A check that is already waiting covers later changes of the same frame, too.
  if (Running() && !m_queueCull.Running()) m_queueCull = Start(CullCR());
}
Routine CullToRect::CullCR() {
  co_await EndOfFrame();
  UpdateCull();
}
void CullToRect::ForceCullCheck() {
  if (!Running()) return;
  // The check below replaces the waiting one.
  m_queueCull.Stop();
  // Brings the layout up to date first, since UpdateCull reads the areas of the placeholders.
  Canvas::UpdateNow();
  UpdateCull();
}
void CullToRect::OnScrolled(Vector2 /*a_position*/) {
  m_queueCull.Stop();
  UpdateCull();
}

void CullToRect::OnEnabled() {
  // Looked up at each enabling, because the object may have moved to another parent meanwhile.
  // OnDisabled unsubscribes from the stored view, not from a new search.
  m_scroll = Owner().GetInParents<ScrollView>();
  if (m_scroll) m_scroll->onMoved.Add(this, &CullToRect::OnScrolled);
  QueueCullCheck();
}
void CullToRect::OnDisabled() {
  if (m_scroll) m_scroll->onMoved.Remove(this, &CullToRect::OnScrolled);
  m_queueCull.Stop();
}
void CullToRect::OnDestroyed() {
  Clear();
}
void CullToRect::OnChildrenChanged() {
  // InsertCullNode relies on this for its check, as it queues none itself.
  QueueCullCheck();
}
void CullToRect::OnRectChanged() {
  QueueCullCheck();
}

}  // namespace qorv
