// Computes when a type of push notification is due, from the current state of the game.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "analytics/events/EventSorter.h"
#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class PNNotificationTime {
 public:
  static constexpr int32_t HOURS_PER_DAY = 24;
  static constexpr int32_t SECONDS_PER_HOUR = 3600;
  static constexpr int32_t INVALID_TIME = -1;

  virtual ~PNNotificationTime() = default;
  virtual int32_t GetTime() const = 0;  // in seconds from now; -1: it is not sent
  // Seconds after GetTime() until the message is no longer true. Only warnings that something ends have a limit.
  virtual int32_t GetLifetime() const { return INT32_MAX; }
  virtual std::string GetDeepLinkData() const { return ""; }  // the id in the notification's deep link
};

// Due after a fixed time, whatever the state of the game is.
class PNInactivityTime final : public PNNotificationTime {
 public:
  explicit PNInactivityTime(int32_t a_hoursToWait) : m_hoursToWait(a_hoursToWait) {}
  int32_t GetTime() const override { return m_hoursToWait * SECONDS_PER_HOUR; }

 private:
  int32_t m_hoursToWait;
};

// --- Safes ---

class PNSafeReadyTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

// Due if no safe is being unlocked, although there is one that could be.
class PNNoSafeUnlockingTime final : public PNNotificationTime {
 public:
  explicit PNNoSafeUnlockingTime(int32_t a_secondsToWait) : m_secondsToWait(a_secondsToWait) {}
  int32_t GetTime() const override;

 private:
  int32_t m_secondsToWait;
};

// --- Defense rewards ---

class PNDefenseRewardsReadyTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

class PNDefenseRewardsSlotsFullTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

// --- Meteors, up to three at a time ---

class PNNewMeteorTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override { return INVALID_TIME; }
  int32_t GetTime(int32_t a_index) const;  // 0: the next one
};

// --- Live events. Uses the first matching event whose time is in the future ---

class PNEventTime : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
  int32_t GetLifetime() const override { return m_hoursToWarn > 0 ? m_hoursToWarn * SECONDS_PER_HOUR : INT32_MAX; }
  std::string GetDeepLinkData() const override;  // the template id of the first matching event in the player's list

 protected:
  PNEventTime(EventSorter::EventTimeInfo a_order, int32_t a_hoursToWarn)
      : m_order(a_order), m_hoursToWarn(a_hoursToWarn) {}

  Ref<QorvEventInstance> FindNext() const;  // the event that GetTime refers to; null if there is none
  virtual bool Counts(const QorvEventInstance& a_event) const = 0;
  virtual DateTime End(const QorvEventInstance& a_event) const = 0;

 private:
  int32_t SecondsUntilWarning(const QorvEventInstance& a_event) const;

  EventSorter::EventTimeInfo m_order;
  int32_t m_hoursToWarn;
};

// An event that is "coming soon" is only an announcement. The real event starts when the announcement ends.
class PNEventStartTime final : public PNEventTime {
 public:
  PNEventStartTime() : PNEventTime(EventSorter::EventTimeInfo::EventStartTime, 0) {}
  static bool IsComing(const QorvEventInstance& a_event);

 private:
  bool Counts(const QorvEventInstance& a_event) const override { return IsComing(a_event); }
  DateTime End(const QorvEventInstance& a_event) const override;
};

class PNEventGracePeriodStartTime final : public PNEventTime {
 public:
  explicit PNEventGracePeriodStartTime(int32_t a_hoursToWarn)
      : PNEventTime(EventSorter::EventTimeInfo::EventEndTime, a_hoursToWarn) {}
  std::string GetDeepLinkData() const override;  // the template id of the event that ends

 private:
  bool Counts(const QorvEventInstance& a_event) const override;
  DateTime End(const QorvEventInstance& a_event) const override;
};

class PNEventGracePeriodEndTime final : public PNEventTime {
 public:
  explicit PNEventGracePeriodEndTime(int32_t a_hoursToWarn)
      : PNEventTime(EventSorter::EventTimeInfo::EventGraceEndTime, a_hoursToWarn) {}

 private:
  bool Counts(const QorvEventInstance& a_event) const override;
  DateTime End(const QorvEventInstance& a_event) const override;
};

// --- Guild ---

class PNGuildSafeBegunTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

class PNGuildSafeEndTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

// Due when the player can request tokens again.
class PNDonationRequestReadyTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

}  // namespace qorv
