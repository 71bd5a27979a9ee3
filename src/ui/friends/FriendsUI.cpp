#include "ui/friends/FriendsUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FriendsUI) {}

void FriendsUI::MailboxTabClicked() {
  NotBuilt("FriendsUI::MailboxTabClicked");
}
void FriendsUI::PlayRevealAnim(bool /*a_plays*/) {
  NotBuilt("FriendsUI::PlayRevealAnim");
}

}  // namespace qorv
