// Removes existing messages of players who have just been blocked. The chat service sends no new ones.
#pragma once

#include "services/chat/QorvChat.h"

namespace qorv {

class CullToRect;

struct BlockedLines {
  // Removes the messages of blocked players from a_messages and, if a_rows is not null, from the displayed rows.
  static void Drop(QorvChat::Messages& a_messages, CullToRect* a_rows = nullptr);
};

}  // namespace qorv
