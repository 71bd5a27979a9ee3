// The safe that the members of a guild fill with the stars of a week.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Object.h"
#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class PlayerGuildSafe;

class GuildSafe final : public Object {
  QORV_TYPE(GuildSafe, Object)
 public:
  enum class TimerState : int32_t { ACTIVE, INACTIVE };

  static Event<int32_t> OnStarsAdded;  // by the player

  TimerState State() const { return m_timerState; }
  int32_t StarsEarned() const { return m_starsEarned; }
  bool IsComplete() const { return true; }  // the time is up
  TimeSpan TimeRemaining() const;
  // Tiers count from 1; 0 is below the first. Without a next one -1 stars are needed.
  int32_t GetTier() const { return GetTierForStars(m_starsEarned); }
  int32_t GetMaxTier() const { return 0; }
  int32_t GetTierForStars(int32_t a_stars) const;
  int32_t GetStarsForCurrentTier() const { return -1; }
  int32_t GetStarsForNextTier() const { return GetStarsForNextDisplayTier(m_starsEarned); }
  int32_t GetStarsForNextDisplayTier(int32_t a_displayStars) const;
  int32_t GetContribution(const std::string& a_playerID) const;

 private:
  TimerState m_timerState = TimerState::INACTIVE;
  int32_t m_starsEarned = 0;
};

class GuildSafePackage final : public Object {
  QORV_TYPE(GuildSafePackage, Object)
 public:
  GuildSafePackage();
  ~GuildSafePackage() override;

  Ref<qorv::GuildSafe> GuildSafe;
  Ref<PlayerGuildSafe> PlayerSafe;
};
QORV_ENUM(GuildSafe::TimerState)

}  // namespace qorv
