// Distributes its space evenly among its children, with room for at least `columns` children. They form a single row on
// a display in landscape orientation, and rows of `uprightColumns` children in portrait orientation.
#pragma once

#include "engine/screen/LayoutGroup.h"

namespace qorv {

class TurningLayout final : public LayoutGroup {
  QORV_TYPE(TurningLayout, LayoutGroup)
 protected:
  void OnResized(bool a_width, bool a_height) override;
  bool Drives(Axis) const override { return true; }
  RequiredSize MeasureItems(Axis a_axis) const override;
  void Arrange(Axis a_axis) override;

 private:
  // The number of adjacent cells along the axis.
  size_t CountAlong(Axis a_axis) const;

  float m_spacing = 0;
  int32_t m_columns = 1;
  int32_t m_uprightColumns = 1;
};

}  // namespace qorv
