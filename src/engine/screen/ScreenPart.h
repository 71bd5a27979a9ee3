// Base of the components that belong to screens: they have a rectangle, may ask for a size, and hear when it changes.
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

  // Called by the registry after a field was written without its setter.
  void FieldWasWritten() { OnFieldWritten(); }

  // What it wants to have; asked for by the layout only after MarkLayout(). The height is asked for once the width is
  // set.
  virtual SizeNeed MeasureWidth() { return {}; }
  virtual SizeNeed MeasureHeight() { return {}; }

 protected:
  friend class ScreenRect;
  ScreenPart() = default;

  // The rectangle has another size.
  virtual void OnResized(bool /*a_width*/, bool /*a_height*/) {}
  virtual void OnFieldWritten() {}

  // The wanted size changed.
  void MarkLayout();
  void MarkHeight();  // only its height
  // It looks different, or takes other hits.
  void MarkLooks();
};

}  // namespace qorv
