// Part of GuildChatView: the chat. Messages of token requests are held back until the guild data contains the request.
#include <algorithm>

#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/TextInput.h"
#include "foundation/collections/StableSort.h"
#include "net/TimeUtility.h"
#include "services/chat/GuildChatNotificationPoller.h"
#include "services/guild/QorvGuildManager.h"
#include "services/login/LoginInterfaces.h"
#include "ui/base/UIUtils.h"
#include "ui/chat/BlockedLines.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/flow/GuildGifts.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildChatView.h"

namespace qorv {

static constexpr int32_t c_minutesOfHistory = 100;

// --- Channel ---

void GuildChatView::FollowChannel() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const std::string channel = guilds ? guilds->GuildMemberChatChannel() : "";
  if (channel == m_memberChatChannel) return;
  if (!m_memberChatChannel.empty()) ForgetMessages();
  LeaveChannel();
  m_memberChatChannel = channel;
}

// Removes all messages of the previous guild.
void GuildChatView::ForgetMessages() {
  m_pendingTokenRequests.clear();
  m_seenSystemMessages.clear();
  m_localFakeRequestMessage = nullptr;
  m_chatMessages.clear();
  std::vector<const Chat::Message*> gone;
  for (const auto& [message, node] : m_entries) {
    if (!node->IsBulletin()) gone.push_back(message);
  }
  for (const Chat::Message* message : gone) RemoveNode(message);
}

void GuildChatView::LeaveChannel() {
  const std::string channel = std::exchange(m_memberChatChannel, {});
  if (!std::exchange(m_polling, false) || channel.empty()) return;
  QorvChat::UnregisterCustomErrorHandlerForChannel(channel, QorvChat::c_notMember, &GuildGifts::OnNotMemberOfGuildChat);
  QorvChat::StopPollingChannel(channel, true);
}

void GuildChatView::InitChatMessages() {
  UIUtils::SetInteractive(m_composeMessageInputField, QorvChat::Initialized());
  if (!QorvChat::Initialized() || m_polling) return;
  m_numNewChatMessages = 0;
  UIUtils::SetActive(m_loadingChatMessagesPrompt, true);
  UIUtils::SetActive(m_noChatMessagesFoundPrompt, false);
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(0);
  UIUtils::SetInteractive(m_ComposeMessageButton, false);
  m_chatMessages.clear();
  PollChatMessages();
}

void GuildChatView::PollChatMessages() {
  if (m_memberChatChannel.empty()) return;
  if (GuildChatNotificationPoller::HasInstance()) GuildChatNotificationPoller::Instance()->SuspendPolling(true);
  m_polling = true;
  const std::string channel = m_memberChatChannel;
  const auto onMessages = [self = Ref(this)](const Messages& a_messages) {
    if (self) self->OnGuildChannelPolled(a_messages);
  };
  QorvChat::PollChannel(channel, c_minutesOfHistory, onMessages);
  QorvChat::RegisterCustomErrorHandlerForChannel(channel, QorvChat::c_notMember, &GuildGifts::OnNotMemberOfGuildChat);
}

// --- Messages ---

// Copies a_batch, which may be the channel's own list.
void GuildChatView::OnGuildChannelPolled(const Messages& a_batch) {
  Messages batch;
  for (const Ref<Chat::Message>& message : a_batch) {
    const bool isSeen = message->FromSystem && m_seenSystemMessages.contains(QorvChat::GetMessageHash(*message));
    if (!isSeen) batch.push_back(message);
  }
  BlockedLines::Drop(batch);  // the channel still contains messages of blocked players
  if (m_collectTokenRequests && batch.empty()) {
    EvaluateTokenRequestsAreActiveForJumpIndicator();
  } else if (m_collectTokenRequests && !m_activeTokenCheckCR.Running()) {
    m_activeTokenCheckCR = Start(DelayedTokenEvaluation());
  }
  if (batch.empty() && !a_batch.empty()) SortRows();  // the server may have set the time of displayed messages
  if (!batch.empty()) {
    StableSort(batch, [](const Ref<Chat::Message>& a_left, const Ref<Chat::Message>& a_right) {
      return a_left->CreateTime < a_right->CreateTime ? -1 : a_left->CreateTime > a_right->CreateTime ? 1 : 0;
    });
    UpdateNewMessages(batch);
    // Adds token requests that were skipped because their author was not in the list of members yet.
    for (const Ref<Chat::Message>& message : m_chatMessages) AddChatMessage(message, false, false);
    SortRows();
    OnMessagesAdded(static_cast<int32_t>(batch.size()));
  }
  UpdatePrompts();
}

void GuildChatView::UpdateNewMessages(const Messages& a_batch) {
  bool hasRequest = false;
  for (const Ref<Chat::Message>& message : a_batch) {
    if (message->FromSystem) {
      m_seenSystemMessages.insert(QorvChat::GetMessageHash(*message));
      if (QorvGuildManager::IsTokenRequestMessage(*message) && !std::exchange(hasRequest, true)) {
        OnRetrievedGuildForTokenRequests(QorvGuildManager::Instance()->LocalGuildInfo(), a_batch);
      }
    }
    m_chatMessages.push_back(message);
  }
}

GuildChatView::Node GuildChatView::FindNode(const Chat::Message* a_message) const {
  const auto found = m_entries.find(a_message);
  return found == m_entries.end() ? nullptr : found->second;
}

