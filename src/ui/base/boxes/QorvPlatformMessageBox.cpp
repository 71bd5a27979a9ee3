#include "ui/base/boxes/QorvPlatformMessageBox.h"

#include <memory>
#include <utility>

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "net/ports/MessageBoxPort.h"
#include "platform/scene/Control_Extensions.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvPlatformMessageBox::MessageBoxStyle) {
  QORV_MEMBERS(QorvPlatformMessageBox::MessageBoxStyle, Empty, Green, Yellow);
}

QORV_DESCRIBE(QorvPlatformMessageBox) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_titleLT, m_closeButton, m_scrollRect, m_maxHeight, m_yesText, m_noText, m_confirmText, m_GenericText,
              m_overlayResourceBars, m_currencyGO, m_currencyIcon, m_currencyText, m_sellCurrencyGO, m_sellCurrencyIcon,
              m_sellCurrencyText, m_BGImage, m_GreenBG, m_GreenBGTitleTextColor, m_GreenBGTextColor, m_YellowBG,
              m_YellowBGTitleTextColor, m_YellowBGTextColor, m_UpperGradient, m_LowerGradient, m_goldFX, m_prefabParent,
              m_waitingForInternetTID);
  QORV_METHODS(ForceCloseUI);
}

namespace {

InputManager* Input() {
  return InputManager::HasInstance() ? InputManager::Instance() : nullptr;
}

int32_t SmallIcon(Enums::RTYPE a_type) {
  return GameSettings::Resources().GetResourceIcon(a_type, true);
}

void ShowPrice(const Ref<SceneObject>& a_price, bool a_show) {
  UIUtils::SetActive(a_price, a_show);
  Button* button = a_price ? a_price->GetInParents<Button>() : nullptr;
  if (button) button->isFinal = a_show;
}

}  // namespace

QorvPlatformMessageBox::QorvPlatformMessageBox()
    : m_yesText(New<LocalizationText>("Buttons", "Yes")),
      m_noText(New<LocalizationText>("Buttons", "No")),
      m_confirmText(New<LocalizationText>("Buttons", "Confirm")),
      m_GenericText(New<LocalizationText>("Buttons", "Generic")) {}
QorvPlatformMessageBox::~QorvPlatformMessageBox() = default;

// --- Standard messages ---

