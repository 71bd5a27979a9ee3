// A recorded battle: where it started and every input, so that it can be played back to the same end.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class BattleRecording : public Object {
  QORV_TYPE(BattleRecording, Object)
};

}  // namespace qorv
