#include "simulation/units/navigation/PathWindow.h"

namespace qorv {

PathWindow::PathWindow(FixedVector2 a_start, FixedVector2 a_end, FixedValue a_tolerance) : m_tolerance(a_tolerance) {
  const FixedVector2 way = a_end - a_start;
  along = way;
  along.Normalize();
  across = {along.y, -along.x};
  across.Normalize();
  length = way.Magnitude() + a_tolerance;
  m_origin = a_start - along * FixedValue::FromRaw(a_tolerance.m_rawValue >> 1);
  m_spread = FixedMath::Abs(along.x) + FixedMath::Abs(along.y);
}

}  // namespace qorv
