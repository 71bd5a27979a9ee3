#include "client/combat/AttachNodeInfo.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AttachNodeInfo) {
  type.Add("m_attachName", &Self::m_attachName);
  type.Add("m_effectIndex", &Self::m_effectIndex);
  type.Add("m_transforms", &Self::m_transforms);
}

SceneObject* AttachNodeInfo::GetAttachNodeFromList(const List& /*a_list*/, std::string_view /*a_name*/,
                                                   int32_t /*a_effectIndex*/, const Vector3& /*a_location*/) {
  NotBuilt("AttachNodeInfo::GetAttachNodeFromList");
}
void AttachNodeInfo::RegisterOverrideTransforms(const List& /*a_list*/, std::string_view /*a_name*/,
                                                Transforms /*a_transforms*/) {
  NotBuilt("AttachNodeInfo::RegisterOverrideTransforms");
}
void AttachNodeInfo::UnregisterOverrideTransforms(const List& /*a_list*/, std::string_view /*a_name*/) {
  NotBuilt("AttachNodeInfo::UnregisterOverrideTransforms");
}
void AttachNodeInfo::SetOverrideTransforms(const List& /*a_list*/, std::string_view /*a_name*/,
                                           std::optional<Transforms> /*a_transforms*/) {
  NotBuilt("AttachNodeInfo::SetOverrideTransforms");
}
bool AttachNodeInfo::UpdateAttachNodeInfo(List& /*a_list*/, const std::vector<std::string>& /*a_names*/,
                                          SceneObject* /*a_root*/) {
  NotBuilt("AttachNodeInfo::UpdateAttachNodeInfo");
}
bool AttachNodeInfo::UpdateAttachNodeInfo(List& /*a_list*/, const std::string& /*a_name*/,
                                          const Transforms& /*a_transforms*/) {
  NotBuilt("AttachNodeInfo::UpdateAttachNodeInfo");
}
bool AttachNodeInfo::RefreshAttachNodeInfo(List& /*a_list*/, SceneObject* /*a_root*/) {
  NotBuilt("AttachNodeInfo::RefreshAttachNodeInfo");
}
void AttachNodeInfo::GetAllTransforms(SceneObject& /*a_root*/, Transforms& /*a_outList*/) {
  NotBuilt("AttachNodeInfo::GetAllTransforms");
}

}  // namespace qorv
