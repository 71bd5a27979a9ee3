// The player's own part in a guild, as the game server keeps it: which guild, since when, and the safe that he may
// open. It comes with the player's data, and with each look at his guild.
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

// What the player gets for the weekly safe of his guild.
class PlayerGuildSafe final : public Object {
  QORV_TYPE(PlayerGuildSafe, Object)
 public:
  static LogSubSystem& SubSys;

  PlayerGuildSafe();
  explicit PlayerGuildSafe(QSJsonReader& a_reader);
  // From the end of the week on, for so long.
  PlayerGuildSafe(int32_t a_tier, const SafeTemplate& a_safeTemplate, int32_t a_pvpRank,
                  const DateTime& a_guildEventEndTime, TimeSpan a_duration);
  ~PlayerGuildSafe() override;
  // Of the tier that the stars have reached; none below the first.
  static Ref<PlayerGuildSafe> GetPlayerGuildSafe(int32_t a_starsEarned, int32_t a_pvpRank,
                                                 const DateTime& a_guildEventEndTime, float a_durationHours);

  int32_t Tier() const { return m_tier; }
  int32_t SafeID() const;  // -1 once it was opened
  bool HasCrateData() const { return m_guildSafe != nullptr; }
  qorv::SafeTemplate* SafeTemplate() const;      // may be none
  LootAmountsTemplate* AmountsTemplate() const;  // may be none
  bool HasExpired() const;
  bool CanBeOpened() const { return HasCrateData() && !HasExpired(); }
  // Opens it; nothing happens while it is being opened. Called with none when that fails: then it is still there.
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

  PlayerGuildSafe* GuildSafe() const { return m_guildSafe.Get(); }  // may be none
  // Without a guild there is no way to it.
  bool HasSafeToOpen() const { return !CurrentGuildID.empty() && m_guildSafe && m_guildSafe->CanBeOpened(); }
  DateTime GuildJoinTime() const { return m_guildJoinTime.AsDateTime(); }
  void SetGuildJoinTime(const DateTime& a_time) { m_guildJoinTime = QorvTime(a_time); }
  QorvTime GetGuildJoinTimeAsQorvTime() const { return m_guildJoinTime; }
  TimeSpan GuildMembershipDuration() const;
  // Whoever has left some guild waits in the next one before he asks for tokens or gives them.
  TimeSpan TokenActionWait(const GuildConfig& a_config) const;  // below 0 once it is over
  bool IsHeldBackFromTokens(const GuildConfig& a_config) const;
  DateTime LastReceivedGuildSafePNTime() const { return m_lastReceivedGuildSafePNTime.AsDateTime(); }
  void SetLastReceivedGuildSafePNTime(const DateTime& a_time) { m_lastReceivedGuildSafePNTime = QorvTime(a_time); }
  QorvTime GetLastReceivedGuildSafePNTimeAsQorvTime() const { return m_lastReceivedGuildSafePNTime; }
  // For customer service: the player need not wait any longer.
  void CompleteTokenActionDelay(const GuildConfig& a_config);

  std::string CurrentGuildID;  // empty without a guild
  std::vector<Ref<PendingTokenDonation>> PendingDonations;
  bool JoinedGuild = false;  // some earlier one
  bool CurrentGuildValidated = false;

 private:
  QorvTime m_guildJoinTime;
  Ref<PlayerGuildSafe> m_guildSafe;
  QorvTime m_lastReceivedGuildSafePNTime;
};

}  // namespace qorv
