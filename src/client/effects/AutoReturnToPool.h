// Gives its object back to the pool some seconds after it was shown.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class AutoReturnToPool final : public Component {
  QORV_TYPE(AutoReturnToPool, Component)
 public:
  Event<AutoReturnToPool*> OnReturning;  // also when it is hidden by others; each subscriber hears of it once
  void RaiseOnReturning();

  float ReturnAfterTime() const { return m_returnAfterTime; }
  void SetReturnAfterTime(float a_seconds) { m_returnAfterTime = a_seconds; }
  float NormalizedReturnTime() const { return m_returnAfterTime > 0 ? m_elapsedTime / m_returnAfterTime : 1; }

  void OnEnabled() override { m_elapsedTime = 0; }
  void OnFrame() override;
  void OnDisabled() override;

 private:
  // Set in the content.
  float m_returnAfterTime = 5;

  float m_elapsedTime = 0;
};

}  // namespace qorv
