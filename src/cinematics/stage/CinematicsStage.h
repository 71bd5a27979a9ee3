// Plays a cinematic. A stage has named transforms, easing curves, effects, objects and actors, a camera, and the
// timelines whose actions use them. Unknown names are ignored.
//
// A cinematic ends when an action calls HandleCinematicComplete, or when it is skipped or cancelled. It does not end by
// itself after the last key frame. QorvCinematicsStage is the implementation for this game.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class ActionTimelineBehavior;
class ActorWrapper;
class Camera;
class LogSubSystem;
class Particles;
class Routine;
struct ActionTimelineParamData;

enum class CinematicElementCategory : int32_t { ACTOR, OBJECT, STAGE_TRANSFORM, CAMERA, EFFECT };
QORV_ENUM(CinematicElementCategory)

class CinematicsStage : public Component {
  QORV_TYPE(CinematicsStage, Component)
 public:
  // Updated after the game camera, since the stage may move that.
  static constexpr int c_frameOrder = 10;
  static constexpr const char* PLAY_CINEMATIC = "PlayCinematic";
  static LogSubSystem& SubSys;

  // A stage that is playing handles the first three events. CinematicStage::CinematicCompleteEvent reports its end.
  static Event<bool> CinematicSetPausedEvent;  // only pauses the timelines
  static Event<> CinematicSkippedEvent;
  static Event<> CinematicCanceledEvent;
  static Event<bool> CinematicSetSkippableEvent;  // raised by the stage

  struct StageObjectData {
    QORV_STRUCT(StageObjectData)
    std::string m_name;
    int32_t m_objectTID = 0;
    bool operator==(const StageObjectData&) const = default;
  };
  struct StageActorData {
    QORV_STRUCT(StageActorData)
    std::string m_name;
    int32_t m_actorTID = 0;
    int32_t m_actorGradient = 1;
    bool operator==(const StageActorData&) const = default;
  };
  struct StageTransformData {
    QORV_STRUCT(StageTransformData)
    std::string m_name;
    Ref<SceneObject> m_transform;
    bool operator==(const StageTransformData&) const = default;
  };
  struct ParticleSystemData {
    QORV_STRUCT(ParticleSystemData)
    std::string m_name;
    Ref<Particles> m_particleSystem;
    bool operator==(const ParticleSystemData&) const = default;
  };
  struct EasingCurveData {
    QORV_STRUCT(EasingCurveData)
    std::string m_name;
    Curve m_animCurve;
    bool operator==(const EasingCurveData&) const = default;
  };
  struct BehaviorData {
    QORV_STRUCT(BehaviorData)
    std::string m_name;
    Ref<Component> m_behavior;
    bool operator==(const BehaviorData&) const = default;
  };

  CinematicsStage();
  ~CinematicsStage() override;

  // --- Setup ---
  qorv::ActionTimelineBehavior* ActionTimelineBehavior();
  virtual void Initialize();
  void InstantiateElements();  // creates the authored objects and actors, which are hidden at first
  void AddObject(const std::string& a_key, SceneObject* a_stageObject, bool a_hideObject);
  void AddActor(const std::string& a_key, qorv::ActionTimelineBehavior* a_actorObject);
  void AddTransform(const std::string& a_key, SceneObject* a_transform);

  // --- Playing ---
  void Play();
  bool IsPlaying() const { return m_skippable; }
  void SkipCinematic();  // does nothing after the end
  void CancelCinematic();
  void HandleCinematicComplete();
  void SetSkippable(bool a_skippable);

  // --- Elements ---
  void SetElementActive(CinematicElementCategory a_category, const std::string& a_key, bool a_active);
  void PlaceElement(CinematicElementCategory a_category, const std::string& a_key, const std::string& a_transformKey);
  void ScaleElement(CinematicElementCategory a_category, const std::string& a_key, const std::string& a_transformKey);
  // For the camera, a_elementKey is the name of the target transform.
  void InterpolateElement(CinematicElementCategory a_category, float a_duration, const std::string& a_elementKey,
                          const std::string& a_transformKey, const std::string& a_easingKey);
  void InterpolateMainCamera(float a_duration, const std::string& a_transformKey, const std::string& a_easingKey);
  void PlayActorAnimation(const std::string& a_actorKey, const std::string& a_animationName, bool a_allowLoop);
  void StopActorAnimation(const std::string& a_actorKey);
  void InvokeMethod(const std::string& a_behaviorKey, const std::string& a_method);
  void ShakeMainCamera(const std::string& a_cameraAnimation);

  // --- Music and sounds ---
  void PlayMusic(const std::string& a_musicPlayList);
  void StopMusic();
  void PlaySound(const std::string& a_group, int32_t a_bankTemplateID, const std::string& a_transformKey);
  void StopSound(const std::string& a_soundName, const std::string& a_transformKey);

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  virtual bool IsClientReady() const = 0;
  virtual void InitClient() = 0;
  virtual void OnCinematicComplete() = 0;
  virtual void InitCinematicTimelineData(ActionTimelineParamData&) {}

  // Returns the parent object of the camera, in order to move it. May return null.
  virtual SceneObject* TakeCamera() { return m_cameraContainer.Get(); }
  void CleanUp();  // removes interpolations, objects and actors
  void UnregisterCinematicPlayHandlers();
  void Interpolate(SceneObject* a_moved, SceneObject* a_goal, float a_duration, const std::string& a_easingKey);
  const Curve* FindEasing(const std::string& a_key) const;
  SceneObject* FindTransform(const std::string& a_key) const;
  SceneObject* FindObject(const std::string& a_key) const;
  void DestroyObject(const std::string& a_key);

  // Set by the content.
  bool m_testSceneAutoPlay = false;
  Ref<qorv::ActionTimelineBehavior> m_actionTimelineBehavior;
  std::vector<StageObjectData> m_objectPrefabs;
  std::vector<StageActorData> m_actorPrefabs;
  Ref<SceneObject> m_cameraContainer;
  Ref<Camera> m_mainCamera;
  std::vector<StageTransformData> m_stageTransforms;
  std::vector<ParticleSystemData> m_stageParticleSystems;
  std::vector<EasingCurveData> m_easingCurveData;
  std::vector<BehaviorData> m_behaviorData;

 private:
  struct InterpolationData {
    Ref<SceneObject> moved;
    Ref<SceneObject> goal;  // may move during the interpolation
    const Curve* easing;
    float duration;
    float timer;
    Vector3 position;  // the values at the start
    Quaternion rotation;
    Vector3 scale;
  };

  void BuildTables();
  void RegisterCinematicPlayHandlers();
  void CinematicSkipHandler() { SkipCinematic(); }
  void CinematicCanceledHandler() { CancelCinematic(); }
  void CinematicPauseHandler(bool a_paused);
  SceneObject* FindElement(CinematicElementCategory a_category, const std::string& a_key) const;
  Routine AutoPlayCR();

  std::map<std::string, Ref<SceneObject>> m_transforms;
  std::map<std::string, Curve> m_easingCurves;
  std::map<std::string, Ref<SceneObject>> m_objects;
  std::map<std::string, Ref<ActorWrapper>> m_actors;
  std::map<std::string, Ref<Particles>> m_particleSystems;
  std::map<std::string, Ref<Component>> m_behaviors;
  std::vector<InterpolationData> m_activeInterpolations;
  bool m_skippable = false;
  std::string m_musicBefore;  // the playlist that was replaced by the music of the cinematic
};

}  // namespace qorv
