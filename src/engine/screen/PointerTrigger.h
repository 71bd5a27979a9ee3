// Calls methods and listeners on pointer events, without a component of one's own. It takes only the events that it has
// an entry for.
#pragma once

#include <vector>

#include "engine/content/BoundEvent.h"
#include "engine/screen/PointerEvents.h"

namespace qorv {

// May stand in the lists of several triggers.
class PointerEntry : public Object {
  QORV_TYPE(PointerEntry, Object)
 public:
  PointerEntry() = default;
  explicit PointerEntry(PointerEvent a_kind) : kind(a_kind) {}

  PointerEvent kind = PointerEvent::PointerClick;
  BoundEvent<PointerData*> onEvent;
};

class PointerTrigger final : public Component {
  QORV_TYPE(PointerTrigger, Component)
 public:
  std::vector<Ref<PointerEntry>> entries;

  bool Handles(PointerEvent a_kind) const;
  void Tell(PointerEvent a_kind, PointerData& a_data);
};

}  // namespace qorv
