// Lets animation clips and buttons destroy their own object or its parent.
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
