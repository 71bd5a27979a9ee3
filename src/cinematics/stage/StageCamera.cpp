// Part of QorvCinematicsStage: camera positions and the field of view.
#include <cmath>
#include <numbers>

#include "assets/AssetFactory.h"
#include "cinematics/stage/QorvCinematicsStage.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Camera.h"
#include "engine/view/Light.h"
#include "foundation/time/Clock.h"

namespace qorv {

// Disables QorvSimCamera, which would otherwise move the camera back.
SceneObject* QorvCinematicsStage::TakeCamera() {
  QorvSimCamera* eye = m_cameraContainer ? m_cameraContainer->Get<QorvSimCamera>() : nullptr;
  // Only the first call saves the view. Saving again on a later call would store a position the
  // cinematic has already changed, and ReturnCamera would restore that one.
  if (eye && !m_hasCamera) {
    // Guided mode is ended before the position is read below, so the saved view is the one after
    // it has concluded.
    if (eye->Mode() == CamMode::NormalGuided) eye->ConcludeNormalGuided();
    eye->SetEnabled(false);
    m_hasCamera = true;
    m_cameraPlace = m_cameraContainer->Position();
    m_cameraTurn = m_cameraContainer->Rotation();
  }
  return m_cameraContainer.Get();
}

void QorvCinematicsStage::ReturnCamera() {
  // Clearing the flag here makes a repeated call leave the camera alone. The field of view can be
  // animated without the camera having been taken; position and rotation are then not restored, as
  // none were saved.
  const bool wasTaken = std::exchange(m_hasCamera, false);
  const bool isChanged = wasTaken || m_activeFOVInterpolation;
  m_activeFOVInterpolation.reset();
  QorvSimCamera* eye = m_cameraContainer ? m_cameraContainer->Get<QorvSimCamera>() : nullptr;
  if (!isChanged || !eye) return;
  if (wasTaken) {
    // After a fight, nothing else moves the camera back to its view of the town.
    m_cameraContainer->SetPosition(m_cameraPlace);
    m_cameraContainer->SetRotation(m_cameraTurn);
  }
  m_cameraContainer->SetLocalScale(Vector3::One);
  if (m_mainCamera) SetFOV(*m_mainCamera, eye->Loc().m_settings->m_gameFOV);
  // Enabled last, when the container is back in place.
  eye->SetEnabled(true);
}

// --- Camera shots ---

static void ShowGameCamera(bool a_show) {
  if (Camera* camera = QorvSimCamera::MainCamera()) camera->Owner().SetActive(a_show);
}
static void SetTownLightEnabled(bool a_enabled) {
  const TownClientManager* town = TownClientManager::Instance();
  if (Light* light = town ? town->SceneLight() : nullptr) light->SetEnabled(a_enabled);
}

void QorvCinematicsStage::SpawnCameraShot(int32_t a_shotTID, bool a_useVerticalFoV) {
  // Comes before the asset check, so the previous shot ends even if the new one is not available.
  DespawnActiveCameraShot();
  AssetFactory* factory = AssetFactory::Instance();
  if (!factory->IsAssetAvailable(a_shotTID)) return;
  m_activeShot = factory->InstantiateAsset(a_shotTID);
  if (!m_activeShot) return;
  m_activeShot->SetPosition(Vector3::Zero);
  if (auto* camera = m_activeShot->GetInChildren<Camera>()) {
    if (a_useVerticalFoV) SetFOV(*camera, camera->fieldOfView);
    // The game camera is hidden only if the shot brings its own; otherwise it has to show the
    // shot. The town light below follows the same rule.
    ShowGameCamera(false);
  }
  if (m_activeShot->GetInChildren<Light>()) SetTownLightEnabled(false);
}

void QorvCinematicsStage::DespawnActiveCameraShot() {
  if (m_activeShot) {
    m_activeShot->SetActive(false);  // turns off its light and camera immediately
    Destroy(m_activeShot);
    ShowGameCamera(true);
  }
  m_activeShot = nullptr;
  SetTownLightEnabled(true);
}

// --- Field of view ---

static float FieldOfViewFor(const Camera& a_cam, float a_desiredFOV) {
  constexpr float c_toRadians = std::numbers::pi_v<float> / 180;
  constexpr float c_aspect = 1.7777778f;
  // Half the width seen at distance 1 on a 16:9 display; dividing it by the real aspect gives half
  // the height. A desired 60 degrees stays 60 on 16:9, but becomes about 75.2 on 4:3.
  const float across = std::tan(a_desiredFOV * c_toRadians * 0.5f) * c_aspect;
  return 2 * std::atan(across / a_cam.Aspect()) / c_toRadians;
}
void QorvCinematicsStage::SetFOV(Camera& a_cam, float a_desiredFOV) {
  a_cam.fieldOfView = FieldOfViewFor(a_cam, a_desiredFOV);
}

void QorvCinematicsStage::InterpolateMainCameraFOV(float a_goalFOV, float a_duration, const std::string& a_easingKey) {
  const Curve* easing = FindEasing(a_easingKey);
  if (!easing || !m_mainCamera) return;
  // Starts from the current value, so replacing a running change causes no jump. The goal is used
  // as it is, without converting it for the aspect.
  m_activeFOVInterpolation = {m_mainCamera->fieldOfView, a_goalFOV, a_duration, easing, 0};
}

void QorvCinematicsStage::StepFOV() {
  if (!m_activeFOVInterpolation || !m_mainCamera) return;
  FOVInterpolationData& change = *m_activeFOVInterpolation;
  change.m_timer += Clock::Step();
  // Past the end, the exact goal is set, whatever the curve yields there. The test for a duration
  // above 0 avoids dividing by zero when the step is 0 too. From 60 to 40 in 2 seconds, a linear
  // curve gives 55 after 0.5.
  if (change.m_timer > change.m_duration) {
    m_mainCamera->fieldOfView = change.m_goalFOV;
    m_activeFOVInterpolation.reset();
  } else {
    const float share = change.m_easing->At(change.m_duration > 0 ? change.m_timer / change.m_duration : 1);
    m_mainCamera->fieldOfView = LerpUnclamped(change.m_startingFOV, change.m_goalFOV, share);
  }
}

// --- Moves to an actor ---

static SceneObject* FindShown(SceneObject& a_object, std::string_view a_name) {
  // A hidden object ends the search in its whole branch, so a match below it is not found.
  if (!a_object.Shown()) return nullptr;
  if (a_object.Name() == a_name) return &a_object;
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    if (SceneObject* found = FindShown(*a_object.Child(i), a_name)) return found;
  }
  return nullptr;
}

