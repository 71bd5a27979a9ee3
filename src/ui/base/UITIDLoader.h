// Has a template ready for the screen that it is on, and can put it on the root canvas: for events of the content.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class UITIDLoader final : public Component {
  QORV_TYPE(UITIDLoader, Component)
 public:
  void LoadReferenceTIDToMainCanvas();
  void OnStarted() override;

 private:
  int32_t m_referenceTID = -1;  // none
};

}  // namespace qorv
