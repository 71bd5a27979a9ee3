// What QorvChat keeps of one channel: the poll that repeats, who gets the messages, the latest of them, and what is
// known already. It outlives the polling, so that a channel can be shown again at once.
#pragma once

#include <map>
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

  // A message of the player that is on its way to the service, or that nobody has answered for. The first poll that
  // brings it clears it: without one its sender is shown a copy.
  struct Post : Object {
    std::string text;  // as polls give it
    bool isWaiting = true;
    bool isShown = false;
  };

  ChannelEntry();
  ~ChannelEntry() override;

  // Drops from a reply what is known, and takes in the rest.
  void TakeNew(Messages& a_messages);
  void CacheMessage(const Ref<Chat::Message>& a_message);
  // Once: the same event comes with each poll until a message follows it.
  void SendGameEventMessage(const Ref<QorvChat::GameEventMessage>& a_message);
  bool KnowsHash(int32_t a_hash) const { return m_messagesByHash.contains(a_hash); }
  void NoteHash(int32_t a_hash) { m_messagesByHash.insert(a_hash); }
  void Tell(Messages a_messages) const;  // to the receiver
  // A copy of the player's own line, made before the service gives it: it follows what is there, whatever this device's
  // clock says, until a poll tells its time.
  void PlaceOwnCopy(const Ref<Chat::Message>& a_message);

  Ref<Post> AddPost(std::string a_text);
  void EndPost(const Ref<Post>& a_post, bool a_isAnswered);
  bool IsWaitingOnPostedMessage() const;

  Ref<RecurringWebRequest> m_request;       // none after a shutdown
  DateTime m_lastChannelTime;               // what is newer is asked for
  QorvChat::Receiver m_onReceivedMessages;  // none after a shutdown
  Messages m_messageCache;                  // the oldest first
  std::map<int32_t, Event<>> m_customErrorHandlers;

 private:
  bool TakeOwnCopy(const Chat::Message& a_message);
  void CorrectOwnCopy(const Chat::Message& a_message);
  bool IsDuplicate(const Chat::Message& a_message) const;

  std::vector<Ref<Post>> m_posts;
  Messages m_ownCopies;    // whose time is that of this device
  bool m_firstRun = true;  // no reply was taken yet
  // Hashes stay when their messages go: those come again, too.
  std::unordered_set<std::string> m_messagesByExternalID;
  std::unordered_set<int32_t> m_messagesByHash;
};

}  // namespace qorv
