#include "ui/base/boxes/MessageBox.h"

#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "ui/base/UIManager.h"
#include "ui/base/UISettings.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(MessageBox::MessageBoxButton) {
  type.In<MessageBox>();
  QORV_FIELDS(m_object, m_button, m_text, m_icon);
}

QORV_DESCRIBE(MessageBox) {
  type.Namespace("Platform.UIManagement");
  QORV_FIELDS(m_messageText, m_image, m_buttons, m_networkErrorIcon, m_yesIcon, m_noIcon, m_retryText, m_okText,
              m_cancelText, m_helpText, m_closeText, m_quitText);
  QORV_METHODS(OnButtonClick);
}

// --- ButtonConfig and MessageBoxButton ---

MessageBox::ButtonConfig::ButtonConfig() = default;
MessageBox::ButtonConfig::ButtonConfig(Callback a_onClick, Ref<LocalizationText> a_caption, Ref<Sprite> a_icon)
    : OnClick(std::move(a_onClick)), Caption(std::move(a_caption)), Icon(std::move(a_icon)) {}
MessageBox::ButtonConfig::ButtonConfig(const ButtonConfig&) = default;
MessageBox::ButtonConfig& MessageBox::ButtonConfig::operator=(const ButtonConfig&) = default;
MessageBox::ButtonConfig::~ButtonConfig() = default;

MessageBox::MessageBoxButton::MessageBoxButton() = default;
MessageBox::MessageBoxButton::~MessageBoxButton() = default;

void MessageBox::MessageBoxButton::Initialize(const std::optional<ButtonConfig>& a_config,
                                              const Ref<MadlibBlock>& a_madlibs, Callback a_callback) {
  m_config = a_config;
  m_callback = std::move(a_callback);
  UIUtils::SetActive(m_object, m_config.has_value());
  if (!m_config) return;
  UIUtils::SetActive(m_icon, m_config->Icon != nullptr);
  if (m_icon && m_config->Icon) m_icon->SetSprite(m_config->Icon);
  UIUtils::SetActive(m_text, m_config->Caption != nullptr);
  if (m_config->Caption) UIUtils::SetText(m_text, m_config->Caption, a_madlibs);
  if (!m_button) return;
  m_button->isFinal = false;
  m_button->onClick.Remove(this, &MessageBoxButton::OnClick);
  m_button->onClick.Add(this, &MessageBoxButton::OnClick);
}

void MessageBox::MessageBoxButton::SetInteractable(bool a_interactable) {
  UIUtils::SetInteractive(m_button, a_interactable);
}

void MessageBox::MessageBoxButton::IgnoreLateTaps() {
  if (m_button) m_button->isFinal = true;
}

// Copies both callbacks first: onClick may open the next question and overwrite this slot. The box also closes after an
// error in onClick.
void MessageBox::MessageBoxButton::OnClick() {
  const Callback onClick = m_config ? m_config->OnClick : nullptr;
  const Callback close = m_callback;
  if (onClick) Guarded(nullptr, "the answer to a message box", onClick);
  if (close) close();
}

// --- Opening and closing ---

MessageBox::MessageBox() {
  for (Ref<LocalizationText>* text : {&m_retryText, &m_okText, &m_cancelText, &m_helpText, &m_closeText, &m_quitText}) {
    *text = New<LocalizationText>();
  }
}
MessageBox::~MessageBox() = default;

int32_t MessageBox::TID() {
  static int32_t s_tid = 0;
  if (s_tid == 0) s_tid = UISettings::ReadTID("MessageBoxTID");
  return s_tid;
}

MessageBox* MessageBox::Open() {
  UIManager* manager = UIManager::Instance();
  return manager ? manager->OpenUI<MessageBox>(TID()) : nullptr;
}

void MessageBox::Close(MessageBox* a_box) {
  UIManager* manager = UIManager::Instance();
  if (manager) manager->CloseUI(a_box);
}

void MessageBox::Initialize(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs,
                            const Ref<Texture>& a_icon, const ButtonConfigs& a_buttons) {
  UIUtils::SetText(m_messageText, a_message, a_madlibs);
  UIUtils::SetActive(m_image, a_icon != nullptr);
  if (m_image) m_image->SetTexture(a_icon);
  for (size_t i = 0; i < m_buttons.size(); ++i) {
    if (!m_buttons[i]) continue;
    m_buttons[i]->Initialize(i < a_buttons.size() ? a_buttons[i] : std::nullopt, a_madlibs,
                             [this] { OnButtonClick(); });
  }
}

