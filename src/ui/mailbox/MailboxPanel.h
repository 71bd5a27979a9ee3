// The inbox: the list of the player's mail, which is collected, deleted and answered here.
#pragma once

#include <string>

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class MailboxPanel final : public QorvBaseUI {
  QORV_TYPE(MailboxPanel, QorvBaseUI)
 public:
  static MailboxPanel* Instance();  // none while it is not open
  static bool HasActions();         // mail that was not read yet

  // Press "open" on what came from that player: requests to be his friend; all.
  void OpenFriendRequest(const std::string& a_playerHandleID);
  void OpenGuildRequest(const std::string& a_playerHandleID);
};

}  // namespace qorv
