/*
 * Runs the actor steps of a cinematic by passing them on to the stage. Spawning, despawning,
 * animations and combat mode are single calls that complete in the same update. Moves and turns go
 * through Follow, which starts them once and, for a blocking action, asks the returned data in
 * later updates whether the movement is over. That data is kept in the execution context, not in
 * the action.
 */
#include "cinematics/actions/ActorActions.h"

#include "cinematics/stage/QorvCinematicsStage.h"
#include "cinematics/timelines/ActionTimelineExecutionContext.h"
#include "foundation/types/Describe.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

using Status = KeyFrameAction::ActionStatus;

QORV_DESCRIBE(QorvCinematicActorMoveData) {}
QORV_DESCRIBE(QorvCinematicActorTurnData) {}
QORV_DESCRIBE(QorvCinematicSpawnActorAction) {
  QORV_FIELDS(m_actorName, m_tilePosition);
}
QORV_DESCRIBE(QorvCinematicDespawnActorAction) {
  QORV_FIELDS(m_actorName);
}
QORV_DESCRIBE(QorvCinematicMoveActorToLocationAction) {
  QORV_FIELDS(m_actorName, m_speed, m_tilePosition, m_useRoads);
}
QORV_DESCRIBE(QorvCinematicActorTurnToFaceTileAction) {
  QORV_FIELDS(m_actorName, m_tilePosition);
}
QORV_DESCRIBE(QorvCinematicActorTurnToFaceBuildingAction) {
  QORV_FIELDS(m_actorName, m_buildingID);
}
QORV_DESCRIBE(QorvCinematicActorTurnToFaceActorAction) {
  QORV_FIELDS(m_sourceActor, m_targetActor, m_symmetric);
}
QORV_DESCRIBE(QorvCinematicActorPlayAnimationAction) {
  QORV_FIELDS(m_actorName, m_animationName);
}
QORV_DESCRIBE(QorvCinematicActorSetCombatModeAction) {
  QORV_FIELDS(m_actorName, m_enabled);
}

QorvCinematicActorMoveData::QorvCinematicActorMoveData(UnitInstance* a_actor) : m_actor(a_actor) {}
QorvCinematicActorMoveData::~QorvCinematicActorMoveData() = default;
bool QorvCinematicActorMoveData::Completed() const {
  // An actor that has left the world or is stuck counts as finished. Otherwise a blocking move
  // would hold up the timeline for an arrival that may not come.
  return !m_actor->AddedToWorld || !m_actor->MovingToLocation() || m_actor->Stuck();
}
QorvCinematicActorTurnData::QorvCinematicActorTurnData(UnitInstance* a_actor) : m_actor(a_actor) {}
QorvCinematicActorTurnData::~QorvCinematicActorTurnData() = default;
bool QorvCinematicActorTurnData::Completed() const {
  return !m_actor->AddedToWorld || !m_actor->TurningToTarget();
}

// Calls a_begin once. If the action blocks, the returned data is kept in the context until it is completed.
template <class Data, class Begin>
static Status Follow(const KeyFrameAction& a_action, ActionTimelineExecutionContext& a_context, Begin a_begin) {
  // The action's address is the key, so two actions of the same type in one context do not find
  // each other's data.
  Ref<Data> data = a_context.GetDataByType<Data>(&a_action);
  if (!data) {
    data = a_begin();
    // Without blocking, the data is dropped here. The movement has been started, but nothing
    // follows it.
    if (data && a_action.Blocking()) a_context.AddData(data, &a_action);
  }
  // The null test has to come first. A stage that returns no data completes the action, and so
  // does a movement that is already over in the update that began it.
  return !data || !a_action.Blocking() || data->Completed() ? Status::COMPLETE : Status::INCOMPLETE;
}

Status QorvCinematicSpawnActorAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->SpawnActorAtLocation(m_actorName, m_tilePosition);
  return COMPLETE;
}
Status QorvCinematicDespawnActorAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->DespawnActor(m_actorName);
  return COMPLETE;
}

Status QorvCinematicMoveActorToLocationAction::Run(ActionTimelineExecutionContext& a_context) {
  // Follow knows nothing of the stage, so it has to be tested before the callback uses it.
  if (!m_stage) return COMPLETE;
  return Follow<QorvCinematicActorMoveData>(*this, a_context, [this] {
    return m_stage->MoveActorToLocation(m_actorName, m_tilePosition, m_useRoads, FixedValue(m_speed));
  });
}
Status QorvCinematicActorTurnToFaceTileAction::Run(ActionTimelineExecutionContext& a_context) {
  if (!m_stage) return COMPLETE;
  return Follow<QorvCinematicActorTurnData>(
      *this, a_context, [this] { return m_stage->TurnActorToFaceTile(m_actorName, m_tilePosition); });
}
Status QorvCinematicActorTurnToFaceBuildingAction::Run(ActionTimelineExecutionContext& a_context) {
  if (!m_stage) return COMPLETE;
  return Follow<QorvCinematicActorTurnData>(
      *this, a_context, [this] { return m_stage->TurnActorToFaceBuilding(m_actorName, m_buildingID); });
}
Status QorvCinematicActorTurnToFaceActorAction::Run(ActionTimelineExecutionContext& a_context) {
  if (!m_stage) return COMPLETE;
  // One data object is waited for, even if m_symmetric makes both actors turn.
  return Follow<QorvCinematicActorTurnData>(
      *this, a_context, [this] { return m_stage->TurnActorToFaceActor(m_sourceActor, m_targetActor, m_symmetric); });
}

// Does not wait for the end of the animation, even if m_blocking is set.
Status QorvCinematicActorPlayAnimationAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->PlayAnimationOnActor(m_actorName, m_animationName);
  return COMPLETE;
}
Status QorvCinematicActorSetCombatModeAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->EnableCombatModeOnActor(m_actorName, m_enabled);
  return COMPLETE;
}

}  // namespace qorv
