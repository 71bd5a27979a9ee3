#include "engine/screen/FitToContent.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Fit) {
  type.Namespace("Engine");
  QORV_MEMBERS(Fit, Off, Minimum, Preferred);
}

QORV_DESCRIBE(FitToContent) {
  type.Namespace("Engine");
  type.Add("width", &Self::m_width).Then<&ScreenPart::FieldWasWritten>();
  type.Add("height", &Self::m_height).Then<&ScreenPart::FieldWasWritten>();
  type.Add("largestWidth", &Self::m_largestWidth).Then<&ScreenPart::FieldWasWritten>();
  type.Add("largestHeight", &Self::m_largestHeight).Then<&ScreenPart::FieldWasWritten>();
}

void FitToContent::OnAttached() {
  ScreenPart::OnAttached();
  Place().m_fitter = this;
}

void FitToContent::SetWidth(Fit a_fit) {
  if (m_width == a_fit) return;
  m_width = a_fit;
  MarkLayout();
}

void FitToContent::SetHeight(Fit a_fit) {
  if (m_height == a_fit) return;
  m_height = a_fit;
  MarkLayout();
}

void FitToContent::SetLargest(Axis a_axis, float a_size) {
  float& largest = a_axis == Axis::Horizontal ? m_largestWidth : m_largestHeight;
  if (largest == a_size) return;
  largest = a_size;
  MarkLayout();
}

}  // namespace qorv
