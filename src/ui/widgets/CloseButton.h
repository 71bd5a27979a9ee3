// Closes the surrounding screen when the button on the same object is tapped, as the back key does. Does nothing if the
// .tree file already binds a call to the button.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class CloseButton final : public Component {
  QORV_TYPE(CloseButton, Component)
 public:
  static Event<> OnHidden;  // raised when a close button disappears

  CloseButton() = default;

  void Close();

  void OnCreated() override;
  void OnDisabled() override { OnHidden.Raise(); }
};

}  // namespace qorv
