// The badge on the town's shop button: the shop has other goods since the player was there last.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class ShopAlertUI final : public AlertUI {
  QORV_TYPE(ShopAlertUI, AlertUI)
 public:
  void CheckAlertStatus() override;
  void CheckStatus() { CheckAlertStatus(); }

  void OnEnabled() override { CheckAlertStatus(); }
  void OnStarted() override;
  void OnDestroyed() override;
};

}  // namespace qorv
