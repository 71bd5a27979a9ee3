// Preloads a template when its screen starts. A button or animation of the screen can call LoadReferenceTIDToMainCanvas
// to instantiate the template on the root canvas.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class UITIDLoader final : public Component {
  QORV_TYPE(UITIDLoader, Component)
 public:
  void LoadReferenceTIDToMainCanvas();
  void OnStarted() override;

 private:
  int32_t m_referenceTID = -1;  // -1: no template
};

}  // namespace qorv
