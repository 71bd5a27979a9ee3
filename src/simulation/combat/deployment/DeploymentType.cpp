/*
 * Registers the members of DeploymentType by name for reflection.
 */
#include "simulation/combat/deployment/DeploymentType.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DeploymentType) {
  QORV_MEMBERS(DeploymentType, Invalid, Deployable, Suppressible);
}

}  // namespace qorv
