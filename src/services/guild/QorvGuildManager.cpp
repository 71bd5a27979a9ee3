#include "services/guild/QorvGuildManager.h"

#include <algorithm>
#include <limits>

#include "client/start/QorvSimClient.h"
#include "engine/storage/Preferences.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/ClientConfig.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/ports/MessageBoxPort.h"
#include "net/server_actions/PlayerActions.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "services/chat/QorvChat.h"
#include "services/guild/GuildMessages.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/ClientPort.h"

namespace qorv {

QORV_DESCRIBE(QorvGuildManager) {}

Event<> QorvGuildManager::OnGuildInfoUpdated;
Event<> QorvGuildManager::OnGuildInfoRetrieved;
Event<> QorvGuildManager::OnGuildInfoError;
Event<> QorvGuildManager::OnPlayerGuildMembersUpdated;
Event<> QorvGuildManager::OnGuildSafeUpdated;
Event<> QorvGuildManager::RemovedFromGuildEvent;
Event<> QorvGuildManager::LeaveGuildEvent;

QorvGuildManager::QorvGuildManager()
    : m_lastGuildServiceCheckTime(TimeUtility::EPOCH_START),
      m_tokenCheckTimer(1, true),
      m_guildCheckTimer(c_secondsBetweenUpdates, true) {}
QorvGuildManager::~QorvGuildManager() = default;

QorvGuildManager* QorvGuildManager::Instance() {
  return dynamic_cast<QorvGuildManager*>(GuildManager::Instance());
}

void QorvGuildManager::OnCreateInstance() {
  GuildManager::OnCreateInstance();
  m_tokenCheckTimer.Invalidate();
  m_guildCheckTimer.Invalidate();
  Runnable::Run(PeriodicUpdateCR(), PERIODIC_UPDATE_NAME);
}

// --- The player's guild ---

QorvGuildInfo* QorvGuildManager::LocalGuildInfo() const {
  return dynamic_cast<QorvGuildInfo*>(LocalGuild());
}
PlayerGuildData* QorvGuildManager::PlayerGuildData() const {
  return m_playerGuildData.Get();
}
GuildSafePackage* QorvGuildManager::GuildSafeInfo() const {
  return m_guildSafeInfo.Get();
}
GuildMemberRole QorvGuildManager::LocalGuildRole() const {
  return m_playerGuildMemberInfo ? m_playerGuildMemberInfo->Role : GuildMemberRole::MEMBER;
}

const GuildConfig& QorvGuildManager::GetGuildConfig() const {
  static const Ref<GuildConfig> s_defaults = New<GuildConfig>();
  const QorvSimClient* client = QorvSimClient::Instance();
  return client && client->GuildConfig ? *client->GuildConfig : *s_defaults;
}

void QorvGuildManager::UpdateGuildSafe(Ref<GuildSafePackage> a_guildSafeInfo) {
  m_guildSafeInfo = std::move(a_guildSafeInfo);
  // Banners show the player's safe instead of the guild's. Remove it when it can no longer be opened.
  if (m_guildSafeInfo && m_guildSafeInfo->PlayerSafe && !m_guildSafeInfo->PlayerSafe->CanBeOpened()) {
    m_guildSafeInfo->PlayerSafe = nullptr;
  }
  GuildSafe::Current() = m_guildSafeInfo ? m_guildSafeInfo->GuildSafe : nullptr;
  OnGuildSafeUpdated.Raise();
}

void QorvGuildManager::ClearGuildInfo() {
  if (LocalGuild()) QorvChat::StopPollingChannel(GuildMemberChatChannel(), true);
  ++m_stateVersion;
  m_donateQueue.clear();
  m_playerGuildMembers.reset();
  m_playerGuildMemberInfo = nullptr;
  m_guildSafeInfo = nullptr;
  GuildSafe::Current() = nullptr;
  m_localGuildInfo = nullptr;
  m_isRemovalReported = false;
}
static void OnAccountChanging() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds) return;
  guilds->ClearGuildInfo();
  guilds->ForceGuildInfoUpdate();  // sent once the town of the next account is shown
}
[[maybe_unused]] static const bool s_subscribed = (Account::OnChanging.Add(&OnAccountChanging), true);

