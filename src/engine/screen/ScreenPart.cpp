#include "engine/screen/ScreenPart.h"

#include "engine/screen/Layout.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ScreenPart) {
  type.Namespace("Engine");
}

void ScreenPart::OnAttached() {
  Owner().MakeRect();
}

void ScreenPart::OnEnabled() {
  MarkLayout();
  MarkLooks();
}

void ScreenPart::OnDisabled() {
  MarkLayout();
  MarkLooks();
}

void ScreenPart::MarkLayout() {
  Layout::MarkForRebuild(Place());
}

void ScreenPart::MarkHeight() {
  Layout::Mark(Place(), Layout::MeasureHeight | Layout::ArrangeHeight);
}

void ScreenPart::MarkLooks() {
  Place().InvalidateCanvas();
}

}  // namespace qorv
