// On the model of a building: its mesh and its shadow, and what they can play.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Drawn;

class BuildingClientMeshData final : public Component {
  QORV_TYPE(BuildingClientMeshData, Component)
 public:
  BuildingClientMeshData();
  ~BuildingClientMeshData() override;

  qorv::Animator* Animator();  // of the mesh; may be none
  void SetShadowVisibility(bool a_visible);
  void SetGateOpenState(bool a_isOpen);
  void Celebrate();
  void SetVisible(bool a_visible);

  void OnStarted() override { FindAnimators(); }

 private:
  void FindAnimators();

  // Set in the content.
  Ref<SceneObject> m_mesh;
  Ref<SceneObject> m_shadow;
  std::vector<Ref<Drawn>> m_renderers;

  bool m_init = false;
  Ref<qorv::Animator> m_meshAnimator;
  Ref<qorv::Animator> m_shadowAnimator;
};

}  // namespace qorv
