// The strip along the straight line to a target in which a path must stay; otherwise the detour is too long. It extends
// to each side by the tolerance, and by half of it beyond the start and the end.
#pragma once

#include "foundation/math/FixedMath.h"
#include "simulation/units/navigation/QuadNode.h"

namespace qorv {

class PathWindow {
 public:
  PathWindow(FixedVector2 a_start, FixedVector2 a_end, FixedValue a_tolerance);

  bool Holds(FixedVector2 a_point) const {
    const FixedVector2 offset = a_point - m_origin;
    const FixedValue forward = FixedVector2::Dot(offset, along);
    return forward >= FixedValue::ZERO && forward <= length &&
           FixedMath::Abs(FixedVector2::Dot(offset, across)) <= m_tolerance;
  }
  // Returns false only if the window contains no point of the square.
  bool MayTouch(const QuadBounds& a_square) const {
    constexpr FixedValue c_rounding = FixedValue::ONE;
    const FixedVector2 offset = static_cast<FixedVector2>(a_square.center) - m_origin;
    const FixedValue half = (a_square.max.x - a_square.min.x) * FixedValue::POINTFIVE;
    const FixedValue reach = half * m_spread + c_rounding;
    const FixedValue forward = FixedVector2::Dot(offset, along);
    return forward >= -reach && forward <= length + reach &&
           FixedMath::Abs(FixedVector2::Dot(offset, across)) <= m_tolerance + reach;
  }

  FixedVector2 along;
  FixedVector2 across;
  FixedValue length;

 private:
  FixedVector2 m_origin;
  FixedValue m_tolerance;
  FixedValue m_spread;  // how far a square with sides of 2 extends from its centre along the line
};

}  // namespace qorv
