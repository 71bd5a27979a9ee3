// A mesh of the ground, such as a piece of road or an object on an empty tile. TownRenderer merges all pieces that use
// the same material.
#pragma once

#include "engine/scene/Component.h"
#include "engine/view/Material.h"
#include "engine/view/Mesh.h"

namespace qorv {

class EnvironmentMesh final : public Component {
  QORV_TYPE(EnvironmentMesh, Component)
 public:
  const Ref<Mesh>& MeshData() const { return m_meshData; }
  const Ref<Material>& MeshMaterial() const { return m_meshMaterial; }

 private:
  Ref<Mesh> m_meshData;
  Ref<Material> m_meshMaterial;
};

}  // namespace qorv
