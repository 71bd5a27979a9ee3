// The safe that the members of a guild fill with the stars of a week. On some days their stars count; then it rests,
// and each of them may open one of the tier that they have reached. The server keeps it; the client adds the player's
// own stars at once.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "simulation/ports/GuildSafePort.h"

namespace qorv {

class LootAmountsTemplate;
class PlayerGuildSafe;
class SafeTemplate;
class SyncedTimer;

class GuildSafe final : public Object, public GuildSafePort {
  QORV_TYPE(GuildSafe, Object)
 public:
  enum class TimerState : int32_t { ACTIVE, INACTIVE };
  using Shares = std::map<std::string, int32_t>;  // stars by player

  static Event<int32_t> OnStarsAdded;  // by the player

  GuildSafe();
  ~GuildSafe() override;

  // --- The week ---
  TimerState State() const { return m_timerState; }
  TimeSpan TimeRemaining() const;
  DateTime StartTime() const;
  DateTime EndTime() const;
  bool IsComplete() const;  // the time is up
  void SetTimer(TimeSpan a_length);
  // To the other phase, which has begun on its last day and lasts until that of this one. That may be over, too.
  void ChangeState(DayOfWeek a_activeStartDay, DayOfWeek a_inactiveStartDay);
  void ChangeToActive(int32_t a_activeTime, DayOfWeek a_startDay);  // in days
  void ChangeToInActive(int32_t a_inactiveTime, DayOfWeek a_startDay);
  static TimerState GetNewState(DayOfWeek a_activeStartDay, DayOfWeek a_inactiveStartDay);  // of today

  // --- Stars ---
  int32_t StarsEarned() const { return m_starsEarned; }
  const Shares& Participants() const { return m_participants; }
  // While they count.
  void AddStars(int32_t a_stars, const std::string& a_playerID) override;
  bool HasParticipated(const std::string& a_playerID) const { return m_participants.contains(a_playerID); }
  int32_t GetContribution(const std::string& a_playerID) const;
  // Somebody whose stars do not count.
  bool PlayerIsExcluded(const std::string& a_playerID) const override;
  void ExcludePlayer(const std::string& a_playerID) { m_exclusions.push_back(a_playerID); }

  // --- Tiers count from 1; 0 is below the first. Without a next one -1 stars are needed ---
  int32_t GetTier() const override { return GetTierForStars(m_starsEarned); }
  int32_t GetMaxTier() const override;
  int32_t GetTierForStars(int32_t a_stars) const;
  int32_t GetStarsForCurrentTier() const;  // below the first: for that
  int32_t GetStarsForNextTier() const { return GetStarsForNextDisplayTier(m_starsEarned); }
  int32_t GetStarsForNextDisplayTier(int32_t a_displayStars) const;
  bool IsSafeCloseToNextTier(float a_percent, int32_t a_starsToBeAdded) const;

  // --- What it gives; each may be none ---
  SafeTemplate* GetGuildSafeTemplate() const;
  SafeTemplate* GetCurrentGuildSafeTemplate() const;  // below the first tier: that of the first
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
  Ref<PlayerGuildSafe> PlayerSafe;  // what the player may open; may be none
};
QORV_ENUM(GuildSafe::TimerState)

}  // namespace qorv
