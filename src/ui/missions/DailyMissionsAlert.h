// The badge of the missions of the day: something can be collected there.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class DailyMissionsAlert final : public AlertUI {
  QORV_TYPE(DailyMissionsAlert, AlertUI)
 public:
  DailyMissionsAlert() = default;

  void CheckAlertStatus() override;

  void OnStarted() override;
  void OnDestroyed() override;
};

}  // namespace qorv
