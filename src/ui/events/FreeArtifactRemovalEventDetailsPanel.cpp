#include "ui/events/FreeArtifactRemovalEventDetailsPanel.h"

#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(FreeArtifactRemovalEventDetailsPanel) {
  QORV_FIELDS(m_arsenalButtonGO);
}

void FreeArtifactRemovalEventDetailsPanel::OnEnabled() {
  ActiveEventEntry::OnEnabled();
  UIUtils::SetActive(m_arsenalButtonGO, true);
}
void FreeArtifactRemovalEventDetailsPanel::OnDisabled() {
  UIUtils::SetActive(m_arsenalButtonGO, false);
  ActiveEventEntry::OnDisabled();
}

}  // namespace qorv
