#include "ui/ranks/RankIncreasedUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RankIncreasedUI) {}

void RankIncreasedUI::OpenRankIncrease() {
  NotBuilt("RankIncreasedUI::OpenRankIncrease");
}

}  // namespace qorv
