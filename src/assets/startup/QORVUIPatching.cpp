#include "assets/startup/QORVUIPatching.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "net/ClientConfig.h"
#include "net/Connectivity.h"
#include "net/NetworkHelpers.h"
#include "net/ports/MessageBoxPort.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(QORVUIPatching::MessagePromptButtonData) {
  type.In<QORVUIPatching>();
  QORV_FIELDS(m_type, m_okText, m_cancelText);
}
QORV_DESCRIBE(QORVUIPatching) {
  QORV_FIELDS(m_loadingProgressUI, m_privacyPolicyView, m_felderwynOpsMsgTitle, m_messagePromptButtons);
}

static LogSubSystem& SubSys = LogSubSystem::Create("QORVUIPatching", LogLevel::All);

template <class View>
static void Show(const InterfaceRef<View>& a_view) {
  if (const Ref<Component> component = As<Component>(a_view.Holder())) component->Owner().SetActive(true);
}

void QORVUIPatching::OnCreated() {
  if (!Device::Facts().debugBuild) FrameLoop::SetTargetRate(c_targetFrameRate);
  if (!m_loadingProgressUI) return;
  Show(m_loadingProgressUI);
  m_loadingProgressUI->AnimateIntro();
  m_loadingProgressUI->SetSoundBannerActive(false);
  m_loadingProgressUI->SetBarFill(0);
  m_loadingProgressUI->SetHintText("");
}

void QORVUIPatching::OnFrame() {
  if (m_nextStage == Stage::Initialize && !m_setOpsCallback) {
    Reachability::OperationsMessage.Add(this, &QORVUIPatching::OnNewOperationsMessage);
    m_setOpsCallback = true;
  }
  const bool isInitialized = m_currentStage == Stage::Initialize;
  UIPatching::OnFrame();
  if (isInitialized) Connectivity::Instance();  // creates the instance, which monitors the connection from now on
}

void QORVUIPatching::OnNewOperationsMessage(std::string a_operationsMessage) {
  if (m_okForOpsMessage && !a_operationsMessage.empty()) {
    MessageBoxPort::Get().QorvOpsMessage(m_felderwynOpsMsgTitle, a_operationsMessage);
  } else {
    m_opsMessage = std::move(a_operationsMessage);  // an empty text cancels the previous message
  }
}

Routine QORVUIPatching::WaitForLogin(std::function<void()> a_onLoginError) {
  const ClientConfig& config = ClientConfig::Get();
  co_await While([&] { return !config.IsInitialized(); });
  if (!m_opsMessage.empty()) MessageBoxPort::Get().QorvOpsMessage(m_felderwynOpsMsgTitle, m_opsMessage);
  m_okForOpsMessage = true;
  if (m_loadingProgressUI && config.Get("VersionDisplayed") != "off") {
    m_loadingProgressUI->SetVersionText(config.GetVersionInformation(false));
  }
  StartupPort& port = StartupPort::Get();
  try {
    port.BeginLogin();
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "Cannot start the login: " + error);
    a_onLoginError();
    co_return;
  }
  co_await While([&] { return !port.HasLoggedIn(); });
  co_await Through(UIPatching::WaitForLogin(nullptr));
}

void QORVUIPatching::ShowPrivacyPolicy() {
  if (!m_privacyPolicyView) return UIPatching::ShowPrivacyPolicy();
  Show(m_privacyPolicyView);
  m_privacyPolicyView->SetOnClose([this] { m_privacyPolicyOptedIn = true; });
}

// --- Progress ---

void QORVUIPatching::EnableProgressUI(bool a_enabled) {
  if (m_loadingProgressUI) m_loadingProgressUI->SetBarFillActive(a_enabled);
}

void QORVUIPatching::OnValuesUpdated() {
  if (m_loadingProgressUI) m_loadingProgressUI->SetBarFill(TotalProgressPercent());
}

void QORVUIPatching::UpdateStatus(LocalizationText* a_status) {
  if (m_loadingProgressUI && a_status) m_loadingProgressUI->SetLoadingText(a_status->Text());
}

void QORVUIPatching::UpdateLoopingText(const std::string& a_text) {
  if (!m_loadingProgressUI || a_text.empty()) return;
  m_loadingProgressUI->SetHintText(a_text);
  m_loadingProgressUI->SetSoundBannerActive(true);
}

// --- Prompts ---

void QORVUIPatching::DisplayMessagePrompt(MessagePromptType a_promptType) {
  if (!MessageBoxPort::IsInstalled()) return UIPatching::DisplayMessagePrompt(a_promptType);
  const MessagePromptData prompt = GetMessagePrompt(a_promptType);
  MessageBoxPort::Box box;
  box.text = prompt.m_text;
  box.hasCloseButton = false;
  box.arguments = New<MadlibBlock>();
  box.arguments->AddArg("ERROR_CODE", Enum_Extension::GetDescription(a_promptType));
  box.arguments->AddArg("DBG",
                        StartupPort::Get().IsConsoleEnabled() ? NetworkHelpers::GetLocalIPInfo() : std::string());
  // The message box may outlive this screen. The Ref is null then.
  const auto answer = [self = Ref<QORVUIPatching>(this)](void (QORVUIPatching::*a_answer)()) {
    return [self, a_answer] {
      if (self) (self.Get()->*a_answer)();
    };
  };
  box.onOK = answer(&QORVUIPatching::OnMessagePromptConfirm);
  box.onNo = answer(&QORVUIPatching::OnMessagePromptDeny);
  if (!prompt.m_canDismiss) {
    if (a_promptType == MessagePromptType::GAME_UPDATE_REQUIRED) {
      box.onOK = answer(&QORVUIPatching::OnUpdateMessagePromptConfirmAndRepeat);
    }
    MessageBoxPort::Get().QorvOK(std::move(box));
  } else if (const MessagePromptButtonData* buttons = GetMessagePromptButtons(a_promptType)) {
    MessageBoxPort::Get().GreenRed(std::move(box), buttons->m_okText, buttons->m_cancelText);
  } else {
    MessageBoxPort::Get().QorvYesNo(std::move(box));
  }
}

const QORVUIPatching::MessagePromptButtonData* QORVUIPatching::GetMessagePromptButtons(
    MessagePromptType a_promptType) const {
  const auto found = std::ranges::find(m_messagePromptButtons, a_promptType, &MessagePromptButtonData::m_type);
  return found == m_messagePromptButtons.end() ? nullptr : &*found;
}

// Repeats the prompt, since this client cannot be used any more. OpenUpdatePage may show a message, which must appear
// above the prompt.
void QORVUIPatching::OnUpdateMessagePromptConfirmAndRepeat() {
  DisplayMessagePrompt(MessagePromptType::GAME_UPDATE_REQUIRED);
  AssetFactoryPatcher::OpenUpdatePage();
}

}  // namespace qorv
