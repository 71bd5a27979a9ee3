#include "ui/guild/GuildSafeEventEntry.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(GuildSafeEventEntry) {}

}  // namespace qorv
