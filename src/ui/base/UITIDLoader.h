// Preloads a template when its screen starts, and instantiates it on the root canvas on request of the screen's .tree
// file.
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
