#include "analytics/events/Analytics.h"

#include "analytics/events/FirstRun.h"
#include "analytics/events/Queue.h"
#include "analytics/events/ServerConnection.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "platform/device/OS.h"
#include "platform/logging/LogNetworkReactor.h"
#include "services/login/LoginIDs.h"
#include "services/login/PrivacyPolicy.h"

namespace qorv {

QORV_DESCRIBE(Analytics) {
  type.Namespace("Platform.Analytics");
}

Analytics::Analytics() = default;
Analytics::~Analytics() = default;

void Analytics::OnCreateInstance() {
  SceneObject* object = SceneObject::New("AnalyticsQueue");
  object->SetFlags(object->Flags() | ObjectFlags::Hidden | ObjectFlags::NotSavedByEditor |
                   ObjectFlags::NotSavedInBuilds);
  EngineObject_Extension::DontDestroyOnLoad(object);
  m_queue = object->Add<Platform::Queue>();
  m_formats.LoadAllFormats(EventFormats::GetAllFormatFiles());
  m_queue->InitFormats(&m_formats);
  LogLaunch();
  PatchingStatus::PatchingComplete.Add(this, &Analytics::OnPatchingComplete);
  PatchingStatus::PatchingError.Add(this, &Analytics::OnPatchingError);
  PatchingStatus::PatchingProgress.Add(this, &Analytics::OnPatchingProgress);
  PatchingStatus::PatchingStarted.Add(this, &Analytics::OnPatchingStarted);
  PatchingStatus::PatchingPrompt.Add(this, &Analytics::OnPatchingPrompt);
}

// Logs the first launch after an installation or an update, as soon as the version is known.
void Analytics::LogLaunch() {
  if (m_launchLogged || !ClientConfig::HasInstance() || !ClientConfig::Instance()->IsInitialized()) return;
  const std::string version = ClientConfig::Instance()->Get("AppVersion");
  if (version.empty()) return;
  m_launchLogged = true;
  using Type = FirstRun::FirstRunType;
  const Type type = FirstRun::GetLaunchType(version);
  if (type == Type::NotFirstLaunch) return;
  LogEvent(type == Type::FirstLaunchAfterInstall ? "FIRSTLAUNCHAFTERINSTALL" : "FIRSTLAUNCHAFTERUPDATE",
           {version, OS::GetAdvertisingId()});
}

void Analytics::LogEvent(const std::string& a_type, const std::vector<Value>& a_params) {
  if (m_queue && !PrivacyPolicy::IsWithdrawn()) m_queue->AddEvent(a_type, a_params);
}

void Analytics::Init() {
  if (!m_queue) return;
  LogLaunch();
  const ClientConfig& config = ClientConfig::Get();
  const std::string address = config.GetVeskarURL("LoggerService");
  const std::string id = config.Get("AppID");
  const std::string version = config.Get("AppVersion");
  if (address.empty() || id.empty() || version.empty() || LoginIDs::CID().empty()) {
    m_queue->InitConnection(nullptr);
    return;
  }
  m_queue->InitConnection(New<Platform::ServerConnection>(address, id, version, PreferredNetwork::UseDefault));
  constexpr const char* c_sink = "LogNetwork";
  if (const Ref<log::Reactor> before = log::Reactor::Find(c_sink)) before->Uninstall();
  New<LogNetworkReactor>(address, id, version, c_sink, LogLevel::Critical)->Activate();
}

void Analytics::Shutdown() {
  if (m_queue) m_queue->Shutdown();
}

// --- Content patching ---

void Analytics::OnPatchingComplete(Object* /*a_sender*/, const Patching& a_args) {
  LogEvent("PATCHCOMPLETE", {a_args.m_downloadKB, a_args.m_elapsedSeconds, a_args.m_sessionID});
}
void Analytics::OnPatchingError(Object* /*a_sender*/, const Patching& a_args) {
  LogEvent("PATCHERROR_V2", {a_args.m_downloadKB, a_args.m_elapsedSeconds, a_args.m_progressPercent, a_args.m_errorCode,
                             a_args.m_patchingFile, a_args.m_sessionID});
}
void Analytics::OnPatchingProgress(Object* /*a_sender*/, const Patching& a_args) {
  LogEvent("PATCHPROGRESS_V2", {a_args.m_downloadKB, a_args.m_elapsedSeconds, a_args.m_progressPercent,
                                a_args.m_patchingFile, a_args.m_sessionID});
}
void Analytics::OnPatchingStarted(Object* /*a_sender*/, const Patching& a_args) {
  LogEvent("PATCHSTARTED_V2", {a_args.m_totalDownloadSizeKB, a_args.m_sessionID});
}
void Analytics::OnPatchingPrompt(Object* /*a_sender*/, const PatchingStatus::PatchPromptArgs& a_args) {
  LogEvent("PATCHPROMPT", {a_args.m_promptType, a_args.m_retryStage});
}

}  // namespace qorv
