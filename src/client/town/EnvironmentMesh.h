// A piece of the ground: a shape of road, or what stands on an empty tile. The town merges all pieces of one material.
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
