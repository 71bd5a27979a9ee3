#include "ui/events/ThermometerEventDetailsPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ThermometerEventDetailsPanel) {}

ThermometerEventDetailsPanel::ThermometerEventDetailsPanel() = default;
ThermometerEventDetailsPanel::~ThermometerEventDetailsPanel() = default;

void ThermometerEventDetailsPanel::Init(Ref<QorvEventInstance> /*a_eventInstance*/, ActiveEventsUI* /*a_parentUI*/) {
  NotBuilt("ThermometerEventDetailsPanel::Init");
}
void ThermometerEventDetailsPanel::Init(Ref<QorvEventInstance> /*a_eventInstance*/,
                                        QorvEventComponentData* /*a_component*/, ActiveEventsUI* /*a_parentUI*/) {
  NotBuilt("ThermometerEventDetailsPanel::Init");
}
void ThermometerEventDetailsPanel::Init(Ref<QorvEventInstance> /*a_eventInstance*/,
                                        QorvEventThermometerComponentInstance* /*a_thermometer*/,
                                        RewardProgressBarInstance* /*a_progressBar*/) {
  NotBuilt("ThermometerEventDetailsPanel::Init");
}

void ThermometerEventDetailsPanel::Animator_OnChangeTiers() {
  NotBuilt("ThermometerEventDetailsPanel::Animator_OnChangeTiers");
}

}  // namespace qorv
