// What rays can hit: boxes on scene objects. They stand where their object stands, at any moment.
#pragma once

#include "engine/scene/Component.h"
#include "engine/view/Mesh.h"

namespace qorv {

class RayShape : public Component {
  QORV_TYPE(RayShape, Component)
 public:
  // All that are enabled and shown, in the order of enabling.
  static const std::vector<RayShape*>& All();

  // Where a ray of the object's space, whose direction may have any length, first enters the surface, in lengths of the
  // direction. False: nowhere ahead, or it starts inside.
  virtual bool Enters(const Ray& a_ray, float& a_distance) const = 0;

  // The box around it in the world, computed anew only when the shape or its object changed.
  const Bounds& WorldBox() const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // Where the box around it in the object's space can be read from now on.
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

  // In the object's space; at first a cube with sides of 1 around its place.
  Vector3 Center() const { return m_bounds.center; }
  void SetCenter(Vector3 a_center) { m_bounds.center = a_center; }
  Vector3 Size() const { return m_bounds.Size(); }
  void SetSize(Vector3 a_size) { m_bounds.extents = a_size * 0.5f; }

  bool Enters(const Ray& a_ray, float& a_distance) const override;

 private:
  Bounds m_bounds{Vector3::Zero, Vector3::One};
};

}  // namespace qorv
