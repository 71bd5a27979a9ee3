// The player's guild data as stored by the game server: the guild, the time of joining and the guild safe to open. Sent
// with the player's data and with every response about the player's guild.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class CrateData;
class GuildConfig;
class LogSubSystem;
class LootAmountsTemplate;
class LootTableRewards;
class PendingTokenDonation;
class QSJsonReader;
class SafeTemplate;
class SyncedTimer;

// The player's reward for the weekly guild safe.
class PlayerGuildSafe final : public Object {
  QORV_TYPE(PlayerGuildSafe, Object)
 public:
  static LogSubSystem& SubSys;

  PlayerGuildSafe();
  explicit PlayerGuildSafe(QSJsonReader& a_reader);
  // The reward can be opened for a_duration from a_guildEventEndTime on.
  PlayerGuildSafe(int32_t a_tier, const SafeTemplate& a_safeTemplate, int32_t a_pvpRank,
                  const DateTime& a_guildEventEndTime, TimeSpan a_duration);
  ~PlayerGuildSafe() override;
  // Returns the reward for the tier reached with a_starsEarned, or null below the first tier.
  static Ref<PlayerGuildSafe> GetPlayerGuildSafe(int32_t a_starsEarned, int32_t a_pvpRank,
                                                 const DateTime& a_guildEventEndTime, float a_durationHours);

  int32_t Tier() const { return m_tier; }
  int32_t SafeID() const;  // -1 after it has been opened
  bool HasCrateData() const { return m_guildSafe != nullptr; }
  qorv::SafeTemplate* SafeTemplate() const;      // may be null
  LootAmountsTemplate* AmountsTemplate() const;  // may be null
  bool HasExpired() const;
  bool CanBeOpened() const { return HasCrateData() && !HasExpired(); }
  // Opens the safe. Ignored while an earlier call is in progress, and after the safe has been opened. If the server
  // fails, the callback receives null and the safe can be opened again.
  void GetRewards(std::function<void(LootTableRewards*)> a_onRewardsRetrieved);
  void GuildSafeCollected();

 private:
  Ref<CrateData> m_guildSafe;
  int32_t m_tier = 0;
  Ref<SyncedTimer> m_expirationTimer;
  bool m_collectingRewards = false;
};

class PlayerGuildData final : public Object {
  QORV_TYPE(PlayerGuildData, Object)
 public:
  PlayerGuildData();
  explicit PlayerGuildData(QSJsonReader& a_reader);
  ~PlayerGuildData() override;

  PlayerGuildSafe* GuildSafe() const { return m_guildSafe.Get(); }  // may be null
  // False without a guild, because the safe can only be reached through the guild's screens.
  bool HasSafeToOpen() const { return !CurrentGuildID.empty() && m_guildSafe && m_guildSafe->CanBeOpened(); }
  DateTime GuildJoinTime() const { return m_guildJoinTime.AsDateTime(); }
  void SetGuildJoinTime(const DateTime& a_time) { m_guildJoinTime = QorvTime(a_time); }
  QorvTime GetGuildJoinTimeAsQorvTime() const { return m_guildJoinTime; }
  TimeSpan GuildMembershipDuration() const;
  // A player who has joined a guild must wait before requesting or donating tokens.
  TimeSpan TokenActionWait(const GuildConfig& a_config) const;  // not positive once the wait is over
  bool IsTokenActionBlocked(const GuildConfig& a_config) const;
  DateTime LastReceivedGuildSafePNTime() const { return m_lastReceivedGuildSafePNTime.AsDateTime(); }
  void SetLastReceivedGuildSafePNTime(const DateTime& a_time) { m_lastReceivedGuildSafePNTime = QorvTime(a_time); }
  QorvTime GetLastReceivedGuildSafePNTimeAsQorvTime() const { return m_lastReceivedGuildSafePNTime; }
  // Ends the waiting time. Used by customer service.
  void CompleteTokenActionDelay(const GuildConfig& a_config);

  std::string CurrentGuildID;  // empty without a guild
  std::vector<Ref<PendingTokenDonation>> PendingDonations;
  bool JoinedGuild = false;  // set when the player leaves a guild
  bool CurrentGuildValidated = false;

 private:
  QorvTime m_guildJoinTime;
  Ref<PlayerGuildSafe> m_guildSafe;
  QorvTime m_lastReceivedGuildSafePNTime;
};

}  // namespace qorv
