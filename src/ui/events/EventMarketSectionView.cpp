#include "ui/events/EventMarketSectionView.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventMarketSectionView) {}

}  // namespace qorv
