// Returns its object to the pool a few seconds after it was shown.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class AutoReturnToPool final : public Component {
  QORV_TYPE(AutoReturnToPool, Component)
 public:
  // Also raised when the object is hidden earlier; all listeners are removed before they are called.
  Event<AutoReturnToPool*> OnReturning;
  void RaiseOnReturning();

  float ReturnAfterTime() const { return m_returnAfterTime; }
  void SetReturnAfterTime(float a_seconds) { m_returnAfterTime = a_seconds; }
  float NormalizedReturnTime() const { return m_returnAfterTime > 0 ? m_elapsedTime / m_returnAfterTime : 1; }

  void OnEnabled() override { m_elapsedTime = 0; }
  void OnFrame() override;
  void OnDisabled() override;

 private:
  // Set by the .tree file.
  float m_returnAfterTime = 5;

  float m_elapsedTime = 0;
};

}  // namespace qorv
