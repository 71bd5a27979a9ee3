// A colour that changes from 0 to 1: over the life of a particle, along a line.
#pragma once

#include <vector>

#include "foundation/Object.h"
#include "foundation/math/Vectors.h"

namespace qorv {

struct Gradient {
  QORV_STRUCT(Gradient)

  struct ColorKey {
    QORV_STRUCT(ColorKey)
    float time = 0;
    Color color;  // its opacity does not count
    bool operator==(const ColorKey&) const = default;
  };
  struct OpacityKey {
    QORV_STRUCT(OpacityKey)
    float time = 0;
    float opacity = 1;
    bool operator==(const OpacityKey&) const = default;
  };

  // Sorted by time. Before the first and behind the last key their values hold; without keys it is white, and solid.
  std::vector<ColorKey> colors;
  std::vector<OpacityKey> opacities;

  Color At(float a_time) const;
  bool operator==(const Gradient&) const = default;
};

}  // namespace qorv
