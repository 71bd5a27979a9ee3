// A reminder of one kind: what it says, when, and to whom.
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

// Also their ids on the device: there is at most one of each.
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

  // Not when the player has switched all of its categories off.
  bool CanSendPN(const PlayerInfoData* a_playerInfo, ServerShared::EventParticipant& a_part) const;
  int32_t GetTimeToSend() const;  // in seconds from now; below 1: not at all
  int32_t GetTimeToSendMeteor(int32_t a_index) const;
  std::unique_ptr<PNNotificationTime> GetNotifTime(NotificationType a_type) const;  // none: the device knows of none
  std::string GetExtraDeepLinkData() const;

  NotificationType m_notifType = NotificationType::Inactivity;
  std::vector<std::string> m_adjectives;  // its categories
  int32_t m_priority = 0;                 // of several that are due the smallest goes first
  Ref<ServerShared::RequirementList> m_requirements;
  std::string m_titleSection;  // the server's, as the next two
  std::string m_messageSection;
  std::string m_key;
  int32_t m_triggerParam = 0;  // hours or seconds, as the kind wants them
  int32_t m_deepLinkID = 0;    // where it leads; may be nowhere
  Ref<LocalizationText> m_messageText;
  Ref<LocalizationText> m_titleText;
};

}  // namespace qorv
