#include "client/start/FixedOrientationListenerController.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FixedOrientationListenerController) {
  type.Add("m_fixedOrientation", &Self::m_fixedOrientation);
}

}  // namespace qorv
