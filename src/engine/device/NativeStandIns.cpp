#include "engine/device/NativeStandIns.h"

#include "engine/device/Device.h"
#include "engine/device/DeviceLog.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/frame/Messages.h"
#include "engine/ports/NotificationPort.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

constexpr const char* c_token = "desktop";

LogSubSystem& NoticesLog() {
  static LogSubSystem& channel = LogSubSystem::Create("Notifications", LogLevel::All);
  return channel;
}

}  // namespace

class DeviceStandIn final : public Object {
  QORV_TYPE(DeviceStandIn, Object)
 public:
  std::string GetOSDeviceName() { return Device::Facts().name; }
  std::string GetOSVersion() { return Device::Facts().systemVersion; }
  std::string GetCountryCode() { return Device::Facts().countryCode; }
  std::string GetOSGLVersion() { return Device::Facts().graphicsVersion; }
  std::string GetOSDeviceId(const std::string& /*a_strategy*/) { return Device::Facts().deviceId; }
  bool IsKindle() { return Device::Facts().kindle; }
  bool InstalledFromAmazon() { return Device::Facts().installedFromAmazon; }
  int64_t GetVirtualSize() { return Device::VirtualBytes(); }
  int64_t GetResidentSize() { return Device::ResidentBytes(); }

  std::string GetInternalFilesDirectory() { return Folders::Files(); }
  std::string GetExternalFilesDirectory() { return Folders::External(); }
  int64_t GetFreeStorageBytes(const std::string& a_folder) { return Files::FreeBytes(a_folder); }
  // Returns the size of a shipped or stored file, or 0 if there is none.
  int64_t GetOSFileSize(const std::string& a_name) {
    for (const std::string& folder : {Folders::Data(), Folders::Files()}) {
      std::string path = Files::Join(folder, a_name);
      if (Files::Exists(path)) return Files::Size(path);
    }
    return 0;
  }

  void OpenAppSettings() { Device::OpenSettings(); }
  void OpenAppStore(const std::string& a_package) { Device::OpenStorePage(a_package); }
};
QORV_DESCRIBE(DeviceStandIn) {
  QORV_METHODS(GetOSDeviceName, GetOSVersion, IsKindle, GetCountryCode, InstalledFromAmazon, GetOSFileSize,
               GetVirtualSize, GetFreeStorageBytes, GetInternalFilesDirectory, GetResidentSize, GetOSDeviceId,
               GetExternalFilesDirectory, GetOSGLVersion, OpenAppSettings, OpenAppStore);
}

class LoggerStandIn final : public Object {
  QORV_TYPE(LoggerStandIn, Object)
 public:
  void Write(const std::string& a_tag, const std::string& a_message) { DeviceLog::Write(a_tag, a_message); }
};
QORV_DESCRIBE(LoggerStandIn) {
  for (const char* name : {"LogVerbose", "LogDebug", "LogInfo", "LogWarning", "LogError", "LogCritical"}) {
    type.Method(name, &Self::Write);
  }
}

class ActivityStandIn final : public Object {
  QORV_TYPE(ActivityStandIn, Object)
 public:
  Ref<Object> GetCurrentActivity() { return this; }
  std::string GetAdvertisingId() { return Device::Facts().advertisingId; }
  bool IsAdTrackingEnabled() { return Device::Facts().adTracking; }
  // On a phone, this starts the messages "HandleLowMemory" and "HandleTrimMemory" to the object
  // "QVAndroidMemoryEventListener". A desktop never sends them; tests do, with Messages.
  void EnableMemoryNotifications() {}
};
QORV_DESCRIBE(ActivityStandIn) {
  type.Method("getCurrentActivity", &Self::GetCurrentActivity);
  QORV_METHODS(GetAdvertisingId, IsAdTrackingEnabled, EnableMemoryNotifications);
}

QORV_DESCRIBE(NotificationStandIn) {
  type.Method("getInstance", +[]() -> Ref<Object> { return &Instance(); });
  QORV_METHODS(Start, Stop, OnPause, OnResume, ScheduleLocalNotification, CancelLocalNotification);
}

NotificationStandIn& NotificationStandIn::Instance() {
  static const Ref<NotificationStandIn> instance = New<NotificationStandIn>();
  return *instance;
}

namespace {

// Sends a reply in a later frame, never during the call, as the plug-in does.
void Reply(std::string a_method, std::string a_text) {
  MainThread::Post([=] { Messages::Send("QVClientPN", a_method, a_text); });
}

}  // namespace

void NotificationStandIn::Start(const std::string& /*a_applicationId*/) {
  m_started = true;
  Reply("PushNotificationRegistered", c_token);
  for (const std::string& opened : std::exchange(m_opened, {})) Reply("HandleNotification", opened);
}

void NotificationStandIn::Stop() {
  m_started = false;
  Reply("PushNotificationUnregistered", c_token);
}

void NotificationStandIn::ScheduleLocalNotification(const std::string& a_title, const std::string& a_text,
                                                    int32_t a_seconds, int32_t a_id, const std::string& a_data) {
  // Not in the constructor: the first log line creates all stand-ins, possibly on another thread.
  static const bool registered = [] {
    FrameLoop::Register(FrameLoop::Phase::Inbox, [] { Instance().ShowDue(); });
    // Only if the program has a window: without one, it does not sleep.
    if (NotificationPort::IsInstalled()) FrameLoop::Register(FrameLoop::Phase::Asleep, [] { Instance().ShowDue(); });
    return true;
  }();
  (void)registered;
  CancelLocalNotification(a_id);
  m_notices.push_back({a_id, a_title, a_text, a_data, Clock::Real() + a_seconds});
}

void NotificationStandIn::CancelLocalNotification(int32_t a_id) {
  std::erase_if(m_notices, [&](const Notice& a_notice) { return a_notice.id == a_id; });
  NotificationPort::Get().Remove(a_id);
}

bool NotificationStandIn::Open(int32_t a_id) {
  for (const Notice& notice : m_notices) {
    if (notice.id != a_id) continue;
    Json reply = Json::Object({{"message", notice.text}, {"title", notice.title}});
    if (!notice.data.empty()) reply.Set("additionalData", notice.data);
    m_started ? Reply("HandleNotification", reply.ToText()) : m_opened.push_back(reply.ToText());
    CancelLocalNotification(a_id);
    return true;
  }
  return false;
}

void NotificationStandIn::ShowDue() {
  for (Notice& notice : m_notices) {
    if (notice.shown || Clock::Real() < notice.due) continue;
    notice.shown = true;
    log::Final(NoticesLog().Status() + "Notice " + notice.id + ": " + notice.title + ": " + notice.text);
    NotificationPort::Get().Show(notice.id, notice.title, notice.text, [id = notice.id] { Instance().Open(id); });
  }
}

std::map<std::string, Ref<Object>> MakeNativeStandIns() {
  return {{"com.Felderwyn.player.OS", New<DeviceStandIn>()},
          {"com.Felderwyn.player.AndroidLogger", New<LoggerStandIn>()},
          {"com.Felderwyn.player.FelderwynActivity", New<ActivityStandIn>()},
          {"com.Felderwyn.pushnotification.PushNotification", &NotificationStandIn::Instance()}};
}

}  // namespace qorv
