#include "ui/widgets/CullToRect.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CullNodeData) {}

QORV_DESCRIBE(PoolCullNodeData) {}

QORV_DESCRIBE(ObjectCullNodeData) {}

QORV_DESCRIBE(CullGameObjectPool) {}

QORV_DESCRIBE(CullToRect) {
  type.Add("m_cullRect", &Self::m_cullRect);
  type.Add("m_padding", &Self::m_padding);
}

CullNodeData::CullNodeData() = default;
CullNodeData::~CullNodeData() = default;

bool CullNodeData::IsActive() const {
  NotBuilt("CullNodeData::IsActive");
}
void CullNodeData::SetCullNode(Ref<SceneObject> /*a_cullNode*/) {
  NotBuilt("CullNodeData::SetCullNode");
}
void CullNodeData::CopyLayout(SceneObject* /*a_copyFrom*/, SizeHint* /*a_copyTo*/) {
  NotBuilt("CullNodeData::CopyLayout");
}

PoolCullNodeData::PoolCullNodeData(Ref<CullGameObjectPool> a_pool) : m_pool(std::move(a_pool)) {}
PoolCullNodeData::~PoolCullNodeData() = default;

void PoolCullNodeData::SetCullState(bool /*a_bShow*/) {
  NotBuilt("PoolCullNodeData::SetCullState");
}
void PoolCullNodeData::UpdateLayout() {
  NotBuilt("PoolCullNodeData::UpdateLayout");
}
void PoolCullNodeData::AttachObject() {
  NotBuilt("PoolCullNodeData::AttachObject");
}
void PoolCullNodeData::DetachObject() {
  NotBuilt("PoolCullNodeData::DetachObject");
}
void PoolCullNodeData::GetPoolInstance() {
  NotBuilt("PoolCullNodeData::GetPoolInstance");
}
void PoolCullNodeData::ReleasePoolInstance() {
  NotBuilt("PoolCullNodeData::ReleasePoolInstance");
}

ObjectCullNodeData::ObjectCullNodeData(Ref<SceneObject> a_object) : m_object(std::move(a_object)) {}
ObjectCullNodeData::~ObjectCullNodeData() = default;

void ObjectCullNodeData::SetObject(Ref<SceneObject> /*a_object*/) {
  NotBuilt("ObjectCullNodeData::SetObject");
}
bool ObjectCullNodeData::Contains(const Object* /*a_object*/) const {
  NotBuilt("ObjectCullNodeData::Contains");
}
void ObjectCullNodeData::SetCullState(bool /*a_bShow*/) {
  NotBuilt("ObjectCullNodeData::SetCullState");
}
void ObjectCullNodeData::UpdateLayout() {
  NotBuilt("ObjectCullNodeData::UpdateLayout");
}
void ObjectCullNodeData::AttachObject() {
  NotBuilt("ObjectCullNodeData::AttachObject");
}

CullGameObjectPool::CullGameObjectPool(Ref<SceneObject> a_template, Ref<SceneObject> a_defaultParent)
    : m_template(std::move(a_template)), m_defaultParent(std::move(a_defaultParent)) {}
CullGameObjectPool::~CullGameObjectPool() = default;

SceneObject* CullGameObjectPool::Get() {
  NotBuilt("CullGameObjectPool::Get");
}
void CullGameObjectPool::Release(SceneObject* /*a_object*/) {
  NotBuilt("CullGameObjectPool::Release");
}
void CullGameObjectPool::Clear() {
  NotBuilt("CullGameObjectPool::Clear");
}

CullToRect::CullToRect() = default;
CullToRect::~CullToRect() = default;

void CullToRect::InsertCullNode(Ref<CullNodeData> /*a_data*/, int32_t /*a_nIndex*/) {
  NotBuilt("CullToRect::InsertCullNode");
}
void CullToRect::RemoveCullNode(CullNodeData* /*a_data*/) {
  NotBuilt("CullToRect::RemoveCullNode");
}
void CullToRect::RemoveCullNodeOf(const Object* /*a_object*/) {
  NotBuilt("CullToRect::RemoveCullNodeOf");
}
Ref<CullNodeData> CullToRect::RemoveCullNodeAt(int32_t /*a_nIndex*/) {
  NotBuilt("CullToRect::RemoveCullNodeAt");
}
void CullToRect::SetCullNodeActive(CullNodeData* /*a_data*/, bool /*a_bActive*/) {
  NotBuilt("CullToRect::SetCullNodeActive");
}
void CullToRect::SetCullNodeActiveOf(const Object* /*a_object*/, bool /*a_bActive*/) {
  NotBuilt("CullToRect::SetCullNodeActiveOf");
}
void CullToRect::SetCullNodeActiveAt(int32_t /*a_nIndex*/, bool /*a_bActive*/) {
  NotBuilt("CullToRect::SetCullNodeActiveAt");
}
CullNodeData* CullToRect::GetCullNodeData(const Object* /*a_object*/) const {
  NotBuilt("CullToRect::GetCullNodeData");
}
int32_t CullToRect::GetIndex(const Object* /*a_object*/) const {
  NotBuilt("CullToRect::GetIndex");
}
std::vector<Ref<CullNodeData>> CullToRect::CullNodes() const {
  NotBuilt("CullToRect::CullNodes");
}
void CullToRect::SortNodes(const Comparer& /*a_comparer*/) {
  NotBuilt("CullToRect::SortNodes");
}
void CullToRect::Clear() {
  NotBuilt("CullToRect::Clear");
}
void CullToRect::QueueCullCheck() {
  NotBuilt("CullToRect::QueueCullCheck");
}
void CullToRect::ForceCullCheck() {
  NotBuilt("CullToRect::ForceCullCheck");
}
void CullToRect::OnEnabled() {
  NotBuilt("CullToRect::OnEnabled");
}
void CullToRect::OnDisabled() {
  NotBuilt("CullToRect::OnDisabled");
}
void CullToRect::OnDestroyed() {
  NotBuilt("CullToRect::OnDestroyed");
}
void CullToRect::OnChildrenChanged() {
  NotBuilt("CullToRect::OnChildrenChanged");
}
void CullToRect::OnRectChanged() {
  NotBuilt("CullToRect::OnRectChanged");
}

}  // namespace qorv