GuildChatView::Node GuildChatView::AddChatMessage(const Ref<Chat::Message>& a_msg, bool a_isBulletin,
                                                  bool a_fakeRequest) {
  if (!a_msg || a_msg->IsTell()) return nullptr;
  if (Node known = FindNode(a_msg.Get())) return known;
  if (!a_fakeRequest) {
    const TokenRequestState state = ChatMessageEntry::GetTokenRequestState(*a_msg);
    if (state == TokenRequestState::Expired) return nullptr;
    if (state == TokenRequestState::Pending) {
      const std::string id = QorvGuildManager::GetTokenRequestIDFromMessage(*a_msg);
      if (!id.empty()) m_pendingTokenRequests.emplace(id, a_msg);
      return nullptr;
    }
  }
  const auto node = New<ChatCullNodeData>(m_chatEntryPool, a_msg, a_isBulletin, a_fakeRequest);
  m_entries.emplace(a_msg.Get(), node);
  AddRow(node);
  const bool isRequest = a_msg->FromSystem && QorvGuildManager::IsTokenRequestMessage(*a_msg);
  if (m_collectTokenRequests && isRequest) m_tokenCullNodeData.push_back(node);
  return node;
}

void GuildChatView::RemoveNode(const Chat::Message* a_message) {
  const Node node = FindNode(a_message);
  if (!node) return;
  m_entries.erase(a_message);
  if (m_entryList) m_entryList->RemoveCullNode(node.Get());
  if (std::erase(m_tokenCullNodeData, node) > 0 && !m_collectTokenRequests) ShowJumpToRequest();
}
void GuildChatView::OnDeleteChatMessage(ChatMessageEntry& a_line) {
  RemoveNode(a_line.ChatMessage());
}

// --- Bulletin of the guild ---

void GuildChatView::UpdateBulletinMessage() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const QorvGuildInfo* guild = guilds ? guilds->LocalGuildInfo() : nullptr;
  std::string text = guild ? guild->MotD : "";
  if (text.starts_with('$')) text.insert(text.begin(), ' ');  // a leading '$' marks system messages
  if (m_bulletinMessage && (m_bulletinMessage->Text == text || !guild)) return;
  if (m_bulletinMessage && !text.empty()) {
    m_bulletinMessage->Text = text;
    const Node node = FindNode(m_bulletinMessage.Get());
    if (node && node->Entry) node->Entry->UpdateView(m_bulletinMessage, true, false);
    return;
  }
  if (m_bulletinMessage) RemoveNode(m_bulletinMessage.Get());
  m_bulletinMessage = nullptr;
  if (Preloading || text.empty()) return;
  m_bulletinMessage = New<Chat::Message>();
  m_bulletinMessage->Text = text;
  m_bulletinMessage->ChannelName = guilds->GuildMemberChatChannel();
  m_bulletinMessage->FromSystem = true;
  m_bulletinMessage->CreateTime = TimeUtility::Server();
  AddChatMessage(m_bulletinMessage, true, false);
}

// --- Placeholders for an empty chat ---

void GuildChatView::ShowEmptyPrompt() {
  UIUtils::SetActive(m_noChatMessagesFoundPrompt, m_entries.empty());
}
void GuildChatView::UpdatePrompts() {
  UIUtils::SetActive(m_loadingChatMessagesPrompt, false);
  ShowEmptyPrompt();
  if (m_chatMessagesCanvasGroup) m_chatMessagesCanvasGroup->SetOpacity(1);
  UpdateSendInteractble();
}

// --- Profile of an author ---

void GuildChatView::OnShowDetails(QorvGuildMemberInfo& a_member) {
  PlayerProfileDetailsUI* profile = OpenPlayerDetails();
  if (!profile) return;
  const bool isPlayer = a_member.PlayerID == GuildManager::LocalPlayerHandleID();
  profile->UpdateView(&a_member, isPlayer, -1, Guild(), QorvGuildManager::Instance()->LocalGuildRole());
}

// --- ChatCullNodeData ---

GuildChatView::ChatCullNodeData::ChatCullNodeData(Ref<CullGameObjectPool> a_pool, Ref<Chat::Message> a_message,
                                                  bool a_isBulletin, bool a_isFakeRequest)
    : MessageRow(std::move(a_pool), std::move(a_message)),
      m_isBulletin(a_isBulletin),
      m_isFakeRequest(a_isFakeRequest) {}
GuildChatView::ChatCullNodeData::~ChatCullNodeData() = default;

void GuildChatView::ChatCullNodeData::SetTokenRequest(Ref<qorv::TokenRequest> a_request,
                                                      Ref<QorvGuildMemberInfo> a_member) {
  m_tokenRequest = std::move(a_request);
  m_member = std::move(a_member);
  ShowTokenRequest();
}
void GuildChatView::ChatCullNodeData::ShowTokenRequest() {
  if (!Entry || !m_tokenRequest) return;
  m_isFakeRequest ? Entry->ShowDonateDefaultView() : Entry->UpdateTokenRequestView(m_tokenRequest, m_member);
}

void GuildChatView::ChatCullNodeData::GetPoolInstance() {
  MessageRow::GetPoolInstance();
  GuildChatView* hub = Instance();
  if (!Entry || !hub) return;
  Entry->del_ShowDetails.Add(hub, &GuildChatView::OnShowDetails);
  Entry->del_ShowUserDetails.Add(hub, &GuildChatView::OnShowUserDetails);
  Entry->del_OnDonateClicked.Add(hub, &GuildChatView::OnDonationSubmitted);
  const Ref<ChatCullNodeData> self = this;  // UpdateView may remove this row if its request has expired
  Entry->UpdateView(m_message, m_isBulletin, m_isFakeRequest);
  if (Entry && !Entry->TokenRequest()) ShowTokenRequest();
}

}  // namespace qorv
