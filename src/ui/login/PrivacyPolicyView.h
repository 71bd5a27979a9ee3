// The privacy policy as a screen. Open shows it at the start, for accepting it; OpenOptOut shows it from the options,
// for withdrawing the consent.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "ui/login/PrivacyPolicyUI.h"

namespace qorv {

class PrivacyPolicyView final : public PrivacyPolicyUI, public IQorvUIFocus {
  QORV_TYPE(PrivacyPolicyView, PrivacyPolicyUI)
 public:
  static constexpr int32_t MAIN_POLICY_TID = 1658702013;
  static constexpr int32_t OPT_OUT_TID = 1220974858;

  // Both return null if the screen cannot be opened.
  static PrivacyPolicyView* Open();
  static PrivacyPolicyView* OpenOptOut();
  static void Close(PrivacyPolicyView* a_screen);

  void CloseUI(bool a_force) override;
  void OptBackIn();
  void OptOut() { OnClickOptOut(); }

  void OnDisabled() override;

 private:
  static PrivacyPolicyView* Create(int32_t a_tid);

  bool m_allowBackButton = true;
};

}  // namespace qorv
