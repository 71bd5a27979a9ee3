/*
 * Registers the text field of FadingText by name; SetIntValue passes its own name to NotBuilt.
 */
#include "ui/base/FadingText.h"

#include "client/NotBuilt.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FadingText) {
  type.Add("m_text", &Self::m_text);
}

FadingText::FadingText() = default;
FadingText::~FadingText() = default;

void FadingText::SetIntValue(int32_t, bool) {
  NotBuilt("FadingText::SetIntValue");
}

}  // namespace qorv
