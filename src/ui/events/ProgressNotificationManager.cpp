#include "ui/events/ProgressNotificationManager.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(NotificationData) {}

QORV_DESCRIBE(AchievementData) {
  type.Add("MissionGroupInstance", &Self::MissionGroupInstance);
  type.Add("MissionInstance", &Self::MissionInstance);
  type.Add("IsAchievement", &Self::IsAchievement);
  type.Add("SubMissionIndex", &Self::SubMissionIndex);
}

QORV_DESCRIBE(GuildSafeData) {
  type.Add("QueuedStars", &Self::QueuedStars);
}

QORV_DESCRIBE(ProgressNotificationManager::EventData) {
  type.In<ProgressNotificationManager>();
  type.Add("EventID", &Self::EventID);
  type.Add("TicketIncrease", &Self::TicketIncrease);
  type.Add("TicketSource", &Self::TicketSource);
  type.Add("IsLeaderboard", &Self::IsLeaderboard);
}

QORV_DESCRIBE(DonationData) {
  type.Add("LastAccess", &Self::LastAccess);
  type.Add("CSRAmt", &Self::CSRAmt);
}

QORV_DESCRIBE(EventStartingData) {
  type.Add("Event", &Self::Event);
}

QORV_DESCRIBE(ProgressNotificationManager) {
  type.Add("m_achievementNotifTID", &Self::m_achievementNotifTID);
  type.Add("m_guildSafeNotifTID", &Self::m_guildSafeNotifTID);
  type.Add("m_eventNotifTID", &Self::m_eventNotifTID);
  type.Add("m_donationNotifTID", &Self::m_donationNotifTID);
  type.Add("m_eventStartingNotifTID", &Self::m_eventStartingNotifTID);
  type.Add("m_eventLeaderboardNotifTID", &Self::m_eventLeaderboardNotifTID);
  type.Add("m_waitTimeBetweenNotifs", &Self::m_waitTimeBetweenNotifs);
  type.Add("m_timeToIdleNotification", &Self::m_timeToIdleNotification);
}

AchievementData::AchievementData(Ref<qorv::MissionGroupInstance> a_missionGroup, bool a_isAchievement,
                                 Ref<qorv::MissionInstance> a_mission, int32_t a_subMissionIndex)
    : MissionGroupInstance(std::move(a_missionGroup)),
      MissionInstance(std::move(a_mission)),
      IsAchievement(a_isAchievement),
      SubMissionIndex(a_subMissionIndex) {}

AchievementData::~AchievementData() {}

int32_t AchievementData::GetSeenTemplateId() const {
  NotBuilt("AchievementData::GetSeenTemplateId");
}

GuildSafeData::GuildSafeData(int32_t a_queuedStars) : QueuedStars(a_queuedStars) {}

ProgressNotificationManager::EventData::EventData(int32_t a_eventID, int32_t a_ticketIncrease,
                                                  Enums::ActivitySource a_ticketSource, bool a_isLeaderboard)
    : EventID(a_eventID),
      TicketIncrease(a_ticketIncrease),
      TicketSource(a_ticketSource),
      IsLeaderboard(a_isLeaderboard) {}

DonationData::DonationData(Ref<TokenRequest> a_request, DateTime a_lastAccess, int32_t a_csrAmt)
    : Request(std::move(a_request)), LastAccess(a_lastAccess), CSRAmt(a_csrAmt) {}

DonationData::~DonationData() {}

EventStartingData::EventStartingData(Ref<QorvEventInstanceIdentifier> a_event) : Event(std::move(a_event)) {}

EventStartingData::~EventStartingData() {}

ProgressNotificationManager::ProgressNotificationManager() = default;
ProgressNotificationManager::~ProgressNotificationManager() = default;

void ProgressNotificationManager::QueueCompletedAchievements(
    const std::vector<Ref<AchievementData>>& /*a_completedMissions*/) {
  NotBuilt("ProgressNotificationManager::QueueCompletedAchievements");
}

void ProgressNotificationManager::QueueGuildSafeNotification() {
  NotBuilt("ProgressNotificationManager::QueueGuildSafeNotification");
}

void ProgressNotificationManager::AddGuildStars(int32_t /*a_amount*/) {
  NotBuilt("ProgressNotificationManager::AddGuildStars");
}

void ProgressNotificationManager::QueueDonationNotification(Ref<TokenRequest> /*a_request*/, DateTime /*a_lastAccess*/,
                                                            bool /*a_csr*/) {
  NotBuilt("ProgressNotificationManager::QueueDonationNotification");
}

void ProgressNotificationManager::AddEventProgress(int32_t /*a_eventID*/, int32_t /*a_progress*/,
                                                   Enums::ActivitySource /*a_ticketSource*/) {
  NotBuilt("ProgressNotificationManager::AddEventProgress");
}

void ProgressNotificationManager::QueueEventNotification() {
  NotBuilt("ProgressNotificationManager::QueueEventNotification");
}

void ProgressNotificationManager::QueueEventStartingNotification() {
  NotBuilt("ProgressNotificationManager::QueueEventStartingNotification");
}

void ProgressNotificationManager::ClearQueuedEventsNotifs(int32_t /*a_eventID*/) {
  NotBuilt("ProgressNotificationManager::ClearQueuedEventsNotifs");
}

void ProgressNotificationManager::StartShowingNotifications() {
  NotBuilt("ProgressNotificationManager::StartShowingNotifications");
}

void ProgressNotificationManager::HideNotifications() {
  NotBuilt("ProgressNotificationManager::HideNotifications");
}

bool ProgressNotificationManager::CanShowNotifications() const {
  NotBuilt("ProgressNotificationManager::CanShowNotifications");
}

}  // namespace qorv
