#include "simulation/economy/rules/GuildActionData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildActionData) {}
QORV_DESCRIBE(GuildTransactionFailureData) {}

}  // namespace qorv
