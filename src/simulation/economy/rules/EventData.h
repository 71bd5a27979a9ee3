// One fact about an event, such as the new level of a citizen. Requirements and results of the rule engine look for the
// classes that they know.
#pragma once

#include "foundation/Recycled.h"
#include "foundation/Ref.h"

namespace qorv::ServerShared {

class EventData : public Object, public Recycled {
  QORV_TYPE(EventData, Object)
 public:
  // Returns a copy, or null if participants can share the data.
  virtual Ref<EventData> Clone() const { return nullptr; }
};

}  // namespace qorv::ServerShared
