// Part of QorvCinematicsStage: units, objects and towers that take part in a cinematic.
#include <algorithm>

#include "assets/AssetFactory.h"
#include "cinematics/actions/ActorActions.h"
#include "cinematics/stage/QorvCinematicsStage.h"
#include "client/combat/TowerClientData.h"
#include "client/combat/UnitRenderBehavior.h"
#include "engine/scene/SceneObject.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/TileSize.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

// Each tile is 11 units wide, and the offset leads from its corner to its centre. The -1 puts row
// 0 just below z = 0: tile {0, 0} becomes {5.5, 0, -5.5}, and tile {2, 3} becomes {27.5, 0,
// -38.5}.
FixedVector3 QorvCinematicsStage::ConvertPOITilePositionToWorldPosition(IntVector2 a_tilePosition) {
  constexpr float c_tile = 11;
  const auto x = static_cast<float>(a_tilePosition.X);
  const auto y = static_cast<float>(a_tilePosition.Y);
  return FixedVector3(x * c_tile, 0.0f, (-y - 1) * c_tile) + TILE_CENTER_OFFSET;
}

// --- Actors ---

UnitInstance* QorvCinematicsStage::FindActor(const std::string& a_actorName) const {
  // A map entry alone is not enough. It can be null after DespawnActor, or its unit may have left
  // the world; both count as no actor, so the other functions need only test for null.
  const auto found = m_activeActors.find(a_actorName);
  UnitInstance* actor = found == m_activeActors.end() ? nullptr : found->second.Get();
  return actor && actor->AddedToWorld ? actor : nullptr;
}

// The name must be in the list given to SetActorList. A name whose actor is still in the world is
// not spawned twice, but after DespawnActor it can be used again, since the new unit overwrites
// the old entry.
void QorvCinematicsStage::SpawnActorAtLocation(const std::string& a_actorName, IntVector2 a_tilePosition) {
  const auto entry = std::ranges::find(m_cinematicActors, a_actorName, &CinematicActorEntry::Name);
  GameInstance* game = Current::Game();
  if (entry == m_cinematicActors.end() || FindActor(a_actorName) || !game || !game->CurrentTown) return;
  if (UnitTemplate::IsShieldTemplate(entry->TemplateID)) return;
  const Ref<UnitTemplate> kind = UnitManager::Get().FindUnit(entry->TemplateID);
  if (!kind) return;
  Ref<UnitInstance> actor;
  // A citizen is built from its own CitizenData, created here for the cinematic. Other units are
  // built from the template ID and join the defender side.
  if (kind->IsCitizen) {
    actor = New<CitizenInstance>(New<CitizenData>(entry->TemplateID, 1), *game, -1, true);
  } else {
    actor = New<UnitInstance>(*game, entry->TemplateID, TargetableInstance::BattleSide::Defender, 1, true);
  }
  actor->AddToWorld(ConvertPOITilePositionToWorldPosition(a_tilePosition));
  m_activeActors[a_actorName] = actor;
}

void QorvCinematicsStage::DespawnActor(const std::string& a_actorName) {
  const auto found = m_activeActors.find(a_actorName);
  if (found == m_activeActors.end()) return;
  // Clears the entry before the unit is removed, so FindActor no longer returns it while
  // RemoveFromWorld runs. The key stays in the map with a null value, which ReleaseAll skips.
  if (const Ref<UnitInstance> actor = std::exchange(found->second, nullptr)) actor->RemoveFromWorld();
}

Ref<QorvCinematicActorMoveData> QorvCinematicsStage::MoveActorToLocation(const std::string& a_actorName,
                                                                         IntVector2 a_tilePosition, bool a_useRoads,
                                                                         FixedValue a_speed) {
  UnitInstance* actor = FindActor(a_actorName);
  if (!actor) return nullptr;
  const FixedVector3 target = ConvertPOITilePositionToWorldPosition(a_tilePosition);
  // Converts tiles per second to world units per second. A value of 0 or less stays so, which
  // keeps its meaning of usual speed. It is set on every move, so a speed from an earlier move
  // does not linger.
  actor->SetCinematicMoveSpeed(a_speed * TILE_SIZE);
  // The road setting is changed just for the MoveToTarget call and then put back, so a_useRoads
  // does not affect later moves of this unit. Restoring it before the call would make the
  // parameter useless.
  const bool usedRoads = actor->UseRoadsWhenPathing();
  actor->SetUseRoadsWhenPathing(a_useRoads);
  actor->MoveToTarget(target, false, true);
  actor->SetUseRoadsWhenPathing(usedRoads);
  return New<QorvCinematicActorMoveData>(actor);
}

