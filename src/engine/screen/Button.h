// Does something when it is tapped.
#pragma once

#include "engine/content/BoundEvent.h"
#include "engine/screen/Control.h"

namespace qorv {

class Button : public Control, public PointerClickHandler {
  QORV_TYPE(Button, Control)
 public:
  Button() = default;

  BoundEvent<> onClick;
  // Tapped while its own switch is off: time to say why.
  BoundEvent<> onRefused;

  // It spends or begins something. A finger that was tapping there when it came has to rest first, or to tap on for
  // some seconds.
  bool needsRest = false;

  // The same as a tap, where it can be used.
  void Press();

  void OnPointerClick(PointerData& a_data) override;
  void OnDestroyed() override;
};

}  // namespace qorv
