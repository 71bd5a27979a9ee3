// The player's record in fights against other players: band, rating, streaks, and the defence crates that wait to be
// opened. The server always replaces the whole object. Battles and crates also change this copy at once.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/math/CutToInt32.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CrateData;
class LootTableRewards;
class QSJsonReader;
class SurvivalRewardData;
class SyncedExpirationDate;
class SyncedTimer;
class TokenPurchaseData;
class TownData;

// The part that the server also needs when the player's town is attacked.
class PvPData_Shared : public Object {
  QORV_TYPE(PvPData_Shared, Object)
 public:
  static constexpr int32_t c_startingELO = 1000;

  int32_t CurrentDefenseWinStreak() const { return DefenseStreak < 0 ? -1 : DefenseStreak; }
  void SetCurrentDefenseWinStreak(int32_t a_value);
  int32_t CurrentDefenseLosingStreak() const { return DefenseStreak < 0 ? -DefenseStreak : -1; }
  void SetCurrentDefenseLosingStreak(int32_t a_value);
  void UpdateDefenseRecord(bool a_win, int32_t a_starsPrevented, int32_t a_netElo);

  int32_t DefenseSuccessSinceLastCrate = 0;
  int32_t TotalDefensesSinceLastCrate = 0;
  int32_t ELO = c_startingELO;
  std::vector<int32_t> PreviousDefenses;  // the number of stars prevented, the oldest first
  int32_t DefenseStreak = 0;              // negative for defeats in a row
  int32_t DefenseELOChange = 0;
};

class PvPData : public Object {
  QORV_TYPE(PvPData, Object)
 public:
  PvPData();
  explicit PvPData(QSJsonReader& a_reader);
  ~PvPData() override;

  static PvPData* Current();  // of the client's player; may be null

  // --- Band and rating ---
  int32_t CurrentBandID() const { return m_currentBandID; }
  void SetCurrentBandID(int32_t a_band);
  int32_t HighestBandIDReached() const { return m_highestBandIDReached; }
  int32_t DisplayELO() const { return GetDisplayELO(Shared->ELO, m_currentBandID); }
  static int32_t GetDisplayELO(int32_t a_sharedELO, int32_t a_band) {
    return CutToInt32(a_sharedELO + int64_t{a_band} * 1000);
  }
  static int32_t StorePvPBand(int32_t a_bandID) { return a_bandID == 0 ? 1 : a_bandID; }
  void AddCompletedRankChallenge(int32_t a_challengeID);

  // --- Attacks ---
  int32_t WinStreak() const { return std::max(m_currentStreak, 0); }
  void SetWinStreak(int32_t a_value);
  int32_t LossStreak() const { return std::max(-m_currentStreak, 0); }
  void SetLossStreak(int32_t a_value);
  int32_t Wins() const;
  int32_t Losses() const;
  int32_t TotalWins() const { return m_totalWins; }
  // If a_starsAwarded is negative, the stars are not recorded.
  void UpdateAttackRecord(bool a_win, int32_t a_maxRecords, int32_t a_maxStreakCount, int32_t a_starsAwarded,
                          int32_t a_netElo);

  // --- Star averages (NaN without fights), and changes since the player has last seen the newspaper ---
  const std::vector<int32_t>& PreviousAttacks() const { return m_previousAttacks; }
  void SetStarAveragesToDefaults();
  float AttackStarAvg() const;
  float DefenseStarAvg() const;
  float TotalStarAvg() const;
  float PreviousAttackStarAvg();
  float PreviousDefenseStarAvg();
  float TotalPreviousStarAvg();
  float NetAttackStarAvg() { return AttackStarAvg() - PreviousAttackStarAvg(); }
  float NetDefenseStarAvg() { return DefenseStarAvg() - PreviousDefenseStarAvg(); }
  float NetTotalStarAvg() { return TotalStarAvg() - TotalPreviousStarAvg(); }
  int32_t AttackELOChange() const { return m_attackEloChange; }
  int32_t DefenseELOChange() const { return Shared->DefenseELOChange; }
  int32_t TotalELOChange();
  void StorePreviousValues();  // the changes are then counted from the current values