// Accepts null so that callers can pass the result of FindActor directly; null then tells them
// that there is no turn to wait for.
static Ref<QorvCinematicActorTurnData> Turn(UnitInstance* a_actor, FixedVector3 a_position) {
  if (!a_actor) return nullptr;
  a_actor->TurnToFaceTarget(a_position);
  return New<QorvCinematicActorTurnData>(a_actor);
}
Ref<QorvCinematicActorTurnData> QorvCinematicsStage::TurnActorToFaceTile(const std::string& a_actorName,
                                                                         IntVector2 a_tilePosition) {
  return Turn(FindActor(a_actorName), ConvertPOITilePositionToWorldPosition(a_tilePosition));
}
Ref<QorvCinematicActorTurnData> QorvCinematicsStage::TurnActorToFaceBuilding(const std::string& a_actorName,
                                                                             int32_t a_buildingID) {
  const TownInstance* town = Current::Town();
  const BuildingInstance* building = town ? town->GetBuildingById(a_buildingID) : nullptr;
  return building ? Turn(FindActor(a_actorName), building->Position()) : nullptr;
}
Ref<QorvCinematicActorTurnData> QorvCinematicsStage::TurnActorToFaceActor(const std::string& a_sourceActor,
                                                                          const std::string& a_targetActor,
                                                                          bool a_symmetric) {
  UnitInstance* source = FindActor(a_sourceActor);
  UnitInstance* target = FindActor(a_targetActor);
  if (!source || !target) return nullptr;
  // The target turns as well, but the returned data belongs to the source alone, so a caller
  // waiting on it does not wait for the target.
  if (a_symmetric) target->TurnToFaceTarget(source->Position());
  return Turn(source, target->Position());
}

void QorvCinematicsStage::PlayAnimationOnActor(const std::string& a_actorName, const std::string& a_animationName) {
  if (auto* view = UnitRenderBehavior::Of(FindActor(a_actorName))) view->PlayCinematicAnimation(a_animationName);
}
void QorvCinematicsStage::EnableCombatModeOnActor(const std::string& a_actorName, bool a_enabled) {
  // Only citizens have a combat mode; for other units the cast gives null and nothing happens.
  if (auto* citizen = As<CitizenInstance>(FindActor(a_actorName))) citizen->SetCombatMode(a_enabled);
}

// --- Objects ---

SceneObject* QorvCinematicsStage::SpawnObject(const std::string& a_objectName) {
  // Each name stands for one object at a time: while FindObject still knows it, a second spawn
  // returns null, and so does a name without a prefab entry.
  const auto found = std::ranges::find(m_objectPrefabs, a_objectName, &StageObjectData::m_name);
  if (found == m_objectPrefabs.end() || FindObject(a_objectName)) return nullptr;
  AssetFactory* factory = AssetFactory::Instance();
  SceneObject* object =
      factory->IsAssetAvailable(found->m_objectTID) ? factory->InstantiateAsset(found->m_objectTID) : nullptr;
  AddObject(a_objectName, object, false);
  return object;
}

