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
  // Moves the popup. Called after PopupAction has placed it.
  virtual Routine MovePopup();
  void PlaceAnew(const MainUICanvas& a_canvas) override;

  // Makes the popup move from its target to a_end.
  void SetDestination(const Ref<SceneObject>& a_end);
  // Moves the popup between two positions in the space of its parent, as configured by the fields below. After CleanUp,
  // the current pass is completed. Ends immediately if the popup is destroyed.
  Routine Glide(Vector2 a_start, Vector2 a_end);

  Vector2 m_destination;  // relative to the popup's target, like m_positionOffset; in canvas units
  float m_startDelay = 0;
  float m_moveTime = 0;  // seconds; 0: the popup stays at its start
  float m_loopDelay = 0;
  MoveType m_moveType = MoveType::LINEAR;
  LoopType m_loopType = LoopType::NONE;
  std::string m_animatorParameter;  // a parameter that is true during the movement; empty: none
  std::string m_animatorStartTrigger;
  std::string m_animatorEndTrigger;
};
QORV_ENUM(MovingPopupAction::MoveType)
QORV_ENUM(MovingPopupAction::LoopType)

}  // namespace qorv
