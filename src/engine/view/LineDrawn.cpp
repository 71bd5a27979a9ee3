#include "engine/view/LineDrawn.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LineDrawn) {
  type.Namespace("Engine");
  type.Add("points", &Self::m_points);
  QORV_FIELDS(startWidth, endWidth, colors);
}

void LineDrawn::SetCount(int a_count) {
  m_points.resize(static_cast<size_t>(std::max(a_count, 0)));
}

Vector3 LineDrawn::Point(int a_index) const {
  if (a_index < 0 || a_index >= Count()) throw IndexOutOfRange("The line has no point " + std::to_string(a_index));
  return m_points[static_cast<size_t>(a_index)];
}

Bounds LineDrawn::Box() const {
  if (m_points.empty()) return Drawn::Box();
  Bounds box(m_points.front(), Vector3::Zero);
  for (Vector3 point : m_points) box.Encapsulate(point);
  const float reach = std::max(startWidth, endWidth) / 2;
  box.extents += {reach, reach, reach};
  return box;
}

}  // namespace qorv
