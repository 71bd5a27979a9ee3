// Keeps one child above all its siblings, whatever is added.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class EnforceLastChild final : public Component {
  QORV_TYPE(EnforceLastChild, Component)
 public:
  void OnChildrenChanged() override;

 private:
  Ref<SceneObject> m_lastChildTransform;
};

}  // namespace qorv
