// Actions for the objects, effects, sounds and towers of a cinematic.
#pragma once

#include <string>

#include "cinematics/actions/CinematicAction.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

// Completes in the update that runs it, like the other spawn and despawn actions here, whatever
// m_blocking says.
class QorvCinematicSpawnObjectAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicSpawnObjectAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  // The name is also what QorvCinematicDespawnObjectAction passes to the stage, so both have to
  // use the same one.
  std::string m_objectName;
  IntVector2 m_tilePosition;
};

class QorvCinematicSpawnObjectAtTransformAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicSpawnObjectAtTransformAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_objectName;
  // A name that is passed to the stage, not the coordinates themselves.
  std::string m_transform;
};

// The actor is given by name, and the offsets are handed over once, in the update that runs the
// action.
class QorvCinematicSpawnObjectAtActorAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicSpawnObjectAtActorAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_objectName;
  std::string m_actorName;
  Vector3 m_positionOffset;  // relative to the position and direction of the actor
  Vector3 m_rotationOffset;  // degrees
};

class QorvCinematicDespawnObjectAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicDespawnObjectAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_objectName;
};

// Only switches the effect on. It neither waits for its end nor switches it off.
class QorvCinematicPlayFXAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicPlayFXAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_fxName;
};

class QorvCinematicFireAudioEventAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicFireAudioEventAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_eventName;
};

// Does not wait for the tower. A step that depends on the activation cannot rely on this action's
// completion as a sign that it is over.
class QorvCinematicActivateTowerAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicActivateTowerAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  int32_t m_tower = 0;  // the id of the tower's building, also in the actions below
};

// The stage decides how long this takes. If the action is blocking, it completes after that time,
// otherwise in the update that gives the order.
class QorvCinematicTowerTargetActorAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicTowerTargetActorAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  int32_t m_tower = 0;
  std::string m_targetActor;
};

class QorvCinematicTowerTargetTileAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicTowerTargetTileAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  int32_t m_tower = 0;
  // Takes the place of the actor's name. The waiting is the same as for a target actor.
  IntVector2 m_tilePosition;
};

// The only tower action that calls the stage again in later updates, and only while it loops.
class QorvCinematicTowerPlayAnimationAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicTowerPlayAnimationAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  int32_t m_tower = 0;
  std::string m_animation;
  // If false, the animation is requested once, the action completes without waiting for its end,
  // and m_duration is ignored.
  bool m_loop = false;
  // The duration of a loop in seconds. If it is 0 or less, the loop, and with it the timeline, runs until it is
  // stopped.
  float m_duration = -1;
};

}  // namespace qorv
