// What rays can hit: boxes and meshes on scene objects. They stand where their object stands, at any moment.
#pragma once

#include "engine/scene/Component.h"
#include "engine/view/Mesh.h"

namespace qorv {

class RayShape : public Component {
  QORV_TYPE(RayShape, Component)
 public:
  // All that are enabled and shown, in the order of enabling.
  static const std::vector<RayShape*>& All();

  // The box around it in the object's space.
  virtual Bounds LocalBox() const = 0;
  // Where a ray of that space, whose direction may have any length, first enters the surface, in lengths of the
  // direction. False: nowhere ahead, or it starts inside.
  virtual bool Enters(const Ray& a_ray, float& a_distance) const = 0;

  // The box around it in the world, computed anew only when the shape or its object changed.
  const Bounds& WorldBox() const;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
  mutable Bounds m_worldBox;
  mutable Bounds m_localBox;
  mutable uint32_t m_placement = ~0u;
};

class RayBox final : public RayShape {
  QORV_TYPE(RayBox, RayShape)
 public:
  Vector3 center;
  Vector3 size{1, 1, 1};

  Bounds LocalBox() const override { return {center, size}; }
  bool Enters(const Ray& a_ray, float& a_distance) const override;
};

// Triangles count from both sides.
class RayMesh final : public RayShape {
  QORV_TYPE(RayMesh, RayShape)
 public:
  Ref<Mesh> mesh;

  Bounds LocalBox() const override { return mesh ? mesh->Box() : Bounds(); }
  bool Enters(const Ray& a_ray, float& a_distance) const override;
};

}  // namespace qorv
