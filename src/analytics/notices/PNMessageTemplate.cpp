#include "analytics/notices/PNMessageTemplate.h"

#include <algorithm>

#include "analytics/notices/PNNotificationTime.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(NotificationType) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(NotificationType, Inactivity, SafeReady, NoSafeUnlocking, DefenseRewardReady, DefenseRewardSlotsFull,
               NewMeteor, EventStart, EventGracePeriodStart, EventGracePeriodEnd, GuildSafeBegun, GuildSafeEnd,
               GuildSafeNextTier, DonationRequestComplete, DonationRequestReady, CloseFriendInviteAccepted,
               CloseFriendAchievedMedal, FriendRequestReceived, GuildRequestReceived, GuildRequestApproved);
}
QORV_DESCRIBE(PNMessageTemplate) {
  QORV_FIELDS(m_notifType, m_adjectives, m_priority, m_requirements, m_titleSection, m_messageSection, m_key,
              m_triggerParam, m_deepLinkID, m_messageText, m_titleText);
}

PNMessageTemplate::PNMessageTemplate() = default;
PNMessageTemplate::PNMessageTemplate(NotificationType a_type, std::vector<std::string> a_adjectives, int32_t a_priority,
                                     Ref<ServerShared::RequirementList> a_requirements, int32_t a_triggerParam,
                                     int32_t a_deepLinkID)
    : m_notifType(a_type),
      m_adjectives(std::move(a_adjectives)),
      m_priority(a_priority),
      m_requirements(std::move(a_requirements)),
      m_triggerParam(a_triggerParam),
      m_deepLinkID(a_deepLinkID) {}
PNMessageTemplate::~PNMessageTemplate() = default;

bool PNMessageTemplate::CanSendPN(const PlayerInfoData* a_playerInfo, ServerShared::EventParticipant& a_part) const {
  if (!a_playerInfo) return false;
  const auto isOn = [a_playerInfo](const std::string& a_category) {
    return std::ranges::count(a_playerInfo->PNFilters, a_category) == 0;
  };
  if (!m_adjectives.empty() && std::ranges::none_of(m_adjectives, isOn)) return false;
  return !m_requirements || m_requirements->TestRequirement(a_part);
}

std::unique_ptr<PNNotificationTime> PNMessageTemplate::GetNotifTime(NotificationType a_type) const {
  switch (a_type) {
    case NotificationType::Inactivity:
      return std::make_unique<PNInactivityTime>(m_triggerParam);
    case NotificationType::SafeReady:
      return std::make_unique<PNSafeReadyTime>();
    case NotificationType::NoSafeUnlocking:
      return std::make_unique<PNNoSafeUnlockingTime>(m_triggerParam);
    case NotificationType::DefenseRewardReady:
      return std::make_unique<PNDefenseRewardsReadyTime>();
    case NotificationType::DefenseRewardSlotsFull:
      return std::make_unique<PNDefenseRewardsSlotsFullTime>();
    case NotificationType::NewMeteor:
      return std::make_unique<PNNewMeteorTime>();
    case NotificationType::EventStart:
      return std::make_unique<PNEventStartTime>();
    case NotificationType::EventGracePeriodStart:
      return std::make_unique<PNEventGracePeriodStartTime>(m_triggerParam);
    case NotificationType::EventGracePeriodEnd:
      return std::make_unique<PNEventGracePeriodEndTime>(m_triggerParam);
    case NotificationType::GuildSafeBegun:
      return std::make_unique<PNGuildSafeBegunTime>();
    case NotificationType::GuildSafeEnd:
      return std::make_unique<PNGuildSafeEndTime>();
    case NotificationType::DonationRequestReady:
      return std::make_unique<PNDonationRequestReadyTime>();
    default:
      return nullptr;
  }
}

int32_t PNMessageTemplate::GetTimeToSend() const {
  const std::unique_ptr<PNNotificationTime> time = GetNotifTime(m_notifType);
  return time ? time->GetTime() : PNNotificationTime::INVALID_TIME;
}
int32_t PNMessageTemplate::GetTimeToSendMeteor(int32_t a_index) const {
  const bool isMeteor = m_notifType == NotificationType::NewMeteor;
  return isMeteor ? PNNewMeteorTime().GetTime(a_index) : PNNotificationTime::INVALID_TIME;
}
int32_t PNMessageTemplate::GetLifetime() const {
  const std::unique_ptr<PNNotificationTime> time = GetNotifTime(m_notifType);
  return time ? time->GetLifetime() : 0;
}
std::string PNMessageTemplate::GetExtraDeepLinkData() const {
  const std::unique_ptr<PNNotificationTime> time = GetNotifTime(m_notifType);
  return time ? time->GetDeepLinkData() : "";
}

}  // namespace qorv
