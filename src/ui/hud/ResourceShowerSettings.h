// The number and the speed of the icons of a ResourceShower. Each screen has its own settings.
#pragma once

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class ResourceShowerBurstSettings final : public Object {
  QORV_TYPE(ResourceShowerBurstSettings, Object)
 public:
  // Set by the .tree file.
  bool active = true;
  float numFramesForBurst = 25;
  float numFramesToLinger = 5;
};

class ResourceShowerSettings final : public Object {
  QORV_TYPE(ResourceShowerSettings, Object)
 public:
  // Set by the .tree file.
  bool m_waitForLoadingScreenHidden = false;
  float m_maxNumItems = 20;
  float m_numFramesToWaitBetweenItems = 3;
  float m_numFramesToTravel = 30;
  Vector3 m_startPointOffsetRange{100, 100, 0};  // in both directions from the start point
  Ref<ResourceShowerBurstSettings> burstSettings = New<ResourceShowerBurstSettings>();
};

}  // namespace qorv
