// Overrides the size that an object's content requires, or excludes the object from the layout.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

class SizeHint : public ScreenPart {
  QORV_TYPE(SizeHint, ScreenPart)
 public:
  // Negative values mean that the size of the content applies.
  float MinimumWidth() const { return m_width.minimum; }
  float MinimumHeight() const { return m_height.minimum; }
  float PreferredWidth() const { return m_width.preferred; }
  float PreferredHeight() const { return m_height.preferred; }
  float FlexibleWidth() const { return m_width.flexible; }
  float FlexibleHeight() const { return m_height.flexible; }
  void SetMinimumWidth(float a_size) { Set(m_width.minimum, a_size); }
  void SetMinimumHeight(float a_size) { Set(m_height.minimum, a_size); }
  void SetPreferredWidth(float a_size) { Set(m_width.preferred, a_size); }
  void SetPreferredHeight(float a_size) { Set(m_height.preferred, a_size); }
  void SetFlexibleWidth(float a_share) { Set(m_width.flexible, a_share); }
  void SetFlexibleHeight(float a_share) { Set(m_height.flexible, a_share); }

  // If true, the layout group above skips the object, as if it were hidden.
  bool IgnoresLayout() const { return m_ignoresLayout; }
  void SetIgnoresLayout(bool a_ignores);

  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;
  RequiredSize MeasureWidth() override { return m_width; }
  RequiredSize MeasureHeight() override { return m_height; }

 protected:
  void OnFieldWritten() override;

 private:
  void Set(float& a_field, float a_value);

  RequiredSize m_width;
  RequiredSize m_height;
  bool m_ignoresLayout = false;
};

}  // namespace qorv
