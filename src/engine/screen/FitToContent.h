// Resizes its rectangle to the size of the content on the same object: a text, a picture or a layout group. If a layout
// group above sets the size, that takes precedence. Boxes with text from external sources need a maximum size, which
// their content then has to share.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

enum class Fit { Off, Minimum, Preferred };
QORV_ENUM(Fit)

class FitToContent final : public ScreenPart {
  QORV_TYPE(FitToContent, ScreenPart)
 public:
  Fit Width() const { return m_width; }
  Fit Height() const { return m_height; }
  Fit Along(Axis a_axis) const { return a_axis == Axis::Horizontal ? m_width : m_height; }
  void SetWidth(Fit a_fit);
  void SetHeight(Fit a_fit);
  // The maximum size; 0: unlimited.
  float Largest(Axis a_axis) const { return a_axis == Axis::Horizontal ? m_largestWidth : m_largestHeight; }
  void SetLargest(Axis a_axis, float a_size);

  void OnAttached() override;

 protected:
  void OnFieldWritten() override { MarkLayout(); }

 private:
  Fit m_width = Fit::Off;
  Fit m_height = Fit::Off;
  float m_largestWidth = 0;
  float m_largestHeight = 0;
};

}  // namespace qorv
