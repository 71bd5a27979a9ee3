#include "client/combat/UnitOffsetSettings.h"

#include "assets/AssetCacher.h"
#include "client/combat/AttachNodeInfo.h"
#include "client/combat/UI3DFXHelper.h"
#include "client/effects/ClientAttackEffects.h"
#include "client/effects/UnitParticleBehavior.h"
#include "client/start/ClientConstants.h"
#include "engine/animation/Animator.h"
#include "engine/content/TemplateObject.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "engine/view/MeshDrawn.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/scene/Transform_Extension.h"
#include "ui/base/UIUtils.h"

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
  type.Add("m_clientFX", &Self::m_clientFX);
  type.Add("m_skinnedMeshRenderers", &Self::m_skinnedMeshRenderers);
  type.Add("m_otherRenderers", &Self::m_otherRenderers);
  type.Add("m_otherAnimators", &Self::m_otherAnimators);
  type.Add("m_particleBehaviors", &Self::m_particleBehaviors);
  type.Add("m_shadowRenderer", &Self::m_shadowRenderer);
  type.Add("m_targetNode", &Self::m_targetNode);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_rotationTransform", &Self::m_rotationTransform);
  type.Add("m_pitchTransform", &Self::m_pitchTransform);
}

QORV_DESCRIBE(UnitOffsetAnimationHelper) {
  type.Add("m_offsetSettings", &Self::m_offsetSettings);
  type.Method("Animator_EnableShadow", &Self::Animator_EnableShadow);
}

LogSubSystem& UnitOffsetSettings::SubSys = LogSubSystem::Create("UnitOffsetSettings", LogLevel::All);

UnitOffsetSettings::UnitOffsetSettings() = default;
UnitOffsetSettings::~UnitOffsetSettings() = default;

ClientAttackEffects* UnitOffsetSettings::ClientFX() const {
  return m_clientFX.Get();
}
Drawn* UnitOffsetSettings::ShadowRenderer() const {
  return m_shadowRenderer.Get();
}
Animator* UnitOffsetSettings::ObjectAnimator() const {
  return m_animator.Get();
}
std::optional<Vector3> UnitOffsetSettings::GetChatNodePosition() const {
  return m_chatNodeAnchor ? std::optional(m_chatNodeAnchor->Position()) : std::nullopt;
}
SceneObject* UnitOffsetSettings::GetAttachNode(std::string_view a_name, int32_t a_effectIndex,
                                               const Vector3& a_location) const {
  return AttachNodeInfo::GetAttachNodeFromList(m_effectAttachNodes, a_name, a_effectIndex, a_location);
}
int32_t UnitOffsetSettings::TID() {
  if (!m_templateID) m_templateID = Get<TemplateID>();
  return TemplateID::IdOf(m_templateID.Get());
}

void UnitOffsetSettings::EnableShadow(bool a_enable) {
  UIUtils::SetActive(m_shadowRenderer, a_enable);
}
void UnitOffsetSettings::ShowRenderers(bool a_show) {
  const auto show = [&](const auto& a_components) {
    for (const auto& component : a_components) {
      if (component) component->SetEnabled(a_show);
    }
  };
  show(m_skinnedMeshRenderers);
  show(m_otherRenderers);
  show(m_otherAnimators);
}

void UnitOffsetSettings::CreateVFXs() {
  if (!m_instancedVFXs.empty()) return;
  for (const Ref<VFXInstanceInfo>& info : m_vfxInstanceInfos) {
    if (!info || info->VFXTID() == 0 || info->AnchorName().empty()) continue;
    SceneObject* anchor = TransformUtils::FindNode(&Owner(), info->AnchorName());
    AssetCacher* cacher = anchor ? AssetCacher::Instance() : nullptr;
    UI3DFXHelper* effect = cacher ? cacher->InstantiateComponent<UI3DFXHelper>(info->VFXTID()) : nullptr;
    if (!effect) continue;
    Transform_Extension::Reset(&effect->Owner());
    effect->Owner().SetParent(anchor, Keep::Local);
    m_instancedVFXs.push_back(effect);
  }
}
void UnitOffsetSettings::DestroyVFXs() {
  for (const Ref<UI3DFXHelper>& effect : m_instancedVFXs) {
    if (effect) Destroy(&effect->Owner());
  }
  m_instancedVFXs.clear();
}
void UnitOffsetSettings::SetupFXForUIRendering() {
  for (const Ref<UI3DFXHelper>& effect : m_instancedVFXs) {
    if (effect) effect->SetSortingLayer(std::string(ClientConstants::SORTINGLAYER_UI_FX));
  }
}

void UnitOffsetAnimationHelper::Animator_EnableShadow(int32_t a_value) {
  if (m_offsetSettings) m_offsetSettings->EnableShadow(a_value != 0);
}

}  // namespace qorv
