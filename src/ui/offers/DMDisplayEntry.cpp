#include "ui/offers/DMDisplayEntry.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DMDisplayEntry) {}

void DMDisplayEntry::Init(const SafeTemplate::LootEntry& /*a_entry*/, TokenSize /*a_size*/, bool /*a_useAlacarteBG*/,
                          bool /*a_showX*/) {
  NotBuilt("DMDisplayEntry::Init");
}

void DMDisplayEntry::SetItemNameActive(bool /*a_active*/) {
  NotBuilt("DMDisplayEntry::SetItemNameActive");
}

void DMDisplayEntry::SetQuantityActive(bool /*a_active*/) {
  NotBuilt("DMDisplayEntry::SetQuantityActive");
}

}  // namespace qorv
