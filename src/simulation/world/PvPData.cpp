#include "simulation/world/PvPData.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/SurvivalRewardManager.h"

namespace qorv {

QORV_DESCRIBE(PvPData_Shared) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("DefenseSuccessSinceLastCrate", &Self::DefenseSuccessSinceLastCrate).InJson();
  type.Add("TotalDefensesSinceLastCrate", &Self::TotalDefensesSinceLastCrate).InJson();
  type.Add("ELO", &Self::ELO).InJson();
  type.Add("PreviousDefenses", &Self::PreviousDefenses).InJson();
  type.Add("DefenseStreak", &Self::DefenseStreak).InJson();
  type.Add("DefenseELOChange", &Self::DefenseELOChange).InJson();
}
QORV_DESCRIBE(PvPData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_currentBandID", &Self::m_currentBandID).InJson();
  type.Add("m_highestBandIDReached", &Self::m_highestBandIDReached).InJson();
  type.Add("Shared", &Self::Shared).InJson();
  type.Add("VictoryPoints", &Self::VictoryPoints).InJson();
  type.Add("m_completedRankChallenges", &Self::m_completedRankChallenges)
      .InJson()
      .With(ReadBy<Self>([](Self& a_data, QSJsonReader& a_reader) {
        for (const int32_t id : a_reader.ValueAsIntList()) a_data.AddCompletedRankChallenge(id);
      }));
  type.Add("m_totalWins", &Self::m_totalWins).InJson();
  type.Add("m_currentStreak", &Self::m_currentStreak).InJson();
  type.Add("RecentRecord", &Self::RecentRecord).InJson();
  type.Add("LastVictoryAgainstName", &Self::LastVictoryAgainstName).InJson();
  type.Add("LastVictoryAgainstLevel", &Self::LastVictoryAgainstLevel).InJson();
  type.Add("LastPvPArmy", &Self::LastPvPArmy).InJson();
  type.Add("DailyRecordResetTime", &Self::DailyRecordResetTime).InJson();
  type.Add("m_tokenPurchaseInfo", &Self::m_tokenPurchaseInfo).InJson();
  type.Add("ViewedStoreSinceReset", &Self::ViewedStoreSinceReset).InJson();
  type.Add("CurrentGuildID", &Self::CurrentGuildID).InJson().With(New<NotInRecord>());
  type.Add("m_guildJoinTime", &Self::m_guildJoinTime).InJson();
  type.Add("m_hasJoinedGuild", &Self::m_hasJoinedGuild).InJson().With(New<NotInRecord>());
  type.Add("m_level", &Self::m_level).InJson();
  type.Add("m_timer", &Self::m_timer).InJson().With(New<MayBeNone>());
  type.Add("m_pendingRewards", &Self::m_pendingRewards).InJson();
  type.Add("m_previousAttacks", &Self::m_previousAttacks).InJson();
  type.Add("m_previousAttackStarAvg", &Self::m_previousAttackStarAvg).InJson();
  type.Add("m_previousDefenseStarAvg", &Self::m_previousDefenseStarAvg).InJson();
  type.Add("m_previousTotalELO", &Self::m_previousTotalELO).InJson();
  type.Add("m_attackEloChange", &Self::m_attackEloChange).InJson();
  type.With(MadeBy<Self>());
}
QORV_DESCRIBE(MatchMakingData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_attackerELO, m_defenderELO, m_potentialLoss);
}
QORV_DESCRIBE(MMDebug) {
  QORV_FIELDS(m_attackerRankOffense, m_offensiveStarAverage, m_defenderRankDefense, m_description);
}

// Adds an entry. If the list gets longer than a_limit, removes the oldest entry.
static void AppendLimited(std::vector<int32_t>& a_list, int32_t a_entry, int32_t a_limit) {
  a_list.push_back(a_entry);
  if (static_cast<int32_t>(a_list.size()) > a_limit) a_list.erase(a_list.begin());
}

static int32_t MaxDefenseRecords() {
  const SurvivalRewardManager& rewards = SurvivalRewardManager::Get();
  return rewards.Manifest ? rewards.Manifest->MaxDefenseRecords : 0;
}

static float Average(const std::vector<int32_t>& a_stars) {
  const int32_t sum = std::accumulate(a_stars.begin(), a_stars.end(), 0);
  return a_stars.empty() ? std::numeric_limits<float>::quiet_NaN()
                         : static_cast<float>(sum) / static_cast<float>(a_stars.size());
}

// --- PvPData_Shared ---

void PvPData_Shared::SetCurrentDefenseWinStreak(int32_t a_value) {
  if (a_value > 0) DefenseStreak = a_value;
}

void PvPData_Shared::SetCurrentDefenseLosingStreak(int32_t a_value) {
  if (a_value > 0) DefenseStreak = -a_value;
}

void PvPData_Shared::UpdateDefenseRecord(bool a_win, int32_t a_starsPrevented, int32_t a_netElo) {
  DefenseELOChange += a_netElo;
  AppendLimited(PreviousDefenses, a_starsPrevented, MaxDefenseRecords());
  DefenseStreak = a_win ? std::max(DefenseStreak, 0) + 1 : std::min(DefenseStreak, 0) - 1;
}

// --- PvPData ---

