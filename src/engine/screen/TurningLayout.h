// Shares its room evenly among its children: side by side on a display that lies, in lines one below the other on one
// held upright.
#pragma once

#include "engine/screen/LayoutGroup.h"

namespace qorv {

class TurningLayout final : public LayoutGroup {
  QORV_TYPE(TurningLayout, LayoutGroup)
 protected:
  void OnResized(bool a_width, bool a_height) override;
  bool Drives(Axis) const override { return true; }
  SizeNeed NeedOfItems(Axis a_axis) const override;
  void Arrange(Axis a_axis) override;

 private:
  // Of cells next to each other.
  size_t CountAlong(Axis a_axis) const;

  float m_spacing = 0;
  int32_t m_uprightColumns = 1;
};

}  // namespace qorv
