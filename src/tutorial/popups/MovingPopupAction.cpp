#include "tutorial/popups/MovingPopupAction.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE_ENUM(MovingPopupAction::MoveType) {
  type.In<MovingPopupAction>();
  QORV_MEMBERS(MovingPopupAction::MoveType, LINEAR, ACCELERATING);
}
QORV_DESCRIBE_ENUM(MovingPopupAction::LoopType) {
  type.In<MovingPopupAction>();
  QORV_MEMBERS(MovingPopupAction::LoopType, NONE, RESET, REVERSE);
}
QORV_DESCRIBE(MovingPopupAction) {
  QORV_FIELDS(m_destination, m_startDelay, m_moveTime, m_loopDelay, m_moveType, m_loopType, m_animatorParameter,
              m_animatorStartTrigger, m_animatorEndTrigger);
}

void MovingPopupAction::Start() {
  PopupAction::Start();
  if (m_popupInstance) Runnable::Run(MovePopup(), "MovingPopupAction.MovePopup");
}

// Restarts the movement, since its start and end have changed.
void MovingPopupAction::PlaceAnew(const MainUICanvas& /*a_canvas*/) {
  Destroy(std::exchange(m_popupInstance, nullptr));
  Start();
}

Routine MovingPopupAction::MovePopup() {
  const Vector2 start = m_popupInstance->LocalPosition().XY();
  return Glide(start, start + m_destination - m_positionOffset);
}

void MovingPopupAction::SetDestination(const Ref<SceneObject>& a_end) {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!a_end || !m_attachTarget || !canvas || !canvas->OffsetTransform()) return;
  const SceneObject& content = canvas->OffsetTransform()->Owner();
  m_destination =
      PlaceBelow(content, *a_end, a_end->Position()) - PlaceBelow(content, *m_attachTarget, m_attachTarget->Position());
}

static float Eased(MovingPopupAction::MoveType a_type, float a_share) {
  const float share = std::clamp(a_share, 0.0f, 1.0f);
  switch (a_type) {
    case MovingPopupAction::MoveType::LINEAR:
      return share;
    case MovingPopupAction::MoveType::ACCELERATING:
      return share * share * (3 - 2 * share);
    default:
      return 0;
  }
}

Routine MovingPopupAction::Glide(Vector2 a_start, Vector2 a_end) {
  const Ref<MovingPopupAction> self(this);  // keeps the step alive if the content is unloaded
  const Ref<SceneObject> popup = m_popupInstance;
  Animator* animator = popup ? popup->Get<Animator>() : nullptr;
  bool isBackward = false;
  do {
    const Vector2 from = isBackward ? a_end : a_start;
    const Vector2 to = isBackward ? a_start : a_end;
    if (!popup) co_return;
    if (animator && !m_animatorStartTrigger.empty()) animator->Trigger(m_animatorStartTrigger);
    popup->SetLocalPosition(Vector3(from, 0));
    if (animator && !m_animatorParameter.empty()) animator->Set(m_animatorParameter, true);
    co_await Seconds(m_startDelay);

    const double began = Clock::Game();
    for (float share = 0; share < 1;) {
      if (!popup) co_return;
      share = m_moveTime > 0 ? static_cast<float>(Clock::Game() - began) / m_moveTime : 0;
      popup->SetLocalPosition(Vector3(Lerp(from, to, Eased(m_moveType, share)), 0));
      co_await NextFrame();
    }

    if (!popup) co_return;
    if (animator && !m_animatorEndTrigger.empty()) animator->Trigger(m_animatorEndTrigger);
    if (m_loopType == LoopType::REVERSE) isBackward = !isBackward;
    if (animator && !m_animatorParameter.empty()) animator->Set(m_animatorParameter, false);
    co_await Seconds(m_loopDelay);
  } while (m_loopType != LoopType::NONE && popup && popup == m_popupInstance);
}

}  // namespace qorv