QorvPlatformMessageBox* QorvPlatformMessageBox::OpenBox() {
  UIManager* manager = UIManager::Instance();
  return manager ? manager->OpenUI<QorvPlatformMessageBox>(TID()) : nullptr;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOK(const Ref<LocalizationText>& a_title,
                                                       const Ref<LocalizationText>& a_message, Callback a_okCallback,
                                                       const Ref<MadlibBlock>& a_titleMadlibs,
                                                       const Ref<MadlibBlock>& a_messageMadlibs) {
  QorvPlatformMessageBox* box = a_message ? OpenBox() : nullptr;
  if (!box) return nullptr;
  box->InitMessageBox(a_title, a_message, a_titleMadlibs, a_messageMadlibs, nullptr, false,
                      {ButtonConfig(a_okCallback, box->OkText())});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOK(const Ref<LocalizationText>& a_message, Callback a_okCallback,
                                                       const Ref<MadlibBlock>& a_messageMadlibs) {
  QorvPlatformMessageBox* box = QorvOK(nullptr, a_message, std::move(a_okCallback), nullptr, a_messageMadlibs);
  if (box) box->SetAllowBackButton(true);
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvYesNo(const Ref<LocalizationText>& a_title,
                                                          const Ref<LocalizationText>& a_message,
                                                          Callback a_yesCallback, Callback a_noCallback,
                                                          const Ref<MadlibBlock>& a_titleMadlibs,
                                                          const Ref<MadlibBlock>& a_messageMadlibs,
                                                          const Ref<Texture>& a_icon, bool a_enableCloseButton) {
  QorvPlatformMessageBox* box = OpenBox();
  if (!box) return nullptr;
  box->InitMessageBox(
      a_title, a_message, a_titleMadlibs, a_messageMadlibs, a_icon, a_enableCloseButton,
      {ButtonConfig(a_yesCallback, box->m_yesText), std::nullopt, ButtonConfig(a_noCallback, box->m_noText)});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::GreenRed(
    const Ref<LocalizationText>& a_title, const Ref<LocalizationText>& a_message,
    const Ref<LocalizationText>& a_greenText, const Ref<LocalizationText>& a_redText, Callback a_greenCallback,
    Callback a_redCallback, const Ref<MadlibBlock>& a_titleMadlibs, const Ref<MadlibBlock>& a_messageMadlibs,
    const Ref<Texture>& a_icon, bool a_enableCloseButton) {
  QorvPlatformMessageBox* box = OpenBox();
  if (!box) return nullptr;
  box->InitMessageBox(
      a_title, a_message, a_titleMadlibs, a_messageMadlibs, a_icon, a_enableCloseButton,
      {ButtonConfig(a_greenCallback, a_greenText), std::nullopt, ButtonConfig(a_redCallback, a_redText)});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::ConfirmCancel(const Ref<LocalizationText>& a_title,
                                                              const Ref<LocalizationText>& a_message,
                                                              Callback a_confirmCallback,
                                                              const Ref<MadlibBlock>& a_titleMadlibs,
                                                              const Ref<MadlibBlock>& a_messageMadlibs,
                                                              Callback a_cancelCallback, const Ref<Texture>& a_icon) {
  QorvPlatformMessageBox* box = OpenBox();
  if (!box) return nullptr;
  box->InitMessageBox(a_title, a_message, a_titleMadlibs, a_messageMadlibs, a_icon, false,
                      {ButtonConfig(a_confirmCallback, box->m_confirmText), std::nullopt,
                       ButtonConfig(a_cancelCallback, box->CancelText())});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::SingleButtonDialog(const Ref<LocalizationText>& a_title,
                                                                   const Ref<LocalizationText>& a_message,
                                                                   const Ref<LocalizationText>& a_buttonText,
                                                                   Callback a_callback,
                                                                   const Ref<MadlibBlock>& a_titleMadlibs,
                                                                   const Ref<MadlibBlock>& a_messageMadlibs) {
  QorvPlatformMessageBox* box = a_message ? OpenBox() : nullptr;
  if (!box) return nullptr;
  box->InitMessageBox(a_title, a_message, a_titleMadlibs, a_messageMadlibs, nullptr, false,
                      {ButtonConfig(a_callback, a_buttonText)});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvInfo(const Ref<LocalizationText>& a_message) {
  QorvPlatformMessageBox* box = a_message ? OpenBox() : nullptr;
  if (box) box->InitMessageBox(nullptr, a_message, nullptr, nullptr, nullptr, false, {});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOKorAlt(const Ref<LocalizationText>& a_message,
                                                            const Ref<LocalizationText>& a_altText,
                                                            Callback a_okCallback, Callback a_altCallback,
                                                            const Ref<MadlibBlock>& a_messageMadlibs) {
  QorvPlatformMessageBox* box = a_message ? OpenBox() : nullptr;
  if (!box) return nullptr;
  box->InitMessageBox(nullptr, a_message, nullptr, a_messageMadlibs, nullptr, false,
                      {ButtonConfig(a_okCallback, box->OkText()), ButtonConfig(a_altCallback, a_altText)});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOpsMessage(const Ref<LocalizationText>& a_title,
                                                               const std::string& a_opsMessage) {
  QorvPlatformMessageBox* box = OpenBox();
  if (!box) return nullptr;
  const Ref<MadlibBlock> madlibs = New<MadlibBlock>();
  madlibs->AddArg("TEXT", a_opsMessage);
  box->InitMessageBox(a_title, box->m_GenericText, nullptr, madlibs, nullptr, false,
                      {ButtonConfig(nullptr, box->OkText())});
  return box;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvWaitingForInternet() {
  QorvPlatformMessageBox* box = OpenBox();
  if (!box) return nullptr;
  box->InitMessageBox(nullptr, nullptr, nullptr, nullptr, nullptr, false, {});
  box->SetStyle(MessageBoxStyle::Empty)->AddInlinePrefab(box->m_waitingForInternetTID);
  return box;
}

// --- Content ---

void QorvPlatformMessageBox::HideExtras() {
  UIUtils::SetActive(m_goldFX, false);
  ShowPrice(m_currencyGO, false);
  UIUtils::SetActive(m_sellCurrencyGO, false);
  if (!m_overlayResourceBars) return;
  m_overlayResourceBars->Set(false, false, true);
  m_overlayResourceBars->SetResetOnDisable(true);
}

void QorvPlatformMessageBox::InitMessageBox(const Ref<LocalizationText>& a_title,
                                            const Ref<LocalizationText>& a_message,
                                            const Ref<MadlibBlock>& a_titleMadlibs,
                                            const Ref<MadlibBlock>& a_messageMadlibs, const Ref<Texture>& a_icon,
                                            bool a_enableCloseButton, const ButtonConfigs& a_buttons) {
  m_initOccurred = true;
  HideExtras();
  SetCloseButtonEnabled(a_enableCloseButton);
  UIUtils::SetActive(m_titleLT, a_title != nullptr);
  if (a_title && m_titleLT) {
    UIUtils::SetText(m_titleLT, a_title, a_titleMadlibs);
    UIUtils::SetActive(m_titleLT, !m_titleLT->Text().empty());
  }
  if (a_messageMadlibs && !a_messageMadlibs->ContainsArg("DBG")) a_messageMadlibs->AddArg("DBG", "");
  Initialize(a_message, a_messageMadlibs, a_icon, a_buttons);
}

QorvPlatformMessageBox* QorvPlatformMessageBox::SetStyle(MessageBoxStyle a_style) {
  if (a_style < MessageBoxStyle::Empty || a_style > MessageBoxStyle::Yellow) return this;
  const bool isGreen = a_style == MessageBoxStyle::Green;
  const bool isShown = a_style != MessageBoxStyle::Empty;
  if (isShown) {
    Image_Extension::SetImage(m_BGImage, isGreen ? m_GreenBG : m_YellowBG);
    Graphic_Extension::SetColor(m_titleLT, Color(isGreen ? m_GreenBGTitleTextColor : m_YellowBGTitleTextColor));
    Graphic_Extension::SetColor(m_messageText, Color(isGreen ? m_GreenBGTextColor : m_YellowBGTextColor));
  }
  UIUtils::SetActive(m_BGImage, isShown);
  UIUtils::SetActive(m_messageText, isShown);
  UIUtils::SetActive(m_UpperGradient, isGreen);
  UIUtils::SetActive(m_LowerGradient, isShown && !isGreen);
  return this;
}

SceneObject* QorvPlatformMessageBox::AddInlinePrefab(int32_t a_tid) {
  UIUtils::SetActive(m_prefabParent, true);
  return AssetCacher::Get().InstantiateSceneObject(a_tid, m_prefabParent.Get());
}

void QorvPlatformMessageBox::ClearInlinePrefabs() {
  if (!m_prefabParent) return;
  for (int i = m_prefabParent->ChildCount(); i-- > 0;) Destroy(m_prefabParent->Child(i));
  UIUtils::SetActive(m_prefabParent, false);
}

QorvPlatformMessageBox* QorvPlatformMessageBox::ShowGoldFX() {
  UIUtils::SetActive(m_goldFX, true);
  return this;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::SetButtonsEnabled(bool a_enabled) {
  for (const Ref<MessageBoxButton>& button : m_buttons) {
    if (button) button->SetInteractable(a_enabled);
  }
  return this;
}

void QorvPlatformMessageBox::ShowRow(const Ref<SceneObject>& a_row, const Ref<LocalizedText>& a_text,
                                     int32_t a_amount) {
  UIUtils::SetActive(a_row, true);
  UIUtils::SetMadlibArgs(a_text, "NUM", a_amount, true);
}

void QorvPlatformMessageBox::ShowResourceBars() {
  if (m_overlayResourceBars) m_overlayResourceBars->Set(true, false, true);
}

QorvPlatformMessageBox* QorvPlatformMessageBox::SetGreenButtonCurrency(const ResourceData& a_cost) {
  ShowPrice(m_currencyGO, true);
  UIUtils::SetMadlibArgs(m_currencyText, "NUM", a_cost.Amount(), true);
  ShowResourceBars();
  SpriteDisplayData::UpdateImage(m_currencyIcon, SmallIcon(a_cost.ResourceType()));
  return this;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::SetSellCurrency(const ResourceData& a_value) {
  return SetSellCurrency(a_value.Amount(), SmallIcon(a_value.ResourceType()));
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetSellCurrency(int32_t a_amount, int32_t a_iconTID) {
  ShowRow(m_sellCurrencyGO, m_sellCurrencyText, a_amount);
  ShowResourceBars();
  SpriteDisplayData::UpdateImage(m_sellCurrencyIcon, a_iconTID);
  return this;
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetSellCurrency(int32_t a_amount, const Ref<Sprite>& a_icon) {
  ShowRow(m_sellCurrencyGO, m_sellCurrencyText, a_amount);
  ShowResourceBars();
  Image_Extension::SetImage(m_sellCurrencyIcon, a_icon);
  return this;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::SetEloChange(int32_t a_change) {
  if (a_change == 0) return this;
  const WorldRegionTownNameHUDUI* hud = WorldRegionTownNameHUDUI::Instance();
  if (hud) Image_Extension::SetImage(m_sellCurrencyIcon, hud->GetTrophiesIcon());
  if (a_change < 0 && m_sellCurrencyText) {
    if (!m_sellCurrencyCaption) m_sellCurrencyCaption = m_sellCurrencyText->GetLocalizationText();
    m_sellCurrencyText->SetLocalizationText(LocSettings::Current().RedGenericNumber());
  }
  ShowRow(m_sellCurrencyGO, m_sellCurrencyText, a_change);
  return this;
}

QorvPlatformMessageBox* QorvPlatformMessageBox::DontResetResourcesOnClose() {
  if (m_overlayResourceBars) m_overlayResourceBars->SetResetOnDisable(false);
  return this;
}

void QorvPlatformMessageBox::SetStaysUntilAnswered(bool a_stays) {
  m_staysUntilAnswered = a_stays;
  UIPrefab* screen = Get<UIPrefab>();
  SceneObject* layer = screen ? Scenes::FindTag(a_stays ? MainUICanvas::c_tag : screen->ParentTag()) : nullptr;
  if (!layer || layer == Owner().Parent()) return;
  Owner().SetParent(layer, Keep::Local);
  UIManager::Get().SortUI(*screen);  // moves the modal overlay below the box in its new parent
}

void QorvPlatformMessageBox::KeepUntilAnswered() {
  SetCloseButtonEnabled(false);
  SetAllowBackButton(false);
  SetStaysUntilAnswered(true);
}

// --- Closing ---

bool QorvPlatformMessageBox::CloseButtonEnabled() const {
  return m_closeButton && m_closeButton->Active();
}
void QorvPlatformMessageBox::SetCloseButtonEnabled(bool a_enabled) {
  UIUtils::SetActive(m_closeButton, a_enabled);
}

void QorvPlatformMessageBox::CloseUI(bool a_force) {
  // If there is a close button, closing counts as an answer, and the back key does the same.
  if (m_staysUntilAnswered && (a_force || !CloseButtonEnabled())) return;
  if (CloseButtonEnabled() || a_force || m_allowBackButton) ForceCloseUI();
}

void QorvPlatformMessageBox::ForceCloseUI() {
  if (const Callback answer = std::exchange(m_closeAnswer, nullptr)) answer();
  OnButtonClick();
}

// --- Component callbacks ---

void QorvPlatformMessageBox::OnEnabled() {
  if (!m_initOccurred) HideExtras();
  SetStaysUntilAnswered(false);  // the previous message may have moved the box to another parent
  // Boxes that stay until answered are kept on top, directly above the modal overlay.
  if (const SceneObject* above = Scenes::FindTag(MainUICanvas::c_tag)) {
    for (QorvPlatformMessageBox* waiting : above->GetAllInChildren<QorvPlatformMessageBox>()) {
      if (waiting->m_staysUntilAnswered) UIManager::Get().SortUI(*waiting->Get<UIPrefab>());
    }
  }
  if (InputManager* input = Input()) {
    input->GiveFocus(this);
    input->SetUIBlockingActive(true);
  }
  Start(UpdateScrollRectCR());
}

// Resets everything that the last message has set, except for the close button: it stays as it is unless InitMessageBox
// or SetCloseButtonEnabled changes it.
void QorvPlatformMessageBox::OnDisabled() {
  m_initOccurred = false;
  m_allowBackButton = false;
  m_staysUntilAnswered = false;
  m_closeAnswer = nullptr;
  SetStyle(MessageBoxStyle::Green);
  SetButtonsEnabled(true);
  ClearInlinePrefabs();
  UIUtils::SetActive(m_titleLT, false);
  if (m_sellCurrencyCaption) m_sellCurrencyText->SetLocalizationText(m_sellCurrencyCaption.Get());
  m_sellCurrencyCaption = nullptr;
  if (InputManager* input = Input()) {
    input->UIClosed(this);
    input->SetUIBlockingActive(false);
  }
}

void QorvPlatformMessageBox::OnDestroyed() {
  // Breaks reference cycles: the callbacks may own the screen that asked, and that screen may own this box.
  for (const Ref<MessageBoxButton>& button : m_buttons) {
    if (button) button->Initialize(std::nullopt, nullptr, nullptr);
  }
  m_closeAnswer = nullptr;
  if (InputManager* input = Input()) input->UIClosed(this);
}

// Enables scrolling for long messages only. The height is known only after the layout.
Routine QorvPlatformMessageBox::UpdateScrollRectCR() {
  UIUtils::SetEnabled(m_scrollRect, true);
  co_await NextFrame();
  co_await NextFrame();
  if (!m_scrollRect) co_return;
  const bool isLong = m_scrollRect->Place().SizeDelta().y >= m_maxHeight;
  UIUtils::SetEnabled(m_scrollRect, isLong);
  if (!isLong) co_return;
  co_await NextFrame();
  if (m_scrollRect) m_scrollRect->SetPositionY(1);
}

// --- MessageBoxPort for the lower layers ---

namespace {

// If the game's box cannot be opened, the previously installed MessageBoxPort shows the message, because the caller
// waits for an answer.
class GameMessageBoxes final : public MessageBoxPort {
 public:
  explicit GameMessageBoxes(MessageBoxPort& a_before) : before(a_before) {}

  void QorvOK(Box a_box) override {
    QorvPlatformMessageBox* box =
        QorvPlatformMessageBox::QorvOK(a_box.title, a_box.text, a_box.onOK, nullptr, a_box.arguments);
    if (!box) return before.QorvOK(std::move(a_box));
    box->SetStaysUntilAnswered(!a_box.hasCloseButton);
    box->SetAllowBackButton(!a_box.title && !a_box.onOK && a_box.hasCloseButton);  // no caller waits
  }
  void QorvYesNo(Box a_box) override {
    QorvPlatformMessageBox* box = QorvPlatformMessageBox::QorvYesNo(
        a_box.title, a_box.text, a_box.onOK, a_box.onNo, nullptr, a_box.arguments, nullptr, a_box.hasCloseButton);
    box ? RequireAnswer(*box, a_box) : before.QorvYesNo(std::move(a_box));
  }
  void GreenRed(Box a_box, Ref<LocalizationText> a_greenText, Ref<LocalizationText> a_redText) override {
    QorvPlatformMessageBox* box =
        QorvPlatformMessageBox::GreenRed(a_box.title, a_box.text, a_greenText, a_redText, a_box.onOK, a_box.onNo,
                                         nullptr, a_box.arguments, nullptr, a_box.hasCloseButton);
    box ? RequireAnswer(*box, a_box) : before.GreenRed(std::move(a_box), std::move(a_greenText), std::move(a_redText));
  }
  void QorvOpsMessage(Ref<LocalizationText> a_title, const std::string& a_opsMessage) override {
    if (!QorvPlatformMessageBox::QorvOpsMessage(a_title, a_opsMessage)) {
      before.QorvOpsMessage(std::move(a_title), a_opsMessage);
    }
  }

  MessageBoxPort& before;

 private:
  // The caller waits for an answer, so closing the box counts as "no".
  static void RequireAnswer(QorvPlatformMessageBox& a_opened, const Box& a_box) {
    a_opened.SetStaysUntilAnswered(true);
    a_opened.SetCloseAnswer(a_box.onNo);
    if (a_box.isFinal) a_opened.ProtectFirstAnswer();
  }
};

}  // namespace

void QorvPlatformMessageBox::InstallPort(bool a_install) {
  static GameMessageBoxes s_boxes(MessageBoxPort::Get());
  static std::unique_ptr<MessageBoxPort::Installation> s_installed;
  s_installed.reset();
  if (a_install) s_installed = std::make_unique<MessageBoxPort::Installation>(s_boxes);
}

}  // namespace qorv
