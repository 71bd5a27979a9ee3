#include "simulation/economy/rules/GameEventParticipant.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GameEventParticipant) {
  type.Namespace("QorvSim.Common");
}

Ref<ServerShared::EventParticipant> GameEventParticipant::Clone() const {
  const auto copy = New<GameEventParticipant>(Game);
  CloneData(*copy);
  return copy;
}

}  // namespace qorv
