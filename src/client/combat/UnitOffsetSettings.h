// The component on every model of a unit. Refers to the model's renderers and nodes, and defines how screens and
// cameras show the model.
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

// An effect that is attached to a node of the model while the model is shown.
class VFXInstanceInfo final : public Object {
  QORV_TYPE(VFXInstanceInfo, Object)
 public:
  int32_t VFXTID() const { return m_vfxTID; }
  const std::string& AnchorName() const { return m_anchorName; }

 private:
  // Set by the .tree file.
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

  // --- Renderers and nodes ---
  ClientAttackEffects* ClientFX() const;
  const std::vector<Ref<SkinnedDrawn>>& SkinnedMeshRenderers() const { return m_skinnedMeshRenderers; }
  const std::vector<Ref<MeshDrawn>>& OtherRenderers() const { return m_otherRenderers; }
  const std::vector<Ref<Animator>>& OtherAnimators() const { return m_otherAnimators; }
  const std::vector<Ref<UnitParticleBehavior>>& ParticleBehaviors() const { return m_particleBehaviors; }
  Drawn* ShadowRenderer() const;
  Animator* ObjectAnimator() const;
  SceneObject* TargetNode() const { return m_targetNode.Get(); }
  SceneObject* RotationTransform() const { return m_rotationTransform.Get(); }  // null: rotate the whole view
  SceneObject* PitchTransform() const { return m_pitchTransform.Get(); }
  SceneObject* ChatNode() const { return m_chatNodeAnchor.Get(); }
  std::optional<Vector3> GetChatNodePosition() const;
  SceneObject* GetAttachNode(std::string_view a_name, int32_t a_effectIndex, const Vector3& a_location) const;
  int32_t TID();  // template id of the model

  // --- Visibility ---
  void EnableShadow(bool a_enable);  // has no effect while the renderers are hidden
  void ShowRenderers(bool a_show);   // does not change the shadow and the particles
  void CreateVFXs();
  void DestroyVFXs();
  void SetupFXForUIRendering();  // makes the model's effects visible inside a screen

  void OnEnabled() override { CreateVFXs(); }
  void OnDisabled() override { DestroyVFXs(); }

  // Set by the .tree file. Camera settings for following the unit, and offsets of the model on the screens for quests,
  // battle summary, unit details and offers.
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
  // Set by the .tree file.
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

// Allows an animation of the model to show and hide its shadow.
class UnitOffsetAnimationHelper final : public Component {
  QORV_TYPE(UnitOffsetAnimationHelper, Component)
 public:
  void Animator_EnableShadow(int32_t a_value);

 private:
  // Set by the .tree file.
  Ref<UnitOffsetSettings> m_offsetSettings;
};

}  // namespace qorv
