// The badge for daily missions: shown while a reward can be collected.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class DailyMissionsAlert final : public AlertUI {
  QORV_TYPE(DailyMissionsAlert, AlertUI)
 public:
  DailyMissionsAlert() = default;

  void CheckAlertStatus() override;

  void OnStarted() override;
};

}  // namespace qorv
