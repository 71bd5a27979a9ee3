#include "client/start/FixedOrientationListenerController.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FixedOrientationListenerController) {
  QORV_FIELDS(m_fixedOrientation);
}

}  // namespace qorv
