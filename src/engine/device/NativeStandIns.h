// Replacements for the standard plug-ins on devices other than phones. NativeBridge installs them at the start.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

// Replaces "com.Felderwyn.pushnotification.PushNotification". Stores the scheduled notifications. When one is due, logs
// it and shows it with NotificationPort. Sends its replies to the scene object "QVClientPN". Main thread only.
class NotificationStandIn final : public Object {
  QORV_TYPE(NotificationStandIn, Object)
 public:
  struct Notice {
    int32_t id = 0;
    std::string title;
    std::string text;
    std::string data;
    double due = 0;  // as Clock::Real
    bool shown = false;
  };

  static NotificationStandIn& Instance();

  // The notifications that were neither cancelled nor opened, in the order of scheduling.
  const std::vector<Notice>& Notices() const { return m_notices; }
  // Called when the notification is tapped. Tests also call it for notifications that were not shown. If the plug-in is
  // not started yet, the game is notified after Start. Returns false if there is no such notification.
  bool Open(int32_t a_id);

  bool Started() const { return m_started; }
  bool Paused() const { return m_paused; }

 private:
  void Start(const std::string& a_applicationId);
  void Stop();
  void OnPause() { m_paused = true; }
  void OnResume() { m_paused = false; }
  void ScheduleLocalNotification(const std::string& a_title, const std::string& a_text, int32_t a_seconds, int32_t a_id,
                                 const std::string& a_data);
  void CancelLocalNotification(int32_t a_id);
  void ShowDue();

  std::vector<Notice> m_notices;
  std::vector<std::string> m_opened;  // taps before Start, as JSON
  bool m_started = false;
  bool m_paused = false;
};

// Returns the stand-ins by class name:
//   "com.Felderwyn.player.OS"                             the values and actions of Device
//   "com.Felderwyn.player.AndroidLogger"                  writes to DeviceLog
//   "com.Felderwyn.player.FelderwynActivity"              the activity: advertising id, tracking flag
//   "com.Felderwyn.pushnotification.PushNotification"     NotificationStandIn
std::map<std::string, Ref<Object>> MakeNativeStandIns();

}  // namespace qorv
