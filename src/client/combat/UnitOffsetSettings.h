// On every model of a unit: what it is made of, where things hang on it, and how screens and cameras frame it. The
// views of units read it every frame, effects ask it for their places.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/combat/AttachNodeInfo.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class ClientAttackEffects;
class Drawn;
class LogSubSystem;
class MeshDrawn;
class SkinnedDrawn;
class TemplateID;
class UI3DFXHelper;
class UnitParticleBehavior;

// An effect that hangs on a node of the model while that is shown.
class VFXInstanceInfo final : public Object {
  QORV_TYPE(VFXInstanceInfo, Object)
 public:
  int32_t VFXTID() const { return m_vfxTID; }
  const std::string& AnchorName() const { return m_anchorName; }

 private:
  // Set in the content.
  int32_t m_vfxTID = 0;
  std::string m_anchorName;
};

class UnitOffsetSettings final : public Component {
  QORV_TYPE(UnitOffsetSettings, Component)
 public:
  using VFXInstanceInfo = qorv::VFXInstanceInfo;
  static LogSubSystem& SubSys;

  UnitOffsetSettings();
  ~UnitOffsetSettings() override;

  // --- What it is made of ---
  ClientAttackEffects* ClientFX() const;
  const std::vector<Ref<SkinnedDrawn>>& SkinnedMeshRenderers() const { return m_skinnedMeshRenderers; }
  const std::vector<Ref<MeshDrawn>>& OtherRenderers() const { return m_otherRenderers; }
  const std::vector<Ref<Animator>>& OtherAnimators() const { return m_otherAnimators; }
  const std::vector<Ref<UnitParticleBehavior>>& ParticleBehaviors() const { return m_particleBehaviors; }
  Drawn* ShadowRenderer() const;
  Animator* ObjectAnimator() const;
  SceneObject* TargetNode() const { return m_targetNode.Get(); }
  SceneObject* RotationTransform() const { return m_rotationTransform.Get(); }  // none: the whole view turns
  SceneObject* PitchTransform() const { return m_pitchTransform.Get(); }
  SceneObject* ChatNode() const { return m_chatNodeAnchor.Get(); }
  std::optional<Vector3> GetChatNodePosition() const;
  SceneObject* GetAttachNode(std::string_view a_name, int32_t a_effectIndex, const Vector3& a_location) const;
  int32_t TID();  // the model's template

  // --- Shows and hides ---
  void EnableShadow(bool a_enable);  // only while its renderers are shown
  void ShowRenderers(bool a_show);   // without shadow and particles
  void CreateVFXs();
  void DestroyVFXs();
  void SetupFXForUIRendering();  // so that its effects are seen within a screen

  void OnEnabled() override { CreateVFXs(); }
  void OnDisabled() override { DestroyVFXs(); }

  // Set in the content. How the camera follows the unit, and where it stands in the screens of quests, of the summary,
  // of its details and of offers.
  Vector3 m_followTargetOffset{0, 5, 0};
  float m_followDist = 30;
  float m_followHeight = 25;
  Vector3 m_questOffset;
  Vector3 m_questRotationOffset;
  Vector3 m_questScale{30, 30, 30};
  int32_t m_recapSizeIndex = 0;
  Vector3 m_recapOffset;
  Vector3 m_recapScale{30, 30, 30};
  Vector3 m_recapShadowOffset;
  Vector3 m_recapPlatformScale{1, 1, 1};
  Vector3 m_inspectionUnitPositionOffset;
  Vector3 m_inspectionUnitRotationOffset;
  Vector3 m_inspectionUnitScale{30, 30, 30};
  Vector3 m_newUnitOffset;
  Vector3 m_newUnitRotationOffset;
  Vector3 m_newUnitScale{30, 30, 30};
  Vector3 m_dmOfferOffset;
  Vector3 m_dmOfferRotationOffset;
  Vector3 m_dmOfferScale{30, 30, 30};

 private:
  // Set in the content.
  std::vector<Ref<VFXInstanceInfo>> m_vfxInstanceInfos;
  Ref<SceneObject> m_chatNodeAnchor;
  std::vector<Ref<AttachNodeInfo>> m_effectAttachNodes;
  Ref<ClientAttackEffects> m_clientFX;
  std::vector<Ref<SkinnedDrawn>> m_skinnedMeshRenderers;
  std::vector<Ref<MeshDrawn>> m_otherRenderers;
  std::vector<Ref<Animator>> m_otherAnimators;
  std::vector<Ref<UnitParticleBehavior>> m_particleBehaviors;
  Ref<Drawn> m_shadowRenderer;
  Ref<SceneObject> m_targetNode;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_rotationTransform;
  Ref<SceneObject> m_pitchTransform;

  bool m_isHidden = false;
  std::vector<Ref<UI3DFXHelper>> m_instancedVFXs;
  Ref<TemplateID> m_templateID;
};

// Lets an animation of the model switch its shadow.
class UnitOffsetAnimationHelper final : public Component {
  QORV_TYPE(UnitOffsetAnimationHelper, Component)
 public:
  void Animator_EnableShadow(int32_t a_value);

 private:
  // Set in the content.
  Ref<UnitOffsetSettings> m_offsetSettings;
};

}  // namespace qorv
