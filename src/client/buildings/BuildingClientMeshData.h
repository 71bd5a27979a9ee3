// The model of a building. Shows and hides its mesh and shadow, and plays their animations.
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

  qorv::Animator* Animator();  // animates the mesh; may be null
  void SetShadowVisibility(bool a_visible);
  void SetGateOpenState(bool a_isOpen);
  void Celebrate();
  void SetVisible(bool a_visible);

  void OnStarted() override { FindAnimators(); }

 private:
  void FindAnimators();

  // Set by the .tree file.
  Ref<SceneObject> m_mesh;
  Ref<SceneObject> m_shadow;
  std::vector<Ref<Drawn>> m_renderers;

  bool m_init = false;
  Ref<qorv::Animator> m_meshAnimator;
  Ref<qorv::Animator> m_shadowAnimator;
};

}  // namespace qorv
