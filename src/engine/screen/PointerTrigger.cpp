#include "engine/screen/PointerTrigger.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PointerEntry) {
  type.Namespace("Engine");
  QORV_FIELDS(kind, onEvent);
}

QORV_DESCRIBE(PointerTrigger) {
  type.Namespace("Engine");
  QORV_FIELDS(entries);
}

bool PointerTrigger::Handles(PointerEvent a_kind) const {
  return std::ranges::any_of(entries, [&](const Ref<PointerEntry>& a_entry) { return a_entry->kind == a_kind; });
}

void PointerTrigger::Raise(PointerEvent a_kind, PointerData& a_data) {
  const std::vector<Ref<PointerEntry>> now = entries;  // a copy: listeners may remove entries
  for (const Ref<PointerEntry>& entry : now) {
    if (entry->kind == a_kind) entry->onEvent.Raise(&a_data);
  }
}

}  // namespace qorv
