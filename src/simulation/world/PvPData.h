// The player's standing in the fights against other players.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class PvPData : public Object {
 public:
  int32_t CurrentBandID = 0;
};

}  // namespace qorv
