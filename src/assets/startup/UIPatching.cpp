#include "assets/startup/UIPatching.h"

#include <algorithm>

#include "assets/LocaleManifest.h"
#include "assets/ports/StartupPort.h"
#include "engine/device/Device.h"
#include "engine/net/DownloadCache.h"
#include "engine/routines/Operation.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Label.h"
#include "engine/storage/Preferences.h"
#include "engine/view/DisplaySettings.h"
#include "foundation/logging/Log.h"
#include "foundation/math/Chance.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "localisation/LocIsoCode.h"
#include "localisation/StringTable.h"
#include "net/ClientConfig.h"
#include "net/ClientVersionCheck.h"
#include "net/ports/MessageBoxPort.h"
#include "platform/ports/SettingsPort.h"
#include "serialization/formats/SerializedTypes.h"

namespace qorv {

QORV_DESCRIBE_ENUM(UIPatching::MessagePromptType) {
  type.In<UIPatching>();
  QORV_MEMBERS(UIPatching::MessagePromptType, NONE, RESTART_REQUIRED, GAME_UPDATE_REQUIRED, FAILED_TO_VERIFY,
               CRC_MISMATCH, TIMED_OUT, WWW_ERROR, DATA_ERROR, REACHABILITY_NO_CONNECTION, REACHABILITY_LIMITED,
               REACHABILITY_MOBILE_FULL, FILE_NOT_FOUND, NOT_ENOUGH_DISK_SPACE);
}
QORV_DESCRIBE_STRUCT(UIPatching::MessagePromptData) {
  type.In<UIPatching>();
  QORV_FIELDS(m_type, m_canDismiss, m_text);
}
QORV_DESCRIBE(UIPatching) {
  QORV_FIELDS(m_loginBundle, m_patchingExperienceBundle, m_loginUnlockCode, m_patchingExperienceUnlockCode,
              m_mainMenuUnlockCode, m_mainMenuScene, m_patchingLocalizationSection, m_forceCinematicInBuild,
              m_useMessagePrompts, m_maxBundleCacheSizeMB, m_bundleCacheExpirationDelayDays, m_versionLabel,
              m_statusTextInitializing, m_statusTextLoading, m_statusTextDownloading, m_statusTextStarting,
              m_statusTextError, m_statusTextChecking, m_statusTextVerifying, m_messagePrompts, m_defaultMessagePrompt,
              m_loopingTextDelaySeconds, m_loopingTextList);
}

LogSubSystem& UIPatching::SubSys = LogSubSystem::Create("Patching", LogLevel::All);
Event<> UIPatching::OnPatchingFinished;

void UIPatching::SetDestinationScenes(std::optional<std::string> a_cancellationSceneName,
                                      std::optional<std::string> a_destinationSceneName) {
  CancellationSceneName = std::move(a_cancellationSceneName);
  DestinationSceneName = std::move(a_destinationSceneName);
}

VerifyUnlockedContentResult UIPatching::SetUnlockCodes(std::span<const std::string> a_unlockCodes) {
  AssetFactoryPatcher& patcher = *AssetFactoryPatcher::Instance();
  patcher.ClearUnlockCodes();
  patcher.AddUnlockCodes(a_unlockCodes);
  return patcher.VerifyUnlockedContent();
}

// --- Settings ---

Routine UIPatching::StartCR() {
  AssetFactoryPatcher::UseBundles = true;
  UpdateLoopingText("");
  UpdateStatus(nullptr);
  EnableProgressUI(false);

  m_fromSplashScreen = !DestinationSceneName;
  m_nextStage = m_fromSplashScreen ? Stage::Initialize : Stage::Check_Content;
  if (m_fromSplashScreen) co_await Through(LoadSettings());
  if (m_hasGivenUp) co_return;

  if (m_versionLabel) m_versionLabel->SetText(ClientConfig::Get().GetVersionInformation(true));
  m_patcher = AssetFactoryPatcher::Instance();
  AssetFactoryPatcher::PatchingUpdate.Add(this, &UIPatching::OnPatchUpdate);
  if (!m_fromSplashScreen) {
    ClearProgressOverlay();
    StartLoopingText();
  }
}

Routine UIPatching::LoadSettings() {
  bool mayTimeOut = false;
  TryParse(SettingsPort::Item("proj.AllowScreenTimeout"), mayTimeOut);
  DisplaySettings::SetMaySleep(mayTimeOut && !Device::Facts().debugBuild);

  using enum StartupPort::Loading;
  StartupPort& port = StartupPort::Get();
  const ClientConfig& config = ClientConfig::Get();
  co_await While([&] { return port.PrivacyPolicySettings() == Going; });
  co_await While([&] { return !config.IsInitialized() && !config.HasFailed(); });
  if (port.PrivacyPolicySettings() == Failed || config.HasFailed()) {
    ShowRestartPrompt();
    co_return;
  }

  if (m_maxBundleCacheSizeMB > 0) DownloadCache::SetLargestSize(int64_t{m_maxBundleCacheSizeMB} << 20);
  if (m_bundleCacheExpirationDelayDays > 0) {
    DownloadCache::SetExpiry(std::min(m_bundleCacheExpirationDelayDays, 150) * int64_t{86'400});
  }
}

void UIPatching::ShowRestartPrompt() {
  m_hasGivenUp = true;
  // The prompt must work without bundles and the table of ids, so its text is shipped with the program.
  if (AssetFactory* assets = AssetFactory::Instance()) assets->VerifyLoaded();
  if (!MessageBoxPort::IsInstalled()) return Device::Quit();
  MessageBoxPort::Box box;
  box.text = GetMessagePrompt(MessagePromptType::RESTART_REQUIRED).m_text;
  box.onOK = [] { Device::Quit(); };
  MessageBoxPort::Get().QorvOK(std::move(box));
}

// --- Stages ---

void UIPatching::OnFrame() {
  if (!m_patcher || m_nextStage < Stage::Initialize || m_nextStage > Stage::EndStep) return;
  if (m_patcher->ProcessState() == PatcherProcessState::Dead && !m_hasGivenUp) ShowRestartPrompt();
  if (m_patcher->ProcessState() != PatcherProcessState::Ready || !m_stallList.IsReady(m_nextStage)) return;
  m_currentStage = m_nextStage;
  m_nextStage = static_cast<Stage>(static_cast<int32_t>(m_nextStage) + 1);
  StartStage(m_currentStage);
}

void UIPatching::StartStage(Stage a_stage) {
  using enum StartupStage;
  switch (a_stage) {
    case Initialize:
      m_patcher->ChangeState(PatcherProcessState::Initialize);
      SerializedTypes::InitializeTypes();
      break;
    case LoadPlayerBundles:
      m_stallList.Add(CheckForPatchOnWeb, Stall::AsyncCode);
      Reachability::Check([self = Ref<UIPatching>(this)](ReachabilityStatus) {
        if (self) self->m_stallList.Remove(CheckForPatchOnWeb, Stall::AsyncCode);
      });
      m_patcher->ChangeState(PatcherProcessState::LoadPlayerBundles);
      break;
    case Load_Localization_PrePatch:
      Start(LoadLocalization());
      break;
    case Load_Localization_PrePatchComplete:
      UpdateStatus(m_statusTextInitializing.Get());
      OnPrePatchOfLocalizationComplete();
      break;
    case ReachabilityCheck:
      CheckReachability(true);
      break;
    case Confirm_PrivacyPolicy:
      Start(WaitForPrivacyPolicy());
      break;
    case Stage::CheckClientOutOfDate:
      BeginCheckOfClient();
      break;
    case Check_Login:
      CheckContent(a_stage, {m_loginUnlockCode}, &UIPatching::OnPatchOfLogin);
      break;
    case Verify_Login:
      VerifyContent(Check_Login, nullptr);
      break;
    case Load_Login:
      UpdateStatus(m_statusTextLoading.Get());
      Start(LoadStageBundle(m_loginBundle, &UIPatching::OnPatchOfLoginComplete));
      break;
    case InitialLogin:
      m_stallList.Add(Stall::LoggingIn);
      Start(WaitForLogin([this] { RetryLoginError(); }));
      break;
    case CheckForPatchOnWeb:
      m_patcher->ChangeState(PatcherProcessState::CheckForPatchOnWeb);
      break;
    case Check_PatchingExperience:
      CheckContent(a_stage, {m_patchingExperienceUnlockCode}, &UIPatching::OnPatchOfPatchingExperience);
      break;
    case Verify_PatchingExperience:
      VerifyContent(Check_PatchingExperience, nullptr);
      break;
    case Load_Localization_PostPatch:  // the texts may have changed with the new release
      UpdateStatus(m_statusTextLoading.Get());
      Start(LoadLocalization());
      break;
    case Load_Localization_PostPatchComplete:
      UpdateStatus(m_statusTextLoading.Get());
      OnPostPatchOfLocalizationComplete();
      break;
    case Load_PatchingExperience:
      Start(LoadStageBundle(m_patchingExperienceBundle, &UIPatching::OnPatchOfPatchingExperienceComplete));
      break;
    case Check_MainGame:
      CheckContent(a_stage, {m_mainMenuUnlockCode}, &UIPatching::OnPatchOfMainGame);
      break;
    case Verify_MainGame:
      VerifyContent(Check_MainGame, &UIPatching::OnPatchOfMainGameComplete);
      break;
    case Check_Cinematic:
      BeginCinematic();
      break;
    case Load_MainGame:
      UpdateStatus(m_statusTextLoading.Get());
      Start(LoadMainGameBundle());
      break;
    case Check_Content:
      CheckContent(a_stage, PlayerDataUnlockCodes(), &UIPatching::OnPatchOfContent);
      break;
    case Verify_Content:
      VerifyContent(Check_Content, &UIPatching::OnPatchOfContentComplete);
      break;
    case GameInitialize:
      OnGameInitialize();
      if (AllowDownloadDuringCinematic()) OnBeginWaitingForCinematic();
      break;
    case GameStart:
      UpdateStatus(m_statusTextStarting.Get());
      OnGameStart();
      break;
    case EndStep:
      m_nextStage = Completed;
      break;
    default:
      break;
  }
}

// The codes of earlier stages remain active.
void UIPatching::CheckContent(Stage a_stage, const std::vector<std::string>& a_unlockCodes,
                              void (UIPatching::*a_onDownload)()) {
  UpdateStatus(m_statusTextChecking.Get());
  m_patcher->AddUnlockCodes(a_unlockCodes);
  if (m_patcher->VerifyUnlockedContent() == VerifyUnlockedContentResult::Valid) return;
  if (!AskAboutReachability(a_stage)) return;
  (this->*a_onDownload)();
  m_patcher->ChangeState(PatcherProcessState::DownloadPatchedBundles);
}

void UIPatching::VerifyContent(Stage a_checkStage, void (UIPatching::*a_onComplete)()) {
  UpdateStatus(m_statusTextVerifying.Get());
  if (!CheckOnErrorState(a_checkStage) || !a_onComplete) return;
  m_stallList.Add(Stall::Event);
  (this->*a_onComplete)();
}

void UIPatching::BeginCheckOfClient() {
  if (IsFullConnection(Reachability::CurrentStatus())) {
    Start(CheckClientOutOfDate());
  } else if (AssetFactory::WebVersion().IsUnpatched()) {
    AskAboutReachability(Stage::CheckClientOutOfDate);
  }
}

Routine UIPatching::CheckClientOutOfDate() {
  const StallHold hold(m_stallList, Stall::AsyncCode);
  co_await Through(AssetFactoryPatcher::CheckClientVersion(false, [this](bool a_versionChecked, bool a_outOfDate) {
    OnCheckClientOutOfDateComplete(a_versionChecked, a_outOfDate);
  }));
}

Routine UIPatching::WaitForPrivacyPolicy() {
  const StallHold hold(m_stallList, Stall::PrivacyPolicyNotice);
  StartupPort& port = StartupPort::Get();
  co_await While([&] { return port.PrivacyPolicySettings() == StartupPort::Loading::Going; });
  m_privacyPolicyOptedIn = !port.IsConsentRequired();
  if (!m_privacyPolicyOptedIn) ShowPrivacyPolicy();
  co_await While([this] { return !m_privacyPolicyOptedIn; });
}

Routine UIPatching::WaitForLogin(std::function<void()> /*a_onLoginError*/) {
  m_stallList.Remove(Stall::LoggingIn);
  co_return;
}

// --- Bundles and texts ---

Routine UIPatching::LoadLocalization() {
  const StallHold hold(m_stallList, Stall::LoadBundles);
  m_localizationLoadingInProgress = true;
  co_await Run(m_patcher->Bundles()->LoadBundle(BundleManifest::LANG_BUNDLE, false, true));
  const bool isNew = m_patcher->SetLocalePreference(AssetFactory::GetLocalePreference().CultureCode());
  if (!isNew && m_patcher->Locale) m_patcher->Locale->Load();
  StringTable::Get().Clear();
  LoadStrings("Global");
  if (!m_patchingLocalizationSection.empty()) LoadStrings(m_patchingLocalizationSection);
  m_localizationLoadingInProgress = false;
}

void UIPatching::LoadStrings(const std::string& a_section) {
  m_stallList.Add(Stall::StringsLoad);  // added first, since the callback may be called immediately
  StringTable::Get().LoadStringSection(a_section, [self = Ref<UIPatching>(this)](const std::string&, bool) {
    if (self) self->m_stallList.Remove(Stall::StringsLoad);
  });
}

Routine UIPatching::LoadStageBundle(std::string a_bundle, void (UIPatching::*a_onComplete)()) {
  const StallHold hold(m_stallList, Stall::LoadBundles);
  if (!a_bundle.empty()) co_await Run(m_patcher->Bundles()->LoadBundle(a_bundle, false, false));
  m_stallList.Add(Stall::Event);
  (this->*a_onComplete)();
}

Routine UIPatching::LoadMainGameBundle() {
  const StallHold hold(m_stallList, Stall::LoadBundles);
  if (!m_mainMenuScene.empty()) co_await Run(m_patcher->Bundles()->LoadBundleForScene(m_mainMenuScene));
}

Routine UIPatching::LoadSceneBundles(std::string a_sceneName) {
  co_await Run(m_patcher->Bundles()->LoadBundleForScene(a_sceneName));
  co_await NextFrame();  // lets the last stage finish, because this screen is destroyed with its scene
  const std::vector<std::string> loaded = Scenes::LoadedNames();
  if (a_sceneName.empty() || std::ranges::find(loaded, a_sceneName) != loaded.end()) co_return;
  const Ref<Operation> change = Scenes::Load(a_sceneName);
  co_await Done(change);
  // If this is reached, the scene could not be loaded. Its bundle is damaged or was removed from the cache.
  OpenMessagePrompt(MessagePromptType::RESTART_REQUIRED,
                    m_fromSplashScreen ? Stage::Check_MainGame : Stage::Check_Content);
}

// --- Cinematic and game ---

bool UIPatching::ShowCinematic() {
  return m_forceCinematicInBuild || Preferences::Get(CINEMATIC_WAS_SHOWN_KEY, 0) == 0;
}

void UIPatching::BeginCinematic() {
  if (!ShowCinematic() || m_isCinematicActive) return;
  m_stallList.Add(CinematicStall(), Stall::Cinematic);
  OnCinematicStart();
  m_isCinematicActive = true;
  if (!AllowDownloadDuringCinematic()) OnBeginWaitingForCinematic();
}

void UIPatching::OnCinematicEnd() {
  if (!m_isCinematicActive) return;
  Preferences::Set(CINEMATIC_WAS_SHOWN_KEY, 1);
  m_stallList.Remove(CinematicStall(), Stall::Cinematic);
  m_isCinematicActive = false;
}

void UIPatching::OnGameInitialize() {
  ClientVersionCheck::CheckForDataOutOfDate = true;
}

void UIPatching::OnGameStart() {
  std::string target = m_mainMenuScene;
  if (!m_fromSplashScreen) target = *DestinationSceneName;
  if (!m_fromSplashScreen && m_patchingError && CancellationSceneName) target = *CancellationSceneName;
  LoadScene(target);
  OnPatchingFinished.Raise();
}

// --- Progress and hints ---

void UIPatching::OnPatchUpdate(AssetFactoryPatcher* /*a_sender*/, const AssetFactoryPatcher::PatchEventArgs& a_args) {
  EnableProgressUI(false);
  switch (a_args.Event) {
    case DownloadEvent::Started:
    case DownloadEvent::Exiting:
      UpdateValues(a_args);
      break;
    case DownloadEvent::Error:
      UpdateStatus(m_statusTextError.Get());
      UpdateValues(a_args);
      m_patchingError = true;
      break;
    case DownloadEvent::Progress:
      if (!a_args.RequiresProgressBar) break;
      UpdateStatus(m_statusTextDownloading.Get());
      EnableProgressUI(true);
      UpdateValues(a_args);
      break;
    case DownloadEvent::None:
      break;
  }
}

void UIPatching::UpdateValues(const AssetFactoryPatcher::PatchEventArgs& a_args) {
  m_totalProgressPercent = a_args.OverallProgress;
  OnValuesUpdated();
}

void UIPatching::StartLoopingText() {
  if (m_loopingTextStarted || !LoopingTextEnabled()) return;
  m_loopingTextStarted = true;
  Start(DisplayLoopingText());
}

Routine UIPatching::DisplayLoopingText() {
  const int32_t count = static_cast<int32_t>(m_loopingTextList.size());
  while (true) {
    if (!m_localizationLoadingInProgress) {
      int32_t index = Chance::Integer(0, count);
      if (index == m_loopingTextCurrentIndex) index = (index + 1) % count;
      m_loopingTextCurrentIndex = index;
      UpdateLoopingText(m_loopingTextList[static_cast<size_t>(index)]->Text());
    }
    co_await RealSeconds(m_loopingTextDelaySeconds);
  }
}

}  // namespace qorv
