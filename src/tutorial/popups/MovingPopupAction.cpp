/*
 * Moves a popup from its initial place to an end point, once or in a loop. Start records m_start
 * and launches the coroutine MovePopup, which sets the position anew every frame from m_start and
 * End(). PlaceAnew can therefore shift the path during the movement by changing m_start alone.
 */
#include "tutorial/popups/MovingPopupAction.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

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
  if (!m_popupInstance) return;
  m_start = m_popupInstance->LocalPosition().XY();
  Runnable::Run(MovePopup(), "MovingPopupAction.MovePopup");
}

// Changes only the start of the movement. MovePopup continues from there.
void MovingPopupAction::PlaceAnew(const MainUICanvas& a_canvas) {
  const Vector3 position = m_popupInstance->LocalPosition();
  PopupAction::PlaceAnew(a_canvas);
  m_start = m_popupInstance->LocalPosition().XY();
  // Undoes the jump made by the base class, whose placement was needed only to read the new start.
  m_popupInstance->SetLocalPosition(position);
}

Vector2 MovingPopupAction::End() const {
  // With both targets set, the distance between their placements replaces m_destination. A start
  // of (100, 50), a way of (30, 0) and an offset of (10, 5) end at (120, 45).
  Vector2 way = m_destination;
  const SceneObject* parent = m_popupInstance->Parent();
  if (parent && m_attachTarget && m_endTarget) {
    way = PlaceBelow(*parent, *m_endTarget, m_endTarget->Position()) -
          PlaceBelow(*parent, *m_attachTarget, m_attachTarget->Position());
  }
  return m_start + way - m_positionOffset;
}

static float Eased(MovingPopupAction::MoveType a_type, float a_share) {
  const float share = std::clamp(a_share, 0.0f, 1.0f);
  switch (a_type) {
    case MovingPopupAction::MoveType::LINEAR:
      return share;
    case MovingPopupAction::MoveType::ACCELERATING:
      // Slow at both ends and fastest in the middle: 0.25 gives about 0.16, 0.5 gives 0.5 and 0.75
      // gives about 0.84.
      return share * share * (3 - 2 * share);
    default:
      return 0;
  }
}

Routine MovingPopupAction::MovePopup() {
  const Ref<MovingPopupAction> self(this);  // keeps the step alive if the content is unloaded
  const Ref<SceneObject> popup = m_popupInstance;
  Animator* animator = popup->Get<Animator>();
  bool isBackward = false;
  Vector2 start;
  Vector2 end;
  double began = 0;
  // Returns false if the popup was destroyed.
  const auto place = [&](float a_share) {
    if (!popup) return false;
    if (popup == m_popupInstance) {  // after CleanUp, the last start and end remain
      start = m_start;
      end = End();
    }
    // On a backward pass the ends swap, so a share of 0.25 between x = 0 and x = 100 gives 75.
    popup->SetLocalPosition(Vector3(isBackward ? Lerp(end, start, a_share) : Lerp(start, end, a_share), 0));
    return true;
  };
  do {
    if (animator && !m_animatorStartTrigger.empty()) animator->Trigger(m_animatorStartTrigger);
    if (animator && !m_animatorParameter.empty()) animator->Set(m_animatorParameter, true);
    began = Clock::Game();
    do {
      if (!place(0)) co_return;
      co_await NextFrame();
    } while (Clock::Game() - began < m_startDelay);

    began = Clock::Game();
    for (float share = 0; share < 1;) {
      share = m_moveTime > 0 ? static_cast<float>(Clock::Game() - began) / m_moveTime : 0;
      if (!place(Eased(m_moveType, share))) co_return;
      co_await NextFrame();
    }

    // The popup may have been destroyed during the last wait, so this check must precede any use
    // of animator.
    if (!popup) co_return;
    if (animator && !m_animatorEndTrigger.empty()) animator->Trigger(m_animatorEndTrigger);
    if (animator && !m_animatorParameter.empty()) animator->Set(m_animatorParameter, false);
    began = Clock::Game();
    do {
      if (!place(1)) co_return;
      // Without a loop the popup is held at its end until CleanUp or its destruction.
      co_await NextFrame();
    } while (Clock::Game() - began < m_loopDelay || (m_loopType == LoopType::NONE && popup == m_popupInstance));
    if (m_loopType == LoopType::REVERSE) isBackward = !isBackward;
  } while (popup && popup == m_popupInstance);
}

}  // namespace qorv
