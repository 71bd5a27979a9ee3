// Two helpers on models of the content: one makes the box wider by which it is decided whether a mesh is drawn, the
// other tints a mesh's vertices, which an animation may do.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/view/Mesh.h"

namespace qorv {

class ExtendBounds final : public Component {
  QORV_TYPE(ExtendBounds, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;  // the boxes are as before

 private:
  struct Extended {
    Ref<Mesh> mesh;
    Bounds box;  // as it was
  };

  // Set in the content.
  Vector3 m_boundsOffset;
  bool m_applyToChildren = false;

  std::vector<Extended> m_meshes;
};

class VertexColors final : public Component {
  QORV_TYPE(VertexColors, Component)
 public:
  void OnEnabled() override;
  void OnFrame() override;

 private:
  void UpdateColors();

  // Set in the content.
  Color m_vertexColor{1, 1, 1, 1};

  Ref<Mesh> m_currentMesh;
  std::vector<Color> m_initialColors;
  Color m_previousColor{1, 1, 1, 1};
};

}  // namespace qorv
