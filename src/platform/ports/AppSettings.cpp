#include "platform/ports/AppSettings.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IAppSettings) {}
QORV_DESCRIBE_INTERFACE(IMutableAppSettings) {}

}  // namespace qorv
