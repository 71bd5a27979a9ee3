/*
 * Registers the ObjectList interface with the type system, without any members.
 */
#include "serialization/ObjectList.h"

#include "engine/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ObjectList) {}

}  // namespace qorv
