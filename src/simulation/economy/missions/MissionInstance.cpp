#include "simulation/economy/missions/MissionInstance.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IProgressContainer) {}
QORV_DESCRIBE_ENUM(MissionInstance::MissionFlags) {
  using enum MissionInstance::MissionFlags;
  type.In<MissionInstance>();
  type.Members("None, Completed, Collected", {None, Completed, Collected});
}
QORV_DESCRIBE(MissionInstance) {
  type.Namespace("QorvSim.Common");
  type.Implements<IProgressContainer>();
}

}  // namespace qorv
