#include "ui/events/ThermometerEventDetailsPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ThermometerEventDetailsPanel) {}

void ThermometerEventDetailsPanel::Animator_OnChangeTiers() {
  NotBuilt("ThermometerEventDetailsPanel::Animator_OnChangeTiers");
}

}  // namespace qorv
