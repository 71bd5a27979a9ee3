#include "client/effects/AnimationEvents.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/events/ThermometerEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(AnimationEventAnimatorController) {
  QORV_FIELDS(m_eventAnimators);
  QORV_METHODS(TriggerAnimatorEvent);
}
QORV_DESCRIBE_STRUCT(AnimationEventAnimatorController::EventAnimator) {
  type.In<AnimationEventAnimatorController>();
  QORV_FIELDS(m_eventName, m_animator, m_triggersToSet, m_triggersToUnset, m_boolsToSetToTrue, m_boolsToSetToFalse);
}
QORV_DESCRIBE(AnimationHelper) {
  QORV_FIELDS(utilityEvent, utilityEvent2, utilityEvent3);
  QORV_METHODS(AnimationHelper_TriggerEvent, AnimationHelper_TriggerEvent2, AnimationHelper_TriggerEvent3);
}
QORV_DESCRIBE(EventAnimationHelper) {
  QORV_METHODS(Animator_OnChangeTiers);
}
QORV_DESCRIBE(BlankAnimatorEvents) {
  QORV_METHODS(Animator_OnExpandComplete, Animator_OnCloseComplete, TriggerAudioEvent, OnOpenBegin);
}

void AnimationEventAnimatorController::TriggerAnimatorEvent(const std::string& a_eventName) {
  const auto found = std::ranges::find_if(
      m_eventAnimators, [&](const EventAnimator& a) { return EqualsIgnoreCase(a.m_eventName, a_eventName); });
  if (found == m_eventAnimators.end()) return;
  const EventAnimator event = *found;
  for (const std::string& name : event.m_triggersToSet) UIUtils::SetTrigger(event.m_animator, name);
  for (const std::string& name : event.m_triggersToUnset) UIUtils::ResetTrigger(event.m_animator, name);
  for (const std::string& name : event.m_boolsToSetToTrue) UIUtils::SetBool(event.m_animator, name, true);
  for (const std::string& name : event.m_boolsToSetToFalse) UIUtils::SetBool(event.m_animator, name, false);
}

EventAnimationHelper::EventAnimationHelper() = default;
EventAnimationHelper::~EventAnimationHelper() = default;

void EventAnimationHelper::Init(ThermometerEventDetailsPanel* a_panel) {
  m_parent = a_panel;
}
void EventAnimationHelper::Animator_OnChangeTiers() {
  if (m_parent) m_parent->Animator_OnChangeTiers();
}

}  // namespace qorv
