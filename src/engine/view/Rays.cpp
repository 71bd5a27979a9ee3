#include "engine/view/Rays.h"

#include <algorithm>
#include <cmath>

#include "engine/view/MeshDrawn.h"
#include "engine/view/RayBox.h"
#include "engine/view/ShownList.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RayBox) {
  type.Namespace("Engine");
  type.Property("center", &Self::Center, &Self::SetCenter);
  type.Property("size", &Self::Size, &Self::SetSize);
}

namespace {

// Tests one ray against many boxes.
class Crossing {
 public:
  explicit Crossing(const Ray& a_ray)
      : m_origin(a_ray.origin), m_inverse(1 / a_ray.direction.x, 1 / a_ray.direction.y, 1 / a_ray.direction.z) {}

  // Returns true if the ray intersects the box. a_enter is the distance at which it enters, negative if it starts
  // inside.
  bool Finds(const Bounds& a_box, float& a_enter) const {
    const Vector3 first = Scale(a_box.Min() - m_origin, m_inverse);
    const Vector3 second = Scale(a_box.Max() - m_origin, m_inverse);
    a_enter = -Rays::c_unlimited;
    float leave = Rays::c_unlimited;
    Cut(first.x, second.x, a_enter, leave);
    Cut(first.y, second.y, a_enter, leave);
    Cut(first.z, second.z, a_enter, leave);
    return a_enter <= leave && leave >= 0;
  }

 private:
  static void Cut(float a_first, float a_second, float& a_enter, float& a_leave) {
    // The sum is NaN if the ray is parallel to these two faces and lies between them or in the plane of one of them.
    if (std::isnan(a_first + a_second)) return;
    a_enter = std::max(a_enter, std::min(a_first, a_second));
    a_leave = std::min(a_leave, std::max(a_first, a_second));
  }

  Vector3 m_origin;
  Vector3 m_inverse;  // 1 / direction, for each axis
};

}  // namespace

const std::vector<RayBox*>& RayBox::All() {
  return ShownList<RayBox>::The().Items();
}
void RayBox::OnEnabled() {
  ShownList<RayBox>::The().Add(this, m_place);
}
void RayBox::OnDisabled() {
  ShownList<RayBox>::The().Remove(m_place);
}

void RayBox::SetCenter(Vector3 a_center) {
  m_bounds.center = a_center;
  m_placement = ~0u;
}
void RayBox::SetSize(Vector3 a_size) {
  m_bounds.extents = a_size * 0.5f;
  m_placement = ~0u;
}

const Bounds& RayBox::WorldBox() const {
  const uint32_t placement = Owner().PlacementVersion();
  if (m_placement != placement) {
    m_placement = placement;
    m_worldBox = Placed(m_bounds, Owner().LocalToWorld());
  }
  return m_worldBox;
}

bool RayBox::Enters(const Ray& a_ray, float& a_distance) const {
  return Crossing(a_ray).Finds(m_bounds, a_distance) && a_distance >= 0;
}

RayHit Rays::First(const Ray& a_ray, uint32_t a_layers, float a_length) {
  RayHit nearest;
  nearest.distance = a_length;
  const Crossing crossing(a_ray);
  for (RayBox* shape : RayBox::All()) {
    const SceneObject& object = shape->Owner();
    if ((a_layers >> object.Layer() & 1) == 0) continue;
    float distance = 0;
    if (!crossing.Finds(shape->WorldBox(), distance)) continue;
    // The direction is not normalised, so that distances in the object's space equal distances in the world.
    const Matrix4x4 toLocal = object.WorldToLocal();
    const Ray local{toLocal.Point(a_ray.origin), toLocal.Direction(a_ray.direction)};
    if (!shape->Enters(local, distance) || distance > nearest.distance) continue;
    const bool isYounger = nearest && distance == nearest.distance && shape->Id() > nearest.shape->Id();
    if (isYounger) continue;
    nearest = {&shape->Owner(), shape, a_ray.At(distance), distance};
  }
  return nearest;
}

}  // namespace qorv
