// Components that receive the events of animation clips and forward them to other animators, to bound events or to a
// panel.
#pragma once

#include <string>
#include <vector>

#include "engine/content/BoundEvent.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class ThermometerEventDetailsPanel;

// Sets parameters of other animators when an event with a given name occurs.
class AnimationEventAnimatorController final : public Component {
  QORV_TYPE(AnimationEventAnimatorController, Component)
 public:
  struct EventAnimator {
    QORV_STRUCT(EventAnimator)
    std::string m_eventName;  // case-insensitive
    Ref<Animator> m_animator;
    std::vector<std::string> m_triggersToSet;
    std::vector<std::string> m_triggersToUnset;
    std::vector<std::string> m_boolsToSetToTrue;
    std::vector<std::string> m_boolsToSetToFalse;
  };

  void TriggerAnimatorEvent(const std::string& a_eventName);

 private:
  std::vector<EventAnimator> m_eventAnimators;  // set by the .tree file
};

class AnimationHelper final : public Component {
  QORV_TYPE(AnimationHelper, Component)
 public:
  BoundEvent<> utilityEvent;
  BoundEvent<> utilityEvent2;
  BoundEvent<> utilityEvent3;

  void AnimationHelper_TriggerEvent() { utilityEvent.Raise(); }
  void AnimationHelper_TriggerEvent2() { utilityEvent2.Raise(); }
  void AnimationHelper_TriggerEvent3() { utilityEvent3.Raise(); }
};

class EventAnimationHelper final : public Component {
  QORV_TYPE(EventAnimationHelper, Component)
 public:
  EventAnimationHelper();
  ~EventAnimationHelper() override;

  void Init(ThermometerEventDetailsPanel* a_panel);
  void Animator_OnChangeTiers();

 private:
  Ref<ThermometerEventDetailsPanel> m_parent;
};

// For models whose animation clips call functions that are not needed there.
class BlankAnimatorEvents final : public Component {
  QORV_TYPE(BlankAnimatorEvents, Component)
 public:
  void Animator_OnExpandComplete() {}
  void Animator_OnCloseComplete() {}
  void TriggerAudioEvent(const std::string& /*a_eventName*/) {}
  void OnOpenBegin() {}
};

}  // namespace qorv
