// One fact about an event, such as the level that a citizen reached. The rule engine's conditions and effects look for
// the facts that they understand.
#pragma once

#include "foundation/Recycled.h"
#include "foundation/Ref.h"

namespace qorv::ServerShared {

class EventData : public Object, public Recycled {
  QORV_TYPE(EventData, Object)
 public:
  // A copy of its own, or none for a record that participants may share.
  virtual Ref<EventData> Clone() const { return nullptr; }
};

}  // namespace qorv::ServerShared
