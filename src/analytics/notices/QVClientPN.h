// The way to the device's notices: they are shown later, also when the game does not run. Without the device's plug-in
// nothing waits: each notice counts as tapped at once.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/json/Json.h"
#include "platform/instances/Singleton.h"

namespace qorv {

// What a notice brings along when it is tapped.
class PushNotificationArgs {
 public:
  explicit PushNotificationArgs(const std::string& a_jsonData);  // throws JsonError for a text that is no object

  // A path: "message", or "items.0.name". None for what is not there, and for lists and objects.
  std::optional<std::string> operator[](const std::string& a_key) const;

 private:
  Json m_notification;
};

class QVClientPN final : public MonoSingleton<QVClientPN> {
  QORV_TYPE(QVClientPN, MonoSingleton<QVClientPN>)
 public:
  static constexpr const char* OBJECT_NAME = "QVClientPN";  // where the plug-in finds it

  class IPushNotification {
   public:
    virtual ~IPushNotification() = default;
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void CreateLocalNotification(const std::string& a_sTitle, const std::string& a_sData,
                                         int32_t a_iNotificationTime, int32_t a_iNotificationID,
                                         const std::string& a_additionalData) = 0;
    virtual void CancelLocalNotification(int32_t a_iNotificationID) = 0;
  };

  QVClientPN();
  ~QVClientPN() override;
  bool DestroyGameObjectOnQuit() const override { return true; }

  // Answered by OnRegistered and OnUnRegistered.
  void Register();
  void Unregister();
  void CreateLocalNotification(const std::string& a_title, const std::string& a_message, int32_t a_notificationTime,
                               int32_t a_notificationID, const std::string& a_additionalData);
  void CancelLocalNotification(int32_t a_notificationID);
  bool IsInitialized() const { return m_isInitialized; }
  const std::string& Token() const { return m_token; }  // with which servers reach the device; empty without one

  Event<> OnRegistered;
  Event<const std::string&> OnUnRegistered;  // the token that holds no longer
  Event<const PushNotificationArgs&> OnHandleNotification;

  // Called by the plug-in.
  void PushNotificationRegistered(const std::string& a_token);
  void PushNotificationUnregistered(const std::string& a_token);
  void HandleNotification(const std::string& a_jsonData);

  void OnCreated() override;
  void OnPaused(bool a_paused) override;

 private:
  std::unique_ptr<IPushNotification> m_iPN;  // none without the plug-in
  bool m_isInitialized = false;
  std::string m_token;
};

}  // namespace qorv
