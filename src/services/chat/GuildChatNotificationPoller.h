// Counts unread messages and token requests in the guild chat while GuildChatView is closed. The view polls the channel
// itself, and opening it resets the counts.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/instances/Singleton.h"
#include "services/chat/QorvChat.h"

namespace qorv {

class Routine;

class GuildChatNotificationPoller final : public MonoSingleton<GuildChatNotificationPoller> {
  QORV_TYPE(GuildChatNotificationPoller, MonoSingleton<GuildChatNotificationPoller>)
 public:
  using Messages = QorvChat::Messages;

  bool DestroyGameObjectOnQuit() const override { return false; }

  void StartPolling(bool a_clearUnread);
  void SuspendPolling(bool a_clearUnread);
  bool HasUnviewedTokenRequests() const;    // only requests that the player can fulfil
  bool HasUnreadGuildChatMessages() const;  // also true if the player is in no guild

  void OnGuildChannelPolled(const Messages& a_messages);
  void OnReceivedTokenRequestUpdate();
  void OnGuildChanged();
  void OnRemovedFromGuild() { SuspendPolling(true); }
  void OnChatServiceDisabled() { Owner().SetActive(false); }

  void OnEnabled() override;
  void OnDisabled() override;

  int32_t NumUnviewedTokenRequests = 0;
  int32_t NumUnreadMessages = 0;

 private:
  Routine FollowGuildCR();
  void CountRequest(const Chat::Message& a_message);

  bool m_polling = false;
  bool m_discardPoll = true;
  std::string m_memberChatChannel;
  std::vector<std::string> m_pendingTokenRequestIDs;  // not in the guild's data yet
};

}  // namespace qorv
