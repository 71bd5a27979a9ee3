#include "engine/view/MeshDrawn.h"

#include <cmath>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MeshHolder) {
  type.Namespace("Engine");
  type.Add("mesh", &Self::m_mesh);
}
QORV_DESCRIBE(MeshDrawn) {
  type.Namespace("Engine");
}
QORV_DESCRIBE(SkinnedDrawn) {
  type.Namespace("Engine");
  type.Add("mesh", &Self::m_mesh);
  type.Add("bones", &Self::m_bones);
  type.Add("box", &Self::m_localBox);
}

void MeshHolder::SetShared(Ref<Mesh> a_mesh) {
  m_mesh = std::move(a_mesh);
  m_owns = false;
}

const Ref<Mesh>& MeshHolder::Own() {
  if (m_mesh && !m_owns) {
    m_mesh = m_mesh->Copy();
    m_owns = true;
  }
  return m_mesh;
}

Mesh* MeshDrawn::Model() const {
  const MeshHolder* holder = Get<MeshHolder>();
  return holder ? holder->Shared().Get() : nullptr;
}

Bounds MeshDrawn::Box() const {
  const Mesh* mesh = Model();
  return mesh ? Placed(mesh->Box(), Owner().LocalToWorld()) : Drawn::Box();
}

Bounds SkinnedDrawn::Box() const {
  if (!m_mesh) return Drawn::Box();
  const bool authored = m_localBox.extents != Vector3::Zero;
  return Placed(authored ? m_localBox : m_mesh->Box(), Owner().LocalToWorld());
}

Bounds Placed(const Bounds& a_box, const Matrix4x4& a_place) {
  Bounds result;
  result.center = a_place.Point(a_box.center);
  auto reach = [&](int a_row) {
    return std::abs(a_place(a_row, 0)) * a_box.extents.x + std::abs(a_place(a_row, 1)) * a_box.extents.y +
           std::abs(a_place(a_row, 2)) * a_box.extents.z;
  };
  result.extents = {reach(0), reach(1), reach(2)};
  return result;
}

}  // namespace qorv