// Calls a_change for the guild data in PlayerData and, if that is another object, for the server's latest data.
void QorvGuildManager::ForEachGuildData(const std::function<void(qorv::PlayerGuildData&)>& a_change) const {
  const Ref<qorv::PlayerGuildData> saved = SavedGuildData();
  if (saved) a_change(*saved);
  if (m_playerGuildData && m_playerGuildData != saved) a_change(*m_playerGuildData);
}

// Creates the guild data if the player has never been in a guild.
Ref<PlayerGuildData> QorvGuildManager::SavedGuildData() const {
  PlayerData* player = PlayerData::Current();
  if (!player) return nullptr;
  if (!player->ClientGuildData) player->ClientGuildData = New<qorv::PlayerGuildData>();
  return player->ClientGuildData;
}

// --- Update schedule ---

Routine QorvGuildManager::PeriodicUpdateCR() {
  while (true) {
    co_await NextFrame();
    Step();
  }
}

// Returns true in the first minute after the end of the safe's week or pause.
static bool HasJustEnded(const GuildSafe& a_safe) {
  const double seconds = (TimeUtility::Server() - a_safe.EndTime()).TotalSeconds();
  return seconds > 0 && seconds < QorvGuildManager::c_secondsBetweenUpdates;
}

void QorvGuildManager::Step() {
  const Ref<qorv::PlayerGuildData> saved = SavedGuildData();
  if (!saved) return;
  const bool isReplaced = std::exchange(m_savedGuildData, saved) != saved;  // the player was loaded again
  if (!m_playerGuildData || (isReplaced && !LocalGuild())) m_playerGuildData = saved;
  // The next regular update may be a minute away.
  const GuildSafe* safe = m_guildSafeInfo ? m_guildSafeInfo->GuildSafe.Get() : nullptr;
  const bool isSafeOutdated = safe && HasJustEnded(*safe) && !UpdatedGuildRecently();
  if (isReplaced || isSafeOutdated) ForceGuildInfoUpdate();
  const bool hasGuild = !m_playerGuildData->CurrentGuildID.empty();
  // While the town of another account is shown, the response would be applied to the wrong player.
  if (!Account::IsSettled()) return;
  if (m_pauseCount == 0 && (hasGuild || (!GuildServiceEnabled() && ShouldCheckForGuildAvailability()))) {
    UpdatePlayerGuildState();
  }
}

void QorvGuildManager::UpdatePlayerGuildState() {
  const bool isTime = m_guildCheckTimer.IsUp() || (m_tokenCheckTimer.IsUp() && !m_donateQueue.empty());
  if (isTime && m_updatesRunning == 0 && !m_waitingOnLeaveGuildResponse) ForceUpdatePlayerGuildState(false);
}
void QorvGuildManager::ForceGuildInfoUpdate() {
  if (m_updatesRunning == 0) m_guildCheckTimer.Invalidate();
}

void QorvGuildManager::OnSafeOpened() {
  ++m_stateVersion;
  ForceGuildInfoUpdate();
}

bool QorvGuildManager::ShouldCheckForGuildAvailability() const {
  return m_lastGuildServiceCheckTime > TimeUtility::EPOCH_START &&
         TimeUtility::Server() - m_lastGuildServiceCheckTime > AVAILABILITY_CHECK_INTERVAL;
}
bool QorvGuildManager::UpdatedGuildRecently() const {
  return TimeUtility::Server() - m_lastGuildServiceCheckTime < TimeSpan::FromSeconds(10);
}
float QorvGuildManager::SecondsToNextGuildUpdate() const {
  const bool isRunning = !Paused() && m_guildCheckTimer.IsEnabled;
  return isRunning ? m_guildCheckTimer.RemainingTime() : std::numeric_limits<float>::infinity();
}
void QorvGuildManager::SetPaused(bool a_paused) {
  m_pauseCount = std::max(m_pauseCount + (a_paused ? 1 : -1), 0);
}

