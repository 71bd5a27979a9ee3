// Finds objects that are hit by a ray, such as those below a finger or the ground below a building.
#pragma once

#include <limits>
#include <optional>

#include "foundation/math/Vectors.h"

namespace qorv {

class RayBox;
class SceneObject;

struct RayHit {
  SceneObject* object = nullptr;
  RayBox* shape = nullptr;
  Vector3 point;
  float distance = 0;

  explicit operator bool() const { return shape != nullptr; }
};

class Rays {
 public:
  static constexpr float c_unlimited = std::numeric_limits<float>::infinity();
  // A bit mask of layers. By default, rays ignore layer 2.
  static constexpr uint32_t c_usualLayers = ~(1u << 2);

  // Returns the nearest box, or the oldest one if several have the same distance. Ignores boxes in which the ray
  // starts.
  static RayHit First(const Ray& a_ray, uint32_t a_layers = c_usualLayers, float a_length = c_unlimited);
};

}  // namespace qorv
