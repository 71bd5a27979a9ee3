// A size hint with a largest size: content that grows beyond it is held there, and let go when it shrinks.
#pragma once

#include "engine/screen/SizeHint.h"

namespace qorv {

class QorvLayoutElement final : public SizeHint {
  QORV_TYPE(QorvLayoutElement, SizeHint)
 public:
  float maxHeight = -1;  // -1: none
  float maxWidth = -1;

  void UpdateMaxSizes();

  SizeNeed MeasureWidth() override;
  SizeNeed MeasureHeight() override;

 protected:
  void OnResized(bool a_width, bool a_height) override;
};

}  // namespace qorv
