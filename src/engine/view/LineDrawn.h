// A band along points in the world that always faces the camera, for beams, chains and trails of shots.
#pragma once

#include "engine/animation/Gradient.h"
#include "engine/view/Drawn.h"

namespace qorv {

class LineDrawn final : public Drawn {
  QORV_TYPE(LineDrawn, Drawn)
 public:
  // Nothing is drawn with less than two points.
  const std::vector<Vector3>& Points() const { return m_points; }
  void SetPoints(std::vector<Vector3> a_points) { m_points = std::move(a_points); }
  int Count() const { return static_cast<int>(m_points.size()); }
  void SetCount(int a_count);  // new points are at the origin
  Vector3 Point(int a_index) const;

  float startWidth = 1;
  float endWidth = 1;
  Gradient colors;  // from the first to the last point

  Bounds Box() const override;

 private:
  std::vector<Vector3> m_points;
};

}  // namespace qorv
