// Moves and fades parts of screens, one step after the other:
//
//   UITween::On(star).Wait(0.5f).MoveToPosition(goal, 1, Easing::GetEase(Easing::EasingFunc::QuadEaseOut)).Call(done);
//
// An object has one sequence at most; a step starts a frame after the one before it ended. It runs by the game's clock.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "ui/widgets/Easing.h"

namespace qorv {

class FadeGroup;
class Routine;
class UITweenStep;

class UITweenSequence final : public Object {
  QORV_TYPE(UITweenSequence, Object)
 public:
  explicit UITweenSequence(SceneObject* a_target);
  ~UITweenSequence() override;

  UITweenSequence& Wait(float a_seconds);
  UITweenSequence& WaitWhile(std::function<bool()> a_isOver);  // goes on once it says true
  UITweenSequence& Call(std::function<void()> a_action);
  UITweenSequence& MoveDeltaPosition(const Vector3& a_delta, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveDeltaLocalPosition(const Vector3& a_delta, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveToPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveToLocalPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveToAnchoredPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease);
  // Follows it while it moves.
  UITweenSequence& MoveToTargetTranform(Ref<SceneObject> a_target, float a_duration, Easing::Ease a_ease,
                                        const Vector3& a_offset = {});
  UITweenSequence& ToAlpha(Ref<FadeGroup> a_group, float a_alpha, float a_duration);

  void Update();
  void Purge();  // what is queued now will not run
  bool IsOver() const;

 private:
  template <class Step, class... Args>
  UITweenSequence& Append(Args&&... a_arguments);

  Ref<SceneObject> m_target;
  std::vector<std::unique_ptr<UITweenStep>> m_steps;
  std::unique_ptr<UITweenStep> m_currentStep;
  size_t m_purgeSteps = 0;
};

class UITween final : public Component {
  QORV_TYPE(UITween, Component)
 public:
  static UITweenSequence& On(SceneObject* a_target);
  // Ends it, or, when new steps follow in the same frame, what was queued until then.
  static void Kill(SceneObject* a_target);

 private:
  Routine RunCR();

  bool m_isRunning = false;
};

}  // namespace qorv
