#include "engine/view/Rays.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/view/MeshDrawn.h"
#include "engine/view/RayShapes.h"
#include "engine/view/ShownList.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RayShape) {
  type.Namespace("Engine");
}
QORV_DESCRIBE(RayBox) {
  type.Namespace("Engine");
  type.Property("center", &Self::Center, &Self::SetCenter);
  type.Property("size", &Self::Size, &Self::SetSize);
}
QORV_DESCRIBE(RayMesh) {
  type.Namespace("Engine");
  type.Property("mesh", &Self::Surface, &Self::SetSurface);
}

namespace {

ShownList<RayShape>& List() {
  static ShownList<RayShape> list;
  return list;
}

// Asks many boxes about one ray.
class Crossing {
 public:
  explicit Crossing(const Ray& a_ray)
      : m_origin(a_ray.origin), m_once(1 / a_ray.direction.x, 1 / a_ray.direction.y, 1 / a_ray.direction.z) {}

  // Whether any of the ray lies in the box, and where it enters; that may be behind the start.
  bool Finds(const Bounds& a_box, float& a_enter) const {
    const Vector3 first = Scale(a_box.Min() - m_origin, m_once);
    const Vector3 second = Scale(a_box.Max() - m_origin, m_once);
    a_enter = -Rays::c_unlimited;
    float leave = Rays::c_unlimited;
    Cut(first.x, second.x, a_enter, leave);
    Cut(first.y, second.y, a_enter, leave);
    Cut(first.z, second.z, a_enter, leave);
    return a_enter <= leave && leave >= 0;
  }

 private:
  // Along a face within it there is no number; the order of the arguments then keeps what is known.
  static void Cut(float a_first, float a_second, float& a_enter, float& a_leave) {
    a_enter = std::max(a_enter, std::min(a_first, a_second));
    a_leave = std::min(a_leave, std::max(a_first, a_second));
  }

  Vector3 m_origin;
  Vector3 m_once;  // lengths of the ray for one unit along each axis
};

// Clockwise or not; a_distance in lengths of the direction.
bool EntersTriangle(Vector3 a_first, Vector3 a_second, Vector3 a_third, const Ray& a_ray, float& a_distance) {
  const Vector3 side1 = a_second - a_first;
  const Vector3 side2 = a_third - a_first;
  const Vector3 across = Cross(a_ray.direction, side2);
  const float volume = Dot(side1, across);
  if (volume == 0) return false;
  const Vector3 from = a_ray.origin - a_first;
  const float share1 = Dot(from, across) / volume;
  const Vector3 up = Cross(from, side1);
  const float share2 = Dot(a_ray.direction, up) / volume;
  if (share1 < 0 || share2 < 0 || share1 + share2 > 1) return false;
  a_distance = Dot(side2, up) / volume;
  return a_distance >= 0;
}

}  // namespace

const std::vector<RayShape*>& RayShape::All() {
  return List().Items();
}
void RayShape::OnEnabled() {
  List().Add(this, m_place);
}
void RayShape::OnDisabled() {
  List().Remove(m_place);
}

const Bounds& RayShape::WorldBox() const {
  const uint32_t placement = Owner().PlacementVersion();
  if (m_placement != placement || std::memcmp(&m_knownBox, m_box, sizeof m_knownBox) != 0) {
    m_placement = placement;
    m_knownBox = *m_box;
    m_worldBox = Placed(*m_box, Owner().LocalToWorld());
  }
  return m_worldBox;
}

bool RayBox::Enters(const Ray& a_ray, float& a_distance) const {
  return Crossing(a_ray).Finds(m_bounds, a_distance) && a_distance >= 0;
}

static constexpr Bounds c_nothing;

RayMesh::RayMesh() : RayShape(c_nothing) {}

void RayMesh::SetSurface(Ref<Mesh> a_mesh) {
  m_mesh = std::move(a_mesh);
  SetBox(m_mesh ? m_mesh->Box() : c_nothing);
}

bool RayMesh::Enters(const Ray& a_ray, float& a_distance) const {
  if (!m_mesh || !m_mesh->IsReadable()) return false;
  const std::vector<Vector3>& vertices = m_mesh->Vertices();
  const std::vector<uint32_t>& triangles = m_mesh->Triangles();
  a_distance = Rays::c_unlimited;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    if (std::max({triangles[i], triangles[i + 1], triangles[i + 2]}) >= vertices.size()) continue;
    float distance = 0;
    if (EntersTriangle(vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]], a_ray,
                       distance)) {
      a_distance = std::min(a_distance, distance);
    }
  }
  return a_distance < Rays::c_unlimited;
}

RayHit Rays::First(const Ray& a_ray, uint32_t a_layers, float a_length) {
  RayHit nearest;
  nearest.distance = a_length;
  const Crossing crossing(a_ray);
  for (RayShape* shape : RayShape::All()) {
    const SceneObject& object = shape->Owner();
    if ((a_layers >> object.Layer() & 1) == 0) continue;
    float distance = 0;
    if (!crossing.Finds(shape->WorldBox(), distance)) continue;
    // The direction keeps its length in the object's space, so that distances there are distances in the world.
    const Matrix4x4 toLocal = object.WorldToLocal();
    const Ray local{toLocal.Point(a_ray.origin), toLocal.Direction(a_ray.direction)};
    if (!shape->Enters(local, distance) || distance > nearest.distance) continue;
    const bool isYounger = nearest && distance == nearest.distance && shape->Id() > nearest.shape->Id();
    if (isYounger) continue;
    nearest = {&shape->Owner(), shape, a_ray.At(distance), distance};
  }
  return nearest;
}

std::optional<Vector3> Rays::Ground(const Ray& a_ray, float a_height) {
  float distance = 0;
  if (!Plane(Vector3::Up, {0, a_height, 0}).Raycast(a_ray, distance)) return std::nullopt;
  return a_ray.At(distance);
}

}  // namespace qorv
