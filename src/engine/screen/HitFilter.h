// Decides whether a point of the visuals on its object can be hit, for example for links in a text and pictures with
// holes.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class Camera;

class HitFilter {
 public:
  virtual ~HitFilter() = default;
  // a_pixel is in display pixels. a_camera draws the canvas and may be null. The function may disable its own object.
  virtual bool TakesHit(Vector2 a_pixel, const Camera* a_camera) = 0;
};

}  // namespace qorv
