#include "analytics/notices/QVClientPN.h"

#include "engine/device/Device.h"
#include "engine/device/NativeBridge.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"
#include "platform/instances/ApplicationSettings.h"

namespace qorv {

QORV_DESCRIBE(QVClientPN) {
  QORV_METHODS(PushNotificationRegistered, PushNotificationUnregistered, HandleNotification);
}

// --- PushNotificationArgs ---

PushNotificationArgs::PushNotificationArgs(const std::string& a_jsonData) : m_notification(Json::Parse(a_jsonData)) {
  if (!m_notification.IsObject()) throw JsonError("Not a notification: " + a_jsonData);
}

std::optional<std::string> PushNotificationArgs::operator[](const std::string& a_key) const {
  const Json* token = &m_notification;
  for (const std::string_view part : String_Extension::Split(a_key, ".")) {
    if (token->IsArray()) {
      uint32_t index;
      if (!TryParse(part, index)) return std::nullopt;
      token = &(*token)[index];
    } else {
      token = &(*token)[part];
    }
    if (!token->IsArray() && !token->IsObject()) return token->AsText();
  }
  return std::nullopt;
}

// --- Plug-in of the device ---

class AndroidPushNotification final : public QVClientPN::IPushNotification {
 public:
  void Start() override { CallPNIFunction("Start", ApplicationSettings::Get().Item("proj.google.AppID")); }
  void Stop() override { CallPNIFunction("Stop"); }
  void Pause() override { CallPNIFunction("OnPause"); }
  void Resume() override { CallPNIFunction("OnResume"); }
  void CreateLocalNotification(const std::string& a_sTitle, const std::string& a_sData, int32_t a_iNotificationTime,
                               int32_t a_iNotificationID, const std::string& a_additionalData) override {
    CallPNIFunction("ScheduleLocalNotification", a_sTitle, a_sData, a_iNotificationTime, a_iNotificationID,
                    a_additionalData);
  }
  void CancelLocalNotification(int32_t a_iNotificationID) override {
    CallPNIFunction("CancelLocalNotification", a_iNotificationID);
  }

 private:
  template <class... Arguments>
  void CallPNIFunction(const char* a_fn, const Arguments&... a_args) {
    const NativeObject instance = m_pni.Call<NativeObject>("getInstance");
    const NativeFrame frame(sizeof...(a_args) + 1);
    instance.Call(a_fn, a_args...);
  }

  NativeObject m_pni = NativeBridge::Class("com.Felderwyn.pushnotification.PushNotification");
};

// --- QVClientPN ---

QVClientPN::QVClientPN() = default;
QVClientPN::~QVClientPN() = default;

void QVClientPN::OnCreated() {
  MonoSingleton::OnCreated();
  if (Device::Facts().platform != DevicePlatform::Android) return;
  m_iPN = std::make_unique<AndroidPushNotification>();
  m_iPN->Resume();
}

void QVClientPN::OnPaused(bool a_paused) {
  if (m_iPN) a_paused ? m_iPN->Pause() : m_iPN->Resume();
}

void QVClientPN::Register() {
  m_iPN ? m_iPN->Start() : PushNotificationRegistered("");
}
void QVClientPN::Unregister() {
  m_iPN ? m_iPN->Stop() : PushNotificationUnregistered("");
}

void QVClientPN::CreateLocalNotification(const std::string& a_title, const std::string& a_message,
                                         int32_t a_notificationTime, int32_t a_notificationID,
                                         const std::string& a_additionalData) {
  if (m_iPN) {
    m_iPN->CreateLocalNotification(a_title, a_message, a_notificationTime, a_notificationID, a_additionalData);
    return;
  }
  Json notice = Json::Object({{"message", a_message}, {"title", a_title}});
  if (!a_additionalData.empty()) notice.Set("additionalData", a_additionalData);
  HandleNotification(notice.ToText());
}
void QVClientPN::CancelLocalNotification(int32_t a_notificationID) {
  if (m_iPN) m_iPN->CancelLocalNotification(a_notificationID);
}

void QVClientPN::PushNotificationRegistered(const std::string& a_token) {
  m_token = a_token;
  m_isInitialized = true;
  OnRegistered.Raise();
}
void QVClientPN::PushNotificationUnregistered(const std::string& a_token) {
  m_token.clear();
  m_isInitialized = false;
  OnUnRegistered.Raise(a_token);
}
void QVClientPN::HandleNotification(const std::string& a_jsonData) {
  if (OnHandleNotification.Has()) OnHandleNotification.Raise(PushNotificationArgs(a_jsonData));
}

}  // namespace qorv
