// The details of an event with a bar that the player fills: one segment for each breakpoint, with its rewards, which
// are collected here. Long bars are shown four breakpoints at a time. With other settings it is the popup that hands
// out the rewards of an event with steps for what was bought.
#pragma once

#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class QorvEventComponentData;
class QorvEventThermometerComponentInstance;
class RewardProgressBarInstance;

class ThermometerEventDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(ThermometerEventDetailsPanel, ActiveEventEntry)
 public:
  ThermometerEventDetailsPanel();
  ~ThermometerEventDetailsPanel() override;

  void Init(Ref<QorvEventInstance> a_eventInstance, ActiveEventsUI* a_parentUI) override;
  // Without a component: the first one of the event.
  void Init(Ref<QorvEventInstance> a_eventInstance, QorvEventComponentData* a_component, ActiveEventsUI* a_parentUI);
  // The bar may belong to a market: then there is no thermometer.
  void Init(Ref<QorvEventInstance> a_eventInstance, QorvEventThermometerComponentInstance* a_thermometer,
            RewardProgressBarInstance* a_progressBar);

  void Animator_OnChangeTiers();
};

}  // namespace qorv
