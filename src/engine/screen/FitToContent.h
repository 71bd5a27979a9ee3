// Makes its rectangle as large as the content of the same object wants it: its text, its picture or its group. Switched
// off and on again it fits anew. Where a group above drives the size, the group has the last word. Windows whose texts
// come from elsewhere need a largest size: what is in them then shares the room that there is.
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
  // 0: as large as the content likes.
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
