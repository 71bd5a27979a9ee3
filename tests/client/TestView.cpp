/*
 * Builds a running client and game camera by hand instead of going through the start-up. The
 * client and the camera are first made as templates, given their state, and then entered, so they
 * find everything in place when they begin. Tests then add objects to touch with the same helper
 * that makes the ground.
 */
#include "tests/client/TestView.h"

#include "client/start/ClientConstants.h"
#include "engine/screen/Display.h"
#include "engine/view/RayBox.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"

namespace qorv {

static Ref<CameraSettings> Settings() {
  Ref<CameraSettings> settings = New<CameraSettings>();
  settings->m_lerpAnimationCurve = settings->m_postCombatAttackerWinCurve = settings->m_postCombatAttackerLoseCurve =
      Curve::Line(0, 1);
  return settings;
}

TestView::TestView() {
  Display::SetSize(1600, 900);
  town.Load();

  const Ref<SceneObject> root = SceneObject::NewTemplate("Client");
  client = root->Add<QorvSimClient>();
  client->GameInitialized = true;
  root->Enter();
  Current::Game()->CurrentTown = Current::Game()->PlayerTown = town.town;

  const Ref<SceneObject> mount = SceneObject::NewTemplate("GameCamera");
  camera = mount->Add<QorvSimCamera>();
  eye = SceneObject::New("Eye", mount.Get())->Add<Camera>();
  eye->main = true;
  // These fields are set through reflection by name. Renaming one in QorvSimCamera requires the
  // same change here, as the result of FindField is used unchecked.
  const TypeInfo& type = QorvSimCamera::StaticType();
  type.FindField("m_cam")->Set(camera, Value(Ref<Camera>(eye)));
  for (const char* name : {"m_settings", "m_regionMapSettings", "m_worldMapSettings"}) {
    type.FindField(name)->Set(camera, Value(Settings()));
  }
  mount->Enter();

  // The box is 2 high and placed at -1, so its top lies at height 0.
  ground = Touchable("Ground", ClientConstants::TAG_TOWN, ClientConstants::LAYERMASK_TOWN, {0, -1, 0}, {2000, 2, 2000});
  // Lets the camera run for one frame before its location is reset.
  Frames(1);
  camera->ResetLocation(&camera->Loc());
}

SceneObject* TestView::Touchable(const char* a_name, std::string_view a_tag, int a_layer, Vector3 a_place,
                                 Vector3 a_size, SceneObject* a_parent) {
  SceneObject* object = SceneObject::New(a_name, a_parent);
  object->SetTag(std::string(a_tag));
  object->SetLayer(a_layer);
  object->SetPosition(a_place);
  object->Add<RayBox>()->SetSize(a_size);
  return object;
}

}  // namespace qorv
