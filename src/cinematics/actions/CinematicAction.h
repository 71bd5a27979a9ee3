// Base class of actions on a CinematicsStage. The stage is a component of the object that plays the timeline. Moves and
// turns are carried out by the stage; an action waits for their end only if it is blocking. Without a stage, actions
// complete immediately.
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
  // Calls a_begin once, which returns the duration in seconds. A blocking action completes after that time.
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

  bool m_blocking = false;  // Set by the content.

  CinematicsStage* m_stage = nullptr;  // on the object that plays the timeline; may be null
  double m_endTime = -1;               // in Clock::Game() time; -1: not set
};

// Base class of actions that need a QorvCinematicsStage.
class QorvCinematicAction : public CinematicAction {
  QORV_TYPE(QorvCinematicAction, CinematicAction)
 public:
  void InitializeAction(SceneObject* a_owner, KeyFrame* a_parent) override;

 protected:
  QorvCinematicsStage* m_stage = nullptr;
};

}  // namespace qorv
