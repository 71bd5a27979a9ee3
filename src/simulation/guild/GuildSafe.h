// The weekly guild safe. Members fill it with stars while it is ACTIVE. Then each of them gets a safe of the tier
// reached, which can be opened for a week. The server is authoritative; the client adds the player's own stars
// immediately.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class LootAmountsTemplate;
class PlayerGuildSafe;
class SafeTemplate;
class SyncedTimer;

class GuildSafe final : public Object {
  QORV_TYPE(GuildSafe, Object)
 public:
  enum class TimerState : int32_t { ACTIVE, INACTIVE };
  using Shares = std::map<std::string, int32_t>;  // stars by player id

  static Event<int32_t> OnStarsAdded;  // argument: the added stars

  // The safe of the player's guild, to which battles add stars. May be null. QorvGuildManager sets it.
  static Ref<GuildSafe>& Current();

  GuildSafe();
  ~GuildSafe() override;

  // --- Weekly schedule ---
  TimerState State() const { return m_timerState; }
  TimeSpan TimeRemaining() const;
  DateTime StartTime() const;
  DateTime EndTime() const;
  bool IsComplete() const;  // true after EndTime
  void SetTimer(TimeSpan a_length);
  // Switches to the other state, starting on the last occurrence of its start day. The new period may already be over.
  void ChangeState(DayOfWeek a_activeStartDay, DayOfWeek a_inactiveStartDay);
  void ChangeToActive(int32_t a_activeTime, DayOfWeek a_startDay);  // a_activeTime: days
  void ChangeToInActive(int32_t a_inactiveTime, DayOfWeek a_startDay);
  static TimerState GetNewState(DayOfWeek a_activeStartDay, DayOfWeek a_inactiveStartDay);  // the state for today

  // --- Stars ---
  int32_t StarsEarned() const { return m_starsEarned; }
  const Shares& Participants() const { return m_participants; }
  // Has no effect while the safe is INACTIVE or if the player is excluded.
  void AddStars(int32_t a_stars, const std::string& a_playerID);
  bool HasParticipated(const std::string& a_playerID) const { return m_participants.contains(a_playerID); }
  int32_t GetContribution(const std::string& a_playerID) const;
  // True if the player's stars are not counted this week.
  bool PlayerIsExcluded(const std::string& a_playerID) const;
  void ExcludePlayer(const std::string& a_playerID) { m_exclusions.push_back(a_playerID); }

  // --- Tiers: 1 is the first, 0 means that none has been reached. The stars for a missing tier are -1 ---
  int32_t GetTier() const { return GetTierForStars(m_starsEarned); }
  int32_t GetMaxTier() const;
  int32_t GetTierForStars(int32_t a_stars) const;
  int32_t GetStarsForCurrentTier() const;  // of the first tier if none has been reached
  int32_t GetStarsForNextTier() const { return GetStarsForNextDisplayTier(m_starsEarned); }
  int32_t GetStarsForNextDisplayTier(int32_t a_displayStars) const;
  bool IsSafeCloseToNextTier(float a_percent, int32_t a_starsToBeAdded) const;

  // --- Rewards; each function may return null ---
  SafeTemplate* GetGuildSafeTemplate() const;
  SafeTemplate* GetCurrentGuildSafeTemplate() const;  // of the first tier if none has been reached
  SafeTemplate* GetNextGuildSafeTemplate() const;
  SafeTemplate* GetFirstTierGuildSafeTemplate() const;
  LootAmountsTemplate* GetCurrentTierAmountsTemplate(int32_t a_pvpBand) const;
  LootAmountsTemplate* GetNextTierAmountsTemplate(int32_t a_pvpBand) const;
  LootAmountsTemplate* GetNextNextTierAmountsTemplate(int32_t a_pvpBand) const;

 private:
  void Begin(TimerState a_state, int32_t a_days, DayOfWeek a_startDay);

  Ref<SyncedTimer> m_timer;
  TimerState m_timerState = TimerState::ACTIVE;
  int32_t m_starsEarned = 0;
  Shares m_participants;
  std::vector<std::string> m_exclusions;
};

class GuildSafePackage final : public Object {
  QORV_TYPE(GuildSafePackage, Object)
 public:
  GuildSafePackage();
  ~GuildSafePackage() override;

  Ref<qorv::GuildSafe> GuildSafe;
  Ref<PlayerGuildSafe> PlayerSafe;  // the safe that the player can open; may be null
};
QORV_ENUM(GuildSafe::TimerState)

}  // namespace qorv
