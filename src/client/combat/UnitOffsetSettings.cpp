#include "client/combat/UnitOffsetSettings.h"

#include "client/NotBuilt.h"
#include "client/combat/AttachNodeInfo.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "engine/view/MeshDrawn.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(VFXInstanceInfo) {
  type.Add("m_vfxTID", &Self::m_vfxTID);
  type.Add("m_anchorName", &Self::m_anchorName);
}

QORV_DESCRIBE(UnitOffsetSettings) {
  type.Add("m_followTargetOffset", &Self::m_followTargetOffset);
  type.Add("m_followDist", &Self::m_followDist);
  type.Add("m_followHeight", &Self::m_followHeight);
  type.Add("m_questOffset", &Self::m_questOffset);
  type.Add("m_questRotationOffset", &Self::m_questRotationOffset);
  type.Add("m_questScale", &Self::m_questScale);
  type.Add("m_recapSizeIndex", &Self::m_recapSizeIndex);
  type.Add("m_recapOffset", &Self::m_recapOffset);
  type.Add("m_recapScale", &Self::m_recapScale);
  type.Add("m_recapShadowOffset", &Self::m_recapShadowOffset);
  type.Add("m_recapPlatformScale", &Self::m_recapPlatformScale);
  type.Add("m_inspectionUnitPositionOffset", &Self::m_inspectionUnitPositionOffset);
  type.Add("m_inspectionUnitRotationOffset", &Self::m_inspectionUnitRotationOffset);
  type.Add("m_inspectionUnitScale", &Self::m_inspectionUnitScale);
  type.Add("m_newUnitOffset", &Self::m_newUnitOffset);
  type.Add("m_newUnitRotationOffset", &Self::m_newUnitRotationOffset);
  type.Add("m_newUnitScale", &Self::m_newUnitScale);
  type.Add("m_dmOfferOffset", &Self::m_dmOfferOffset);
  type.Add("m_dmOfferRotationOffset", &Self::m_dmOfferRotationOffset);
  type.Add("m_dmOfferScale", &Self::m_dmOfferScale);
  type.Add("m_vfxInstanceInfos", &Self::m_vfxInstanceInfos);
  type.Add("m_chatNodeAnchor", &Self::m_chatNodeAnchor);
  type.Add("m_effectAttachNodes", &Self::m_effectAttachNodes);
  type.Add("m_skinnedMeshRenderers", &Self::m_skinnedMeshRenderers);
  type.Add("m_otherRenderers", &Self::m_otherRenderers);
  type.Add("m_otherAnimators", &Self::m_otherAnimators);
  type.Add("m_shadowRenderer", &Self::m_shadowRenderer);
  type.Add("m_targetNode", &Self::m_targetNode);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_rotationTransform", &Self::m_rotationTransform);
  type.Add("m_pitchTransform", &Self::m_pitchTransform);
}

LogSubSystem& UnitOffsetSettings::SubSys = LogSubSystem::Create("UnitOffsetSettings", LogLevel::All);
QORV_DESCRIBE(UnitOffsetAnimationHelper) {
  type.Add("m_offsetSettings", &Self::m_offsetSettings);
}

UnitOffsetSettings::UnitOffsetSettings() = default;
UnitOffsetSettings::~UnitOffsetSettings() = default;

ClientAttackEffects* UnitOffsetSettings::ClientFX() const {
  NotBuilt("UnitOffsetSettings::ClientFX");
}
Drawn* UnitOffsetSettings::ShadowRenderer() const {
  return m_shadowRenderer.Get();
}
Animator* UnitOffsetSettings::ObjectAnimator() const {
  return m_animator.Get();
}
std::optional<Vector3> UnitOffsetSettings::GetChatNodePosition() const {
  NotBuilt("UnitOffsetSettings::GetChatNodePosition");
}
SceneObject* UnitOffsetSettings::GetAttachNode(std::string_view /*a_name*/, int32_t /*a_effectIndex*/,
                                               const Vector3& /*a_location*/) const {
  NotBuilt("UnitOffsetSettings::GetAttachNode");
}
int32_t UnitOffsetSettings::TID() {
  NotBuilt("UnitOffsetSettings::TID");
}

void UnitOffsetSettings::EnableShadow(bool /*a_enable*/) {
  NotBuilt("UnitOffsetSettings::EnableShadow");
}
void UnitOffsetSettings::ShowRenderers(bool /*a_show*/) {
  NotBuilt("UnitOffsetSettings::ShowRenderers");
}
void UnitOffsetSettings::CreateVFXs() {
  NotBuilt("UnitOffsetSettings::CreateVFXs");
}
void UnitOffsetSettings::DestroyVFXs() {
  NotBuilt("UnitOffsetSettings::DestroyVFXs");
}
void UnitOffsetSettings::SetupFXForUIRendering() {
  NotBuilt("UnitOffsetSettings::SetupFXForUIRendering");
}
void UnitOffsetSettings::OnEnabled() {
  NotBuilt("UnitOffsetSettings::OnEnabled");
}
void UnitOffsetSettings::OnDisabled() {
  NotBuilt("UnitOffsetSettings::OnDisabled");
}

void UnitOffsetAnimationHelper::Animator_EnableShadow(int32_t /*a_value*/) {
  NotBuilt("UnitOffsetAnimationHelper::Animator_EnableShadow");
}

}  // namespace qorv
