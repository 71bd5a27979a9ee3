/*
 * Runs the object, effect, sound and tower steps of a cinematic. Most are one call to the stage
 * and complete in the same update. The two target actions let RunTimed wait for a duration that
 * the stage returns in ticks. The looping tower animation keeps its own end time in the inherited
 * m_endTime instead.
 */
#include "cinematics/actions/PropActions.h"

#include "cinematics/stage/QorvCinematicsStage.h"
#include "client/sound/AudioManager.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/GameLogicProcessManager.h"

namespace qorv {

using Status = KeyFrameAction::ActionStatus;

QORV_DESCRIBE(QorvCinematicSpawnObjectAction) {
  QORV_FIELDS(m_objectName, m_tilePosition);
}
QORV_DESCRIBE(QorvCinematicSpawnObjectAtTransformAction) {
  QORV_FIELDS(m_objectName, m_transform);
}
QORV_DESCRIBE(QorvCinematicSpawnObjectAtActorAction) {
  QORV_FIELDS(m_objectName, m_actorName, m_positionOffset, m_rotationOffset);
}
QORV_DESCRIBE(QorvCinematicDespawnObjectAction) {
  QORV_FIELDS(m_objectName);
}
QORV_DESCRIBE(QorvCinematicPlayFXAction) {
  QORV_FIELDS(m_fxName);
}
QORV_DESCRIBE(QorvCinematicFireAudioEventAction) {
  QORV_FIELDS(m_eventName);
}
QORV_DESCRIBE(QorvCinematicActivateTowerAction) {
  QORV_FIELDS(m_tower);
}
QORV_DESCRIBE(QorvCinematicTowerTargetActorAction) {
  QORV_FIELDS(m_tower, m_targetActor);
}
QORV_DESCRIBE(QorvCinematicTowerTargetTileAction) {
  QORV_FIELDS(m_tower, m_tilePosition);
}
QORV_DESCRIBE(QorvCinematicTowerPlayAnimationAction) {
  QORV_FIELDS(m_tower, m_animation, m_loop, m_duration);
}

Status QorvCinematicSpawnObjectAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->SpawnObjectAtLocation(m_objectName, m_tilePosition);
  return COMPLETE;
}
Status QorvCinematicSpawnObjectAtTransformAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->SpawnObjectAtTransform(m_objectName, m_transform);
  return COMPLETE;
}
Status QorvCinematicSpawnObjectAtActorAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->SpawnObjectAtActor(m_objectName, m_actorName, m_positionOffset, m_rotationOffset);
  return COMPLETE;
}
Status QorvCinematicDespawnObjectAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->DespawnObject(m_objectName);
  return COMPLETE;
}
Status QorvCinematicPlayFXAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->SetElementActive(CinematicElementCategory::EFFECT, m_fxName, true);
  return COMPLETE;
}
Status QorvCinematicFireAudioEventAction::Run(ActionTimelineExecutionContext&) {
  // The only action here that needs no stage. Without an audio manager the event is dropped.
  if (AudioManager::HasInstance()) AudioManager::Instance()->FireEvent(m_eventName);
  return COMPLETE;
}

// --- Towers ---

Status QorvCinematicActivateTowerAction::Run(ActionTimelineExecutionContext&) {
  if (m_stage) m_stage->ActivateTower(m_tower);
  return COMPLETE;
}

static float SecondsOf(int32_t a_ticks) {
  // Divides as fixed-point numbers to keep the fraction. If a second had 20 ticks, 30 ticks would
  // give 1.5, where an integer division would give 1.
  return (FixedValue(a_ticks) / FixedValue(GameLogicProcessManager::c_ticksPerSecond)).ToFloat();
}
Status QorvCinematicTowerTargetActorAction::Run(ActionTimelineExecutionContext&) {
  // RunTimed tests only the stage pointer of the base class. The callback uses the
  // QorvCinematicsStage, which can be null on its own, so it is tested here.
  if (!m_stage) return COMPLETE;
  return RunTimed([this] { return SecondsOf(m_stage->TowerTargetActor(m_tower, m_targetActor)); });
}
Status QorvCinematicTowerTargetTileAction::Run(ActionTimelineExecutionContext&) {
  if (!m_stage) return COMPLETE;
  return RunTimed([this] { return SecondsOf(m_stage->TowerTargetTile(m_tower, m_tilePosition)); });
}

// Requests the animation in every update while it loops. The tower starts it again whenever it is idle.
Status QorvCinematicTowerPlayAnimationAction::Run(ActionTimelineExecutionContext&) {
  if (!m_stage) return COMPLETE;
  m_stage->TowerPlayAnimation(m_tower, m_animation);
  if (!m_loop) return COMPLETE;
  // Set in the first update only, as m_endTime is no longer negative afterwards. Reset makes it
  // negative again, so the duration starts anew.
  if (m_duration > 0 && m_endTime < 0) m_endTime = Clock::Game() + m_duration;
  // Started at 10 with a duration of 2, the loop is incomplete up to and including 12 and
  // completes in the first update after that. Without a duration, m_endTime stays at -1 and the
  // action never completes by itself. Blocking is not asked.
  return m_endTime < 0 || Clock::Game() <= m_endTime ? INCOMPLETE : COMPLETE;
}

}  // namespace qorv
