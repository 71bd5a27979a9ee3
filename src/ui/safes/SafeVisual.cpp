#include "ui/safes/SafeVisual.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SafeVisual) {
  type.Add("m_animator", &Self::m_animator);
}

SafeVisual::SafeVisual() = default;
SafeVisual::~SafeVisual() = default;

void SafeVisual::Pulse() {
  NotBuilt("SafeVisual::Pulse");
}

void SafeVisual::Clear() {
  NotBuilt("SafeVisual::Clear");
}

}  // namespace qorv
