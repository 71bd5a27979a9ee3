#include "services/chat/GuildChatNotificationPoller.h"

#include <algorithm>

#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/flow/GuildGifts.h"
#include "ui/guild/GuildChatView.h"

namespace qorv {

QORV_DESCRIBE(GuildChatNotificationPoller) {}

using Self = GuildChatNotificationPoller;

void Self::OnEnabled() {
  GuildGifts::del_ReceivedTokenRequestUpdate.Add(this, &Self::OnReceivedTokenRequestUpdate);
  StartPolling(false);
  QorvGuildManager::RemovedFromGuildEvent.Add(this, &Self::OnRemovedFromGuild);
  QorvGuildManager::LeaveGuildEvent.Add(this, &Self::OnRemovedFromGuild);
}
void Self::OnDisabled() {
  GuildGifts::del_ReceivedTokenRequestUpdate.Remove(this, &Self::OnReceivedTokenRequestUpdate);
  SuspendPolling(false);
  QorvGuildManager::RemovedFromGuildEvent.Remove(this, &Self::OnRemovedFromGuild);
  QorvGuildManager::LeaveGuildEvent.Remove(this, &Self::OnRemovedFromGuild);
}

// --- Polling ---

void Self::StartPolling(bool a_clearUnread) {
  if (!Owner().Shown()) return;
  if (a_clearUnread) NumUnreadMessages = NumUnviewedTokenRequests = 0;
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (m_polling || GuildChatView::Instance() || !guilds || !QorvChat::Initialized()) return;
  m_memberChatChannel = guilds->GuildMemberChatChannel();
  if (m_memberChatChannel.empty()) return;
  m_polling = true;
  m_discardPoll = true;
  const std::string channel = m_memberChatChannel;
  const auto onMessages = [self = Ref(this)](const Messages& a_messages) {
    if (self) self->OnGuildChannelPolled(a_messages);
  };
  QorvChat::PollChannel(channel, 0, onMessages);
  QorvChat::RegisterCustomErrorHandlerForChannel(channel, QorvChat::c_notMember, &GuildGifts::OnNotMemberOfGuildChat);
  QorvGuildManager::OnGuildInfoUpdated.Add(this, &Self::OnGuildChanged);
}

void Self::SuspendPolling(bool a_clearUnread) {
  if (a_clearUnread) NumUnreadMessages = NumUnviewedTokenRequests = 0;
  if (!std::exchange(m_polling, false)) return;
  const std::string channel = std::exchange(m_memberChatChannel, {});
  QorvChat::UnregisterCustomErrorHandlerForChannel(channel, QorvChat::c_notMember, &GuildGifts::OnNotMemberOfGuildChat);
  QorvChat::StopPollingChannel(channel, true);
  QorvGuildManager::OnGuildInfoUpdated.Remove(this, &Self::OnGuildChanged);
}

// LocalGuild() still returns the previous guild during this event, so FollowGuildCR waits one frame.
void Self::OnGuildChanged() {
  Start(FollowGuildCR());
}
Routine Self::FollowGuildCR() {
  co_await NextFrame();
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || guilds->GuildMemberChatChannel() == m_memberChatChannel) co_return;
  SuspendPolling(true);
  StartPolling(true);
}

// --- Unread messages and token requests ---

bool Self::HasUnreadGuildChatMessages() const {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  return !guilds || !guilds->LocalPlayerIsGuildMember() || NumUnreadMessages > 0;
}
bool Self::HasUnviewedTokenRequests() const {
  return NumUnviewedTokenRequests > 0 && GuildChatView::CanDonateTokens();
}

// Ignores the first call after each start, because it gets older messages.
void Self::OnGuildChannelPolled(const Messages& a_messages) {
  if (std::exchange(m_discardPoll, false)) return;
  const PlayerData* player = PlayerData::Current();
  const bool hasAccess = player && player->Info && player->Info->LastAccessTime;
  const DateTime lastAccess = hasAccess ? player->Info->LastAccessTime->AsDateTime() : DateTime();
  const std::string id = QorvUserManager::LocalPlayerHandleID();
  for (const Ref<Chat::Message>& message : a_messages) {
    if (message->IsTell()) continue;
    if (message->FromSystem) {
      CountRequest(*message);
    } else if (message->AuthorID != id && message->CreateTime > lastAccess) {
      ++NumUnreadMessages;
    }
  }
}

static TokenRequest* FindRequest(const std::string& a_id) {
  const QorvGuildInfo* guild = QorvGuildManager::Instance()->LocalGuildInfo();
  if (!guild) return nullptr;
  const std::vector<Ref<TokenRequest>>& requests = guild->ActiveTokenRequests();
  const auto found = std::ranges::find_if(
      requests, [&](const Ref<TokenRequest>& a_request) { return a_request->m_id.ToString() == a_id; });
  return found == requests.end() ? nullptr : found->Get();
}

void Self::CountRequest(const Chat::Message& a_message) {
  if (!QorvGuildManager::IsTokenRequestMessage(a_message)) return;
  const std::string id = QorvGuildManager::GetTokenRequestIDFromMessage(a_message);
  const TimeSpan duration = QorvGuildManager::Instance()->GetGuildConfig().TokenRequestDuration();
  if (const TokenRequest* request = FindRequest(id)) {
    if (GuildChatView::ShouldNotifyPlayerAboutRequest(*request)) ++NumUnviewedTokenRequests;
  } else if (TimeUtility::Server() - a_message.CreateTime < duration) {
    m_pendingTokenRequestIDs.push_back(id);
  }
}

void Self::OnReceivedTokenRequestUpdate() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds || !guilds->LocalGuild()) return;
  // QorvChat has ended the polling: another account has signed in, or the chat was disabled for a while.
  if (m_polling && !QorvChat::IsPolled(m_memberChatChannel)) SuspendPolling(true);
  StartPolling(false);  // the guild or the chat may not have been available before
  std::erase_if(m_pendingTokenRequestIDs, [this](const std::string& a_id) {
    const TokenRequest* request = FindRequest(a_id);
    if (request && GuildChatView::ShouldNotifyPlayerAboutRequest(*request)) ++NumUnviewedTokenRequests;
    return request != nullptr;
  });
}

}  // namespace qorv
