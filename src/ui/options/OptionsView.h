// The options screen: sound, music, recommendations, language, linking of another device, help, credits and tips. The
// settings are stored by GameOptionsManager.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/time/TimeSpan.h"
#include "ui/base/QorvBaseUI.h"
#include "ui/options/LanguagePopupUI.h"

namespace qorv {

class BlockWorldInteractionBehavior;
class Button;
class Label;
class LocalizationText;
class LogSubSystem;
class Picture;
class QorvLoginButton;
class Slider;
class Toggle;

class OptionsView final : public QorvBaseUI, public ILanguageImage {
  QORV_TYPE(OptionsView, QorvBaseUI)
 public:
  static LogSubSystem& SubSys;

  OptionsView();
  ~OptionsView() override;

  void SetLanguageImage(const Ref<Sprite>& a_image) override;
  void OnTabClicked(int32_t a_tabIndex);  // 0: settings, 1: tips, 2: account
  void OpenTips() { OnTabClicked(1); }
  // Shows the code with which another device can join the account. If the code is empty or expired, shows an error.
  void ShowLinkCode(const std::string& a_code, TimeSpan a_timeLeft);

  // --- Called by buttons and other controls ---
  void OnCloseClicked() { BaseClose(true); }
  void OnLowPowerModeToggled();
  void OnMusicValueChanged();
  void OnMusicMuteToggled();
  void OnSoundValueChanged();
  void OnSoundMuteToggled();
  void OnRecommenderToggled();
  void OnOpenLanguagePopup();
  void OnOpenAvatarSelection();
  void OnOpenPushNotifications();
  void OnCreditsClicked();
  void OnLinkDeviceClicked();
  void OnLinkDeviceRefused();  // called while no account is linked
  void OnContactUsClicked();
  void OnFaqClicked();
  void OnTroubleTicketsClicked();
  void OnPrivacyPolicyClicked();
  void OnDailyNewsClicked();
  void OnLinkClicked(const std::string& a_url);

  void OnCreated() override;
  void OnStarted() override;

 private:
  void FinishClose() override;
  void RefreshButtonStates();
  void ToggleOptionsViewButtons(bool a_active);
  SceneObject* OpenBelow(int32_t a_tid);  // null if the template cannot be instantiated

  void OnOldDeviceSelected();
  void OnNewDeviceSelected();
  void RequestAccountLinkCode();
  Routine UpdateLinkCodeTimeRemaining(TimeSpan a_timeLeft, Ref<Label> a_text);
  void OnClosedWebView(bool a_errorOccurred);

  // Set by the .tree file. Each may be null.
  Ref<Label> m_titleText;
  Ref<Toggle> m_lowerPowerModeToggle;
  Ref<Slider> m_musicSlider;
  Ref<Toggle> m_muteMusicToggle;  // on: music is audible
  Ref<Slider> m_soundSlider;
  Ref<Toggle> m_muteSoundToggle;  // on: sound is audible
  Ref<Toggle> m_recommenderToggle;
  Ref<Button> m_remindersButton;
  Ref<Button> m_linkDeviceButton;
  Ref<Button> m_helpButton;
  Ref<Button> m_contactUsButton;
  Ref<Button> m_privacyPolicyButton;
  Ref<Button> m_creditsButton;
  Ref<Button> m_faqButton;
  Ref<Button> m_troubleTicketsButton;
  Ref<BlockWorldInteractionBehavior> m_clickBlocker;
  int32_t m_creditsUITID = 0;
  int32_t m_pushNotificationsUITID = 0;
  Ref<Label> m_versionText;
  Ref<Picture> m_mainLangIcon;
  int32_t m_langSelectionPanelTID = 0;
  int32_t m_playerSelectionViewTID = 0;
  std::vector<Ref<QorvLoginButton>> m_loginControls;
  Ref<SceneObject> m_settingsContent;
  Ref<SceneObject> m_tipsContent;
  Ref<SceneObject> m_felderwynContent;
  Ref<SceneObject> m_settingsTabActive;
  Ref<SceneObject> m_settingsTabInactive;
  Ref<SceneObject> m_tipsTabActive;
  Ref<SceneObject> m_tipsTabInactive;
  Ref<SceneObject> m_felderwynTabActive;
  Ref<SceneObject> m_felderwynTabInactive;
  Ref<LocalizationText> m_titleLT;
  int32_t m_accountLinkCodeDisplayTID = 0;
  Ref<LocalizationText> m_linkAccountsMessage;
  Ref<LocalizationText> m_linkAccountOldDeviceButton;
  Ref<LocalizationText> m_linkAccountNewDeviceButton;
  Ref<LocalizationText> m_linkAccountOldDeviceMessage;
  Ref<LocalizationText> m_linkAccountOldDeviceAndroidButton;
  Ref<LocalizationText> m_linkAccountOldDeviceDifferentPlatformButton;
  Ref<LocalizationText> m_linkAccountOldDeviceAndroidMessage;
  Ref<LocalizationText> m_linkAccountGenericError;
  Ref<LocalizationText> m_linkAccountFacebookError;
};

}  // namespace qorv
