// ExtendBounds enlarges the bounding boxes of meshes, so that they are not culled too early. VertexColors tints the
// vertices of a mesh; an animation can change the color.
#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/view/Mesh.h"

namespace qorv {

class ExtendBounds final : public Component {
  QORV_TYPE(ExtendBounds, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;  // restores the original bounding boxes

 private:
  struct Extended {
    Ref<Mesh> mesh;
    Bounds box;  // original bounding box
  };

  // Set by the .tree file.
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

  // Set by the .tree file.
  Color m_vertexColor{1, 1, 1, 1};

  Ref<Mesh> m_currentMesh;
  std::vector<Color> m_initialColors;
  Color m_previousColor{1, 1, 1, 1};
};

}  // namespace qorv
