#include "assets/ports/StartupPort.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ILoadingProgress) {}
QORV_DESCRIBE_INTERFACE(IPrivacyPolicyView) {}

}  // namespace qorv
