// Counts what waits in the chat of the player's guild: messages, and tokens that members ask for.
#pragma once

#include <cstdint>

#include "platform/instances/Singleton.h"

namespace qorv {

class GuildChatNotificationPoller final : public MonoSingleton<GuildChatNotificationPoller> {
  QORV_TYPE(GuildChatNotificationPoller, MonoSingleton<GuildChatNotificationPoller>)
 public:
  bool DestroyGameObjectOnQuit() const override { return false; }

  bool HasUnviewedTokenRequests() const { return NumUnviewedTokenRequests > 0; }  // that the player could fulfil
  bool HasUnreadGuildChatMessages() const { return NumUnreadMessages > 0; }

  int32_t NumUnviewedTokenRequests = 0;
  int32_t NumUnreadMessages = 0;
};

}  // namespace qorv
