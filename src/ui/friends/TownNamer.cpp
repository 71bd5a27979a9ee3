#include "ui/friends/TownNamer.h"

#include <memory>

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Color32.h"
#include "engine/view/Material.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(TownNamer) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_animator, m_closeButton, m_autoSelect, m_TownNamerObj, m_NameInputField, m_TownAcceptBtn,
              m_acceptBtnImage, m_acceptBtnText, m_feedbackText, m_headingText, m_TownNameConfirmObj,
              m_NameDisplayField, m_TownOKBtn, m_TownRejectBtn, m_grayMaterial);
  QORV_METHODS(ValidateTownName, AcceptButtonClicked, PlayerRejectsTownName, PressedEnter, TownNameConfirmed);
}

static constexpr Color32 m_acceptTextGrayColor{200, 200, 200, 255};
static constexpr Color32 m_acceptTextOutlineGrayColor{128, 128, 128, 255};
static constexpr Color32 m_acceptTextShadowGrayColor{64, 64, 64, 85};

Event<const std::string&> TownNamer::NameCreated;
LogSubSystem& TownNamer::SubSys = LogSubSystem::Create("TownNamer");

TownNamer::TownNamer() = default;
TownNamer::~TownNamer() = default;

void TownNamer::OnCreated() {
  UIUtils::SetActive(m_TownNamerObj, false);
  UIUtils::SetActive(m_TownNameConfirmObj, false);
  if (m_NameInputField) m_NameInputField->AddValidator(InputFieldValidator::Get());
  if (m_acceptBtnImage) m_defaultShader = m_acceptBtnImage->GetMaterial();
  if (m_acceptBtnText) {
    const SceneObject& caption = m_acceptBtnText->Owner();
    m_acceptTextNormalColor = m_acceptBtnText->GetColor();
    m_acceptBtnTextOutline = caption.Get<Outline>();
    for (const Ref<Component>& part : caption.Components()) {
      auto* shadow = As<Shadow>(part.Get());
      if (shadow && shadow != m_acceptBtnTextOutline.Get()) m_acceptBtnTextShadow = shadow;
    }
    if (m_acceptBtnTextOutline) m_acceptTextOutlineNormalColor = m_acceptBtnTextOutline->GetColor();
    if (m_acceptBtnTextShadow) m_acceptTextShadowNormalColor = m_acceptBtnTextShadow->GetColor();
  }
  SetAcceptButtonState(false);
  UIUtils::SetActive(m_closeButton, false);
}
void TownNamer::OnEnabled() {
  if (m_autoSelect) Start(SelectCR());
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
}
Routine TownNamer::SelectCR() {
  co_await NextFrame();
  if (m_NameInputField) m_NameInputField->Focus();
}
void TownNamer::OnDestroyed() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}

void TownNamer::DisplayTownNamePrompt(const std::string& a_currentName) {
  UIUtils::SetText(m_feedbackText, nullptr);
  if (!m_TownNamerObj || !m_NameInputField) return;
  m_currentName = a_currentName;
  m_NameInputField->SetText(a_currentName);
  UIUtils::SetActive(m_TownNamerObj, true);
  SetAcceptButtonState(false);
}

void TownNamer::CloseUI(bool a_force) {
  const bool canClose = m_closeButton && m_closeButton->Owner().Active() && !m_validating;
  if (!a_force && !canClose) return;
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  Destroy(&Owner());
}

void TownNamer::SetHeading(const Ref<LocalizationText>& a_text) {
  UIUtils::SetText(m_headingText, a_text);
}
void TownNamer::SetAcceptButtonText(const Ref<LocalizationText>& a_text) {
  UIUtils::SetText(m_acceptBtnText, a_text);
}

EventToken TownNamer::AddOnCloseButtonClicked(Object* a_owner, std::function<void()> a_handler) {
  if (!m_closeButton) return {};
  UIUtils::SetActive(m_closeButton, ++m_closeButtonListenerCount > 0);
  return m_closeButton->onClick.Add(a_owner, std::move(a_handler));
}
void TownNamer::RemoveOnCloseButtonClicked(EventToken a_token) {
  if (!m_closeButton || !a_token) return;
  m_closeButton->onClick.Remove(a_token);
  UIUtils::SetActive(m_closeButton, --m_closeButtonListenerCount > 0);
}

// --- Validation ---

