// Base of what happens on a stage (CinematicsStage). An action calls the stage of the object that has the timelines,
// and waits for what it has begun only if it blocks; else the stage carries it on by itself. Without a stage it is over
// at once.
#pragma once

#include "cinematics/timelines/KeyFrameAction.h"
#include "foundation/time/Clock.h"

namespace qorv {

class CinematicsStage;
class QorvCinematicsStage;

class CinematicAction : public KeyFrameAction {
  QORV_TYPE(CinematicAction, KeyFrameAction)
 public:
  bool Blocking() const override { return m_blocking; }
  void InitializeAction(SceneObject* a_owner, KeyFrame* a_parent) override;
  void Reset() override { m_endTime = -1; }

 protected:
  // Begins it once; a_begin gives the seconds that it takes.
  template <class Begin>
  ActionStatus RunTimed(Begin a_begin) {
    if (!m_stage) return ActionStatus::COMPLETE;
    if (m_endTime < 0) {
      const float seconds = a_begin();
      if (!Blocking()) return ActionStatus::COMPLETE;
      m_endTime = Clock::Game() + seconds;
    }
    return m_endTime <= Clock::Game() ? ActionStatus::COMPLETE : ActionStatus::INCOMPLETE;
  }

  bool m_blocking = false;  // set in the content

  CinematicsStage* m_stage = nullptr;  // on the object that owns the run
  float m_endTime = -1;                // on the game clock; -1: not begun
};

// Those that need the stage of this game.
class QorvCinematicAction : public CinematicAction {
  QORV_TYPE(QorvCinematicAction, CinematicAction)
 public:
  void InitializeAction(SceneObject* a_owner, KeyFrame* a_parent) override;

 protected:
  QorvCinematicsStage* m_stage = nullptr;
};

}  // namespace qorv
