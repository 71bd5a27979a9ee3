/*
 * Lets a tester trigger push notifications and progress banners by hand. The push commands pass
 * their arguments to the platform client or to the notification manager, and SendPushNotification
 * first turns a name or number into a NotificationType to find its message template.
 * TestNotifications bypasses all of that and feeds made-up events straight into the banner queue.
 */
#include "console/commands/NoticeCommands.h"

#include "analytics/notices/QVClientPN.h"
#include "analytics/notices/QorvPushNotificationDataManager.h"
#include "analytics/notices/QorvPushNotificationManager.h"
#include "console/CSRManager.h"
#include "console/commands/ConsoleGame.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/events/ProgressNotificationManager.h"

namespace qorv {

QORV_DESCRIBE(NoticeCommands) {
  Command(type, "GetPNToken", &Self::GetPNToken, "GetPNToken: Displays the push notification token.");
  Command(type, "RegisterPNs", &Self::RegisterPNs);
  Command(type, "SendLocalPN", &Self::SendLocalPN, "Sends a local PN.")
      .Parameter("a_title")
      .Parameter("a_message")
      .Parameter("a_inSeconds")
      .Parameter("a_id")
      .Parameter("a_additionalData");
  // The name comes before the numeric ID here and in the method, and it takes precedence when both
  // are given.
  Command(type, "SendPushNotification", &Self::SendPushNotification, "<secondsToSchedule> <Notif Id> <PN ID>")
      .Parameter("a_secondsToSchedule")
      .Parameter("a_pnName")
      .Parameter("a_pnId");
  Command(type, "SetPushNotificationReturnTime", &Self::SetPushNotificationReturnTime, "<secondsToSchedule>")
      .Parameter("a_seconds");
  Command(type, "TestNotifications", &Self::TestNotifications);
}

void NoticeCommands::GetPNToken() {
  // The token goes through ShowSecret rather than the CSR::Status used for ordinary output.
  CSRManager::ShowSecret("PNToken: " + Ref(QVClientPN::Instance())->Token());
}
void NoticeCommands::RegisterPNs() {
  Ref(QorvPushNotificationManager::Instance())->Register(false);
}
void NoticeCommands::SendLocalPN(const std::string& a_title, const std::string& a_message, int32_t a_inSeconds,
                                 int32_t a_id, const std::string& a_additionalData) {
  Ref(QVClientPN::Instance())->CreateLocalNotification(a_title, a_message, a_inSeconds, a_id, a_additionalData);
}

// Accepts the name of an enum value in any case, or any number.
static NotificationType ParseType(const std::string& a_name) {
  // Names are tried before numbers, with both sides in lower case, so "safe" and "SAFE" find the
  // same member.
  for (const EnumMember& member : TypeOf<NotificationType>().Members()) {
    if (ToLower(member.name) == ToLower(a_name)) return static_cast<NotificationType>(member.value);
  }
  int32_t number;
  // Text that is neither a member name nor a number throws, so the caller never gets a made-up
  // type. A number is cast without a check against the members: "7" becomes the type with value 7
  // whether or not one is declared.
  if (!TryParse(a_name, number)) throw std::invalid_argument("Unknown notification " + a_name);
  return static_cast<NotificationType>(number);
}

void NoticeCommands::SendPushNotification(int32_t a_secondsToSchedule, const std::string& a_pnName, int32_t a_pnId) {
  const NotificationType type = a_pnName.empty() ? static_cast<NotificationType>(a_pnId) : ParseType(a_pnName);
  PNMessageTemplate* message = QorvPushNotificationDataManager::Get().GetNotificationDataTemplate(type);
  // A type without a template schedules nothing and prints nothing. This is where a number that
  // matches no notification ends up.
  if (message) Ref(QorvPushNotificationManager::Instance())->ScheduleLocalNotification(a_secondsToSchedule, message);
}
void NoticeCommands::SetPushNotificationReturnTime(int32_t a_seconds) {
  // Just stores the value in the manager; nothing is scheduled by this command itself.
  Ref(QorvPushNotificationManager::Instance())->CSRScheduleReturnTime = a_seconds;
}

// Queues one example of several kinds of banner with invented data, without sending anything from
// here.
void NoticeCommands::TestNotifications() {
  using Source = Enums::ActivitySource;
  ProgressNotificationManager& banners = *Ref(ProgressNotificationManager::Instance());
  int32_t eventID = 0;
  for (const Source source :
       {Source::None, Source::Arsenal, Source::DefenseReward, Source::PVP, Source::Safe, Source::Social}) {
    // The counter is raised before use, so the six sources get the event IDs 1 to 6 and no two
    // banners share one.
    banners.AddEventProgress(++eventID, 10, source);
  }
  banners.AddGuildStars(5);
  banners.QueueCompletedAchievements({New<AchievementData>(nullptr, true, nullptr, 0)});
  banners.QueueEventNotification();
  banners.QueueGuildSafeNotification();
  banners.QueueEventStartingNotification();
  // A player without a recorded last access gets a default QorvTime instead, so the call has a
  // date in either case.
  banners.QueueDonationNotification(nullptr, ConsoleGame::Info().LastAccessTime.value_or(QorvTime()).AsDateTime(),
                                    true);
}

}  // namespace qorv
