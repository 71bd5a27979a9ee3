// A rectangle of grid cells including its edges, such as a zone in which units may be placed before a battle. Use
// std::optional<Rectangle> where there may be none. In JSON an empty one is written as the text "null", which reads
// back as the cell at the origin.
#pragma once

#include "foundation/math/IntVector2.h"
#include "foundation/math/Range.h"

namespace qorv {

struct Rectangle {
  QORV_STRUCT(Rectangle)
  IntRange m_rangeX;  // columns, left to right
  IntRange m_rangeY;  // rows, top to bottom

  Rectangle() = default;  // the single cell at the origin
  Rectangle(IntRange a_rangeX, IntRange a_rangeY) : m_rangeX(a_rangeX), m_rangeY(a_rangeY) {}
  // Takes any two opposite corners.
  Rectangle(IntVector2 a_point1, IntVector2 a_point2) { Set(a_point1, a_point2); }

  void Set(IntRange a_rangeX, IntRange a_rangeY) { *this = Rectangle(a_rangeX, a_rangeY); }
  void Set(IntVector2 a_point1, IntVector2 a_point2) {
    Set(IntRange(a_point1.X, a_point2.X), IntRange(a_point1.Y, a_point2.Y));
  }

  // Sizes in cells.
  int32_t Width() const { return m_rangeX.Length(); }
  int32_t Height() const { return m_rangeY.Length(); }
  int32_t Length() const { return Width() > Height() ? Width() : Height(); }
  int32_t Area() const;
  // Set the distance between the first and the last cell. Width() and Height() then return one more.
  void SetWidth(int32_t a_width);
  void SetHeight(int32_t a_height);

  int32_t MinX() const { return Left(); }
  int32_t MinY() const { return Top(); }
  int32_t Left() const { return m_rangeX.Min(); }
  int32_t Right() const { return m_rangeX.Max(); }
  int32_t Top() const { return m_rangeY.Min(); }
  int32_t Bottom() const { return m_rangeY.Max(); }
  // If an edge is moved beyond the opposite one, the two are swapped.
  void SetLeft(int32_t a_left) { m_rangeX.Set(a_left, Right()); }
  void SetRight(int32_t a_right) { m_rangeX.Set(Left(), a_right); }
  void SetTop(int32_t a_top) { m_rangeY.Set(a_top, Bottom()); }
  void SetBottom(int32_t a_bottom) { m_rangeY.Set(Top(), a_bottom); }

  // The corners in the order left top, right top, right bottom, left bottom. The index is 0 to 3, and 1 to 4 for Point.
  IntVector2 operator[](int32_t a_index) const;
  IntVector2 Point(int32_t a_pointNum) const;

  void Translate(IntVector2 a_movement);

  bool operator==(const Rectangle&) const = default;
};

}  // namespace qorv
