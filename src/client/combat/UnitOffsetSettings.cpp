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
  QORV_FIELDS(m_vfxTID, m_anchorName);
}

QORV_DESCRIBE(UnitOffsetSettings) {
  QORV_FIELDS(m_followTargetOffset, m_followDist, m_followHeight, m_questOffset, m_questRotationOffset, m_questScale,
              m_recapSizeIndex, m_recapOffset, m_recapScale, m_recapShadowOffset, m_recapPlatformScale,
              m_inspectionUnitPositionOffset, m_inspectionUnitRotationOffset, m_inspectionUnitScale, m_newUnitOffset,
              m_newUnitRotationOffset, m_newUnitScale, m_dmOfferOffset, m_dmOfferRotationOffset, m_dmOfferScale,
              m_vfxInstanceInfos, m_chatNodeAnchor, m_effectAttachNodes, m_clientFX, m_skinnedMeshRenderers,
              m_otherRenderers, m_otherAnimators, m_particleBehaviors, m_shadowRenderer, m_targetNode, m_animator,
              m_rotationTransform, m_pitchTransform);
}

QORV_DESCRIBE(UnitOffsetAnimationHelper) {
  QORV_FIELDS(m_offsetSettings);
  QORV_METHODS(Animator_EnableShadow);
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
  UIUtils::SetActive(m_shadowRenderer, a_enable && !m_isHidden);
}
void UnitOffsetSettings::ShowRenderers(bool a_show) {
  m_isHidden = !a_show;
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
    UI3DFXHelper* effect = anchor ? AssetCacher::Get().InstantiateComponent<UI3DFXHelper>(info->VFXTID()) : nullptr;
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
