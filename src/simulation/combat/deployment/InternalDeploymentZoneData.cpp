/*
 * Describes the type to the type system, without namespace or fields.
 */
#include "simulation/combat/deployment/InternalDeploymentZoneData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(InternalDeploymentZoneData) {}

}  // namespace qorv
