// The part of QorvGuildManager for tokens that guild members request and donate.
#include <algorithm>

#include "foundation/logging/Guarded.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "services/chat/QorvChat.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"

namespace qorv {

// --- Requesting tokens ---

void QorvGuildManager::MakeTokenRequest(Ref<TokenRequestData> a_tokenRequest, Failed a_completeHandler) {
  const auto onDone = [this, a_completeHandler](const Response& a_reply) {
    if (!GuildMemberChatChannel().empty()) QorvChat::SendTokenRequestMessage(a_reply.StatusMessage);
    ServerActionManager::SendAction(New<CardRequestAction>());
    TellMissions({New<MissionCardRequestedData>()}, ToldTo::Missions);
    if (a_completeHandler) a_completeHandler(nullptr);
  };
  const auto message = New<TokenRequestMessage>(std::move(a_tokenRequest));
  SendCommand("MakeTokenRequest", {{"a_tokenRequest", Value(Ref<Object>(message))}},
              MakeResponseHandler(onDone, a_completeHandler));
}

void QorvGuildManager::CSRDismissTokenRequest() {
  const LocalPlayerHandle* handle = QorvUserManager::LocalPlayerHandle();
  const auto onDone = [this](const Response&) {
    const PlayerData* player = PlayerData::Current();
    if (player && player->Info) player->Info->SafeGetTokenGiftingData().m_currentTokenRequest.reset();
    ForceGuildInfoUpdate();
  };
  SendCommand(
      "DismissTokenRequest",
      {{"a_guildID", Value(LocalPlayerGuildID())}, {"a_playerID", Value(handle ? handle->id() : std::string())}},
      MakeResponseHandler(onDone, nullptr));
}

bool QorvGuildManager::IsTokenRequestMessage(const std::string& a_msg) {
  return a_msg.starts_with(TOKEN_REQUEST_MESSAGE_PREFIX);
}
bool QorvGuildManager::IsTokenRequestMessage(const Chat::Message& a_msg) {
  return IsTokenRequestMessage(a_msg.Text);
}
std::string QorvGuildManager::GetTokenRequestIDFromMessage(const Chat::Message& a_msg) {
  const size_t start = std::min(std::string_view(TOKEN_REQUEST_MESSAGE_PREFIX).size(), a_msg.Text.size());
  const std::string id = a_msg.Text.substr(start);
  return id.substr(0, id.find_last_not_of('$') + 1);
}

// --- Donating tokens ---

void QorvGuildManager::DonateTokens(const GUID& a_requestID, int32_t a_amount, Donated a_successHandler,
                                    Failed a_errorHandler) {
  auto entry = std::ranges::find(m_donateQueue, a_requestID, &DonateQueueEntry::m_requestID);
  if (entry == m_donateQueue.end()) entry = m_donateQueue.insert(entry, {a_requestID, 0, nullptr, nullptr});
  entry->m_amount += a_amount;
  if (!entry->m_successHandler) entry->m_successHandler = std::move(a_successHandler);
  if (!entry->m_errorHandler) entry->m_errorHandler = std::move(a_errorHandler);
}

int32_t QorvGuildManager::UnconfirmedDonations(const GUID& a_requestID) const {
  const auto queued = std::ranges::find(m_donateQueue, a_requestID, &DonateQueueEntry::m_requestID);
  const auto sent = m_giftsUnderWay.find(a_requestID);
  return (queued == m_donateQueue.end() ? 0 : queued->m_amount) + (sent == m_giftsUnderWay.end() ? 0 : sent->second);
}

int32_t QorvGuildManager::UnconfirmedDonationsOf(const std::string& a_tokenResourceID) const {
  const QorvGuildInfo* guild = LocalGuildInfo();
  if (!guild) return 0;
  int32_t count = 0;
  for (const Ref<TokenRequest>& request : guild->ActiveTokenRequests()) {
    const bool isSame = request->m_data && request->m_data->TokenResourceID() == a_tokenResourceID;
    if (isSame) count += UnconfirmedDonations(request->m_id);
  }
  return count;
}

// Empties the queue and returns the donations that the token requests and the donation limits still allow.
QorvGuildManager::Donations QorvGuildManager::GetDonateList() {
  Donations list;
  const QorvGuildInfo* guild = LocalGuildInfo();
  const PlayerData* player = PlayerData::Current();
  if (!guild || !player || !player->PvP) return list;
  const int32_t band = player->PvP->CurrentBandID();
  const std::vector<Ref<TokenRequest>>& requests = guild->ActiveTokenRequests();
  for (DonateQueueEntry& entry : std::exchange(m_donateQueue, {})) {
    const auto request = std::ranges::find_if(
        requests, [&](const Ref<TokenRequest>& a_request) { return a_request->m_id == entry.m_requestID; });
    if (request == requests.end() || !(*request)->m_data) continue;
    const TokenRequestData& data = *(*request)->m_data;
    const int32_t limit = TokenGiftingManager::Get().GetDonationLimit(band, data.Rarity());
    const int32_t given = data.GetAmountDonatedByPlayer(LocalPlayerHandleID());
    entry.m_amount = std::min({entry.m_amount, data.DonationsRemaining(), limit - given});
    if (entry.m_amount > 0) list.push_back(std::move(entry));
  }
  return list;
}

void QorvGuildManager::HandleBatchTokenDonationResponse(const CompletedTokenDonations& a_completedDonations,
                                                        const TokenDonationErrors& a_donationErrors,
                                                        const Update& a_update) {
  constexpr int32_t c_mostTokens = 1000;  // per donation; more can only be an error of the server
  const PlayerData* player = PlayerData::Current();
  if (a_update.playerID != LocalPlayerHandleID() || !player || !player->Info || !player->Town) return;
  const auto find = [&](const std::string& a_id) -> const DonateQueueEntry* {
    const auto same = [&](const DonateQueueEntry& a_entry) { return a_entry.m_requestID.ToString() == a_id; };
    const auto found = std::ranges::find_if(a_update.donations, same);
    return found == a_update.donations.end() ? nullptr : &*found;
  };

  // If the player was loaded again after the request was sent, his data may or may not include the donations.
  const bool isNewer = a_update.player != player;
  if (isNewer && !a_completedDonations.empty()) ClientPort::Get().ReloadWhenIdle();
  for (const auto& [id, donation] : a_completedDonations) {
    if (!donation || !donation->m_request) continue;
    donation->m_tokensDonated = std::min(donation->m_tokensDonated, c_mostTokens);
    if (!isNewer) OnTokenDonateSuccess(*donation, *player->Info, *player->Town);
    const DonateQueueEntry* entry = find(id);
    if (entry && entry->m_successHandler) {
      Guarded(this, "the callback for a donation", [&] { entry->m_successHandler(*donation); });
    }
    for (int32_t i = 0; i < donation->m_tokensDonated; ++i) {
      TellMissions({New<MissionCardDonatedData>()}, ToldTo::Both);
      ServerActionManager::SendAction(New<CardDonateAction>());
    }
  }
  for (const auto& [id, error] : a_donationErrors) {
    // The client checks both limits before it sends a donation. If the server refuses it all the same, the player has
    // donated or used tokens on another device.
    const bool isOutdated = error && (error->ErrorCode == GuildErrorCode::QORV_TokenDonationMoreThanOwned ||
                                      error->ErrorCode == GuildErrorCode::QORV_TokenDonationExceededDailyLimit);
    if (isOutdated) ClientPort::Get().ReloadWhenIdle();
    const DonateQueueEntry* entry = find(id);
    if (!error || !entry || !entry->m_errorHandler) continue;
    Guarded(this, "the callback for a failed donation",
            [&] { entry->m_errorHandler(GetGuildConfig().GetLocalizationTextForError(*error)); });
  }

  // If a new day has begun, the number of donated tokens is reset to 0, which also excludes these donations.
  if (a_completedDonations.empty() || !a_completedDonations.begin()->second) return;
  PlayerTokenGiftingData& gifts = player->Info->SafeGetTokenGiftingData();
  const QorvTime reset = a_completedDonations.begin()->second->m_resetTime;
  if (*gifts.m_nextTokenGiftingResetTime >= reset) return;
  gifts.m_totalTokensGiftedToday = 0;
  gifts.m_nextTokenGiftingResetTime = reset;
}

void QorvGuildManager::OnTokenDonateSuccess(TokenDonationResponse& a_donationData, PlayerInfoData& a_playerInfo,
                                            TownData& a_townData) {
  constexpr int32_t c_experienceOfGifts = 2;
  constexpr const char* c_details = "Donate Card";
  TokenRequestData& request = *a_donationData.m_request;
  const int32_t count = a_donationData.m_tokensDonated;
  const auto taken = PurchaseInfo::Booked(LedgerReason::Consume);
  taken->itemType = QorvCurrencyManager::TokenDonateType();
  taken->templateId = static_cast<uint32_t>(request.TemplateID());
  taken->quantity = count;
  taken->gameDetails = c_details;

  const TokenGiftingManager& gifts = TokenGiftingManager::Get();
  const int32_t weight = gifts.GetWeightedDailyLimit(request.Rarity(), count);
  a_playerInfo.SafeGetTokenGiftingData().m_totalTokensGiftedToday += weight;
  request.ModifyTokenAmount(a_townData, -count, taken.Get(), true);
  const TokenGiftingRewardTemplate* reward = gifts.GetGiftingReward(request.Rarity());
  if (!reward) return;
  a_townData.XP->AddTownXpPoints(count * reward->m_xpAmount, c_experienceOfGifts);
  const auto given = PurchaseInfo::Booked(LedgerReason::Reward);
  given->gameDetails = c_details;
  a_playerInfo.IncrementResource(Enums::RTYPE::GOLD, count * reward->m_goldAmount, given.Get());
}

}  // namespace qorv
