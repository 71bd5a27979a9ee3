#include "cinematics/stage/CinematicsStage.h"

#include "assets/AssetFactory.h"
#include "cinematics/timelines/ActionTimelineBehavior.h"
#include "client/sound/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Playlists.h"
#include "engine/view/Camera.h"
#include "engine/view/Particles.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/ports/CinematicPort.h"
#include "ui/base/UIUtils.h"

namespace qorv {

using enum CinematicElementCategory;

QORV_DESCRIBE_ENUM(CinematicElementCategory) {
  QORV_MEMBERS(CinematicElementCategory, ACTOR, OBJECT, STAGE_TRANSFORM, CAMERA, EFFECT);
}
QORV_DESCRIBE_STRUCT(CinematicsStage::StageObjectData) {
  QORV_FIELDS(m_name, m_objectTID);
}
QORV_DESCRIBE_STRUCT(CinematicsStage::StageActorData) {
  QORV_FIELDS(m_name, m_actorTID, m_actorGradient);
}
QORV_DESCRIBE_STRUCT(CinematicsStage::StageTransformData) {
  QORV_FIELDS(m_name, m_transform);
}
QORV_DESCRIBE_STRUCT(CinematicsStage::ParticleSystemData) {
  QORV_FIELDS(m_name, m_particleSystem);
}
QORV_DESCRIBE_STRUCT(CinematicsStage::EasingCurveData) {
  QORV_FIELDS(m_name, m_animCurve);
}
QORV_DESCRIBE_STRUCT(CinematicsStage::BehaviorData) {
  QORV_FIELDS(m_name, m_behavior);
}
QORV_DESCRIBE(CinematicsStage) {
  QORV_FIELDS(m_testSceneAutoPlay, m_actionTimelineBehavior, m_objectPrefabs, m_actorPrefabs, m_cameraContainer,
              m_mainCamera, m_stageTransforms, m_stageParticleSystems, m_easingCurveData, m_behaviorData);
}

LogSubSystem& CinematicsStage::SubSys = LogSubSystem::Create("CinematicsStage", LogLevel::All);
Event<bool> CinematicsStage::CinematicSetPausedEvent;
Event<> CinematicsStage::CinematicSkippedEvent;
Event<> CinematicsStage::CinematicCanceledEvent;
Event<bool> CinematicsStage::CinematicSetSkippableEvent;

CinematicsStage::CinematicsStage() = default;
CinematicsStage::~CinematicsStage() = default;

template <class T>
static T* FindIn(const std::map<std::string, Ref<T>>& a_table, const std::string& a_key) {
  const auto found = a_table.find(a_key);
  return found == a_table.end() ? nullptr : found->second.Get();
}
// Does nothing if the name is empty or already used.
template <class T>
static void AddTo(std::map<std::string, T>& a_table, const std::string& a_key, T a_element) {
  if (!a_key.empty()) a_table.try_emplace(a_key, std::move(a_element));
}

// --- Setup ---

ActionTimelineBehavior* CinematicsStage::ActionTimelineBehavior() {
  if (!m_actionTimelineBehavior) m_actionTimelineBehavior = Get<qorv::ActionTimelineBehavior>();
  return m_actionTimelineBehavior.Get();
}

void CinematicsStage::Initialize() {
  if (!ActionTimelineBehavior()) return;
  m_actionTimelineBehavior->Initialize();
  BuildTables();
}

void CinematicsStage::BuildTables() {
  for (const StageTransformData& place : m_stageTransforms) AddTo(m_transforms, place.m_name, place.m_transform);
  for (const EasingCurveData& easing : m_easingCurveData) AddTo(m_easingCurves, easing.m_name, easing.m_animCurve);
  for (const ParticleSystemData& effect : m_stageParticleSystems) {
    AddTo(m_particleSystems, effect.m_name, effect.m_particleSystem);
  }
  for (const BehaviorData& behavior : m_behaviorData) AddTo(m_behaviors, behavior.m_name, behavior.m_behavior);
}

void CinematicsStage::InstantiateElements() {
  for (const StageObjectData& object : m_objectPrefabs) {
    AddObject(object.m_name, AssetFactory::Get().InstantiateAsset(object.m_objectTID), true);
  }
  for (const StageActorData& actor : m_actorPrefabs) {
    AddActor(actor.m_name, AssetFactory::Get().InstantiateComponent<qorv::ActionTimelineBehavior>(actor.m_actorTID));
  }
}

void CinematicsStage::AddObject(const std::string& a_key, SceneObject* a_stageObject, bool a_hideObject) {
  if (!a_stageObject || FindObject(a_key)) return;
  if (a_hideObject) a_stageObject->SetActive(false);
  m_objects[a_key] = a_stageObject;
}
void CinematicsStage::AddActor(const std::string& a_key, qorv::ActionTimelineBehavior* a_actorObject) {
  if (!a_actorObject || FindIn(m_actors, a_key)) return;
  SceneObject& actor = a_actorObject->Owner();
  SceneObject* holder = SceneObject::New(actor.Name() + " Wrapper");
  holder->SetPosition(actor.Position());
  holder->SetRotation(actor.Rotation());
  auto* wrapper = holder->Add<ActorWrapper>();
  wrapper->SetActorBehavior(a_actorObject);
  actor.SetParent(holder, Keep::World);
  m_actors[a_key] = wrapper;
  holder->SetActive(false);
}
void CinematicsStage::AddTransform(const std::string& a_key, SceneObject* a_transform) {
  AddTo(m_transforms, a_key, Ref(a_transform));
}

void CinematicsStage::OnStarted() {
  if (!m_testSceneAutoPlay || IsClientReady()) return;
  InitClient();
  Start(AutoPlayCR());
}
Routine CinematicsStage::AutoPlayCR() {
  co_await While([this] { return !IsClientReady(); });
  Initialize();
  InstantiateElements();
  Play();
}

// --- Playing ---

void CinematicsStage::Play() {
  RegisterCinematicPlayHandlers();
  m_skippable = true;
  ActionTimelineParamData data{.m_actionName = PLAY_CINEMATIC};
  InitCinematicTimelineData(data);
  if (ActionTimelineBehavior()) m_actionTimelineBehavior->StartAction(data);
}

void CinematicsStage::RegisterCinematicPlayHandlers() {
  UnregisterCinematicPlayHandlers();
  CinematicSkippedEvent.Add(this, &CinematicsStage::CinematicSkipHandler);
  CinematicSetPausedEvent.Add(this, &CinematicsStage::CinematicPauseHandler);
  CinematicCanceledEvent.Add(this, &CinematicsStage::CinematicCanceledHandler);
}
void CinematicsStage::UnregisterCinematicPlayHandlers() {
  CinematicSkippedEvent.Remove(this, &CinematicsStage::CinematicSkipHandler);
  CinematicSetPausedEvent.Remove(this, &CinematicsStage::CinematicPauseHandler);
  CinematicCanceledEvent.Remove(this, &CinematicsStage::CinematicCanceledHandler);
}

void CinematicsStage::CinematicPauseHandler(bool a_paused) {
  if (ActionTimelineBehavior()) m_actionTimelineBehavior->SetRuntimePause(a_paused);
}

void CinematicsStage::SkipCinematic() {
  if (!m_skippable) return;
  if (ActionTimelineBehavior()) m_actionTimelineBehavior->Stop();
  HandleCinematicComplete();
  UnregisterCinematicPlayHandlers();
}

void CinematicsStage::CancelCinematic() {
  m_skippable = false;
  if (ActionTimelineBehavior()) m_actionTimelineBehavior->Stop();
  CleanUp();
  Destroy(&Owner());
  UnregisterCinematicPlayHandlers();
}

// Raises CinematicCompleteEvent last, so that its listeners find everything restored, except after an outro (see
// QorvCinematicsStage::PlayOutro).
void CinematicsStage::HandleCinematicComplete() {
  CleanUp();
  SetSkippable(false);
  OnCinematicComplete();
  CinematicStage::CinematicCompleteEvent.Raise(CinematicResponse::CINEMATIC_COMPLETE);
}

void CinematicsStage::SetSkippable(bool a_skippable) {
  m_skippable = a_skippable;
  CinematicSetSkippableEvent.Raise(a_skippable);
}

void CinematicsStage::CleanUp() {
  m_activeInterpolations.clear();
  for (const auto& [key, object] : std::exchange(m_objects, {})) Destroy(object);
  for (const auto& [key, actor] : std::exchange(m_actors, {})) {
    if (actor) Destroy(&actor->Owner());
  }
}

void CinematicsStage::OnDestroyed() {
  CleanUp();
  UnregisterCinematicPlayHandlers();
}

// --- Elements ---

SceneObject* CinematicsStage::FindTransform(const std::string& a_key) const {
  return FindIn(m_transforms, a_key);
}
SceneObject* CinematicsStage::FindObject(const std::string& a_key) const {
  return FindIn(m_objects, a_key);
}
const Curve* CinematicsStage::FindEasing(const std::string& a_key) const {
  const auto found = m_easingCurves.find(a_key);
  return found == m_easingCurves.end() ? nullptr : &found->second;
}
SceneObject* CinematicsStage::FindElement(CinematicElementCategory a_category, const std::string& a_key) const {
  const ActorWrapper* actor = a_category == ACTOR ? FindIn(m_actors, a_key) : nullptr;
  if (actor) return &actor->Owner();
  if (a_category == OBJECT) return FindObject(a_key);
  return a_category == STAGE_TRANSFORM ? FindTransform(a_key) : nullptr;
}
void CinematicsStage::DestroyObject(const std::string& a_key) {
  Destroy(FindObject(a_key));
  m_objects.erase(a_key);
}

void CinematicsStage::SetElementActive(CinematicElementCategory a_category, const std::string& a_key, bool a_active) {
  if (a_category != EFFECT) return UIUtils::SetActive(Ref(FindElement(a_category, a_key)), a_active);
  Particles* effect = FindIn(m_particleSystems, a_key);
  if (effect) a_active ? effect->Play() : effect->Stop();
}

void CinematicsStage::PlaceElement(CinematicElementCategory a_category, const std::string& a_key,
                                   const std::string& a_transformKey) {
  const SceneObject* place = FindTransform(a_transformKey);
  if (!place) return;
  SceneObject* placed = a_category == CAMERA ? TakeCamera() : FindElement(a_category, a_key);
  if (!placed) return;
  placed->SetPosition(place->Position());
  placed->SetRotation(place->Rotation());
}

void CinematicsStage::ScaleElement(CinematicElementCategory a_category, const std::string& a_key,
                                   const std::string& a_transformKey) {
  SceneObject* scaled = a_category == STAGE_TRANSFORM ? nullptr : FindElement(a_category, a_key);
  const SceneObject* place = FindTransform(a_transformKey);
  if (scaled && place) scaled->SetLocalScale(place->LocalScale());
}

void CinematicsStage::InterpolateElement(CinematicElementCategory a_category, float a_duration,
                                         const std::string& a_elementKey, const std::string& a_transformKey,
                                         const std::string& a_easingKey) {
  if (a_category == CAMERA) return InterpolateMainCamera(a_duration, a_elementKey, a_easingKey);
  SceneObject* moved = FindElement(a_category, a_elementKey);
  SceneObject* goal = FindTransform(a_transformKey);
  if (moved != goal) Interpolate(moved, goal, a_duration, a_easingKey);
}
void CinematicsStage::InterpolateMainCamera(float a_duration, const std::string& a_transformKey,
                                            const std::string& a_easingKey) {
  if (SceneObject* goal = FindTransform(a_transformKey)) Interpolate(TakeCamera(), goal, a_duration, a_easingKey);
}

void CinematicsStage::Interpolate(SceneObject* a_moved, SceneObject* a_goal, float a_duration,
                                  const std::string& a_easingKey) {
  const Curve* easing = FindEasing(a_easingKey);
  if (!a_moved || !a_goal || !easing) return;
  m_activeInterpolations.push_back({.moved = a_moved,
                                    .goal = a_goal,
                                    .easing = easing,
                                    .duration = a_duration,
                                    .timer = 0,
                                    .position = a_moved->Position(),
                                    .rotation = a_moved->Rotation(),
                                    .scale = a_moved->LocalScale()});
}

// If several interpolations move the same object, the last one wins. Easing curves may return values above 1, which
// lead beyond the target.
void CinematicsStage::OnFrame() {
  std::erase_if(m_activeInterpolations, [](InterpolationData& a_way) {
    if (!a_way.moved || !a_way.goal) return true;
    a_way.timer += Clock::Step();
    const bool isOver = a_way.timer > a_way.duration;
    if (isOver) {
      a_way.moved->SetPosition(a_way.goal->Position());
      a_way.moved->SetRotation(a_way.goal->Rotation());
      a_way.moved->SetLocalScale(a_way.goal->LocalScale());
      return true;
    }
    const float share = a_way.easing->At(a_way.duration > 0 ? a_way.timer / a_way.duration : 1);
    // Values that are equal to the target from the start are not set, so that other interpolations can change them.
    const Vector3 position = a_way.goal->Position(), scale = a_way.goal->LocalScale();
    const Quaternion rotation = a_way.goal->Rotation();
    if (a_way.position != position) a_way.moved->SetPosition(LerpUnclamped(a_way.position, position, share));
    if (a_way.rotation != rotation) a_way.moved->SetRotation(LerpUnclamped(a_way.rotation, rotation, share));
    if (a_way.scale != scale) a_way.moved->SetLocalScale(LerpUnclamped(a_way.scale, scale, share));
    return false;
  });
}

void CinematicsStage::PlayActorAnimation(const std::string& a_actorKey, const std::string& a_animationName,
                                         bool a_allowLoop) {
  const ActorWrapper* actor = FindIn(m_actors, a_actorKey);
  if (!actor || !actor->ActorBehavior()) return;
  actor->ActorBehavior()->StartAction(
      {.m_actionName = a_animationName, .m_data = New<CinematicsAnimationData>(a_allowLoop)});
}
void CinematicsStage::StopActorAnimation(const std::string& a_actorKey) {
  const ActorWrapper* actor = FindIn(m_actors, a_actorKey);
  if (actor && actor->ActorBehavior()) actor->ActorBehavior()->Stop();
}

void CinematicsStage::InvokeMethod(const std::string& a_behaviorKey, const std::string& a_method) {
  if (Component* behavior = FindIn(m_behaviors, a_behaviorKey)) behavior->Call(a_method);
}

void CinematicsStage::ShakeMainCamera(const std::string& a_cameraAnimation) {
  if (m_mainCamera) UIUtils::SetTrigger(Ref(m_mainCamera->Get<Animator>()), a_cameraAnimation);
}

// --- Music and sounds ---

// Controls the music of the town and the world map. PlayMusic replaces its playlist, and StopMusic restores it.
static constexpr const char* c_music = "PlaylistController_Idle";
void CinematicsStage::PlayMusic(const std::string& a_musicPlayList) {
  const PlaylistController* music = PlaylistController::Find(c_music);
  if (m_musicBefore.empty() && music && music->Current()) m_musicBefore = music->Current()->name;
  if (AudioManager::HasInstance()) AudioManager::Instance()->StartMusic(a_musicPlayList, c_music, true);
}
void CinematicsStage::StopMusic() {
  if (!AudioManager::HasInstance()) return;
  if (m_musicBefore.empty()) return AudioManager::Instance()->StopMusic(c_music);
  AudioManager::Instance()->StartMusic(m_musicBefore, c_music, true);
}
void CinematicsStage::PlaySound(const std::string& a_group, int32_t a_bankTemplateID,
                                const std::string& a_transformKey) {
  if (!AudioManager::HasInstance()) return;
  if (SceneObject* place = FindTransform(a_transformKey)) {
    AudioManager::Instance()->Play(place, a_group, a_bankTemplateID);
  } else {
    AudioManager::Instance()->Play(a_group, a_bankTemplateID);
  }
}
void CinematicsStage::StopSound(const std::string& a_soundName, const std::string& a_transformKey) {
  constexpr float c_fade = 1;
  if (AudioManager::HasInstance()) AudioManager::Instance()->Stop(FindTransform(a_transformKey), a_soundName, c_fade);
}

}  // namespace qorv
