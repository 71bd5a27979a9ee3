#include "ui/flow/FullScreenUI.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FullScreenUI) {
  type.Add("m_hideDelay_Secs", &Self::m_hideDelay_Secs);
  type.Add("m_manageInTownButtons", &Self::m_manageInTownButtons);
}

void FullScreenUI::SetBackgroundVisible(bool /*a_visible*/, bool /*a_manageInTownButtons*/) {
  NotBuilt("FullScreenUI::SetBackgroundVisible");
}
Routine FullScreenUI::HideBackground(float /*a_delay*/) {
  NotBuilt("FullScreenUI::HideBackground");
}
void FullScreenUI::ShutDown() {
  NotBuilt("FullScreenUI::ShutDown");
}
void FullScreenUI::OnEnabled() {
  NotBuilt("FullScreenUI::OnEnabled");
}

}  // namespace qorv
