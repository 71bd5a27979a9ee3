// The screen of friends and mail.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class FriendsUI final : public Component {
  QORV_TYPE(FriendsUI, Component)
 public:
  static bool HasActions() { return false; }  // a request that waits
  void MailboxTabClicked();
  void PlayRevealAnim(bool a_plays);
};

}  // namespace qorv
