#include "ui/events/EventMarketItemEntry.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EventMarketItemEntry) {}

}  // namespace qorv
