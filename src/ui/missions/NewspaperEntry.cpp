#include "ui/missions/NewspaperEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(NewspaperEntry) {}
NewspaperEntry::~NewspaperEntry() = default;
NewspaperEntry::NewspaperEntry() = default;

}  // namespace qorv