  // --- Guild membership (unused; PlayerGuildData contains the current one) ---
  DateTime GuildJoinTime() const { return m_guildJoinTime ? m_guildJoinTime->AsDateTime() : QorvTime().AsDateTime(); }
  void SetGuildJoinTime(const DateTime& a_time) { m_guildJoinTime = QorvTime(a_time); }
  bool FirstGuild() const { return !m_hasJoinedGuild; }
  void MarkPlayerHasJoinedGuild() { m_hasJoinedGuild = true; }
  TimeSpan GuildMembershipDuration() const;
  // Sets the join time so far back that the player can request tokens at once.
  void CompleteTokenActionDelay(TimeSpan a_tokenActionDelay);

  // --- Defence crates, the oldest first ---
  bool HasCratesToOpen() const { return !m_pendingRewards.empty(); }
  int32_t NumCratesToOpen() const { return static_cast<int32_t>(m_pendingRewards.size()); }
  static int32_t MaxNumCrates();
  bool HasMaxNumCrates() const { return NumCratesToOpen() == MaxNumCrates(); }
  SyncedTimer* NextReportTimer() const;
  bool IsComplete() const;
  SurvivalRewardData* GetRewardData(int32_t a_index) const;  // null for an invalid index
  CrateData* GetCrateAt(int32_t a_index) const;
  SurvivalRewardData* GetCrateByID(int32_t a_id) const;
  static Enums::SURVIVALREWARDBAND GetCrateRewardBand(const SurvivalRewardData* a_reward);
  // Returns null if there is no room.
  SurvivalRewardData* AddCrate(Ref<CrateData> a_crate, const TownData& a_townData);
  // Opens the crate. a_lootRewarded receives null if this fails, for example because another crate is being opened.
  void RewardCrate(Ref<SurvivalRewardData> a_reward, std::function<void(LootTableRewards*)> a_lootRewarded);
  void RemoveReward(int32_t a_rewardID);
  void RemoveOldRewards(const std::vector<int32_t>& a_collectedRewards);
  void ResetTimer();
  void StartDefenseRewardTimer();
  void CSR_SetDefenseRewardTimer(int32_t a_minutes);
  void CSR_SetDefenseRewardTimer(Ref<SyncedTimer> a_timer);

  std::string ToString() const override;

  Ref<PvPData_Shared> Shared;
  int32_t VictoryPoints = 0;
  std::vector<int32_t> RecentRecord;  // 1 for a win, -1 for a loss
  std::string LastVictoryAgainstName;
  int32_t LastVictoryAgainstLevel = 0;
  std::optional<std::vector<int32_t>> LastPvPArmy;
  Ref<SyncedExpirationDate> DailyRecordResetTime;  // when the token store is reset
  std::vector<Ref<TokenPurchaseData>> m_tokenPurchaseInfo;
  bool ViewedStoreSinceReset = false;
  std::string CurrentGuildID;

 private:
  void RemoveOpened(const SurvivalRewardData& a_reward);
  void StartTimer(const DateTime& a_start, int32_t a_minutes);

  int32_t m_currentBandID = 0;
  int32_t m_highestBandIDReached = 0;
  std::vector<int32_t> m_completedRankChallenges;
  int32_t m_totalWins = 0;
  int32_t m_currentStreak = 0;  // negative for defeats in a row
  std::optional<QorvTime> m_guildJoinTime = QorvTime();
  bool m_hasJoinedGuild = false;
  int32_t m_level = 0;
  Ref<SyncedTimer> m_timer;
  std::vector<Ref<SurvivalRewardData>> m_pendingRewards;
  std::vector<int32_t> m_previousAttacks;
  float m_previousAttackStarAvg = 0;
  float m_previousDefenseStarAvg = 0;
  int32_t m_previousTotalELO = 0;
  int32_t m_attackEloChange = 0;
  bool m_openingCrate = false;
};

// The ratings for a fight against an opponent that the server has found.
class MatchMakingData : public Object {
  QORV_TYPE(MatchMakingData, Object)
 public:
  int32_t m_attackerELO = 0;
  int32_t m_defenderELO = 0;
  // The rating that the player loses by giving up: before the first star, and after it.
  std::vector<int32_t> m_potentialLoss = std::vector<int32_t>(2);
};

// Debug information on how the opponent was found.
class MMDebug : public Object {
  QORV_TYPE(MMDebug, Object)
 public:
  std::string m_attackerRankOffense;
  float m_offensiveStarAverage = 0;
  std::string m_defenderRankDefense;
  std::string m_description;
};

}  // namespace qorv
