// A popup that shows a movement: a hand that drags something from one place to another, once or again and again.
#pragma once

#include "engine/routines/Routine.h"
#include "tutorial/popups/PopupAction.h"

namespace qorv {

class MovingPopupAction : public PopupAction {
  QORV_TYPE(MovingPopupAction, PopupAction)
 public:
  enum class MoveType : int32_t { LINEAR, ACCELERATING };
  enum class LoopType : int32_t {
    NONE,
    RESET,    // from the start again
    REVERSE,  // and back
  };

  void Start() override;

 protected:
  // Runs once the popup stands where the base has put it.
  virtual Routine MovePopup();
  void PlaceAnew(const MainUICanvas& a_canvas) override;

  // It moves from its target to that object.
  void SetDestination(const Ref<SceneObject>& a_end);
  // The movement as authored, between two places below the popup's parent. It ends after the way on which the popup was
  // let go, and at once when that is gone.
  Routine Glide(Vector2 a_start, Vector2 a_end);

  Vector2 m_destination;  // from the popup's target, as its offset; in canvas units
  float m_startDelay = 0;
  float m_moveTime = 0;  // seconds; none: it stays at its start
  float m_loopDelay = 0;
  MoveType m_moveType = MoveType::LINEAR;
  LoopType m_loopType = LoopType::NONE;
  std::string m_animatorParameter;  // on while it moves; empty ones are left out
  std::string m_animatorStartTrigger;
  std::string m_animatorEndTrigger;
};
QORV_ENUM(MovingPopupAction::MoveType)
QORV_ENUM(MovingPopupAction::LoopType)

}  // namespace qorv
