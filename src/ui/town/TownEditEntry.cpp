#include "ui/town/TownEditEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TownEditEntry) {}

void TownEditEntry::OnItemBeginDrag(PointerData& /*a_data*/) {
  NotBuilt("TownEditEntry::OnItemBeginDrag");
}
void TownEditEntry::OnItemDrag(PointerData& /*a_data*/) {
  NotBuilt("TownEditEntry::OnItemDrag");
}
void TownEditEntry::OnItemEndDrag(PointerData& /*a_data*/) {
  NotBuilt("TownEditEntry::OnItemEndDrag");
}

}  // namespace qorv
