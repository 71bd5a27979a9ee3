#include "ui/missions/NewspaperEntry.h"

#include "engine/screen/Button.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(NewspaperEntry) {
  QORV_METHODS(OnClicked);
}

NewspaperEntry::NewspaperEntry() = default;
NewspaperEntry::~NewspaperEntry() = default;

void NewspaperEntry::SetTappable(bool a_isTappable) {
  UIUtils::SetInteractive(Get<Button>(), a_isTappable);
}

}  // namespace qorv
