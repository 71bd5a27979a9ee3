#include "client/world/RegionCompletedUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RegionCompletedUI) {}

void RegionCompletedUI::Init(Ref<RegionData> /*a_data*/) {
  NotBuilt("RegionCompletedUI::Init");
}
void RegionCompletedUI::CloseUI(bool /*a_force*/) {
  NotBuilt("RegionCompletedUI::CloseUI");
}

}  // namespace qorv
