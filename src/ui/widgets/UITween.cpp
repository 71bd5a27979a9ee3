#include "ui/widgets/UITween.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

class UITweenStep {
 public:
  virtual ~UITweenStep() = default;
};

QORV_DESCRIBE(UITweenSequence) {}

QORV_DESCRIBE(UITween) {}

UITweenSequence::UITweenSequence(SceneObject* a_target) : m_target(a_target) {}
UITweenSequence::~UITweenSequence() = default;

UITweenSequence& UITweenSequence::Wait(float /*a_seconds*/) {
  NotBuilt("UITweenSequence::Wait");
}
UITweenSequence& UITweenSequence::WaitWhile(std::function<bool()> /*a_isOver*/) {
  NotBuilt("UITweenSequence::WaitWhile");
}
UITweenSequence& UITweenSequence::Call(std::function<void()> /*a_action*/) {
  NotBuilt("UITweenSequence::Call");
}
UITweenSequence& UITweenSequence::MoveDeltaPosition(const Vector3& /*a_delta*/, float /*a_duration*/,
                                                    Easing::Ease /*a_ease*/) {
  NotBuilt("UITweenSequence::MoveDeltaPosition");
}
UITweenSequence& UITweenSequence::MoveDeltaLocalPosition(const Vector3& /*a_delta*/, float /*a_duration*/,
                                                         Easing::Ease /*a_ease*/) {
  NotBuilt("UITweenSequence::MoveDeltaLocalPosition");
}
UITweenSequence& UITweenSequence::MoveToPosition(const Vector3& /*a_target*/, float /*a_duration*/,
                                                 Easing::Ease /*a_ease*/) {
  NotBuilt("UITweenSequence::MoveToPosition");
}
UITweenSequence& UITweenSequence::MoveToLocalPosition(const Vector3& /*a_target*/, float /*a_duration*/,
                                                      Easing::Ease /*a_ease*/) {
  NotBuilt("UITweenSequence::MoveToLocalPosition");
}
UITweenSequence& UITweenSequence::MoveToAnchoredPosition(const Vector3& /*a_target*/, float /*a_duration*/,
                                                         Easing::Ease /*a_ease*/) {
  NotBuilt("UITweenSequence::MoveToAnchoredPosition");
}
UITweenSequence& UITweenSequence::MoveToTargetTranform(Ref<SceneObject> /*a_target*/, float /*a_duration*/,
                                                       Easing::Ease /*a_ease*/, const Vector3& /*a_offset*/) {
  NotBuilt("UITweenSequence::MoveToTargetTranform");
}
UITweenSequence& UITweenSequence::ToAlpha(Ref<FadeGroup> /*a_group*/, float /*a_alpha*/, float /*a_duration*/) {
  NotBuilt("UITweenSequence::ToAlpha");
}
bool UITweenSequence::Update() {
  NotBuilt("UITweenSequence::Update");
}
void UITweenSequence::Purge() {
  NotBuilt("UITweenSequence::Purge");
}

UITweenSequence& UITween::On(SceneObject* /*a_target*/) {
  NotBuilt("UITween::On");
}
void UITween::Kill(SceneObject* /*a_target*/) {
  NotBuilt("UITween::Kill");
}

}  // namespace qorv
