// Components for models: MeshHolder and MeshDrawn for a rigid mesh, SkinnedDrawn for one that is moved by bones.
#pragma once

#include "engine/view/Drawn.h"
#include "engine/view/Mesh.h"

namespace qorv {

class MeshHolder final : public Component {
  QORV_TYPE(MeshHolder, Component)
 public:
  // The mesh, which other objects may share.
  const Ref<Mesh>& Shared() const { return m_mesh; }
  void SetShared(Ref<Mesh> a_mesh);
  // Returns a copy of the mesh that only this object uses, and which is drawn from then on. Created by the first call.
  // Null if there is no mesh.
  const Ref<Mesh>& Own();

 private:
  Ref<Mesh> m_mesh;
  bool m_owns = false;
};

// Draws the mesh of the MeshHolder on the same object.
class MeshDrawn final : public Drawn {
  QORV_TYPE(MeshDrawn, Drawn)
 public:
  Mesh* Model() const;
  Bounds Box() const override;
};

class SkinnedDrawn final : public Drawn {
  QORV_TYPE(SkinnedDrawn, Drawn)
 public:
  const Ref<Mesh>& Model() const { return m_mesh; }
  void SetModel(Ref<Mesh> a_mesh) { m_mesh = std::move(a_mesh); }
  // The bones in the order of the mesh's bone indices. Vertices of a missing bone are not moved.
  const std::vector<Ref<SceneObject>>& Bones() const { return m_bones; }
  void SetBones(std::vector<Ref<SceneObject>> a_bones) { m_bones = std::move(a_bones); }

  // A bounding box in the object's space that contains all poses of the model. If its size is 0, the box of the mesh is
  // used.
  void SetLocalBox(const Bounds& a_box) { m_localBox = a_box; }
  Bounds Box() const override;

 private:
  Ref<Mesh> m_mesh;
  std::vector<Ref<SceneObject>> m_bones;
  Bounds m_localBox;
};

// Returns the bounding box of a transformed box.
Bounds Placed(const Bounds& a_box, const Matrix4x4& a_place);

}  // namespace qorv
