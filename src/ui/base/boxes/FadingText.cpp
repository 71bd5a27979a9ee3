#include "ui/base/boxes/FadingText.h"

#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

QORV_DESCRIBE(FadingText) {
  QORV_FIELDS(m_text);
}

FadingText::FadingText() = default;
FadingText::~FadingText() = default;

void FadingText::SetIntValue(int32_t a_value, bool a_withPlus) {
  LocSettings::Current().SetAsNumberText(m_text, a_value, a_withPlus);
}

void FadingText::OnDisabled() {
  Destroy(&Owner());
}

}  // namespace qorv
