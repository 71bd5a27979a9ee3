// Runs the stages of the game start, from launching the program to the main scene: loads the shipped content, checks
// the version of the client, waits for the login, and downloads new content. At most one stage starts per frame. Stages
// wait for the entries of m_stallList.
//
// Also downloads additional content during the game: if DestinationSceneName is set, it only checks the content of the
// active unlock codes and then loads that scene. Derived classes show the progress and the prompts. This class shows
// nothing and accepts all prompts.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "assets/patching/AssetFactoryPatcher.h"
#include "assets/startup/StallList.h"
#include "engine/scene/Component.h"
#include "localisation/LocalizationText.h"
#include "net/Reachability.h"

namespace qorv {

class Label;

class UIPatching : public Component {
  QORV_TYPE(UIPatching, Component)
 public:
  using Stage = StartupStage;
  using Stall = StartupStall;
  using Text = Ref<LocalizationText>;

  enum class MessagePromptType : int32_t {
    NONE,
    RESTART_REQUIRED = 101,
    GAME_UPDATE_REQUIRED,
    FAILED_TO_VERIFY,
    CRC_MISMATCH,
    TIMED_OUT,
    WWW_ERROR,
    DATA_ERROR,
    REACHABILITY_NO_CONNECTION,
    REACHABILITY_LIMITED,
    REACHABILITY_MOBILE_FULL,
    FILE_NOT_FOUND,
    NOT_ENOUGH_DISK_SPACE,
  };
  struct MessagePromptData {
    QORV_STRUCT(MessagePromptData)
    MessagePromptType m_type = MessagePromptType::NONE;
    bool m_canDismiss = false;  // the player can decline the prompt
    Text m_text;
  };

  static constexpr const char* PATCH_SCENE_NAME = "PatchingScene";
  static constexpr const char* CINEMATIC_WAS_SHOWN_KEY = "CinematicDone";
  static LogSubSystem& SubSys;

  // Raised once per run, before the next scene is loaded.
  static Event<> OnPatchingFinished;

  // The scene to load after a failed download, and the one to load otherwise. They remain set for later runs. If
  // DestinationSceneName was never set, not even to an empty text, the game is being launched.
  static inline std::optional<std::string> CancellationSceneName;
  static inline std::optional<std::string> DestinationSceneName;
  static void SetDestinationScenes(std::optional<std::string> a_cancellationSceneName,
                                   std::optional<std::string> a_destinationSceneName);
  // Replaces the active unlock codes.
  static VerifyUnlockedContentResult SetUnlockCodes(std::span<const std::string> a_unlockCodes);

  UIPatching() = default;
  float TotalProgressPercent() const { return m_totalProgressPercent; }  // 0 to 1
  bool PrivacyPolicyOptedIn() const { return m_privacyPolicyOptedIn; }
  bool LocalizationLoadingInProgress() const { return m_localizationLoadingInProgress; }
  bool IsCinematicActive() const { return m_isCinematicActive; }
  Stage CurrentStage() const { return m_currentStage; }

  // Called when the player answers a prompt.
  void OnMessagePromptConfirm();
  void OnMessagePromptDeny();

  // Returns the prompt for a failed download.
  static MessagePromptType GetMessageType(AssetDownloadResultCode a_errorCode);

  void OnStarted() override { Start(StartCR()); }
  void OnFrame() override;

 protected:
  // Called by the stages. Derived classes override these functions to show something or to ask the player.
  virtual std::vector<std::string> PlayerDataUnlockCodes() { return {}; }
  virtual void ClearProgressOverlay() {}
  virtual void ShowPrivacyPolicy() { m_privacyPolicyOptedIn = true; }
  virtual Routine WaitForLogin(std::function<void()> a_onLoginError);
  virtual void LoadScene(const std::string& a_sceneName) { Start(LoadSceneBundles(a_sceneName)); }
  virtual void DisplayMessagePrompt(MessagePromptType /*a_promptType*/) { OnMessagePromptConfirm(); }
  virtual void OnReachabilityCheckSilent(ReachabilityStatus a_status);
  virtual void OnReachabilityCheck(ReachabilityStatus a_status);
  virtual void OnPrePatchOfLocalizationComplete() { StartLoopingText(); }
  virtual void OnPostPatchOfLocalizationComplete() {}
  virtual void OnCheckClientOutOfDateComplete(bool a_versionChecked, bool a_outOfDate);
  // Called before a download starts.
  virtual void OnPatchOfLogin() {}
  virtual void OnPatchOfPatchingExperience() {}
  virtual void OnPatchOfMainGame() {}
  virtual void OnPatchOfContent() {}
  // The next stage waits until Stall::Event is removed from m_stallList.
  virtual void OnPatchOfLoginComplete() { m_stallList.Remove(Stall::Event); }
  virtual void OnPatchOfPatchingExperienceComplete() { m_stallList.Remove(Stall::Event); }
  virtual void OnPatchOfMainGameComplete() { m_stallList.Remove(Stall::Event); }
  virtual void OnPatchOfContentComplete() { m_stallList.Remove(Stall::Event); }
  // The intro video. AllowDownloadDuringCinematic determines whether content is downloaded while it is playing.
  virtual bool ShowCinematic();
  virtual bool AllowDownloadDuringCinematic() { return false; }
  virtual void OnCinematicStart() {}
  virtual void OnBeginWaitingForCinematic() { OnCinematicEnd(); }
  virtual void OnCinematicEnd();
  virtual void OnGameInitialize();
  virtual void OnGameStart();
  virtual void OnPatchUpdate(AssetFactoryPatcher* a_sender, const AssetFactoryPatcher::PatchEventArgs& a_args);
  virtual void EnableProgressUI(bool /*a_enabled*/) {}
  virtual void UpdateValues(const AssetFactoryPatcher::PatchEventArgs& a_args);
  virtual void OnValuesUpdated() {}
  virtual void OnPatchingRestart() {}
  virtual void UpdateStatus(LocalizationText* /*a_status*/) {}
  // Hints that are shown one after the other.
  virtual bool LoopingTextEnabled() { return !m_loopingTextList.empty(); }
  virtual void StartLoopingText();
  virtual Routine DisplayLoopingText();
  virtual void UpdateLoopingText(const std::string& /*a_text*/) {}

