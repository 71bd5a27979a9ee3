/*
 * Advances the spring by one time step. Velocity and value carry over between calls, and both
 * shrink by the same decay factor.
 */
#include "foundation/math/VectorSmoother.h"

namespace qorv {

Vector3 VectorSmoother::Update(Vector3 a_To, float a_fSmoothTime, float a_fDeltaTime) {
  // Returns early, as the next line divides by the time.
  if (a_fSmoothTime <= 0) return m_Value = a_To;
  const float omega = 2 / a_fSmoothTime;
  const Vector3 change = m_Value - a_To;
  const Vector3 temp = (m_Velocity + change * omega) * a_fDeltaTime;
  // Approximates e^-x.
  const float x = omega * a_fDeltaTime;
  const float decay = 1 / (((1 + x) + x * (x * 0.48f)) + x * (x * (x * 0.235f)));
  m_Velocity = (m_Velocity - temp * omega) * decay;
  return m_Value = a_To + (change + temp) * decay;
}

}  // namespace qorv
