// The hub of the player's guild: chat, tokens that members ask for, members, safe.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class GuildChatView final : public Component {
  QORV_TYPE(GuildChatView, Component)
 public:
  static Event<bool> OnOpened;  // false: closed

  static GuildChatView* Instance();  // the open one; may be none
  static bool CanRequestTokens();
  void PlayRevealAnim(bool a_plays);
  void ShowGuildMembersView();
};

}  // namespace qorv