// --- Updates ---

void QorvGuildManager::ForceUpdatePlayerGuildState(bool a_forceGetMembers) {
  const bool isFull = m_guildCheckTimer.IsUp();
  if (isFull) m_guildCheckTimer.Reset();
  m_tokenCheckTimer.Reset();
  Update update{LocalPlayerHandleID(), PlayerData::Current(), m_stateVersion, a_forceGetMembers || isFull, {}};
  // Send one batch of donations at a time, because the limits do not include unconfirmed donations.
  if (m_updatesRunning == 0) update.donations = GetDonateList();

  const auto message = New<UpdatePlayerGuildStateMessage>();
  message->PlayerID = update.playerID;
  message->TokensOnly = !isFull;
  for (const DonateQueueEntry& donation : update.donations) {
    if (!message->DonateList) message->DonateList.emplace();
    message->DonateList->push_back(New<TokenDonationRequest>(donation.m_requestID, donation.m_amount));
    m_giftsUnderWay[donation.m_requestID] = donation.m_amount;
  }

  ++m_updatesRunning;
  const auto onReply = [this, update](const Response* a_reply) { OnPlayerGuildStateUpdated(a_reply, update); };
  QVServiceClient::Form form{{"a_msg", Value(Ref<Object>(message))}};
  if (!update.donations.empty()) {
    SendCommand("UpdatePlayerGuildState", std::move(form), onReply, true);  // with an id, so that it is processed once
  } else if (!QVServiceClient::Request(API() + "UpdatePlayerGuildState", std::move(form), onReply)) {
    --m_updatesRunning;
  }
}

// Returns true if the response is outdated: since the request, the player has changed the account, joined or left a
// guild, removed a member, or opened the guild's safe.
bool QorvGuildManager::IsLate(const Update& a_update) const {
  return m_waitingOnLeaveGuildResponse || a_update.stateVersion != m_stateVersion ||
         a_update.playerID != LocalPlayerHandleID();
}

void QorvGuildManager::OnPlayerGuildStateUpdated(const Response* a_reply, const Update& a_update) {
  --m_updatesRunning;
  for (const DonateQueueEntry& gift : a_update.donations) m_giftsUnderWay.erase(gift.m_requestID);
  m_lastGuildServiceCheckTime = TimeUtility::Server();
  if (a_update.stateVersion != m_stateVersion) ForceGuildInfoUpdate();
  if (!a_reply) {
    if (IsLate(a_update)) return;
    // After joining a guild, GuildSearchUI waits for the next update, which opens the guild.
    if (!LocalGuild()) {
      m_guildCheckTimer.Invalidate();
      m_guildCheckTimer.Delay(c_secondsToRetry);
    }
    if (!a_update.donations.empty()) OnGuildInfoError.Raise();  // unlocks the donate buttons
    return;
  }
  Ref<UpdatePlayerGuidStateResponse> state;
  Ref<GuildError> error;
  if (a_reply->StatusCode == 0) {
    SetGuildServiceEnabled(true);
    state = SerializerBridge::FromJson(a_reply->Data.value_or("")).GetObject<UpdatePlayerGuidStateResponse>();
  } else {
    error = ExtractGuildError(*a_reply);
  }
  if (IsLate(a_update)) {
    if (state) HandleBatchTokenDonationResponse(state->CompletedDonations, state->DonationErrors, a_update);
  } else if (state) {
    ApplyGuildState(state, a_update);
  } else {
    ReportUpdateError(error ? *error : *New<GuildError>());
  }
}

