// Schedules push notifications on the device, which are also shown while the game is not running. Without the device's
// plug-in, every notification is handled as if it was tapped immediately.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/json/Json.h"
#include "platform/instances/Singleton.h"

namespace qorv {

// The data of a notification that was tapped.
class PushNotificationArgs {
 public:
  explicit PushNotificationArgs(const std::string& a_jsonData);  // throws JsonError if the text is not a JSON object

  // a_key is a path such as "message" or "items.0.name". Returns nullopt if there is no such value, or if it is a list
  // or an object.
  std::optional<std::string> operator[](const std::string& a_key) const;

 private:
  Json m_notification;
};

class QVClientPN final : public MonoSingleton<QVClientPN> {
  QORV_TYPE(QVClientPN, MonoSingleton<QVClientPN>)
 public:
  static constexpr const char* OBJECT_NAME = "QVClientPN";  // the plug-in calls the object with this name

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

  // OnRegistered and OnUnRegistered are raised when the device has responded.
  void Register();
  void Unregister();
  void CreateLocalNotification(const std::string& a_title, const std::string& a_message, int32_t a_notificationTime,
                               int32_t a_notificationID, const std::string& a_additionalData);
  void CancelLocalNotification(int32_t a_notificationID);
  bool IsInitialized() const { return m_isInitialized; }
  const std::string& Token() const { return m_token; }  // allows servers to send notifications; may be empty

  Event<> OnRegistered;
  Event<const std::string&> OnUnRegistered;  // the token that is no longer valid
  Event<const PushNotificationArgs&> OnHandleNotification;

  // Called by the plug-in.
  void PushNotificationRegistered(const std::string& a_token);
  void PushNotificationUnregistered(const std::string& a_token);
  void HandleNotification(const std::string& a_jsonData);

  void OnCreated() override;
  void OnPaused(bool a_paused) override;

 private:
  std::unique_ptr<IPushNotification> m_iPN;  // null without the plug-in
  bool m_isInitialized = false;
  std::string m_token;
};

}  // namespace qorv
