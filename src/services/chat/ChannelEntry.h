// The state of one chat channel in QorvChat: the recurring poll, the callback for new messages, a cache of the latest
// messages, and what is needed to recognize duplicates. It is kept after polling stops, so that the channel can be
// shown again immediately.
#pragma once

#include <map>
#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "services/chat/QorvChat.h"

namespace qorv {

class RecurringWebRequest;

class ChannelEntry final : public Object {
  QORV_TYPE(ChannelEntry, Object)
 public:
  using Messages = QorvChat::Messages;

  // A message of the player that waits for a response or got none. If no poll returns the message before the response
  // arrives, the player is shown a local copy.
  struct Post : Object {
    std::string text;  // as returned by polls
    bool isWaiting = true;
    bool isShown = false;
  };

  ChannelEntry();
  ~ChannelEntry() override;

  // Removes known messages from a response and caches the remaining ones.
  void CacheNewMessages(Messages& a_messages);
  void CacheMessage(const Ref<Chat::Message>& a_message);
  // Does nothing if the event is known: polls return it again until a newer chat message has arrived.
  void SendGameEventMessage(const Ref<QorvChat::GameEventMessage>& a_message);
  bool IsLoaded() const { return !m_firstRun; }
  bool HasHash(int32_t a_hash) const { return m_messagesByHash.contains(a_hash); }
  void AddHash(int32_t a_hash) { m_messagesByHash.insert(a_hash); }
  void NotifyReceiver(Messages a_messages) const;  // calls m_onReceivedMessages
  // Sets the time of a local copy of the player's own message: after the latest message of the channel, whatever the
  // device's clock says. The first poll that returns the message corrects the time.
  void PlaceOwnCopy(const Ref<Chat::Message>& a_message);

  Ref<Post> AddPost(std::string a_text);
  void EndPost(const Ref<Post>& a_post, bool a_isAnswered);
  bool IsWaitingOnPostedMessage() const;

  Ref<RecurringWebRequest> m_request;       // null after polling was shut down
  DateTime m_lastChannelTime;               // polls request only newer messages
  QorvChat::Receiver m_onReceivedMessages;  // null after polling was shut down
  Messages m_messageCache;                  // oldest first
  std::map<int32_t, Event<>> m_customErrorHandlers;
  std::set<int32_t> m_reportedErrors;         // since the last successful poll; they are not reported again
  std::set<std::string> m_sentTokenRequests;  // texts of the messages that QorvChat::SendTokenRequestMessage has sent

 private:
  bool HandleOwnMessage(const Chat::Message& a_message);
  void CorrectOwnCopy(const Chat::Message& a_message);
  bool IsDuplicate(const Chat::Message& a_message) const;

  std::vector<Ref<Post>> m_posts;
  Messages m_ownCopies;    // their times have not been corrected by a poll yet
  bool m_firstRun = true;  // until the first response
  // The ids of cached messages. Hashes are kept even if a message has left the cache, because polls can return it
  // again.
  std::unordered_set<std::string> m_messagesByExternalID;
  std::unordered_set<int32_t> m_messagesByHash;
};

}  // namespace qorv
