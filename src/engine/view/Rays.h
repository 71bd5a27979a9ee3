// Finds what a ray hits: what lies under a finger, the ground below a building.
#pragma once

#include <limits>
#include <optional>

#include "foundation/math/Vectors.h"

namespace qorv {

class RayShape;
class SceneObject;

struct RayHit {
  SceneObject* object = nullptr;
  RayShape* shape = nullptr;
  Vector3 point;
  float distance = 0;

  explicit operator bool() const { return shape != nullptr; }
};

class Rays {
 public:
  static constexpr float c_unlimited = std::numeric_limits<float>::infinity();
  // One bit for each layer. Layer 2 is left out when nobody asks for it.
  static constexpr uint32_t c_usualLayers = ~(1u << 2);

  // The nearest shape; of several at the same distance the oldest. A shape in which the ray starts does not count.
  static RayHit First(const Ray& a_ray, uint32_t a_layers = c_usualLayers, float a_length = c_unlimited);
};

}  // namespace qorv
