// Lets animations and buttons take their object away, or the one around it.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class DestroySelf final : public Component {
  QORV_TYPE(DestroySelf, Component)
 public:
  void Destroy();
  void DestroyParent();
};

}  // namespace qorv
