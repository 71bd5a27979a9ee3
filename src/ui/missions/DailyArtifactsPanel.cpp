#include "ui/missions/DailyArtifactsPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DailyArtifactsPanel) {}

void DailyArtifactsPanel::Init() {
  NotBuilt("DailyArtifactsPanel::Init");
}

}  // namespace qorv
