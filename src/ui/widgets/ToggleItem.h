// Raises OnSelected with its index when the toggle on the same object is switched on.
#pragma once

#include <cstdint>

#include "engine/content/BoundEvent.h"
#include "engine/scene/Component.h"

namespace qorv {

class ToggleItem final : public Component {
  QORV_TYPE(ToggleItem, Component)
 public:
  // Set by the .tree file.
  int32_t index = 0;
  BoundEvent<int32_t> OnSelected;

  void ParentToggleValueChanged(bool a_on) {
    if (a_on) OnSelected.Raise(index);
  }

  void OnStarted() override;
};

}  // namespace qorv
