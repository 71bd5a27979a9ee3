// Commands for exhausted citizens: they can be listed, and can recover for TP or for free.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class ExhaustionCommands final : public Object {
  QORV_TYPE(ExhaustionCommands, Object)
 public:
  // ClearUnitExhaustion and ClearAllExhaustion charge the same price as the game.
  static void ClearUnitExhaustion(int32_t a_citizenID, int32_t a_exhaustionID);
  static void ClearAllExhaustion(int32_t a_exhaustionID);
  static void ListExhaustion();
  static void ResetExhaustionDataAction();
};

}  // namespace qorv
