#include "foundation/math/Rectangle.h"

#include "foundation/text/Numbers.h"

namespace qorv {

namespace {

int32_t Sum(int32_t a, int32_t b) {
  return static_cast<int32_t>(int64_t{a} + b);
}

}  // namespace

int32_t Rectangle::Area() const {
  return static_cast<int32_t>(int64_t{Width()} * Height());
}

void Rectangle::SetWidth(int32_t a_width) {
  m_rangeX.Set(Left(), Sum(Left(), a_width));
}
void Rectangle::SetHeight(int32_t a_height) {
  m_rangeY.Set(Top(), Sum(Top(), a_height));
}

IntVector2 Rectangle::operator[](int32_t a_index) const {
  switch (a_index) {
    case 0:
      return {Left(), Top()};
    case 1:
      return {Right(), Top()};
    case 2:
      return {Right(), Bottom()};
    case 3:
      return {Left(), Bottom()};
    default:
      throw IndexOutOfRange(ToText(a_index) + " used: Valid range is 0 - 3.");
  }
}

IntVector2 Rectangle::Point(int32_t a_pointNum) const {
  if (a_pointNum < 1 || a_pointNum > 4) throw IndexOutOfRange(ToText(a_pointNum) + " used: Valid range is 1 - 4.");
  return (*this)[a_pointNum - 1];
}

void Rectangle::Translate(IntVector2 a_movement) {
  const IntVector2 first = (*this)[0] + a_movement;
  const IntVector2 last = (*this)[2] + a_movement;
  Set(first, last);
}

}  // namespace qorv
