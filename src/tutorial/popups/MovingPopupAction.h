// A popup that moves from one place to another, for example a hand that shows how to drag something. The movement can
// be repeated.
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
    RESET,    // repeats the movement from the start
    REVERSE,  // moves back and forth
  };

  void Start() override;

 protected:
  // Moves the popup as configured by the fields below. After CleanUp, the current pass is completed. Ends immediately
  // if the popup is destroyed.
  Routine MovePopup();
  void PlaceAnew(const MainUICanvas& a_canvas) override;
  // Returns the end of the movement, in the space of the popup's parent. Called in each frame, because the view may
  // move.
  virtual Vector2 End() const;

  Ref<SceneObject> m_endTarget;  // null: m_destination is used

  Vector2 m_destination;  // relative to the popup's target, like m_positionOffset; in canvas units
  float m_startDelay = 0;
  float m_moveTime = 0;  // seconds; 0: the popup stays at its start
  float m_loopDelay = 0;
  MoveType m_moveType = MoveType::LINEAR;
  LoopType m_loopType = LoopType::NONE;
  std::string m_animatorParameter;  // a parameter that is true during the movement; empty: none
  std::string m_animatorStartTrigger;
  std::string m_animatorEndTrigger;

 private:
  Vector2 m_start;  // in the space of the popup's parent
};
QORV_ENUM(MovingPopupAction::MoveType)
QORV_ENUM(MovingPopupAction::LoopType)

}  // namespace qorv
