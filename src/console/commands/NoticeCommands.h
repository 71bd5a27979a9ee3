// Commands for testing push notifications and the banners that report progress.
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
  // Schedules one of the game's own notifications. a_pnId is only used if a_pnName is empty.
  static void SendPushNotification(int32_t a_secondsToSchedule, const std::string& a_pnName, int32_t a_pnId);
  static void SetPushNotificationReturnTime(int32_t a_seconds);
  static void TestNotifications();
};

}  // namespace qorv
