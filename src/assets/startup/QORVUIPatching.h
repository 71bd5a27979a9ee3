// The screen of the start: its progress, hints and questions, the wait for the login, and what the operators of the
// servers have to say. It lies in the scene "PatchingScene".
#pragma once

#include "assets/ports/StartupPort.h"
#include "assets/startup/UIPatching.h"

namespace qorv {

class QORVUIPatching final : public UIPatching {
  QORV_TYPE(QORVUIPatching, UIPatching)
 public:
  struct MessagePromptButtonData {
    QORV_STRUCT(MessagePromptButtonData)
    MessagePromptType m_type = MessagePromptType::NONE;
    Text m_okText;
    Text m_cancelText;
  };
  static constexpr int c_targetFrameRate = 30;

  QORVUIPatching() = default;
  void OnNewOperationsMessage(std::string a_operationsMessage);

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  void ShowPrivacyPolicy() override;
  Routine WaitForLogin(std::function<void()> a_onLoginError) override;
  void DisplayMessagePrompt(MessagePromptType a_promptType) override;
  void EnableProgressUI(bool a_enabled) override;
  void OnValuesUpdated() override;
  void UpdateStatus(LocalizationText* a_status) override;
  void UpdateLoopingText(const std::string& a_text) override;

 private:
  const MessagePromptButtonData* GetMessagePromptButtons(MessagePromptType a_promptType) const;
  void OnUpdateMessagePromptConfirmAndRepeat();

  InterfaceRef<ILoadingProgress> m_loadingProgressUI;
  InterfaceRef<IPrivacyPolicyView> m_privacyPolicyView;  // none: there is nothing to agree to
  Text m_felderwynOpsMsgTitle;
  std::vector<MessagePromptButtonData> m_messagePromptButtons;
  bool m_setOpsCallback = false;
  bool m_okForOpsMessage = false;  // from the login on they are shown as they come
  std::string m_opsMessage;        // the latest of those before
};

}  // namespace qorv
