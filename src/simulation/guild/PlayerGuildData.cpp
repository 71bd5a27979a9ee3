#include "simulation/guild/PlayerGuildData.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafeManager.h"
#include "simulation/guild/TokenDonations.h"

namespace qorv {

QORV_DESCRIBE(PlayerGuildSafe) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_guildSafe", &Self::m_guildSafe).InJson().With(New<MayBeNone>());
  type.Add("m_tier", &Self::m_tier).InJson();
  type.Add("m_expirationTimer", &Self::m_expirationTimer).InJson().With(New<MayBeNone>());
}
QORV_DESCRIBE(PlayerGuildData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("CurrentGuildID", &Self::CurrentGuildID).InJson();
  type.Add("m_guildJoinTime", &Self::m_guildJoinTime).InJson();
  type.Add("GuildSafe", &Self::m_guildSafe).InJson().With(New<MayBeNone>());
  type.Add("PendingDonations", &Self::PendingDonations).InJson().With(New<NotInRecord>());
  type.Add("JoinedGuild", &Self::JoinedGuild).InJson();
  type.Add("CurrentGuildValidated", &Self::CurrentGuildValidated).InJson();
  type.Add("m_lastReceivedGuildSafePNTime", &Self::m_lastReceivedGuildSafePNTime).InJson().With(New<NotInRecord>());
}

LogSubSystem& PlayerGuildSafe::SubSys = LogSubSystem::Create("GuildSafe", LogLevel::All, LogLevel::Status);

// --- PlayerGuildSafe ---

PlayerGuildSafe::PlayerGuildSafe() = default;
PlayerGuildSafe::~PlayerGuildSafe() = default;

PlayerGuildSafe::PlayerGuildSafe(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

PlayerGuildSafe::PlayerGuildSafe(int32_t a_tier, const qorv::SafeTemplate& a_safeTemplate, int32_t a_pvpRank,
                                 const DateTime& a_guildEventEndTime, TimeSpan a_duration)
    : m_guildSafe(New<CrateData>(a_safeTemplate, a_pvpRank)),
      m_tier(a_tier),
      m_expirationTimer(New<SyncedTimer>(a_guildEventEndTime, a_duration)) {}

Ref<PlayerGuildSafe> PlayerGuildSafe::GetPlayerGuildSafe(int32_t a_starsEarned, int32_t a_pvpRank,
                                                         const DateTime& a_guildEventEndTime, float a_durationHours) {
  const GuildSafeTier* tier = GuildSafeManager::Get().GetGuildSafeTier(a_starsEarned);
  const qorv::SafeTemplate* safe = tier ? SafeManager::Find(tier->m_safeID) : nullptr;
  if (!safe) return nullptr;
  return New<PlayerGuildSafe>(tier->m_tier, *safe, a_pvpRank, a_guildEventEndTime,
                              TimeSpan::FromHours(static_cast<double>(a_durationHours)));
}

int32_t PlayerGuildSafe::SafeID() const {
  return m_guildSafe ? m_guildSafe->TemplateID : -1;
}
SafeTemplate* PlayerGuildSafe::SafeTemplate() const {
  return m_guildSafe ? m_guildSafe->Template.Get() : nullptr;
}
LootAmountsTemplate* PlayerGuildSafe::AmountsTemplate() const {
  return m_guildSafe ? m_guildSafe->AmountsTemplate() : nullptr;
}
bool PlayerGuildSafe::HasExpired() const {
  return m_expirationTimer && m_expirationTimer->IsComplete();
}

void PlayerGuildSafe::GetRewards(std::function<void(LootTableRewards*)> a_onRewardsRetrieved) {
  if (!m_guildSafe || m_collectingRewards) return;
  m_collectingRewards = true;
  const auto onAnswer = [self = Ref(this), a_onRewardsRetrieved](LootTableRewards* a_rewards) {
    self->m_collectingRewards = false;
    if (a_rewards) self->GuildSafeCollected();
    if (a_onRewardsRetrieved) a_onRewardsRetrieved(a_rewards);
  };
  m_guildSafe->GetRewards(CrateStorageLocation::Guild, -1, onAnswer);
}
void PlayerGuildSafe::GuildSafeCollected() {
  m_guildSafe = nullptr;
}

// --- PlayerGuildData ---

PlayerGuildData::PlayerGuildData() = default;
PlayerGuildData::~PlayerGuildData() = default;

PlayerGuildData::PlayerGuildData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

TimeSpan PlayerGuildData::GuildMembershipDuration() const {
  const DateTime joined = GuildJoinTime();
  return joined > TimeUtility::EPOCH_START ? TimeUtility::Server() - joined : TimeSpan();
}

TimeSpan PlayerGuildData::TokenActionWait(const GuildConfig& a_config) const {
  return a_config.TokenActionDelay() - GuildMembershipDuration();
}
bool PlayerGuildData::IsTokenActionBlocked(const GuildConfig& a_config) const {
  return JoinedGuild && TokenActionWait(a_config) > TimeSpan();
}

void PlayerGuildData::CompleteTokenActionDelay(const GuildConfig& a_config) {
  SetGuildJoinTime(TimeUtility::Server() - a_config.TokenActionDelay());
}

}  // namespace qorv
