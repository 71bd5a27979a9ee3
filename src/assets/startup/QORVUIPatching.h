// The start screen in the scene "PatchingScene". It shows the progress, hints, prompts and messages of the server
// operators, and waits for the login.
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
  InterfaceRef<IPrivacyPolicyView> m_privacyPolicyView;  // null: the player need not accept a policy
  Text m_felderwynOpsMsgTitle;
  std::vector<MessagePromptButtonData> m_messagePromptButtons;
  bool m_setOpsCallback = false;
  bool m_okForOpsMessage = false;  // set at the login; later messages are shown immediately
  std::string m_opsMessage;        // the latest message before the login
};

}  // namespace qorv
