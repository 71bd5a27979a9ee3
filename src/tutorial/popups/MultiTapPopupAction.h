// A hand over the place where the first units may be deployed: each of its taps puts one there.
#pragma once

#include "tutorial/popups/WorldPopups.h"

namespace qorv {

class MultiTapPopupAction : public AttachPopupToDeploymentZone {
  QORV_TYPE(MultiTapPopupAction, AttachPopupToDeploymentZone)
 public:
  void Start() override;

 private:
  Ref<SceneObject> m_deployedObject;
};

}  // namespace qorv
