// The effect of a deployment zone on the tiles that it covers. DeploymentZone::DeploymentType is the same type.
#pragma once

#include "foundation/Object.h"

namespace qorv {

enum class DeploymentType : int32_t { Invalid, Deployable, Suppressible };
QORV_ENUM(DeploymentType)

}  // namespace qorv
