// The queue of small banners for progress, such as completed achievements, guild stars, donated tokens and live events.
// Shows them one after the other while nothing else is going on.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/Object.h"
#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Enums.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class ArsenalUI;
class MissionGroupInstance;
class MissionInstance;
class ProgressNotificationUI;
class QorvEventInstanceIdentifier;
class TokenRequest;

// Base class of the queued notifications.
class NotificationData : public Object {
  QORV_TYPE(NotificationData, Object)
 public:
};

class AchievementData final : public NotificationData {
  QORV_TYPE(AchievementData, NotificationData)
 public:
  AchievementData(Ref<qorv::MissionGroupInstance> a_missionGroup, bool a_isAchievement,
                  Ref<qorv::MissionInstance> a_mission, int32_t a_subMissionIndex);
  ~AchievementData() override;
  int32_t GetSeenTemplateId() const;  // -1 if there is neither a mission nor a group

  // Either may be null.
  Ref<qorv::MissionGroupInstance> MissionGroupInstance;
  Ref<qorv::MissionInstance> MissionInstance;
  bool IsAchievement = false;  // false: a daily mission
  int32_t SubMissionIndex = 0;
};

class GuildSafeData final : public NotificationData {
  QORV_TYPE(GuildSafeData, NotificationData)
 public:
  explicit GuildSafeData(int32_t a_queuedStars);
  int32_t QueuedStars = 0;
};

class DonationData final : public NotificationData {
  QORV_TYPE(DonationData, NotificationData)
 public:
  DonationData(Ref<TokenRequest> a_request, DateTime a_lastAccess, int32_t a_csrAmt);
  ~DonationData() override;
  Ref<TokenRequest> Request;  // may be null
  DateTime LastAccess;
  int32_t CSRAmt = 0;  // number of tokens to show in addition; only set by the console
};

class EventStartingData final : public NotificationData {
  QORV_TYPE(EventStartingData, NotificationData)
 public:
  explicit EventStartingData(Ref<QorvEventInstanceIdentifier> a_event);
  ~EventStartingData() override;
  Ref<QorvEventInstanceIdentifier> Event;
};

class ProgressNotificationManager final : public MonoSingleton<ProgressNotificationManager> {
  QORV_TYPE(ProgressNotificationManager, MonoSingleton<ProgressNotificationManager>)
 public:
  // Progress in a live event. Progress that is added while the notification is queued is summed up.
  class EventData final : public NotificationData {
    QORV_TYPE(EventData, NotificationData)
   public:
    EventData(int32_t a_eventID, int32_t a_ticketIncrease, Enums::ActivitySource a_ticketSource, bool a_isLeaderboard);
    int32_t EventID = 0;
    int32_t TicketIncrease = 0;
    Enums::ActivitySource TicketSource = Enums::ActivitySource::None;
    bool IsLeaderboard = false;
  };

  ProgressNotificationManager();
  ~ProgressNotificationManager() override;

  bool DestroyGameObjectOnQuit() const override { return true; }

  void QueueCompletedAchievements(const std::vector<Ref<AchievementData>>& a_completedMissions);
  void QueueGuildSafeNotification();
  void AddGuildStars(int32_t a_amount);
  void QueueDonationNotification(Ref<TokenRequest> a_request, DateTime a_lastAccess, bool a_csr);
  void AddEventProgress(int32_t a_eventID, int32_t a_progress, Enums::ActivitySource a_ticketSource);
  void QueueEventNotification();
  void QueueEventStartingNotification();
  void ClearQueuedEventsNotifs(int32_t a_eventID);
  void StartShowingNotifications();
  void HideNotifications();  // keeps the queue
  void ForgetNotifications();
  bool CanShowNotifications() const;
  bool IsShowing() const { return static_cast<bool>(m_currentShownNotif); }
  // True during the pause before the next banner, which appears even if a tutorial starts in the meantime.
  bool IsNextDue() const {
    return m_displayingNotifications && !m_notificationsToBeShown.empty() && CanShowNotifications();
  }
  // True if a window or its modal overlay covers the place where banners are shown.
  bool IsCovered() const;

  float TimeToIdleNotification() const { return m_timeToIdleNotification; }
  bool HasGuildStarsQueued() const { return m_totalQueuedGuildStars > 0; }
  const std::vector<Ref<EventData>>& QueuedEventData() const { return m_queuedEventData; }

  void OnCreated() override;

 private:
  void Queue(Ref<NotificationData> a_data);
  Routine ShowCR();
  void ShowNext();
  template <class Banner, class Data>
  static ProgressNotificationUI* NewBanner(int32_t a_tid, const Data& a_data);
  ProgressNotificationUI* NewBannerFor(NotificationData& a_data);  // may be null

  void OnBannerShown(bool a_shown);
  void OnScreenOpened(bool a_opened);
  void OnShowTownButtons(bool a_shown);
  void OnArsenalClosed(ArsenalUI* a_arsenal);

  // Set by the .scene file.
  int32_t m_achievementNotifTID = 0;
  int32_t m_guildSafeNotifTID = 0;
  int32_t m_eventNotifTID = 0;
  int32_t m_donationNotifTID = 0;
  int32_t m_eventStartingNotifTID = 0;
  int32_t m_eventLeaderboardNotifTID = 0;
  float m_waitTimeBetweenNotifs = 0.5f;
  float m_timeToIdleNotification = 2;  // seconds

  std::vector<Ref<NotificationData>> m_notificationsToBeShown;  // sorted by urgency, see StartShowingNotifications
  std::vector<Ref<EventData>> m_queuedEventData;  // until QueueEventNotification moves it to the other list
  int32_t m_totalQueuedGuildStars = 0;
  Ref<ProgressNotificationUI> m_currentShownNotif;
  RoutineHandle m_displayCR;
  bool m_displayingNotifications = false;
  bool m_showingTownButtons = true;
};

}  // namespace qorv
