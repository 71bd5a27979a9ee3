#include "ui/flow/GuildGifts.h"

#include <algorithm>
#include <utility>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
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

// The next account may have got gifts before the last one of this account came.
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

// The last one may have ended before its gifts were heard of.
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

// Since the player was last here, and since the last banner.
bool GuildGifts::IsNew(const TokenDonation& a_donation) const {
  const DateTime time = a_donation.m_donationTime.AsDateTime();
  return time > LastAccess() && time > m_lastDonationTimeSeen;
}

void GuildGifts::CheckForMyTokenRequest() {
  CheckTokenDonationStatus();
  del_ReceivedTokenRequestUpdate.Raise();
}

// Whoever looks first takes them: the guild may be known for a while before the rest of its news is there.
void GuildGifts::CheckTokenDonationStatus() {
  const PlayerInstance* player = Current::Player();
  if (!player || !player->Data || !player->Data->Town) return;
  // A gift may reach the server while its answer is on the way: the next one brings it.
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

// Those that came since the last banner, and since the player was last here.
Routine GuildGifts::DisplayNewDonations(Ref<TokenRequest> a_request, DateTime a_since) {
  co_await While([] { return TutorialManager::ActiveTutorial() != nullptr; });
  ProgressNotificationManager::Instance()->QueueDonationNotification(a_request, std::max(a_since, LastAccess()), false);
}

// He may have changed to another guild meanwhile.
void GuildGifts::OnNotMemberOfGuildChat() {
  if (!Screens::Gifts() || !GuildManager::Instance()) return;
  const std::string refused = GuildManager::Instance()->GuildMemberChatChannel();
  Screens::Gifts()->UpdateGuildInfo([refused](QorvGuildInfo* a_guild) {
    if (!a_guild || a_guild->MemberChatChannel != refused || !ChatHUDView::HasInstance()) return;
    QorvPlatformMessageBox::QorvOK(ChatHUDView::Instance()->ChatError_NotChannelMember);
  });
}

}  // namespace qorv
