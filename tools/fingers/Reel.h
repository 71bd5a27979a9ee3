// Each frame from here on, cut out around a tile or around a fighter, and all of them in one picture.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

struct Reel {
  // The last fighter of that kind who was sent, wherever he goes; the place until he is there, and where he fell. 0:
  // the place alone. The sides of a picture are a_size pixels long, half as many in the file.
  static void Begin(Vector3 a_place, int32_t a_unit, int a_size);
  static void End(const std::string& a_file);
};

}  // namespace qorv
