#include "foundation/math/FixedMath.h"

#include <bit>
#include <numbers>
#include <stdexcept>

namespace qorv {

namespace {

// The tables are computed at compile time, so that they do not depend on the device's math library or on the order of
// initialisation.

// Sines of the angles 0 to 1024, computed by their power series.
constexpr auto c_quarterWave = [] {
  std::array<double, FixedMath::c_quarterCircle + 1> result{};
  for (int angle = 0; angle <= FixedMath::c_quarterCircle; ++angle) {
    const double x = angle * std::numbers::pi / FixedMath::c_halfCircle;
    double sum = 1;
    for (int power = 25; power >= 1; power -= 2) sum = 1 - sum * x * x / ((power + 1) * (power + 2));
    result[angle] = sum * x;
  }
  return result;
}();

}  // namespace

constinit const std::array<FixedValue, FixedMath::c_divsPerCircle> FixedMath::s_sinTable = [] {
  std::array<FixedValue, c_divsPerCircle> result;
  for (int angle = 0; angle < c_halfCircle; ++angle) {
    const float sine = c_quarterWave[angle <= c_quarterCircle ? angle : c_halfCircle - angle];
    result[angle] = sine;
    result[angle + c_halfCircle] = -sine;
  }
  return result;
}();

constinit const std::array<std::array<int32_t, FixedMath::c_atan2Size>, FixedMath::c_atan2Size>
    FixedMath::s_atan2Table = [] {
      std::array<std::array<int32_t, c_atan2Size>, c_atan2Size> result{};
      const double* wave = c_quarterWave.data();
      for (int x = 0; x < c_atan2Size; ++x) {
        int angle = 0;
        for (int y = 1; y < c_atan2Size; ++y) {
          // The largest angle whose tangent is at most y / x. It grows with y.
          while (angle < c_quarterCircle && wave[angle + 1] * x <= wave[c_quarterCircle - angle - 1] * y) {
            ++angle;
          }
          result[y][x] = angle;
        }
      }
      return result;
    }();

namespace {

// Binary search in the falling half of the sine table, the angles 1024 to 3072. Of several equal entries, returns the
// first one that the search meets.
int32_t FindFallingSine(FixedValue a_value) {
  int32_t low = FixedMath::c_halfCircle + FixedMath::c_quarterCircle;
  int32_t high = FixedMath::c_quarterCircle;
  int32_t middle = 0;
  while (high != low) {
    middle = (low + high) / 2;
    const FixedValue sine = FixedMath::s_sinTable[middle];
    if (sine == a_value) break;
    if (sine < a_value) {
      low = middle;
    } else if (high == middle) {
      break;
    } else {
      high = middle;
    }
  }
  return middle;
}

bool IsSine(FixedValue a_value) {
  return a_value >= FixedValue::NEGONE && a_value <= FixedValue::ONE;
}

}  // namespace

int32_t FixedMath::Asin(FixedValue a_value) {
  return IsSine(a_value) ? FindFallingSine(a_value) : 0;
}

int32_t FixedMath::Acos(FixedValue a_value) {
  return IsSine(a_value) ? FindFallingSine(a_value) - c_quarterCircle : 0;
}

int32_t FixedMath::Atan2(FixedValue y, FixedValue x) {
  // Reduces the problem to the first quadrant: the result is direction * (start + angle).
  int32_t start = 0;
  int32_t direction = y < FixedValue::ZERO ? -1 : 1;
  if (x < FixedValue::ZERO) {
    x = -x;
    start = -c_halfCircle;
    direction = -direction;
  } else if (x == FixedValue::ZERO && y == FixedValue::ZERO) {
    return 0;
  }
  if (y < FixedValue::ZERO) y = -y;

  // Scales the vector so that its larger component becomes 127.
  const FixedValue scale = Max(Max(x, y) * s_invAtan2SizeMinus1, FixedValue::Epsilon);
  const FixedValue factor = FixedValue::ONE / scale;
  const int32_t column = Clamp(x * factor, FixedValue::ZERO, ATAN2_SIZE_MINUS_ONE).ToInt();
  const int32_t row = Clamp(y * factor, FixedValue::ZERO, ATAN2_SIZE_MINUS_ONE).ToInt();
  return direction * (start + s_atan2Table[row][column]);
}

void FixedMath::ThrowNegativeRoot() {
  throw std::invalid_argument("Square roots of negative numbers not supported!");
}

}  // namespace qorv