bool TownNamer::ValidString(const std::string& a_text) {
  const size_t length = Utf16Length(a_text);
  return length >= 5 || (length >= 3 && a_text.find("  ") == std::string::npos);
}

void TownNamer::ValidateTownName(const std::string& a_text) {
  const bool isUsable = ValidString(a_text) && a_text != m_currentName && !m_validating;
  SetAcceptButtonState(isUsable);
  if (isUsable) m_validTownName = a_text;
  UIUtils::SetText(m_feedbackText, nullptr);
}

void TownNamer::SetAcceptButtonState(bool a_isUsable) {
  UIUtils::SetInteractive(m_TownAcceptBtn, a_isUsable);
  if (!a_isUsable && !m_grayMaterial) return;
  if (m_acceptBtnImage) m_acceptBtnImage->SetMaterial(a_isUsable ? m_defaultShader : m_grayMaterial);
  const auto paint = [a_isUsable](const auto& a_part, Color a_normal, Color32 a_gray) {
    if (a_part) a_part->SetColor(a_isUsable ? a_normal : Color(a_gray));
  };
  paint(m_acceptBtnText, m_acceptTextNormalColor, m_acceptTextGrayColor);
  paint(m_acceptBtnTextOutline, m_acceptTextOutlineNormalColor, m_acceptTextOutlineGrayColor);
  paint(m_acceptBtnTextShadow, m_acceptTextShadowNormalColor, m_acceptTextShadowGrayColor);
}

void TownNamer::PlayerRejectsTownName() {
  UIUtils::SetActive(m_TownNamerObj, true);
  UIUtils::SetActive(m_TownNameConfirmObj, false);
}

// --- Request to the account service ---

void TownNamer::AcceptButtonClicked() {
  if (m_validating || ++m_acceptClicks > 1) return;
  const LocalClientUser* user = QorvUserManager::LocalClientUser();
  const LocalPlayerHandle* handle = user ? user->playerHandle() : nullptr;
  const bool hasPicture = handle && handle->HasAvatar();
  m_validating = true;
  UIUtils::SetText(m_feedbackText, nullptr);
  UIUtils::SetInteractive(m_closeButton, false);  // the town is renamed only if the prompt is still open
  SetAcceptButtonState(false);
  if (m_NameInputField) m_NameInputField->Unfocus();
  UIUtils::SetInteractive(m_NameInputField, false);
  const Ref<TownNamer> self(this);  // callbacks do nothing after the prompt is closed
  const std::shared_ptr<void> spinner = LoadingPopupUI::ShowWhileHeld();
  QorvUserManager::Get().UpdateLocalPlayerHandle(
      m_validTownName, hasPicture ? "" : QorvUserManager::DEFAULT_PROFILE_ICON_KEY,
      [self, spinner](PlayerHandleResult a_result) {
        if (self) self->PlayerHandleChangeComplete(a_result);
      },
      OnPlayerAvatarUpdated,
      [self, spinner] {
        if (self) self->OnNotConnected();
      });
}

void TownNamer::PlayerHandleChangeComplete(PlayerHandleResult a_result) {
  if (a_result == PlayerHandleResult::Success) {
    TownNameConfirmed();
  } else {
    m_acceptClicks = 0;
    const LocSettings& texts = LocSettings::Current();
    const auto arguments = New<MadlibBlock>();
    arguments->AddArg("ERRORCODE", a_result);
    UIUtils::SetText(m_feedbackText,
                     a_result == PlayerHandleResult::PlayerHandleTaken     ? texts.GlobalPlayerHandleTaken()
                     : a_result == PlayerHandleResult::PlayerHandleInvalid ? texts.GlobalPlayerHandleInvalid()
                                                                           : texts.GlobalPlayerHandleInternalError(),
                     arguments);
  }
  EnableRetry();
}
void TownNamer::OnNotConnected() {
  m_acceptClicks = 0;
  EnableRetry();
}
void TownNamer::EnableRetry() {
  m_validating = false;
  UIUtils::SetInteractive(m_NameInputField, true);
  UIUtils::SetInteractive(m_closeButton, true);
  if (m_autoSelect && m_NameInputField) m_NameInputField->Focus();
  SetAcceptButtonState(true);
}

void TownNamer::TownNameConfirmed() {
  UIUtils::SetActive(m_TownNamerObj, false);
  UIUtils::SetActive(m_TownNameConfirmObj, false);
  NameCreated.Raise(m_validTownName);
}

}  // namespace qorv