void MessageBox::ProtectFirstAnswer() {
  if (!m_buttons.empty() && m_buttons[0]) m_buttons[0]->IgnoreLateTaps();
}

// --- Standard messages ---

namespace {

using Config = MessageBox::ButtonConfig;

// Opens the box and initialises it with the icon and buttons that a_fill returns; a_fill receives the box to use its
// default texts and icons.
template <class Fill>
MessageBox* OpenWith(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs, Fill a_fill) {
  MessageBox* box = MessageBox::Open();
  if (!box) return nullptr;
  const auto [icon, buttons] = a_fill(*box);
  box->Initialize(a_message, a_madlibs, icon, buttons);
  return box;
}
using Filling = std::pair<Ref<Texture>, MessageBox::ButtonConfigs>;

}  // namespace

MessageBox* MessageBox::OK(const Ref<LocalizationText>& a_message, Callback a_callback,
                           const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon) {
  return OpenWith(a_message, a_madlibs,
                  [&](MessageBox& a_box) { return Filling(a_icon, {Config(a_callback, a_box.OkText())}); });
}
MessageBox* MessageBox::NetworkOK(const Ref<LocalizationText>& a_message, Callback a_callback,
                                  const Ref<MadlibBlock>& a_madlibs) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_box.NetworkErrorIcon(), {Config(a_callback, a_box.OkText())});
  });
}
MessageBox* MessageBox::OKCancel(const Ref<LocalizationText>& a_message, Callback a_ok, Callback a_cancel,
                                 const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_icon, {Config(a_ok, a_box.OkText()), Config(a_cancel, a_box.CancelText())});
  });
}
MessageBox* MessageBox::RetryCancel(const Ref<LocalizationText>& a_message, Callback a_retry, Callback a_cancel,
                                    const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_icon, {Config(a_retry, a_box.RetryText()), Config(a_cancel, a_box.CancelText())});
  });
}
MessageBox* MessageBox::NetworkRetry(const Ref<LocalizationText>& a_message, Callback a_retry,
                                     const Ref<MadlibBlock>& a_madlibs) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_box.NetworkErrorIcon(), {Config(a_retry, a_box.RetryText())});
  });
}
MessageBox* MessageBox::NetworkRetryCancel(const Ref<LocalizationText>& a_message, Callback a_retry, Callback a_cancel,
                                           const Ref<MadlibBlock>& a_madlibs) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_box.NetworkErrorIcon(),
                   {Config(a_retry, a_box.RetryText()), Config(a_cancel, a_box.CancelText())});
  });
}
MessageBox* MessageBox::YesNo(const Ref<LocalizationText>& a_message, Callback a_yes, Callback a_no,
                              const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_icon, {Config(a_yes, nullptr, a_box.YesIcon()), Config(a_no, nullptr, a_box.NoIcon())});
  });
}
MessageBox* MessageBox::Close(const Ref<LocalizationText>& a_message, Callback a_close,
                              const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon) {
  return OpenWith(a_message, a_madlibs,
                  [&](MessageBox& a_box) { return Filling(a_icon, {Config(a_close, a_box.CloseText())}); });
}
MessageBox* MessageBox::HelpClose(const Ref<LocalizationText>& a_message, Callback a_help, Callback a_close,
                                  const Ref<MadlibBlock>& a_madlibs, const Ref<Texture>& a_icon) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox& a_box) {
    return Filling(a_icon, {Config(a_help, a_box.HelpText()), Config(a_close, a_box.CloseText())});
  });
}
MessageBox* MessageBox::Custom(const Ref<LocalizationText>& a_message, const ButtonConfigs& a_buttons) {
  return Custom(a_message, nullptr, nullptr, a_buttons);
}
MessageBox* MessageBox::Custom(const Ref<LocalizationText>& a_message, const Ref<MadlibBlock>& a_madlibs,
                               const Ref<Texture>& a_icon, const ButtonConfigs& a_buttons) {
  return OpenWith(a_message, a_madlibs, [&](MessageBox&) { return Filling(a_icon, a_buttons); });
}
MessageBox* MessageBox::Quit(const Ref<LocalizationText>& a_message) {
  MessageBox* box = Open();
  if (!box) return nullptr;
  box->Initialize(a_message ? a_message : box->QuitText(), nullptr, nullptr, {});
  box->KeepUntilAnswered();
  return box;
}

}  // namespace qorv
