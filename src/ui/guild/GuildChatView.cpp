#include "ui/guild/GuildChatView.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildChatView) {}

Event<bool> GuildChatView::OnOpened;

GuildChatView* GuildChatView::Instance() {
  return nullptr;
}

bool GuildChatView::CanRequestTokens() {
  return false;
}

void GuildChatView::PlayRevealAnim(bool /*a_plays*/) {}

void GuildChatView::ShowGuildMembersView() {}

}  // namespace qorv