void QorvGuildManager::ApplyGuildState(const Ref<UpdatePlayerGuidStateResponse>& a_state, const Update& a_update) {
  Ref<QorvGuildInfo> guild;
  Guarded(this, "reading the player's guild", [&] {
    if (!a_state->GuildInfo.empty()) {
      guild = FromJson<Ref<QorvGuildInfo>>(a_state->GuildInfo, QVServiceClient::SerializerSettings());
    }
  });
  if (guild && guild->GuildID.empty()) guild = nullptr;
  if (!guild && !a_state->GuildInfo.empty()) {  // the player has a guild, but its data is invalid
    HandleBatchTokenDonationResponse(a_state->CompletedDonations, a_state->DonationErrors, a_update);
    return ReportUpdateError(*New<GuildError>(GuildErrorCode::QORV_FailedToLoadGuildData));
  }
  UpdatePlayerGuildInfo(guild, nullptr);
  m_playerGuildData = a_state->PlayerGuildData;
  if (!guild) return;
  // Before the members are loaded, because the player could spend the donated tokens meanwhile.
  HandleBatchTokenDonationResponse(a_state->CompletedDonations, a_state->DonationErrors, a_update);
  if (!a_update.getMembers) return FinishUpdate(*a_state, a_update);
  GetGuildMembers(guild->GuildID, [this, a_state, a_update](const Members* a_members) {
    if (a_members && !IsLate(a_update)) {
      UpdateGuildMemberList(*a_members,
                            [this](const Members& a_list, bool) { CheckPlayerGuildMembersUpdateResponse(a_list); });
    }
    FinishUpdate(*a_state, a_update);
  });
}

void QorvGuildManager::FinishUpdate(const UpdatePlayerGuidStateResponse& a_state, const Update& a_update) {
  if (IsLate(a_update)) return;
  UpdateGuildSafe(a_state.GuildSafe);
  OnGuildInfoRetrieved.Raise();
}

void QorvGuildManager::ReportUpdateError(const GuildError& a_error) {
  if (!std::exchange(m_hasDisplayedUpdateGuildErrorThisSession, true)) {
    MessageBoxPort::Get().ShowMessage(GetGuildConfig().GetLocalizationTextForError(a_error));
  }
  OnGuildInfoError.Raise();
}

// The player may have changed the guild, lost a role or spent the money on another device.
void QorvGuildManager::OnCommandRefused(const GuildError& a_error) {
  const bool hasPaid = a_error.ErrorCode == GuildErrorCode::CreateAlreadyInGuild;  // for founding the guild
  if (hasPaid || a_error.ErrorCode == GuildErrorCode::TransactionFail) ClientPort::Get().ReloadWhenIdle();
  if (m_updatesRunning == 0) ForceUpdatePlayerGuildState(true);
}

// --- Joining, creating and leaving a guild ---

void QorvGuildManager::OnJoinGuild(const Response& a_reply) {
  const auto joined = a_reply.Get<Ref<QorvGuildMemberAddedResponse>>();
  if (!joined) return;
  ++m_stateVersion;
  ForEachGuildData([&](qorv::PlayerGuildData& a_data) {
    a_data.CurrentGuildID = joined->GuildID;
    a_data.SetGuildJoinTime(joined->JoinTime.AsDateTime());
  });
  ForceGuildInfoUpdate();
}

void QorvGuildManager::OnAcceptedIntoGuild(const std::string& a_guildID) {
  if (LocalGuild()) return;
  m_hasDisplayedUpdateGuildErrorThisSession = true;  // no error if the player was removed again since
  ForEachGuildData([&](qorv::PlayerGuildData& a_data) {
    if (a_data.CurrentGuildID.empty()) a_data.CurrentGuildID = a_guildID;
  });
  ForceGuildInfoUpdate();
}

void QorvGuildManager::OnCreateGuild(const Response& a_reply) {
  ++m_stateVersion;
  ForEachGuildData([&](qorv::PlayerGuildData& a_data) { a_data.CurrentGuildID = a_reply.StatusMessage; });
}

