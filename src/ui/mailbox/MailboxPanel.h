// The list of the player's mail.
#pragma once

namespace qorv {

struct MailboxPanel {
  static bool HasActions();  // mail that was not read yet
};

}  // namespace qorv
