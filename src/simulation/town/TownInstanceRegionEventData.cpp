#include "simulation/town/TownInstanceRegionEventData.h"

#include "foundation/types/Describe.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

QORV_DESCRIBE(TownInstanceRegionEventData) {
  type.Namespace("QorvSim.Common");
}

TownInstanceRegionEventData::TownInstanceRegionEventData(Ref<qorv::TownInstance> a_town)
    : TownInstance(std::move(a_town)) {}
TownInstanceRegionEventData::~TownInstanceRegionEventData() = default;

}  // namespace qorv
