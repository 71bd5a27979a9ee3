#include "client/input/IQorvUIFocus.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IQorvUIFocus) {}

}  // namespace qorv
