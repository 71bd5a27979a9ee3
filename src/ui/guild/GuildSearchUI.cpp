#include "ui/guild/GuildSearchUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildSearchUI) {}

void GuildSearchUI::PlayRevealAnim(bool /*a_plays*/) {
  NotBuilt("GuildSearchUI::PlayRevealAnim");
}

}  // namespace qorv
