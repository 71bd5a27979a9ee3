// When something happens of which a reminder tells: each kind reads it from the game as it is now.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "analytics/events/EventSorter.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class PNNotificationTime {
 public:
  static constexpr int32_t HOURS_PER_DAY = 24;
  static constexpr int32_t SECONDS_PER_HOUR = 3600;
  static constexpr int32_t INVALID_TIME = -1;

  virtual ~PNNotificationTime() = default;
  virtual int32_t GetTime() const = 0;                        // in seconds from now; -1: there is nothing to tell
  virtual std::string GetDeepLinkData() const { return ""; }  // for the link that the reminder carries
};

// However the game stands.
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

// A safe could be unlocking, and none is.
class PNNoSafeUnlockingTime final : public PNNotificationTime {
 public:
  explicit PNNoSafeUnlockingTime(int32_t a_secondsToWait) : m_secondsToWait(a_secondsToWait) {}
  int32_t GetTime() const override;

 private:
  int32_t m_secondsToWait;
};

// --- Crates for defending the town ---

class PNDefenseRewardsReadyTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

class PNDefenseRewardsSlotsFullTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

// --- Meteors, of which up to three are on their way ---

class PNNewMeteorTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override { return INVALID_TIME; }
  int32_t GetTime(int32_t a_index) const;  // 0: the next one
};

// --- Live events: the first one that counts and of which the moment is still to come ---

class PNEventTime : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
  std::string GetDeepLinkData() const override;  // the template's id of the first one in the player's list

 protected:
  PNEventTime(EventSorter::EventTimeInfo a_order, int32_t a_hoursToWarn)
      : m_order(a_order), m_hoursToWarn(a_hoursToWarn) {}

  virtual bool Counts(const QorvEventInstance& a_event) const = 0;
  virtual DateTime End(const QorvEventInstance& a_event) const = 0;

 private:
  EventSorter::EventTimeInfo m_order;
  int32_t m_hoursToWarn;
};

// A placeholder tells that something is coming; with its end the real event begins.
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

// --- The guild ---

class PNGuildSafeBegunTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

class PNGuildSafeEndTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

// The player may ask for tokens again.
class PNDonationRequestReadyTime final : public PNNotificationTime {
 public:
  int32_t GetTime() const override;
};

}  // namespace qorv
