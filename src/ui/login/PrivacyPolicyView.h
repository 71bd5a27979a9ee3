// The privacy policy as a screen: at the start the player agrees to it, from the options he can take that back.
#pragma once

#include "client/input/IQorvUIFocus.h"
#include "ui/login/PrivacyPolicyUI.h"

namespace qorv {

class PrivacyPolicyView final : public PrivacyPolicyUI, public IQorvUIFocus {
  QORV_TYPE(PrivacyPolicyView, PrivacyPolicyUI)
 public:
  static constexpr int32_t MAIN_POLICY_TID = 1658702013;
  static constexpr int32_t OPT_OUT_TID = 1220974858;

  // None when the screen cannot be made.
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
