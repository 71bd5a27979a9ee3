#include "ui/hud/ResourceShowerSettings.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ResourceShowerBurstSettings) {
  QORV_FIELDS(active, numFramesForBurst, numFramesToLinger);
}

QORV_DESCRIBE(ResourceShowerSettings) {
  QORV_FIELDS(m_waitForLoadingScreenHidden, m_maxNumItems, m_numFramesToWaitBetweenItems, m_numFramesToTravel,
              m_startPointOffsetRange, burstSettings);
}

}  // namespace qorv
