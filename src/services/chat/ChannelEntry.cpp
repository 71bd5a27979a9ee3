#include "services/chat/ChannelEntry.h"

#include <algorithm>

#include "client/start/QorvSimClient.h"
#include "foundation/types/Describe.h"
#include "net/RecurringWebRequest.h"
#include "services/friends/PlayerHandle.h"
#include "services/friends/QorvUserManager.h"

namespace qorv {

QORV_DESCRIBE(ChannelEntry) {}

static size_t CacheSize() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return static_cast<size_t>(std::max(client ? client->ChatChannelCacheSize() : 150, 1));
}

ChannelEntry::ChannelEntry() {
  m_messageCache.reserve(CacheSize());
}
ChannelEntry::~ChannelEntry() = default;

void ChannelEntry::NotifyReceiver(Messages a_messages) const {
  const QorvChat::Receiver receiver = m_onReceivedMessages;  // copied: the callback may replace it
  if (receiver) receiver(a_messages);
}

void ChannelEntry::PlaceOwnCopy(const Ref<Chat::Message>& a_message) {
  a_message->CreateTime = std::max(a_message->CreateTime, m_lastChannelTime + TimeSpan::FromMilliseconds(1));
  m_ownCopies.push_back(a_message);
}
void ChannelEntry::CorrectOwnCopy(const Chat::Message& a_message) {
  const auto copy = std::ranges::find_if(m_ownCopies, [&](const Ref<Chat::Message>& a_copy) {
    // System messages have no author.
    const bool isByHim = a_message.FromSystem || a_copy->AuthorID == a_message.AuthorID;
    return isByHim && a_copy->FromSystem == a_message.FromSystem && a_copy->Text == a_message.Text;
  });
  if (copy == m_ownCopies.end()) return;
  // The local estimate of the server time is late by the duration of a response. The time is only moved forward, so
  // that the copy stays after older messages.
  (*copy)->CreateTime = std::max((*copy)->CreateTime, a_message.CreateTime);
  m_ownCopies.erase(copy);
}

// --- Polled messages ---

// Returns true if the player has already been shown a local copy of this message of his own. Polls return such messages
// repeatedly. They are shown only if they come with the channel's first response, or before the local copy exists.
bool ChannelEntry::HandleOwnMessage(const Chat::Message& a_message) {
  const std::string own = QorvUserManager::LocalPlayerHandleID();
  const bool isToken = a_message.FromSystem;
  if (!isToken && (own.empty() || a_message.AuthorID != own)) return false;
  const auto post = std::ranges::find_if(
      m_posts, [&](const Ref<Post>& a_post) { return !a_post->isShown && a_post->text == a_message.Text; });
  if (post != m_posts.end()) {
    (*post)->isShown = true;
    if (!(*post)->isWaiting) m_posts.erase(post);
    return false;
  }
  return !isToken && !m_firstRun;
}

bool ChannelEntry::IsDuplicate(const Chat::Message& a_message) const {
  if (!a_message.ExternalID.empty() && m_messagesByExternalID.contains(a_message.ExternalID)) return true;
  return !a_message.Text.empty() && HasHash(QorvChat::GetMessageHash(a_message));
}

void ChannelEntry::CacheNewMessages(Messages& a_messages) {
  for (const Ref<Chat::Message>& message : a_messages) CorrectOwnCopy(*message);
  std::erase_if(a_messages, [this](const Ref<Chat::Message>& a_message) { return HandleOwnMessage(*a_message); });
  m_firstRun = false;
  std::erase_if(a_messages, [this](const Ref<Chat::Message>& a_message) {
    if (IsDuplicate(*a_message)) return true;
    CacheMessage(a_message);
    return false;
  });
  const auto newest = std::ranges::max_element(
      a_messages, {}, [](const Ref<Chat::Message>& a_message) { return a_message->CreateTime; });
  if (newest != a_messages.end()) m_lastChannelTime = (*newest)->CreateTime;
}

void ChannelEntry::CacheMessage(const Ref<Chat::Message>& a_message) {
  if (a_message->ExternalID.empty() && a_message->Text.empty()) return;
  while (m_messageCache.size() >= CacheSize()) {
    m_messagesByExternalID.erase(m_messageCache.front()->ExternalID);
    m_messageCache.erase(m_messageCache.begin());
  }
  m_messageCache.push_back(a_message);
  if (!a_message->ExternalID.empty()) m_messagesByExternalID.insert(a_message->ExternalID);
  if (!a_message->Text.empty()) AddHash(QorvChat::GetMessageHash(*a_message));
}

void ChannelEntry::SendGameEventMessage(const Ref<QorvChat::GameEventMessage>& a_message) {
  if (HasHash(QorvChat::GetMessageHash(*a_message))) return;
  CacheMessage(a_message);
  NotifyReceiver({a_message});
}

// --- Sent messages ---

Ref<ChannelEntry::Post> ChannelEntry::AddPost(std::string a_text) {
  // Discards an earlier message with the same text that got no response.
  std::erase_if(m_posts, [&](const Ref<Post>& a_post) { return !a_post->isWaiting && a_post->text == a_text; });
  const Ref<Post> post = m_posts.emplace_back(New<Post>());
  post->text = std::move(a_text);
  return post;
}

// Without a response, the message may still have reached the service. The post is then kept until a poll returns the
// message.
void ChannelEntry::EndPost(const Ref<Post>& a_post, bool a_isAnswered) {
  a_post->isWaiting = false;
  if (a_isAnswered || a_post->isShown) std::erase(m_posts, a_post);
}

bool ChannelEntry::IsWaitingOnPostedMessage() const {
  return std::ranges::any_of(m_posts, &Post::isWaiting, [](const Ref<Post>& a_post) -> const Post& { return *a_post; });
}

}  // namespace qorv
