// Shows the privacy policy. The player can accept it, read it, or withdraw the consent, which ends the game.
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

  std::function<void()> OnClose;  // called when the player has accepted the policy
  void SetOnClose(std::function<void()> a_onClose) override { OnClose = std::move(a_onClose); }

  void OnClickAccept();
  void OnClickView();
  void OnClickOptOut();  // asks for confirmation first, if the texts for it are set
  void OnClickExit();

  void OnCreated() override;
  void OnStarted() override;

 private:
  Routine RefreshCR();

  // Set by the .tree file. Each may be null.
  Ref<LocalizationText> m_messageOptOut;
  Ref<LocalizationText> m_textConfirmOptOut;
  Ref<LocalizationText> m_textDeclineOptOut;
  Ref<LocalizedHyperlinkText> m_policy;  // $URL$ is replaced by the address of the policy
};

}  // namespace qorv