void QorvCinematicsStage::SpawnObjectAtLocation(const std::string& a_objectName, IntVector2 a_tilePosition) {
  SceneObject* object = SpawnObject(a_objectName);
  if (object) object->SetPosition(ConvertPOITilePositionToWorldPosition(a_tilePosition).ToVector());
}
void QorvCinematicsStage::SpawnObjectAtTransform(const std::string& a_objectName, const std::string& a_transformName) {
  // The transform is looked up before spawning, so an unknown name does not leave an object
  // standing at its default place.
  const auto place = std::ranges::find(m_stageTransforms, a_transformName, &StageTransformData::m_name);
  if (place == m_stageTransforms.end() || !place->m_transform) return;
  SceneObject* object = SpawnObject(a_objectName);
  if (!object) return;
  object->SetPosition(place->m_transform->Position());
  object->SetRotation(place->m_transform->Rotation());
  object->SetLocalScale(place->m_transform->LocalScale());
}
void QorvCinematicsStage::SpawnObjectAtActor(const std::string& a_objectName, const std::string& a_actorName,
                                             Vector3 a_positionOffset, Vector3 a_rotationOffset) {
  const UnitInstance* actor = FindActor(a_actorName);
  // Spawns only once the actor is known, for the same reason as in SpawnObjectAtTransform.
  SceneObject* object = actor ? SpawnObject(a_objectName) : nullptr;
  if (!object) return;
  const UnitRenderBehavior* view = UnitRenderBehavior::Of(actor);
  // With a view, the offset is in the actor's own space and turns with it. Without one, it is
  // added along the world axes: an actor at {27.5, 0, -38.5} and an offset of {0, 2, 0} give
  // {27.5, 2, -38.5}.
  object->SetPosition(view ? view->Owner().PointToWorld(a_positionOffset)
                           : actor->Position().ToVector() + a_positionOffset);
  // The actor's heading is the left factor, so a_rotationOffset is relative to the way the actor
  // faces. An actor at 90 degrees with a yaw offset of 45 gives 135.
  object->SetRotation(Quaternion::FromEuler({0, FixedMath::ToDeg(actor->Rotation()), 0}) *
                      Quaternion::FromEuler(a_rotationOffset));
}

// --- Towers ---

TowerControl* QorvCinematicsStage::FindTower(int32_t a_towerID) {
  // ID 0 means no tower and skips the lookup. A building that lacks a template or is not a defense
  // building also gives null, so callers cannot aim or animate ordinary buildings.
  const TownInstance* town = a_towerID == 0 ? nullptr : Current::Town();
  const BuildingInstance* building = town ? town->GetBuildingById(a_towerID) : nullptr;
  const bool isTower = building && building->Template() && building->Template()->IsDefenseBuilding();
  return isTower ? building->TowerControl.Get() : nullptr;
}
TowerClientData* QorvCinematicsStage::FindTowerView(int32_t a_towerID) {
  const TowerControl* tower = FindTower(a_towerID);
  // The simulation only hands out a general view; the cast gives null if it is not a
  // TowerClientData, and the functions for the view then do nothing.
  return tower ? dynamic_cast<TowerClientData*>(&tower->View()) : nullptr;
}

void QorvCinematicsStage::ActivateTower(int32_t a_towerID) {
  if (TowerClientData* view = FindTowerView(a_towerID)) view->ActivateForCinematic();
}
int32_t QorvCinematicsStage::TowerTargetActor(int32_t a_towerID, const std::string& a_actorName) {
  TowerControl* tower = FindTower(a_towerID);
  UnitInstance* actor = FindActor(a_actorName);
  // Without a tower or actor the duration is 0 ticks, so there is nothing to wait for.
  return tower && actor ? tower->CinematicTurnToUnit(*actor) : 0;
}
int32_t QorvCinematicsStage::TowerTargetTile(int32_t a_towerID, IntVector2 a_tilePosition) {
  TowerControl* tower = FindTower(a_towerID);
  return tower ? tower->CinematicTurnToPosition(ConvertPOITilePositionToWorldPosition(a_tilePosition)) : 0;
}
void QorvCinematicsStage::TowerPlayAnimation(int32_t a_towerID, const std::string& a_animationName) {
  TowerClientData* view = FindTowerView(a_towerID);
  // The view is asked first, so a name it does not accept for cinematics is ignored.
  if (view && view->CanPlayAnimationInCinematic(a_animationName)) view->CinematicPlayAnimation(a_animationName);
}

}  // namespace qorv
