#include "client/combat/AttachNodeInfo.h"

#include <algorithm>
#include <limits>

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AttachNodeInfo) {
  QORV_FIELDS(m_attachName, m_effectIndex, m_transforms);
}

static SceneObject* NearestNode(const AttachNodeInfo::Transforms& a_transforms, const Vector3& a_location) {
  SceneObject* nearest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (const Ref<SceneObject>& node : a_transforms) {
    if (!node) continue;
    const float distance = (node->Position() - a_location).SqrMagnitude();
    if (distance >= least) continue;
    least = distance;
    nearest = node.Get();
  }
  return nearest;
}

SceneObject* AttachNodeInfo::GetAttachNodeFromList(const List& a_list, std::string_view a_name, int32_t a_effectIndex,
                                                   const Vector3& a_location) {
  const auto find = [&](auto a_test) {
    const auto found = std::ranges::find_if(a_list, a_test);
    return found == a_list.end() ? nullptr : found->Get();
  };
  const AttachNodeInfo* info = nullptr;
  if (a_effectIndex >= 0) info = find([&](const auto& a) { return a && a->m_effectIndex == a_effectIndex; });
  if (!info && !(a_name.empty() && a_effectIndex < 0)) {
    info = find([&](const auto& a) { return a && a->m_attachName == a_name; });
  }
  if (!info) return nullptr;

  const bool isOverridden = info->m_overrideTransforms && !info->m_overrideTransforms->empty();
  const Transforms& nodes = isOverridden ? *info->m_overrideTransforms : info->m_transforms;
  if (nodes.size() == 1) return nodes[0].Get();
  const auto index = static_cast<size_t>(a_effectIndex);
  return a_effectIndex >= 0 && index < nodes.size() ? nodes[index].Get() : NearestNode(nodes, a_location);
}

void AttachNodeInfo::RegisterOverrideTransforms(const List& a_list, std::string_view a_name, Transforms a_transforms) {
  SetOverrideTransforms(a_list, a_name, std::move(a_transforms));
}
void AttachNodeInfo::UnregisterOverrideTransforms(const List& a_list, std::string_view a_name) {
  SetOverrideTransforms(a_list, a_name, std::nullopt);
}
void AttachNodeInfo::SetOverrideTransforms(const List& a_list, std::string_view a_name,
                                           std::optional<Transforms> a_transforms) {
  if (a_name.empty()) return;
  for (const Ref<AttachNodeInfo>& info : a_list) {
    if (!info || info->m_attachName != a_name) continue;
    info->m_overrideTransforms = std::move(a_transforms);
    return;
  }
}

// --- For tools ---

static bool AddMissing(AttachNodeInfo::Transforms& a_nodes, const std::string& a_name,
                       const AttachNodeInfo::Transforms& a_all) {
  bool isChanged = false;
  for (const Ref<SceneObject>& node : a_all) {
    if (!node || !node->Name().starts_with(a_name) || std::ranges::find(a_nodes, node) != a_nodes.end()) continue;
    a_nodes.push_back(node);
    isChanged = true;
  }
  return isChanged;
}

bool AttachNodeInfo::UpdateAttachNodeInfo(List& a_list, const std::vector<std::string>& a_names, SceneObject* a_root) {
  if (!a_root || a_names.empty()) return false;
  Transforms all;
  GetAllTransforms(*a_root, all);
  bool isChanged = false;
  for (const std::string& name : a_names) isChanged |= UpdateAttachNodeInfo(a_list, name, all);
  for (const Ref<SceneObject>& node : all) {
    if (node->Name().starts_with("FX_Node_")) isChanged |= UpdateAttachNodeInfo(a_list, node->Name(), all);
  }
  return isChanged;
}

bool AttachNodeInfo::UpdateAttachNodeInfo(List& a_list, const std::string& a_name, const Transforms& a_transforms) {
  if (a_name.empty()) return false;
  auto found = std::ranges::find_if(a_list, [&](const auto& a) { return a && a->m_attachName == a_name; });
  bool isChanged = false;
  if (found == a_list.end()) {
    const auto info = New<AttachNodeInfo>();
    info->m_attachName = a_name;
    found = a_list.insert(a_list.end(), info);
    isChanged = true;
  }
  isChanged |= AddMissing((*found)->m_transforms, a_name, a_transforms);
  if (!(*found)->m_transforms.empty()) return isChanged;
  a_list.erase(found);
  return true;
}

bool AttachNodeInfo::RefreshAttachNodeInfo(List& a_list, SceneObject* a_root) {
  if (!a_root || a_list.empty()) return false;
  Transforms all;
  GetAllTransforms(*a_root, all);
  bool isChanged = false;
  for (const Ref<AttachNodeInfo>& info : a_list) {
    if (!info) continue;
    isChanged |= std::erase_if(info->m_transforms, [](const auto& a) { return !a; }) > 0;
    if (!info->m_attachName.empty()) isChanged |= AddMissing(info->m_transforms, info->m_attachName, all);
  }
  return isChanged;
}

void AttachNodeInfo::GetAllTransforms(SceneObject& a_root, Transforms& a_outList) {
  a_outList.push_back(&a_root);
  for (int i = 0; i < a_root.ChildCount(); ++i) GetAllTransforms(*a_root.Child(i), a_outList);
}

}  // namespace qorv
