// Whoever is blocked falls silent at once, also in lines that were there before. The service sends no more of them.
#pragma once

#include "services/chat/QorvChat.h"

namespace qorv {

class CullToRect;

struct BlockedLines {
  // Takes what blocked players have written out of a list, and out of the rows that show it.
  static void Drop(QorvChat::Messages& a_messages, CullToRect* a_rows = nullptr);
};

}  // namespace qorv
