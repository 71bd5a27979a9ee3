// A colour as a function of a number from 0 to 1, such as the age of a particle or the position on a line.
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
    Color color;  // its opacity is ignored
    bool operator==(const ColorKey&) const = default;
  };
  struct OpacityKey {
    QORV_STRUCT(OpacityKey)
    float time = 0;
    float opacity = 1;
    bool operator==(const OpacityKey&) const = default;
  };

  // Both lists are sorted by time. Outside of the keys the value of the nearest key applies. Without keys the gradient
  // is opaque white.
  std::vector<ColorKey> colors;
  std::vector<OpacityKey> opacities;

  Color At(float a_time) const;
  bool operator==(const Gradient&) const = default;
};

}  // namespace qorv
