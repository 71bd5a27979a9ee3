// A type of push notification: its text, its time and its conditions.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

class LocalizationText;
class PNNotificationTime;
class PlayerInfoData;
namespace ServerShared {
class EventParticipant;
class RequirementList;
}  // namespace ServerShared

// Also used as ids on the device, so there is at most one notification of each type.
enum class NotificationType : int32_t {
  Inactivity,
  SafeReady,
  NoSafeUnlocking,
  DefenseRewardReady,
  DefenseRewardSlotsFull,
  NewMeteor,
  EventStart,
  EventGracePeriodStart,
  EventGracePeriodEnd,
  GuildSafeBegun,
  GuildSafeEnd,
  GuildSafeNextTier,
  DonationRequestComplete,
  DonationRequestReady,
  CloseFriendInviteAccepted,
  CloseFriendAchievedMedal,
  FriendRequestReceived,
  GuildRequestReceived,
  GuildRequestApproved,
};
QORV_ENUM(NotificationType)

class PNMessageTemplate final : public Object {
  QORV_TYPE(PNMessageTemplate, Object)
 public:
  PNMessageTemplate();
  PNMessageTemplate(NotificationType a_type, std::vector<std::string> a_adjectives, int32_t a_priority,
                    Ref<ServerShared::RequirementList> a_requirements, int32_t a_triggerParam, int32_t a_deepLinkID);
  ~PNMessageTemplate() override;

  // Returns false if the player has disabled all of its categories, or if its requirements are not met.
  bool CanSendPN(const PlayerInfoData* a_playerInfo, ServerShared::EventParticipant& a_part) const;
  int32_t GetTimeToSend() const;  // in seconds from now; below 1: it is not sent
  int32_t GetTimeToSendMeteor(int32_t a_index) const;
  int32_t GetLifetime() const;  // in seconds after its time to send; then its message is no longer true
  std::unique_ptr<PNNotificationTime> GetNotifTime(NotificationType a_type) const;  // null: not scheduled by the client
  std::string GetExtraDeepLinkData() const;

  NotificationType m_notifType = NotificationType::Inactivity;
  std::vector<std::string> m_adjectives;  // its categories
  int32_t m_priority = 0;                 // the smallest number first, if several are due at the same time
  Ref<ServerShared::RequirementList> m_requirements;
  std::string m_titleSection;  // only used by the server, like m_messageSection and m_key
  std::string m_messageSection;
  std::string m_key;
  int32_t m_triggerParam = 0;  // hours or seconds, depending on the type
  int32_t m_deepLinkID = 0;    // opened by a tap; may not exist
  Ref<LocalizationText> m_messageText;
  Ref<LocalizationText> m_titleText;
};

}  // namespace qorv
