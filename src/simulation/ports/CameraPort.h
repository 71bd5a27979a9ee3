// Controls the camera before, during and after a battle.
#pragma once

#include "foundation/Port.h"
#include "foundation/math/FixedVectors.h"

namespace qorv {

// The default implementations do nothing.
class CameraPort : public PortOf<CameraPort> {
 public:
  virtual ~CameraPort() = default;

  virtual void EnableSkybox(bool /*a_enable*/) {}
  virtual void SetCanDrag(bool /*a_canDrag*/) {}
  virtual void ResetToDefaults() {}
  virtual void CancelFollow() {}
  virtual void ZoomInToCurrentLocation() {}
  virtual void ZoomInToDefaultLocation() {}
  virtual void MoveToCurrentLocation() {}
  virtual void LookAt(const FixedVector3& /*a_focalPoint*/, float /*a_distance*/) {}
  virtual void MoveToPostCombatPosition(const FixedVector3& /*a_focalPoint*/, bool /*a_attackerWon*/,
                                        float /*a_seconds*/) {}
};

}  // namespace qorv
