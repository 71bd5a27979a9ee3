// The badge on the town's arsenal button: something new waits there, or a token that can go up a level and was not seen
// as such. It stays hidden while tokens still fly to the button.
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
  void OnDestroyed() override;

 private:
  int32_t m_showeringTokensCount = 0;
};

}  // namespace qorv
