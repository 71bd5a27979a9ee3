#include "client/world/RegionInstance.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RegionInstance) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& RegionInstance::SubSys = LogSubSystem::Create("RegionInstance", LogLevel::All);
RegionInstance::RegionInstance(Ref<RegionData> /*a_data*/) {
  NotBuilt("RegionInstance::RegionInstance");
}
RegionInstance::~RegionInstance() = default;

Routine RegionInstance::InitMapCR() {
  NotBuilt("RegionInstance::InitMapCR");
}
void RegionInstance::UpdateMap() {
  NotBuilt("RegionInstance::UpdateMap");
}
void RegionInstance::HandlePOICompletion(int32_t /*a_starsAwarded*/, int64_t /*a_bestTime*/, int32_t /*a_poiID*/,
                                         bool /*a_victory*/) {
  NotBuilt("RegionInstance::HandlePOICompletion");
}
int64_t RegionInstance::GetPOIHighScore(int32_t /*a_poiID*/) const {
  NotBuilt("RegionInstance::GetPOIHighScore");
}
int64_t RegionInstance::GetPOIBestTime(int32_t /*a_poiID*/) const {
  NotBuilt("RegionInstance::GetPOIBestTime");
}
bool RegionInstance::IsNextPOIOnMainline(int32_t /*a_poiID*/) const {
  NotBuilt("RegionInstance::IsNextPOIOnMainline");
}
void RegionInstance::Destroy() {
  NotBuilt("RegionInstance::Destroy");
}
RegionData* RegionInstance::Data() const {
  NotBuilt("RegionInstance::Data");
}
qorv::RegionMap* RegionInstance::RegionMap() const {
  NotBuilt("RegionInstance::RegionMap");
}
SceneObject* RegionInstance::MapObject() const {
  NotBuilt("RegionInstance::MapObject");
}

}  // namespace qorv
