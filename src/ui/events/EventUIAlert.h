// The badge of the button for live events: shown while a progress bar of an event has a reward to collect.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/base/AlertUI.h"

namespace qorv {

class EventUIAlert final : public AlertUI {
  QORV_TYPE(EventUIAlert, AlertUI)
 public:
  EventUIAlert() = default;

  void CheckAlertStatus() override;
  void OnEventsOpened(bool a_opened);

  void OnStarted() override;

 private:
  Routine CheckOnceLoadedCR();
};

}  // namespace qorv
