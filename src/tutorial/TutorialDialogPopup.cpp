#include "tutorial/TutorialDialogPopup.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TutorialPopup) {}

QORV_DESCRIBE(TutorialDialogPopup) {}

void TutorialDialogPopup::InitDialog(Ref<LocalizationText> /*a_text*/, Ref<LocalizationText> /*a_speakerName*/,
                                     int32_t /*a_iconTID*/, bool /*a_closeOnScreenTap*/, Ref<MadlibBlock> /*a_madLibs*/,
                                     float /*a_delay*/) {
  NotBuilt("TutorialDialogPopup::InitDialog");
}
void TutorialDialogPopup::CloseEvent(InputType /*a_type*/) {
  NotBuilt("TutorialDialogPopup::CloseEvent");
}

}  // namespace qorv
