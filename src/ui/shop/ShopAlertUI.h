// The badge on the town's shop button. Visible if the daily items have changed since the player's last visit, and there
// are no offers.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class ShopAlertUI final : public AlertUI {
  QORV_TYPE(ShopAlertUI, AlertUI)
 public:
  void CheckAlertStatus() override;
  void CheckStatus() { CheckAlertStatus(); }

  void OnEnabled() override;
  void OnStarted() override;

 private:
  Routine UpdateCR();
};

}  // namespace qorv
