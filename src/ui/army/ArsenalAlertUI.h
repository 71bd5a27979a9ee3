// The badge on the town's arsenal button. It is visible if the arsenal contains something new, or a unit or tower that
// can be levelled up and that the player has not seen there since. Hidden while tokens fly to the button.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class ArsenalUI;

class ArsenalAlertUI final : public AlertUI {
  QORV_TYPE(ArsenalAlertUI, AlertUI)
 public:
  void CheckAlertStatus() override;
  void CheckStatus() { CheckAlertStatus(); }
  void SetAlertActive(bool a_active) { EnableAlert(a_active); }
  void OnShoweringTokens(bool a_showing);
  void ArsenalClosed(ArsenalUI* /*a_arsenal*/) { CheckAlertStatus(); }

  void OnEnabled() override { CheckAlertStatus(); }
  void OnStarted() override;

 private:
  int32_t m_showeringTokensCount = 0;
};

}  // namespace qorv
