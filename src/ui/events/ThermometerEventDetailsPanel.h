// The details of an event with a thermometer of tiers.
#pragma once

#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class ThermometerEventDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(ThermometerEventDetailsPanel, ActiveEventEntry)
 public:
  void Animator_OnChangeTiers();
};

}  // namespace qorv
