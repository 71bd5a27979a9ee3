// Follows a moving target without overshooting it (a critically damped spring). For cameras and models; the simulation
// must not use it.
#pragma once

#include "foundation/math/Vectors.h"

namespace qorv {

class VectorSmoother {
 public:
  VectorSmoother(Vector3 a_Value, Vector3 a_Velocity) : m_Velocity(a_Velocity), m_Value(a_Value) {}

  // Moves the value towards a_To and returns it. It takes about a_fSmoothTime to get there; 0 jumps at once.
  Vector3 Update(Vector3 a_To, float a_fSmoothTime, float a_fDeltaTime);

  void SetValue(Vector3 a_Value) { m_Value = a_Value; }
  void SetVelocity(Vector3 a_Velocity) { m_Velocity = a_Velocity; }
  Vector3 GetValue() const { return m_Value; }
  Vector3 GetVelocity() const { return m_Velocity; }

 private:
  Vector3 m_Velocity;
  Vector3 m_Value;
};

}  // namespace qorv
