// Models: a mesh on its holder, drawn where its object stands; and one whose vertices follow bones.
#pragma once

#include "engine/view/Drawn.h"
#include "engine/view/Mesh.h"

namespace qorv {

class MeshHolder final : public Component {
  QORV_TYPE(MeshHolder, Component)
 public:
  // The mesh it shares with others.
  const Ref<Mesh>& Shared() const { return m_mesh; }
  void SetShared(Ref<Mesh> a_mesh);
  // A copy for this holder alone, made when it is first asked for; from then on that is what is drawn. None without a
  // mesh.
  const Ref<Mesh>& Own();

 private:
  Ref<Mesh> m_mesh;
  bool m_owns = false;
};

// Draws the mesh of the holder on the same object.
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
  // In the order in which the mesh numbers them. One that is missing leaves its vertices where the mesh has them.
  const std::vector<Ref<SceneObject>>& Bones() const { return m_bones; }
  void SetBones(std::vector<Ref<SceneObject>> a_bones) { m_bones = std::move(a_bones); }

  // The authored box, in the object's space: it holds the model in all its poses. Without a size the mesh's own.
  void SetLocalBox(const Bounds& a_box) { m_localBox = a_box; }
  Bounds Box() const override;

 private:
  Ref<Mesh> m_mesh;
  std::vector<Ref<SceneObject>> m_bones;
  Bounds m_localBox;
};

// The box around a box that was moved, turned and scaled.
Bounds Placed(const Bounds& a_box, const Matrix4x4& a_place);

}  // namespace qorv
