// A colour with 8 bits per channel, for pixels and mesh vertices. Written as [255, 120, 0, 255] in content files.
#pragma once

#include <cstdint>

#include "foundation/math/Vectors.h"

namespace qorv {

struct Color32 {
  QORV_STRUCT(Color32)
  uint8_t r = 0;
  uint8_t g = 0;
  uint8_t b = 0;
  uint8_t a = 0;

  constexpr Color32() = default;
  constexpr Color32(uint8_t a_r, uint8_t a_g, uint8_t a_b, uint8_t a_a = 255) : r(a_r), g(a_g), b(a_b), a(a_a) {}
  // Rounds to the nearest value and clamps to the range from 0 to 1.
  constexpr explicit Color32(Color a_color)
      : r(Step(a_color.r)), g(Step(a_color.g)), b(Step(a_color.b)), a(Step(a_color.a)) {}
  constexpr explicit operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

  constexpr bool operator==(const Color32&) const = default;

 private:
  static constexpr uint8_t Step(float a_share) {
    return a_share > 0 ? static_cast<uint8_t>(a_share < 1 ? a_share * 255 + 0.5f : 255) : 0;
  }
};

}  // namespace qorv
