// Keeps one child object above all its siblings, even if others are added later.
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
