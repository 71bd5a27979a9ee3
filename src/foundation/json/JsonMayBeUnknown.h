// Marks a class that gets new derived classes with each release of the server. If an object of it cannot be read, the
// reference to it stays null, and the rest of the record is read all the same. The owner should remove such nulls in a
// JsonAfterRead method.
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

class JsonMayBeUnknown : public Mark {
  QORV_TYPE(JsonMayBeUnknown, Mark)
};

}  // namespace qorv
