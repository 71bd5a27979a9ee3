// Commands that try what reaches the player from outside of the screens: reminders of the device, and the banners that
// tell of progress.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class NoticeCommands final : public Object {
  QORV_TYPE(NoticeCommands, Object)
 public:
  static void GetPNToken();
  static void RegisterPNs();
  static void SendLocalPN(const std::string& a_title, const std::string& a_message, int32_t a_inSeconds, int32_t a_id,
                          const std::string& a_additionalData);
  // One of the game's own reminders, by the name of its kind, or by its number where the name is empty.
  static void SendPushNotification(int32_t a_secondsToSchedule, const std::string& a_pnName, int32_t a_pnId);
  static void SetPushNotificationReturnTime(int32_t a_seconds);
  static void TestNotifications();
};

}  // namespace qorv
