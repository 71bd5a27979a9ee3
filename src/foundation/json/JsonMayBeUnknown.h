// On a class whose kinds grow with each release of the server. Where one cannot be read the reference to it is none;
// whoever holds it is read all the same, and leaves it out (JsonAfterRead).
#pragma once

#include "foundation/types/TypeInfo.h"

namespace qorv {

class JsonMayBeUnknown : public Mark {
  QORV_TYPE(JsonMayBeUnknown, Mark)
};

}  // namespace qorv
