#include "client/effects/AutoReturnToPool.h"

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"

namespace qorv {

QORV_DESCRIBE(AutoReturnToPool) {
  QORV_FIELDS(m_returnAfterTime);
}

void AutoReturnToPool::RaiseOnReturning() {
  const Event<AutoReturnToPool*> told = std::exchange(OnReturning, {});
  told.Raise(this);
}

void AutoReturnToPool::OnFrame() {
  m_elapsedTime += Clock::Step();
  if (m_elapsedTime < m_returnAfterTime) return;
  RaiseOnReturning();
  GameObjectPool::ReleaseToPool(&Owner());
}

void AutoReturnToPool::OnDisabled() {
  // If only this component was disabled, the object stays in use.
  if (!Owner().Shown()) RaiseOnReturning();
}

}  // namespace qorv
