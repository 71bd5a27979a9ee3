// A hand above the first deployment zone that shows how to deploy units: each of its taps places an m_deployedObject.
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
