// A SizeHint with a maximum size: larger content is limited to the maximum until it shrinks again.
#pragma once

#include "engine/screen/SizeHint.h"

namespace qorv {

class QorvLayoutElement final : public SizeHint {
  QORV_TYPE(QorvLayoutElement, SizeHint)
 public:
  float maxHeight = -1;  // -1: no maximum
  float maxWidth = -1;

  void UpdateMaxSizes();

  RequiredSize MeasureWidth() override;
  RequiredSize MeasureHeight() override;

 protected:
  void OnResized(bool a_width, bool a_height) override;
};

}  // namespace qorv
