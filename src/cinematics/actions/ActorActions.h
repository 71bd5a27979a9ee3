// Actions for the actors of a cinematic. A blocking action that moves or turns an actor completes when the movement is
// over.
#pragma once

#include <string>

#include "cinematics/actions/CinematicAction.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

// A forward declaration is enough here because the constructors and destructors that handle the
// reference are defined in the source file, which includes the full type.
class UnitInstance;

// Completed when the actor no longer walks: it has arrived, was stopped, is stuck, or was removed from the town.
class QorvCinematicActorMoveData final : public ActionTimelineData {
  QORV_TYPE(QorvCinematicActorMoveData, ActionTimelineData)
 public:
  // The actor must not be null, since Completed reads it without a test.
  explicit QorvCinematicActorMoveData(UnitInstance* a_actor);
  ~QorvCinematicActorMoveData() override;
  bool Completed() const;

 private:
  Ref<UnitInstance> m_actor;
};
// Completed when the actor no longer turns or is no longer in the world. Unlike a move, a turn
// does not ask whether the actor is stuck.
class QorvCinematicActorTurnData final : public ActionTimelineData {
  QORV_TYPE(QorvCinematicActorTurnData, ActionTimelineData)
 public:
  explicit QorvCinematicActorTurnData(UnitInstance* a_actor);
  ~QorvCinematicActorTurnData() override;
  bool Completed() const;

 private:
  Ref<UnitInstance> m_actor;
};

// Completes in the update that runs it, so m_blocking has no effect.
class QorvCinematicSpawnActorAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicSpawnActorAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  // The name under which the stage is asked for this actor. Other actions reach the same actor by
  // using the same name.
  std::string m_actorName;
  IntVector2 m_tilePosition;
};

class QorvCinematicDespawnActorAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicDespawnActorAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
};

// Keeps no progress of its own: a blocking move finds its QorvCinematicActorMoveData in the
// context again in the next update.
class QorvCinematicMoveActorToLocationAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicMoveActorToLocationAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
  float m_speed = -1;  // tiles per second; -1: the actor's usual speed
  IntVector2 m_tilePosition;
  // Handed to the stage together with the speed and the target when the move begins. Later changes
  // of these fields do not reach a move under way.
  bool m_useRoads = false;
};

class QorvCinematicActorTurnToFaceTileAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicActorTurnToFaceTileAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
  IntVector2 m_tilePosition;
};

// Waits in the same way as the turn to a tile. Only the target differs, which is given by the id
// of a building.
class QorvCinematicActorTurnToFaceBuildingAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicActorTurnToFaceBuildingAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
  int32_t m_buildingID = 0;
};

// The source is the actor that turns in any case. The target turns only if m_symmetric is set.
class QorvCinematicActorTurnToFaceActorAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicActorTurnToFaceActorAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_sourceActor;
  std::string m_targetActor;
  bool m_symmetric = false;  // the target also turns to the source
};

class QorvCinematicActorPlayAnimationAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicActorPlayAnimationAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
  std::string m_animationName;
};

class QorvCinematicActorSetCombatModeAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicActorSetCombatModeAction, QorvCinematicAction)
 public:
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  std::string m_actorName;
  // With the default, the action switches combat mode off. Content has to set it to switch the
  // mode on.
  bool m_enabled = false;
};

}  // namespace qorv
