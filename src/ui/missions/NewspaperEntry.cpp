#include "ui/missions/NewspaperEntry.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(NewspaperEntry) {
  QORV_METHODS(OnClicked);
}

NewspaperEntry::NewspaperEntry() = default;
NewspaperEntry::~NewspaperEntry() = default;

}  // namespace qorv
