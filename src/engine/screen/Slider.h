// Slider is a control for setting a value by dragging a handle. ScrollBar is a slider for the position of a ScrollView.
#pragma once

#include "engine/content/BoundEvent.h"
#include "engine/screen/Control.h"

namespace qorv {

enum class SlideDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
QORV_ENUM(SlideDirection)

class Slider : public Control, public DragReadyHandler, public DragHandler {
  QORV_TYPE(Slider, Control)
 public:
  Slider() = default;

  // Raised when the value changes, also by code, except by SetQuietly.
  BoundEvent<float> onChanged;

  // From 0 to 1.
  float Value() const { return m_value; }
  void SetValue(float a_value) { Change(a_value, true); }
  void SetQuietly(float a_value) { Change(a_value, false); }

  // Sets the parts that are moved and resized within their parents. Both may be null.
  void SetParts(Ref<ScreenRect> a_handle, Ref<ScreenRect> a_fill);
  SlideDirection Direction() const { return m_direction; }
  void SetDirection(SlideDirection a_direction);

  void OnEnabled() override;
  void OnPointerDown(PointerData& a_data) override;
  void OnDragReady(PointerData&) override {}
  void OnDrag(PointerData& a_data) override;

 protected:
  void OnFieldWritten() override;
  // The length of the handle as a share of the slider's length.
  virtual float HandleShare() const { return 0; }
  void PlaceParts();

 private:
  void Change(float a_value, bool a_notifies);
  void Follow(const PointerData& a_data);

  float m_value = 0;
  SlideDirection m_direction = SlideDirection::LeftToRight;
  Ref<ScreenRect> m_handle;
  Ref<ScreenRect> m_fill;
  float m_grip = 0;  // position of the finger relative to the centre of the handle
};

class ScrollBar final : public Slider {
  QORV_TYPE(ScrollBar, Slider)
 public:
  ScrollBar() = default;

  // The visible share of the content, which is also the length of the handle.
  float Size() const { return m_size; }
  void SetSize(float a_share);

 protected:
  float HandleShare() const override { return m_size; }

 private:
  float m_size = 0.2f;
};

}  // namespace qorv