// Whether the player has seen that he was removed from his last guild. Stored, because the mail about the removal may
// arrive after the next start.
static constexpr const char* c_removedPlayer = "GuildRemovalShownTo";
static bool IsRemovalShown() {
  return Preferences::Get(c_removedPlayer, "") == GuildManager::LocalPlayerHandleID();
}
static void SetRemovalShown(bool a_isShown) {
  if (a_isShown == IsRemovalShown()) return;
  a_isShown ? Preferences::Set(c_removedPlayer, GuildManager::LocalPlayerHandleID())
            : Preferences::Delete(c_removedPlayer);
  Preferences::Save();
}

void QorvGuildManager::OnReceivedPlayerGuild(QorvGuildInfo* a_newGuild) {
  const GuildInfo* held = LocalGuild();
  if (!a_newGuild || (held && held->GuildID != a_newGuild->GuildID)) {
    if (held) {
      if (a_newGuild) a_newGuild->LoadBannerImage(nullptr);
      OnGuildInfoUpdated.Raise();
    }
    m_donateQueue.clear();
  }
  const bool isRemovalReported = std::exchange(m_isRemovalReported, false);
  if (a_newGuild) {
    SetRemovalShown(false);
    m_hasDisplayedUpdateGuildErrorThisSession = false;
  } else if (!held && isRemovalReported) {
    OnRemovedFromGuild();
  } else if (!held && GuildServiceEnabled() && !m_hasDisplayedUpdateGuildErrorThisSession) {
    const PlayerData* player = PlayerData::Current();
    if (player && player->PvP && player->ClientGuildData && !player->ClientGuildData->CurrentGuildID.empty()) {
      m_hasDisplayedUpdateGuildErrorThisSession = true;
      MessageBoxPort::Get().ShowMessage(
          GetGuildConfig().GetLocalizationTextForError(GuildErrorCode::QORV_FailedToLoadGuildData));
    }
  }
  if (held || !a_newGuild) return;
  ServerActionManager::SendAction(New<JoinedGuildAction>());
  TellMissions({New<MissionJoinGuildData>()}, ToldTo::Missions);
}

static void ShowRemoval() {
  const LocSettings& texts = LocSettings::Current();
  MessageBoxPort::Get().QorvOK({.title = texts.RemovedFromGuildTitle(), .text = texts.RemovedFromGuildMessage()});
}

void QorvGuildManager::OnRemovalReported() {
  const bool hasGuild = LocalGuild() || (m_playerGuildData && !m_playerGuildData->CurrentGuildID.empty());
  if (hasGuild) {
    m_isRemovalReported = true;
    ForceUpdatePlayerGuildState(false);  // calls OnRemovedFromGuild if he is no longer a member
  } else if (!IsRemovalShown()) {
    ShowRemoval();  // removed while the game was closed
  }
}

void QorvGuildManager::OnRemovedFromGuild() {
  ++m_stateVersion;
  ForEachGuildData([](qorv::PlayerGuildData& a_data) { a_data.CurrentGuildID.clear(); });
  m_donateQueue.clear();
  m_playerGuildMembers.reset();
  m_playerGuildMemberInfo = nullptr;
  m_guildSafeInfo = nullptr;
  GuildSafe::Current() = nullptr;
  SetRemovalShown(true);
  ShowRemoval();
  RemovedFromGuildEvent.Raise();
}

void QorvGuildManager::OnLeaveGuild() {
  ForEachGuildData([](qorv::PlayerGuildData& a_data) {
    a_data.CurrentGuildID.clear();
    a_data.SetGuildJoinTime(TimeUtility::EPOCH_START);
    a_data.JoinedGuild = true;
  });
  ClearGuildInfo();
  LeaveGuildEvent.Raise();
}

}  // namespace qorv
