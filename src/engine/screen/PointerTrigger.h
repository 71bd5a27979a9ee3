// Calls methods and listeners for pointer events, without the need for a component class of its own. Events without an
// entry are not handled.
#pragma once

#include <vector>

#include "engine/content/BoundEvent.h"
#include "engine/screen/PointerEvents.h"

namespace qorv {

// Can be shared by several triggers.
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
  void Raise(PointerEvent a_kind, PointerData& a_data);
};

}  // namespace qorv
