// The badge on the town's shop button: something there is free, or new.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class ShopAlertUI final : public AlertUI {
  QORV_TYPE(ShopAlertUI, AlertUI)
 public:
  void CheckAlertStatus() override { EnableAlert(false); }
  void CheckStatus() { CheckAlertStatus(); }
};

}  // namespace qorv
