#include "client/effects/AnimationEvents.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"
#include "ui/events/ThermometerEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(AnimationEventAnimatorController) {
  type.Add("m_eventAnimators", &Self::m_eventAnimators);
  type.Method("TriggerAnimatorEvent", &Self::TriggerAnimatorEvent);
}
QORV_DESCRIBE_STRUCT(AnimationEventAnimatorController::EventAnimator) {
  type.In<AnimationEventAnimatorController>();
  type.Add("m_eventName", &Self::m_eventName);
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_triggersToSet", &Self::m_triggersToSet);
  type.Add("m_triggersToUnset", &Self::m_triggersToUnset);
  type.Add("m_boolsToSetToTrue", &Self::m_boolsToSetToTrue);
  type.Add("m_boolsToSetToFalse", &Self::m_boolsToSetToFalse);
}
QORV_DESCRIBE(AnimationHelper) {
  type.Add("utilityEvent", &Self::utilityEvent);
  type.Add("utilityEvent2", &Self::utilityEvent2);
  type.Add("utilityEvent3", &Self::utilityEvent3);
  type.Method("AnimationHelper_TriggerEvent", &Self::AnimationHelper_TriggerEvent);
  type.Method("AnimationHelper_TriggerEvent2", &Self::AnimationHelper_TriggerEvent2);
  type.Method("AnimationHelper_TriggerEvent3", &Self::AnimationHelper_TriggerEvent3);
}
QORV_DESCRIBE(EventAnimationHelper) {
  type.Method("Animator_OnChangeTiers", &Self::Animator_OnChangeTiers);
}
QORV_DESCRIBE(BlankAnimatorEvents) {
  type.Method("Animator_OnExpandComplete", &Self::Animator_OnExpandComplete);
  type.Method("Animator_OnCloseComplete", &Self::Animator_OnCloseComplete);
  type.Method("TriggerAudioEvent", &Self::TriggerAudioEvent);
  type.Method("OnOpenBegin", &Self::OnOpenBegin);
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
