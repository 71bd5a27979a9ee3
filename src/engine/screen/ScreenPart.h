// Base class of all screen components. They have a rectangle, can request a size, and are notified when the rectangle
// is resized.
#pragma once

#include "engine/screen/ScreenRect.h"

namespace qorv {

class ScreenPart : public Component {
  QORV_TYPE(ScreenPart, Component)
 public:
  ScreenRect& Place() const {
    ScreenRect* rect = Owner().Rect();
    if (!rect) ThrowMissingObject(this);
    return *rect;
  }

  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;

  // Called by the type registry when a field was changed without its setter.
  void FieldWasWritten() { OnFieldWritten(); }

  // Return the size that the component requires. Called by the layout only after MarkLayout. MeasureHeight is called
  // after the width was set.
  virtual RequiredSize MeasureWidth() { return {}; }
  virtual RequiredSize MeasureHeight() { return {}; }

 protected:
  friend class ScreenRect;
  ScreenPart() = default;

  // Called when the size of the rectangle has changed.
  virtual void OnResized(bool /*a_width*/, bool /*a_height*/) {}
  virtual void OnFieldWritten() {}

  // Must be called when the required size has changed.
  void MarkLayout();
  void MarkHeight();  // only the height has changed
  // Must be called when the look or the hit area has changed.
  void MarkLooks();
};

}  // namespace qorv