void QorvCinematicsStage::LookAtActor(const std::string& a_actorName, const std::string& a_easingKey,
                                      float a_duration) {
  const UnitRenderBehavior* view = UnitRenderBehavior::Of(FindActor(a_actorName));
  // Checked before TakeCamera, so an unknown easing does not disable the game camera for nothing.
  if (!view || !FindEasing(a_easingKey)) return;
  SceneObject& actor = view->Owner();
  SceneObject* goal = &actor;
  SceneObject* rig = TakeCamera();
  const QorvSimCamera* eye = rig ? rig->Get<QorvSimCamera>() : nullptr;
  // The goal becomes a child of the actor, reused if a shown one exists, placed at the model's own
  // height and distance.
  if (const auto* model = actor.GetInChildren<UnitOffsetSettings>()) {
    goal = FindShown(actor, LOOKAT_XFORM_NAME);
    if (!goal) goal = SceneObject::New(LOOKAT_XFORM_NAME, &actor);
    goal->SetLocalPosition({0, model->m_followHeight, model->m_followDist});
    const Vector3 at = actor.Position();
    // Aims at the actor's vertical axis at the goal's own height, which keeps the view level.
    goal->LookAt({at.x, goal->Position().y, at.z});
  }
  Interpolate(rig, goal, a_duration, a_easingKey);
  if (!eye || !m_mainCamera) return;
  // Converted here because InterpolateMainCameraFOV does not do it.
  InterpolateMainCameraFOV(FieldOfViewFor(*m_mainCamera, eye->Loc().m_settings->m_gameFOV), a_duration, a_easingKey);
}

}  // namespace qorv
