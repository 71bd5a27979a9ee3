// The maker's own plug-ins as they answer off the phone. NativeBridge has them from the start.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

// "com.Felderwyn.pushnotification.PushNotification": keeps the notices that were scheduled and logs each when it is
// due, as the device would show it. Its replies go to the scene object "QVClientPN". Main thread only.
class NotificationStandIn final : public Object {
  QORV_TYPE(NotificationStandIn, Object)
 public:
  struct Notice {
    int32_t id = 0;
    std::string title;
    std::string text;
    std::string data;
    double due = 0;  // on the real clock
    bool shown = false;
  };

  static NotificationStandIn& Instance();

  // Scheduled and not cancelled or opened, in the order of their scheduling.
  const std::vector<Notice>& Notices() const { return m_notices; }
  // The player taps it, shown or not. A game that it starts hears of it once it has started the plug-in. False when
  // there is none.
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
  std::vector<std::string> m_opened;  // before the start
  bool m_started = false;
  bool m_paused = false;
};

// By class name:
//   "com.Felderwyn.player.OS"                what Device knows, and its actions
//   "com.Felderwyn.player.AndroidLogger"     writes to DeviceLog
//   "com.Felderwyn.player.FelderwynActivity" the activity: advertising id, tracking flag
//   and the one above
std::map<std::string, Ref<Object>> MakeNativeStandIns();

}  // namespace qorv