PvPData::PvPData() : Shared(New<PvPData_Shared>()), DailyRecordResetTime(New<SyncedExpirationDate>()) {}
PvPData::~PvPData() = default;

PvPData* PvPData::Current() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->PvP.Get() : nullptr;
}

// In some data, the members of Shared are not in an object of their own.
PvPData::PvPData(QSJsonReader& a_reader) : PvPData() {
  const QSJsonReader::PropertyHandler read = [&](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "Shared") {
      Shared = New<PvPData_Shared>();
      a_reader.ProcessObject(read);
    } else if (!a_reader.ReadMember(*this, a_name)) {
      a_reader.ReadMember(*Shared, a_name);
    }
  };
  a_reader.ProcessObject(read);
}

void PvPData::SetCurrentBandID(int32_t a_band) {
  m_currentBandID = a_band;
  m_highestBandIDReached = std::max(m_highestBandIDReached, a_band);
}

void PvPData::AddCompletedRankChallenge(int32_t a_challengeID) {
  if (std::ranges::count(m_completedRankChallenges, a_challengeID) == 0) {
    m_completedRankChallenges.push_back(a_challengeID);
  }
}

void PvPData::SetWinStreak(int32_t a_value) {
  if (a_value >= 1) m_currentStreak = a_value;
}

void PvPData::SetLossStreak(int32_t a_value) {
  if (a_value >= 1) m_currentStreak = -a_value;
}

int32_t PvPData::Wins() const {
  return static_cast<int32_t>(std::ranges::count_if(RecentRecord, [](int32_t a_result) { return a_result > 0; }));
}

int32_t PvPData::Losses() const {
  return static_cast<int32_t>(std::ranges::count_if(RecentRecord, [](int32_t a_result) { return a_result < 0; }));
}

void PvPData::UpdateAttackRecord(bool a_win, int32_t a_maxRecords, int32_t a_maxStreakCount, int32_t a_starsAwarded,
                                 int32_t a_netElo) {
  m_attackEloChange += a_netElo;
  AppendLimited(RecentRecord, a_win ? 1 : -1, a_maxRecords);
  if (a_win) {
    if (WinStreak() < a_maxStreakCount) m_currentStreak = WinStreak() + 1;
    ++m_totalWins;
  } else if (LossStreak() < a_maxStreakCount) {
    m_currentStreak = -(LossStreak() + 1);
  }
  if (a_starsAwarded >= 0) AppendLimited(m_previousAttacks, a_starsAwarded, MaxDefenseRecords());
}

void PvPData::SetStarAveragesToDefaults() {
  m_previousAttacks = {1, 2};
  Shared->PreviousDefenses = {1, 2};
}

float PvPData::AttackStarAvg() const {
  return Average(m_previousAttacks);
}

float PvPData::DefenseStarAvg() const {
  return Average(Shared->PreviousDefenses);
}

// If the player has only attacked or only defended, just that average counts.
static float AddAverages(float a_attackAverage, float a_defenseAverage) {
  if (std::isnan(a_attackAverage)) return a_defenseAverage;
  return std::isnan(a_defenseAverage) ? a_attackAverage : a_attackAverage + a_defenseAverage;
}

float PvPData::TotalStarAvg() const {
  return AddAverages(AttackStarAvg(), DefenseStarAvg());
}

// Stored instead of an average of 0, because 0 means that there is no previous value.
static constexpr float c_storedZero = 0.001f;

static float PreviousAverage(float& a_stored, float a_current) {
  if (a_stored <= 0) a_stored = a_current;
  return a_stored <= c_storedZero ? 0 : a_stored;
}

float PvPData::PreviousAttackStarAvg() {
  return PreviousAverage(m_previousAttackStarAvg, AttackStarAvg());
}

float PvPData::PreviousDefenseStarAvg() {
  return PreviousAverage(m_previousDefenseStarAvg, DefenseStarAvg());
}

float PvPData::TotalPreviousStarAvg() {
  return AddAverages(PreviousAttackStarAvg(), PreviousDefenseStarAvg());
}

int32_t PvPData::TotalELOChange() {
  if (m_previousTotalELO < 1) m_previousTotalELO = DisplayELO();
  return DisplayELO() - m_previousTotalELO;
}

void PvPData::StorePreviousValues() {
  // fmax ignores the NaN of a missing average, which counts as 0, so that the first fights are a gain.
  m_previousAttackStarAvg = std::fmax(AttackStarAvg(), c_storedZero);
  m_previousDefenseStarAvg = std::fmax(DefenseStarAvg(), c_storedZero);
  m_previousTotalELO = DisplayELO();
}

void PvPData::CompleteTokenActionDelay(TimeSpan a_tokenActionDelay) {
  SetGuildJoinTime(TimeUtility::Server() - a_tokenActionDelay);
}
TimeSpan PvPData::GuildMembershipDuration() const {
  const DateTime joined = GuildJoinTime();
  return joined > QorvTime().AsDateTime() ? TimeUtility::Server() - joined : TimeSpan();
}

std::string PvPData::ToString() const {
  return fmt::format("Band:{} VP:{} WS:{} ELO:{}", m_currentBandID, VictoryPoints, WinStreak(), Shared->ELO);
}

}  // namespace qorv
