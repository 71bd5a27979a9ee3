// Beside a button: closes the screen around it, as the back key would. A button that calls something else by its
// content is left alone.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class CloseButton final : public Component {
  QORV_TYPE(CloseButton, Component)
 public:
  CloseButton() = default;

  void Close();

  void OnCreated() override;
};

}  // namespace qorv
