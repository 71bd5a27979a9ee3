// The badge of the button that opens the live events: a bar of one of them has a reward to collect.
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
  void OnDestroyed() override;

 private:
  Routine CheckOnceLoadedCR();
};

}  // namespace qorv
