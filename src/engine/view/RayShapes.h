// Shapes that can be hit by rays: boxes that move with their scene objects.
#pragma once

#include "engine/scene/Component.h"
#include "engine/view/Mesh.h"

namespace qorv {

class RayShape : public Component {
  QORV_TYPE(RayShape, Component)
 public:
  // All enabled and shown shapes in the order of enabling.
  static const std::vector<RayShape*>& All();

  // Calculates where a ray in the object's space enters the shape, in multiples of the length of its direction. Returns
  // false if the ray misses the shape or starts inside it.
  virtual bool Enters(const Ray& a_ray, float& a_distance) const = 0;

  // The bounding box in the world. Recalculated only if the shape or its object has changed.
  const Bounds& WorldBox() const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // a_box: the bounding box in the object's space. It must exist as long as the shape.
  explicit RayShape(const Bounds& a_box) : m_box(&a_box) {}

 private:
  const Bounds* m_box;
  mutable Bounds m_knownBox;
  mutable Bounds m_worldBox;
  mutable uint32_t m_placement = ~0u;
  int m_place = -1;
};

class RayBox final : public RayShape {
  QORV_TYPE(RayBox, RayShape)
 public:
  RayBox() : RayShape(m_bounds) {}

  // In the object's space. The default is a cube with side length 1 around the origin.
  Vector3 Center() const { return m_bounds.center; }
  void SetCenter(Vector3 a_center) { m_bounds.center = a_center; }
  Vector3 Size() const { return m_bounds.Size(); }
  void SetSize(Vector3 a_size) { m_bounds.extents = a_size * 0.5f; }

  bool Enters(const Ray& a_ray, float& a_distance) const override;

 private:
  Bounds m_bounds{Vector3::Zero, Vector3::One};
};

}  // namespace qorv
