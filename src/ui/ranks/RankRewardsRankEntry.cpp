#include "ui/ranks/RankRewardsRankEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(RankRewardsRankEntry) {}

void RankRewardsRankEntry::RefreshView(int32_t /*a_bandID*/, Component* /*a_parent*/, bool /*a_showsUnits*/) {
  NotBuilt("RankRewardsRankEntry::RefreshView");
}

}  // namespace qorv
