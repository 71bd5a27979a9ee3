#include "ui/options/OptionsView.h"

#include <algorithm>
#include <memory>

#include "analytics/marketing/MarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/start/GameOptionsManager.h"
#include "client/start/QorvSimClient.h"
#include "console/CustomerSupportManager.h"
#include "engine/device/Device.h"
#include "engine/ports/NotificationPort.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Slider.h"
#include "engine/screen/Toggle.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "platform/device/OS.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginClientFactory.h"
#include "services/login/PrivacyPolicy.h"
#include "store/offers/InterstitialManager.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/login/PrivacyPolicyView.h"
#include "ui/login/QorvLoginButton.h"
#include "ui/options/CreditsUI.h"

namespace qorv {

QORV_DESCRIBE(OptionsView) {
  QORV_FIELDS(m_titleText, m_lowerPowerModeToggle, m_musicSlider, m_muteMusicToggle, m_soundSlider, m_muteSoundToggle,
              m_recommenderToggle, m_remindersButton, m_linkDeviceButton, m_helpButton, m_contactUsButton,
              m_privacyPolicyButton, m_creditsButton, m_faqButton, m_troubleTicketsButton, m_clickBlocker,
              m_creditsUITID, m_pushNotificationsUITID, m_versionText, m_mainLangIcon, m_langSelectionPanelTID,
              m_playerSelectionViewTID, m_loginControls, m_settingsContent, m_tipsContent, m_felderwynContent,
              m_settingsTabActive, m_settingsTabInactive, m_tipsTabActive, m_tipsTabInactive, m_felderwynTabActive,
              m_felderwynTabInactive, m_titleLT, m_accountLinkCodeDisplayTID, m_linkAccountsMessage,
              m_linkAccountOldDeviceButton, m_linkAccountNewDeviceButton, m_linkAccountOldDeviceMessage,
              m_linkAccountOldDeviceAndroidButton, m_linkAccountOldDeviceDifferentPlatformButton,
              m_linkAccountOldDeviceAndroidMessage, m_linkAccountGenericError, m_linkAccountFacebookError);
  QORV_METHODS(OnCloseClicked, OnTabClicked, OpenTips, OnLowPowerModeToggled, OnMusicValueChanged, OnMusicMuteToggled,
               OnSoundValueChanged, OnSoundMuteToggled, OnRecommenderToggled, OnOpenLanguagePopup,
               OnOpenAvatarSelection, OnOpenPushNotifications, OnCreditsClicked, OnLinkDeviceClicked,
               OnLinkDeviceRefused, OnContactUsClicked, OnFaqClicked, OnTroubleTicketsClicked, OnPrivacyPolicyClicked,
               OnDailyNewsClicked, OnLinkClicked);
}

LogSubSystem& OptionsView::SubSys = LogSubSystem::Create("GameOptions", LogLevel::All);

OptionsView::OptionsView() = default;
OptionsView::~OptionsView() = default;

static GameOptionsManager& Options() {
  return GameOptionsManager::Get();
}

void OptionsView::OnCreated() {
  if (m_clickBlocker) m_clickBlocker->OnHideCallback = [this] { OnCloseClicked(); };
  if (InputManager* input = InputManager::Instance()) input->DeselectCurrentObject();
  UIUtils::SetActive(m_remindersButton, NotificationPort::IsInstalled());
  for (const Ref<QorvLoginButton>& button : m_loginControls) {
    // includes the button's frame
    if (button) UIUtils::SetActive(button->Owner().Parent(), LoginClient::Get().CanLogin(button->ProviderID()));
  }
}

void OptionsView::OnStarted() {
  UIUtils::SetText(m_titleText, m_titleLT);
  UIUtils::SetMadlibArgs(m_versionText, "TEXT", QorvSimClient::VersionString(), true);
  RefreshButtonStates();
  for (const Ref<QorvLoginButton>& button : m_loginControls) {
    if (button) button->m_OnLoginSuccessEvent.Add(this, [this](AuthenProvider) { RefreshButtonStates(); });
  }
  // Another login may also change the state, such as a return to the previous account.
  LoginClient::Get().OnLogin().Add(this, [this](const LoginDetails&) { RefreshButtonStates(); });
}

void OptionsView::FinishClose() {
  Preferences::Save();  // including the sound settings
  DestroySelf();
}

// --- Settings ---

static bool IsLinked() {
  const ILoginClient* login = LoginClientFactory::LoginClient();
  return login &&
         (login->IsLoggedIn(AuthenProvider::AP_GAME_CENTER) || login->IsLoggedIn(AuthenProvider::AP_GOOGLE_PLAY));
}

// Sets the controls without raising their events, because the values are stored already.
void OptionsView::RefreshButtonStates() {
  const auto show = []<class Control, class T>(const Ref<Control>& a_control, T a_value) {
    if (a_control) a_control->SetQuietly(a_value);
  };
  show(m_lowerPowerModeToggle, Options().LowPowerMode());
  show(m_musicSlider, Options().MusicVolume());
  show(m_muteMusicToggle, !Options().MusicMuted());
  show(m_soundSlider, Options().SoundVolume());
  show(m_muteSoundToggle, !Options().MuteSound());
  show(m_recommenderToggle, Options().ShowRecommendedUnits());
  if (LoginClientFactory::LoginClient()) UIUtils::SetInteractive(m_linkDeviceButton, IsLinked());
}

void OptionsView::OnLowPowerModeToggled() {
  if (m_lowerPowerModeToggle) Options().SetLowPowerMode(m_lowerPowerModeToggle->On());
}
void OptionsView::OnMusicValueChanged() {
  if (m_musicSlider) Options().SetMusicVolume(m_musicSlider->Value());
}
void OptionsView::OnMusicMuteToggled() {
  if (m_muteMusicToggle) Options().SetMusicMuted(!m_muteMusicToggle->On());
}
void OptionsView::OnSoundValueChanged() {
  if (m_soundSlider) Options().SetSoundVolume(m_soundSlider->Value());
}
void OptionsView::OnSoundMuteToggled() {
  if (m_muteSoundToggle) Options().SetMuteSound(!m_muteSoundToggle->On());
}
void OptionsView::OnRecommenderToggled() {
  if (m_recommenderToggle) Options().SetShowRecommendedUnits(m_recommenderToggle->On());
}

void OptionsView::OnTabClicked(int32_t a_tabIndex) {
  const std::tuple<Ref<SceneObject>, Ref<SceneObject>, Ref<SceneObject>> pages[] = {
      {m_settingsContent, m_settingsTabActive, m_settingsTabInactive},
      {m_tipsContent, m_tipsTabActive, m_tipsTabInactive},
      {m_felderwynContent, m_felderwynTabActive, m_felderwynTabInactive}};
  for (int32_t i = 0; const auto& [content, picked, other] : pages) {
    const bool isShown = i++ == a_tabIndex;
    UIUtils::SetActive(content, isShown);
    UIUtils::SetActive(picked, isShown);
    UIUtils::SetActive(other, !isShown);
  }
}

// --- Screens that close with this one ---

SceneObject* OptionsView::OpenBelow(int32_t a_tid) {
  return a_tid != 0 ? AssetCacher::Get().InstantiateSceneObject(a_tid, &Owner()) : nullptr;
}

void OptionsView::OnOpenLanguagePopup() {
  SceneObject* opened = OpenBelow(m_langSelectionPanelTID);
  if (LanguagePopupUI* popup = opened ? opened->Get<LanguagePopupUI>() : nullptr) popup->Init(this);
}
void OptionsView::SetLanguageImage(const Ref<Sprite>& a_image) {
  if (m_mainLangIcon && a_image) m_mainLangIcon->SetSprite(a_image);
}
void OptionsView::OnOpenAvatarSelection() {
  OpenBelow(m_playerSelectionViewTID);
}
void OptionsView::OnOpenPushNotifications() {
  OpenBelow(m_pushNotificationsUITID);
}
void OptionsView::OnCreditsClicked() {
  SceneObject* opened = OpenBelow(m_creditsUITID);
  if (CreditsUI* credits = opened ? opened->Get<CreditsUI>() : nullptr) credits->Init();
}

// --- Linking another device ---

void OptionsView::OnLinkDeviceClicked() {
  const Ref<OptionsView> self = this;
  QorvPlatformMessageBox::GreenRed(
      nullptr, m_linkAccountsMessage, m_linkAccountOldDeviceButton, m_linkAccountNewDeviceButton,
      [self] {
        if (self) self->OnOldDeviceSelected();
      },
      [self] {
        if (self) self->OnNewDeviceSelected();
      });
}

void OptionsView::OnLinkDeviceRefused() {
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Login", "LinkFirst"));
}

void OptionsView::OnNewDeviceSelected() {
  UIManager::Get().OpenUI(QorvSimClient::Get().LinkAccountDialogTID());
}

void OptionsView::OnOldDeviceSelected() {
  const Ref<OptionsView> self = this;
  QorvPlatformMessageBox::GreenRed(
      nullptr, m_linkAccountOldDeviceMessage, m_linkAccountOldDeviceAndroidButton,
      m_linkAccountOldDeviceDifferentPlatformButton,
      [message = m_linkAccountOldDeviceAndroidMessage] { QorvPlatformMessageBox::QorvOK(message); },
      [self] {
        if (self) self->RequestAccountLinkCode();
      });
}

void OptionsView::RequestAccountLinkCode() {
  const Ref<OptionsView> self = this;
  constexpr const char* c_request = "LINK_CODE";
  LoadingOverlay::Push(c_request);
  LoginClient::Get().RequestAccountLinkCode([self, c_request](const std::string& a_code, TimeSpan a_timeLeft) {
    LoadingOverlay::Pop(c_request);
    if (self) self->ShowLinkCode(a_code, a_timeLeft);
  });
}

// The code gives access to the account, so it must not be logged.
void OptionsView::ShowLinkCode(const std::string& a_code, TimeSpan a_timeLeft) {
  if (a_code.empty() || a_timeLeft.TotalSeconds() <= 0) {
    const bool isFacebook = ToLower(LoginClient::Get().LastError()).find("facebook") != std::string::npos;
    QorvPlatformMessageBox::QorvOK(isFacebook ? m_linkAccountFacebookError : m_linkAccountGenericError);
    return;
  }
  const UIPrefab* opened = UIManager::Get().OpenUI(m_accountLinkCodeDisplayTID);
  if (!opened) return;
  const Ref<SceneObject> screen = &opened->Owner();
  if (Label* code = GameObject_Extension::GetComponentWithName<Label>(screen, "CodeText", false)) code->SetText(a_code);
  if (Label* time = GameObject_Extension::GetComponentWithName<Label>(screen, "TimeRemainingText", false)) {
    Start(UpdateLinkCodeTimeRemaining(a_timeLeft, time));
  }
}

Routine OptionsView::UpdateLinkCodeTimeRemaining(TimeSpan a_timeLeft, Ref<Label> a_text) {
  const DateTime end = TimeUtility::Local() + a_timeLeft;
  while (a_text) {
    const TimeSpan left = std::max(end - TimeUtility::Local(), TimeSpan());
    a_text->SetText(LocSettings::Current().GetTimeString(left));
    if (left == TimeSpan()) co_return;
    co_await NextFrame();
  }
}

// --- Help ---

void OptionsView::OnLinkClicked(const std::string& a_url) {
  Device::OpenLink(a_url);
}
void OptionsView::OnContactUsClicked() {
  Options().OpenContactUsUrl();
}
void OptionsView::OnFaqClicked() {
  CustomerSupportManager::Get().OpenFAQ();
}
void OptionsView::OnDailyNewsClicked() {
  MarketingManager* marketing = MarketingManager::Instance();
  if (!marketing) return;
  const auto wasShown = std::make_shared<bool>(false);
  const EventToken onClosed =
      InterstitialManager::Get().OnInterstitialClosed.Add(nullptr, [wasShown] { *wasShown = true; });
  marketing->ShowDailyNews(true, [wasShown, onClosed] {
    InterstitialManager::Get().OnInterstitialClosed.Remove(onClosed);
    if (!*wasShown) QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Options", "NewsFailed"));
  });
}

void OptionsView::OnTroubleTicketsClicked() {
  CustomerSupportManager* support = CustomerSupportManager::Instance();
  support->OnClose.Add(this, &OptionsView::OnClosedWebView);
  ToggleOptionsViewButtons(false);
  if (!support->CreateSupportTicket()) OnClosedWebView(true);  // OnClose will not be raised
}

void OptionsView::OnClosedWebView(bool a_errorOccurred) {
  CustomerSupportManager::Get().OnClose.Remove(this, &OptionsView::OnClosedWebView);
  ToggleOptionsViewButtons(true);
  if (a_errorOccurred) QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Login", "CannotOpenTicket"));
}

void OptionsView::ToggleOptionsViewButtons(bool a_active) {
  UIUtils::SetInteractive(m_linkDeviceButton, a_active && IsLinked());
  for (const Ref<Button>& button :
       {m_helpButton, m_contactUsButton, m_privacyPolicyButton, m_creditsButton, m_faqButton, m_troubleTicketsButton}) {
    UIUtils::SetEnabled(button, a_active);
  }
}

void OptionsView::OnPrivacyPolicyClicked() {
  const auto& regions = PrivacyPolicy::Get().GetRequiredRegionsInfo();
  const auto found = regions.find(OS::GetCountryCodeFromSettings());
  if (found != regions.end() && found->second >= 1) {
    PrivacyPolicyView::OpenOptOut();
    return;
  }
  if (const std::string address = PrivacyPolicy::GetPrivacyPolicyURL(); !address.empty()) Device::OpenLink(address);
}

}  // namespace qorv