  MessagePromptData GetMessagePrompt(MessagePromptType a_promptType) const;
  // Tells the player that the game cannot continue, and quits.
  void ShowRestartPrompt();

  Stage m_currentStage = Stage::None;
  Stage m_nextStage = Stage::None;
  StallList m_stallList;
  bool m_privacyPolicyOptedIn = false;

 private:
  Routine StartCR();
  Routine LoadSettings();
  void StartStage(Stage a_stage);

  void CheckContent(Stage a_stage, const std::vector<std::string>& a_unlockCodes, void (UIPatching::*a_onDownload)());
  void VerifyContent(Stage a_checkStage, void (UIPatching::*a_onComplete)());
  void BeginCheckOfClient();
  void BeginCinematic();
  Stage CinematicStall() { return AllowDownloadDuringCinematic() ? Stage::GameStart : Stage::Load_MainGame; }

  Routine LoadLocalization();
  Routine WaitForPrivacyPolicy();
  Routine CheckClientOutOfDate();
  Routine LoadStageBundle(std::string a_bundle, void (UIPatching::*a_onComplete)());
  Routine LoadMainGameBundle();
  Routine LoadSceneBundles(std::string a_sceneName);
  void LoadStrings(const std::string& a_section);

  void OpenMessagePrompt(MessagePromptType a_promptType, Stage a_retryStage);
  // Return true if the start can continue. Otherwise, they open a prompt whose answer leads to a_retryStage.
  bool AskAboutReachability(Stage a_retryStage);
  bool CheckOnErrorState(Stage a_retryStage);
  void CheckReachability(bool a_silent);
  void RetryLoginError();

  std::string m_loginBundle = "Lgn.ab";
  std::string m_patchingExperienceBundle = "PE.ab";
  std::string m_loginUnlockCode = "UnlLogin";
  std::string m_patchingExperienceUnlockCode = "UnlPE";
  std::string m_mainMenuUnlockCode = "UnlMainGame";
  std::string m_mainMenuScene = "MainMenu";
  std::string m_patchingLocalizationSection = "Patching";
  bool m_forceCinematicInBuild = false;
  bool m_useMessagePrompts = true;     // false: all prompts are accepted automatically
  int32_t m_maxBundleCacheSizeMB = 0;  // 0: unchanged
  int32_t m_bundleCacheExpirationDelayDays = 0;
  Ref<Label> m_versionLabel;
  Text m_statusTextInitializing;
  Text m_statusTextLoading;
  Text m_statusTextDownloading;
  Text m_statusTextStarting;
  Text m_statusTextError;
  Text m_statusTextChecking;
  Text m_statusTextVerifying;
  std::vector<MessagePromptData> m_messagePrompts;
  Text m_defaultMessagePrompt;
  float m_loopingTextDelaySeconds = 5;
  std::vector<Text> m_loopingTextList;

  Ref<AssetFactoryPatcher> m_patcher;  // null until the settings are loaded
  bool m_fromSplashScreen = false;     // true while the game is being launched
  bool m_patchingError = false;
  bool m_mobileDownloadAllowed = false;
  bool m_hasGivenUp = false;
  MessagePromptType m_currentMessageType = MessagePromptType::NONE;
  Stage m_retryStage = Stage::None;
  float m_totalProgressPercent = 0;
  bool m_localizationLoadingInProgress = false;
  bool m_isCinematicActive = false;
  bool m_loopingTextStarted = false;
  int32_t m_loopingTextCurrentIndex = -1;
};
QORV_ENUM(UIPatching::MessagePromptType)

}  // namespace qorv
