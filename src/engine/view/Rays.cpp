#include "engine/view/Rays.h"

#include <algorithm>
#include <cmath>

#include "engine/types/Describe.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/RayShapes.h"
#include "engine/view/ShownList.h"

namespace qorv {

QORV_DESCRIBE(RayShape) {}
QORV_DESCRIBE(RayBox) {
  type.Add("center", &Self::center);
  type.Add("size", &Self::size);
}
QORV_DESCRIBE(RayMesh) {
  type.Add("mesh", &Self::mesh);
}

namespace {

ShownList<RayShape>& List() {
  static ShownList<RayShape> list;
  return list;
}

// The part of the ray that lies between the two faces across one axis.
void Cut(float a_from, float a_along, float a_low, float a_high, float& a_enter, float& a_leave) {
  const float once = 1 / a_along;
  const float first = (a_low - a_from) * once;
  const float second = (a_high - a_from) * once;
  a_enter = std::max(a_enter, std::min(first, second));
  a_leave = std::min(a_leave, std::max(first, second));
}

// The part of the ray that lies in the box; it may begin behind the start.
bool Crosses(const Bounds& a_box, const Ray& a_ray, float& a_enter) {
  float enter = -Rays::c_unlimited;
  float leave = Rays::c_unlimited;
  const Vector3 low = a_box.Min();
  const Vector3 high = a_box.Max();
  Cut(a_ray.origin.x, a_ray.direction.x, low.x, high.x, enter, leave);
  Cut(a_ray.origin.y, a_ray.direction.y, low.y, high.y, enter, leave);
  Cut(a_ray.origin.z, a_ray.direction.z, low.z, high.z, enter, leave);
  a_enter = enter;
  return enter <= leave && leave >= 0;
}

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
  const Bounds local = LocalBox();
  if (m_placement != placement || m_localBox != local) {
    m_placement = placement;
    m_localBox = local;
    m_worldBox = Placed(local, Owner().LocalToWorld());
  }
  return m_worldBox;
}

bool RayBox::Enters(const Ray& a_ray, float& a_distance) const {
  return Crosses({center, size}, a_ray, a_distance) && a_distance >= 0;
}

bool RayMesh::Enters(const Ray& a_ray, float& a_distance) const {
  if (!mesh || !mesh->IsReadable()) return false;
  const std::vector<Vector3>& vertices = mesh->Vertices();
  const std::vector<uint32_t>& triangles = mesh->Triangles();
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
  for (RayShape* shape : RayShape::All()) {
    const SceneObject& object = shape->Owner();
    float distance = 0;
    if (!Crosses(shape->WorldBox(), a_ray, distance) || distance > nearest.distance) continue;
    if ((a_layers >> object.Layer() & 1) == 0) continue;
    // The direction keeps its length in the object's space, so that distances there are distances in the world.
    const Matrix4x4 toLocal = object.WorldToLocal();
    const Ray local{toLocal.Point(a_ray.origin), toLocal.Direction(a_ray.direction)};
    if (!shape->Enters(local, distance) || distance > nearest.distance) continue;
    const bool older = nearest && distance == nearest.distance && shape->Id() > nearest.shape->Id();
    if (older) continue;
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
