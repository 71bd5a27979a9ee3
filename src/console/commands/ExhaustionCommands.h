// Commands for citizens who are exhausted by meteors and the like: who they are, and their recovery for TP or for free.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class ExhaustionCommands final : public Object {
  QORV_TYPE(ExhaustionCommands, Object)
 public:
  // These two cost what they cost the player.
  static void ClearUnitExhaustion(int32_t a_citizenID, int32_t a_exhaustionID);
  static void ClearAllExhaustion(int32_t a_exhaustionID);
  static void ListExhaustion();
  static void ResetExhaustionDataAction();
};

}  // namespace qorv
