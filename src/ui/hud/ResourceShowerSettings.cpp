#include "ui/hud/ResourceShowerSettings.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ResourceShowerBurstSettings) {
  type.Add("active", &Self::active);
  type.Add("numFramesForBurst", &Self::numFramesForBurst);
  type.Add("numFramesToLinger", &Self::numFramesToLinger);
}

QORV_DESCRIBE(ResourceShowerSettings) {
  type.Add("m_waitForLoadingScreenHidden", &Self::m_waitForLoadingScreenHidden);
  type.Add("m_maxNumItems", &Self::m_maxNumItems);
  type.Add("m_numFramesToWaitBetweenItems", &Self::m_numFramesToWaitBetweenItems);
  type.Add("m_numFramesToTravel", &Self::m_numFramesToTravel);
  type.Add("m_startPointOffsetRange", &Self::m_startPointOffsetRange);
  type.Add("burstSettings", &Self::burstSettings);
}

}  // namespace qorv
