// Keeps the rotation of an object constant, regardless of its parent. Used for the sound listener on the camera.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class FixedOrientationListenerController final : public Component {
  QORV_TYPE(FixedOrientationListenerController, Component)
 public:
  void SetFixedOrientation(Vector3 a_fixedOrientation) { m_fixedOrientation = a_fixedOrientation; }
  void OnLateFrame() override { Owner().SetAngles(m_fixedOrientation); }

 private:
  Vector3 m_fixedOrientation;  // degrees
};

}  // namespace qorv
