// Shows the privacy policy: the player agrees to it, reads it, or withdraws his consent, which ends the game.
#pragma once

#include "assets/ports/StartupPort.h"
#include "engine/scene/Component.h"

namespace qorv {

class LocalizationText;
class LocalizedHyperlinkText;
class Routine;

class PrivacyPolicyUI : public Component, public IPrivacyPolicyView {
  QORV_TYPE(PrivacyPolicyUI, Component)
 public:
  PrivacyPolicyUI();
  ~PrivacyPolicyUI() override;

  std::function<void()> OnClose;  // the player has agreed
  void SetOnClose(std::function<void()> a_onClose) override { OnClose = std::move(a_onClose); }

  void OnClickAccept();
  void OnClickView();
  void OnClickOptOut();  // asks before, where there are texts for it
  void OnClickExit();

  void OnCreated() override;
  void OnStarted() override;

 private:
  Routine RefreshCR();

  // Set in the tree. Each may be missing.
  Ref<LocalizationText> m_messageOptOut;
  Ref<LocalizationText> m_textConfirmOptOut;
  Ref<LocalizationText> m_textDeclineOptOut;
  Ref<LocalizedHyperlinkText> m_policy;  // $URL$ is the address of the policy
};

}  // namespace qorv
