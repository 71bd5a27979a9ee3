// Decides for the visuals of its object whether a point of them takes hits: links within a text, pictures with holes.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class Camera;

class HitFilter {
 public:
  virtual ~HitFilter() = default;
  // A display pixel, and the camera that draws the canvas or none. It may switch its own object off.
  virtual bool TakesHit(Vector2 a_pixel, const Camera* a_camera) = 0;
};

}  // namespace qorv
