#include "ui/flow/GuildGifts.h"

#include <algorithm>
#include <utility>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "services/chat/QorvChat.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/game/Current.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/chat/ChatHUDView.h"
#include "ui/events/ProgressNotificationManager.h"

namespace qorv {

Event<> GuildGifts::del_ReceivedTokenRequestUpdate;

void GuildGifts::UpdateGuildInfo(GuildHandler a_callback) {
  if (a_callback) m_awaitingUpdatedGuildInfo.push_back(std::move(a_callback));
  if (QorvGuildManager* guilds = QorvGuildManager::Instance()) guilds->ForceGuildInfoUpdate();
}

// Also resets the time of the last donation, because the next account may have received its donations earlier.
void GuildGifts::ForgetGuild() {
  m_awaitingUpdatedGuildInfo.clear();
  m_lastDonationTimeSeen = {};
}

static Ref<QorvGuildInfo> LocalGuild() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  return guilds ? guilds->LocalGuildInfo() : nullptr;
}

void GuildGifts::OnGuildInfoRetrieved() {
  const Ref<QorvGuildInfo> guild = LocalGuild();
  const std::vector<GuildHandler> waiting = std::exchange(m_awaitingUpdatedGuildInfo, {});
  for (const GuildHandler& callback : waiting) callback(guild.Get());
  CheckForMyTokenRequest();
}

// Returns all token requests of the player: an earlier one may have ended before its donations were processed.
static std::vector<Ref<TokenRequest>> MyTokenRequests() {
  const Ref<QorvGuildInfo> guild = LocalGuild();
  if (!guild) return {};
  std::vector<Ref<TokenRequest>> own = guild->ActiveTokenRequests();
  std::erase_if(own, [id = QorvUserManager::LocalPlayerHandleID()](const Ref<TokenRequest>& a_request) {
    return !a_request->m_data || a_request->m_data->PlayerID() != id;
  });
  return own;
}

static DateTime LastAccess() {
  const PlayerInstance* player = Current::Player();
  const PlayerInfoData* info = player && player->Data ? player->Data->Info.Get() : nullptr;
  return info && info->LastAccessTime ? info->LastAccessTime->AsDateTime() : DateTime();
}

// True for donations made since the player's last visit and since the last banner.
bool GuildGifts::IsNew(const TokenDonation& a_donation) const {
  const DateTime time = a_donation.m_donationTime.AsDateTime();
  return time > LastAccess() && time > m_lastDonationTimeSeen;
}

void GuildGifts::CheckForMyTokenRequest() {
  CheckTokenDonationStatus();
  // The message is missing if the client received no response to the request.
  for (const Ref<TokenRequest>& request : MyTokenRequests()) {
    if (!request->IsCompleted()) QorvChat::RestoreTokenRequestMessage(request->m_id.ToString());
  }
  del_ReceivedTokenRequestUpdate.Raise();
}

// Adds each new donation once. This may be called before OnGuildInfoRetrieved, because the guild's data can be
// available earlier.
void GuildGifts::CheckTokenDonationStatus() {
  const PlayerInstance* player = Current::Player();
  if (!player || !player->Data || !player->Data->Town) return;
  // Stores the time of the newest donation instead of the current time: the server may receive another donation while
  // its response is on the way.
  const DateTime since = m_lastDonationTimeSeen;
  DateTime newest = since;
  for (const Ref<TokenRequest>& request : MyTokenRequests()) {
    bool isNew = false;
    for (const Ref<TokenDonation>& donation : request->m_data->DonationRecord()) {
      if (!donation || !IsNew(*donation)) continue;
      request->m_data->ModifyTokenAmount(*player->Data->Town, donation->m_amount, nullptr, false);
      newest = std::max(newest, donation->m_donationTime.AsDateTime());
      isNew = true;
    }
    if (isNew) m_flow.Start(DisplayNewDonations(request, since));
  }
  m_lastDonationTimeSeen = newest;
}

// Waits until no tutorial is active, then shows a banner for the donations since the last banner and the last visit.
Routine GuildGifts::DisplayNewDonations(Ref<TokenRequest> a_request, DateTime a_since) {
  co_await While([] { return TutorialManager::ActiveTutorial() != nullptr; });
  ProgressNotificationManager::Get().QueueDonationNotification(a_request, std::max(a_since, LastAccess()), false);
}

// The player may have changed guilds in the meantime, so the error is shown only if the channel is still the guild's.
void GuildGifts::OnNotMemberOfGuildChat() {
  if (!Screens::Gifts() || !GuildManager::Instance()) return;
  const std::string refused = GuildManager::Instance()->GuildMemberChatChannel();
  Screens::Gifts()->UpdateGuildInfo([refused](QorvGuildInfo* a_guild) {
    if (!a_guild || a_guild->MemberChatChannel != refused || !ChatHUDView::HasInstance()) return;
    QorvPlatformMessageBox::QorvOK(ChatHUDView::Instance()->ChatError_NotChannelMember);
  });
}

}  // namespace qorv
