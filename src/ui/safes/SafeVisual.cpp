#include "ui/safes/SafeVisual.h"

#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(SafeVisual) {
  QORV_FIELDS(m_animator);
}

SafeVisual::SafeVisual() = default;
SafeVisual::~SafeVisual() = default;

void SafeVisual::Pulse() {
  UIUtils::SetTrigger(m_animator, PULSE_TRIGGER_NAME);
}

void SafeVisual::Clear() {
  UIUtils::SetTrigger(m_animator, CLEAR_TRIGGER_NAME);
}

}  // namespace qorv
