// Moves and fades parts of screens in a sequence of steps:
//
//   UITween::On(star).Wait(0.5f).MoveToPosition(goal, 1, Easing::GetEase(Easing::EasingFunc::QuadEaseOut)).Call(done);
//
// Each object has at most one sequence; further steps are appended to it. A step starts one frame after the previous
// one has ended. Durations are in game time.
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
  UITweenSequence& WaitWhile(std::function<bool()> a_isOver);  // despite its name, waits until a_isOver returns true
  UITweenSequence& Call(std::function<void()> a_action);
  UITweenSequence& MoveDeltaPosition(const Vector3& a_delta, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveDeltaLocalPosition(const Vector3& a_delta, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveToPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveToLocalPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease);
  UITweenSequence& MoveToAnchoredPosition(const Vector3& a_target, float a_duration, Easing::Ease a_ease);
  // Moves towards the current position of a_target, which may itself be moving.
  UITweenSequence& MoveToTargetTranform(Ref<SceneObject> a_target, float a_duration, Easing::Ease a_ease,
                                        const Vector3& a_offset = {});
  UITweenSequence& ToAlpha(Ref<FadeGroup> a_group, float a_alpha, float a_duration);

  void Update();
  void Purge();  // discards all steps queued so far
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
  // Discards the steps queued so far. If new steps are added in the same frame, the sequence continues with them.
  static void Kill(SceneObject* a_target);

 private:
  Routine RunCR();

  bool m_isRunning = false;
};

}  // namespace qorv
