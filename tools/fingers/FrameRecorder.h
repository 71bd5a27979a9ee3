// Records every frame around a tile or a unit, and saves all frames in one picture.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

struct FrameRecorder {
  // Follows the last deployed unit of this kind. Before it is deployed and after its death, records `a_place`; if
  // `a_unit` is 0, always. `a_size` is the size of a frame in display pixels; the file has half the resolution.
  static void Begin(Vector3 a_place, int32_t a_unit, int a_size);
  static void End(const std::string& a_file);
};

}  // namespace qorv
