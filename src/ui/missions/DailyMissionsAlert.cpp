#include "ui/missions/DailyMissionsAlert.h"

#include "foundation/types/Describe.h"
#include "ui/missions/DailyMissionsPanel.h"

namespace qorv {

QORV_DESCRIBE(DailyMissionsAlert) {}

void DailyMissionsAlert::OnStarted() {
  DailyMissionsPanel::OnHasActions.Add(this, &DailyMissionsAlert::EnableAlert);
  CheckAlertStatus();
}

void DailyMissionsAlert::CheckAlertStatus() {
  DailyMissionsPanel::HasActions();  // raises OnHasActions, which updates this badge
}

}  // namespace qorv
