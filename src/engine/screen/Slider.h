// A value that is set by dragging a handle, and the bar that does the same for a list's place.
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

  // Raised when the value changes, whoever changed it.
  BoundEvent<float> onChanged;

  // From 0 to 1.
  float Value() const { return m_value; }
  void SetValue(float a_value) { Change(a_value, true); }
  void SetQuietly(float a_value) { Change(a_value, false); }

  // They move and grow within their own parents. Either may be missing.
  void SetParts(Ref<ScreenRect> a_handle, Ref<ScreenRect> a_fill);
  SlideDirection Direction() const { return m_direction; }
  void SetDirection(SlideDirection a_direction);

  void OnEnabled() override;
  void OnPointerDown(PointerData& a_data) override;
  void OnDragReady(PointerData&) override {}
  void OnDrag(PointerData& a_data) override;

 protected:
  void OnFieldWritten() override;
  // How much of the way the handle itself takes.
  virtual float HandleShare() const { return 0; }
  void PlaceParts();

 private:
  void Change(float a_value, bool a_tells);
  void Follow(const PointerData& a_data);

  float m_value = 0;
  SlideDirection m_direction = SlideDirection::LeftToRight;
  Ref<ScreenRect> m_handle;
  Ref<ScreenRect> m_fill;
  float m_grip = 0;  // where the finger holds the handle, from its middle
};

class ScrollBar final : public Slider {
  QORV_TYPE(ScrollBar, Slider)
 public:
  ScrollBar() = default;

  // The share of the whole that can be seen: the length of the handle.
  float Size() const { return m_size; }
  void SetSize(float a_share);

 protected:
  float HandleShare() const override { return m_size; }

 private:
  float m_size = 0.2f;
};

}  // namespace qorv
