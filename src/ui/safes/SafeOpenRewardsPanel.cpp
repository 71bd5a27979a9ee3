#include "ui/safes/SafeOpenRewardsPanel.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SafeOpenRewardsPanel) {}

}  // namespace qorv
