// A box that moves with its scene object and can be hit by rays.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class RayBox final : public Component {
  QORV_TYPE(RayBox, Component)
 public:
  // All enabled and shown boxes in the order of enabling.
  static const std::vector<RayBox*>& All();

  // In the object's space. The default is a cube with side length 1 around the origin.
  Vector3 Center() const { return m_bounds.center; }
  void SetCenter(Vector3 a_center);
  Vector3 Size() const { return m_bounds.Size(); }
  void SetSize(Vector3 a_size);

  // Calculates where a ray in the object's space enters the box, in multiples of the length of its direction. Returns
  // false if the ray misses the box or starts inside it.
  bool Enters(const Ray& a_ray, float& a_distance) const;

  // The bounding box in the world. Recalculated only if the box or its object has changed.
  const Bounds& WorldBox() const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Bounds m_bounds{Vector3::Zero, Vector3::One};
  mutable Bounds m_worldBox;
  mutable uint32_t m_placement = ~0u;  // of the object when m_worldBox was calculated
  int m_place = -1;
};

}  // namespace qorv
