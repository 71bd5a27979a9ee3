#include "tools/show_tree/TreePreview.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/screen/Canvas.h"
#include "engine/view/Camera.h"
#include "engine/view/Drawn.h"
#include "engine/view/Light.h"

namespace qorv {

namespace {

Bounds BoxOf(const SceneObject& a_tree) {
  const std::vector<Drawn*> all = a_tree.GetAllInChildren<Drawn>();
  Bounds box = all.empty() ? Bounds() : all.front()->Box();
  for (const Drawn* drawn : all) box.Encapsulate(drawn->Box());
  return box;
}

// Moves the model to the right of the previous one, as seen by the camera. Returns the position for the next one.
float PlaceBeside(SceneObject& a_model, Vector3 a_right, float a_edge) {
  const Bounds box = BoxOf(a_model);
  const float half = std::abs(a_right.x) * box.extents.x + std::abs(a_right.z) * box.extents.z;
  a_model.SetPosition(a_model.Position() + a_right * (a_edge + half - Dot(box.center, a_right)));
  return a_edge + 2 * half + 2;
}

}  // namespace

Camera* TreePreview::MakeBackground(SceneObject* a_parent) {
  Camera* camera = SceneObject::New("Camera", a_parent)->Add<Camera>();
  camera->main = true;
  camera->background = {0.45f, 0.5f, 0.55f, 1};
  return camera;
}

bool TreePreview::Show() {
  DestroyNow(m_top);
  m_top = SceneObject::New("Stage");
  Camera* camera = MakeBackground(m_top.Get());
  // A town has its own camera and sun; screens are shown on top of it.
  for (const std::string& name : m_trees) {
    const Ref<SceneObject> tree = Content::Load<SceneObject>(name);
    if (!tree || tree->Rect() || tree->GetAllInChildren<Camera>().empty()) continue;
    SceneObject::Clone(*tree, m_top.Get());
    DestroyNow(&camera->Owner());
    for (const std::string& other : m_trees) {
      const Ref<SceneObject> screen = Content::Load<SceneObject>(other);
      if (screen && screen->Rect()) SceneObject::Clone(*screen, screen->Get<Canvas>() ? m_top.Get() : &NewCanvas());
    }
    return true;
  }
  SceneObject* sun = SceneObject::New("Sun", m_top.Get());
  sun->SetLocalAngles({50, m_turn + 40, 0});
  sun->Add<Light>();

  const Vector3 right = Quaternion::FromEuler({0, m_turn, 0}) * Vector3::Right;
  float edge = 0;
  bool areAllLoaded = true;
  for (const std::string& name : m_trees) {
    const Ref<SceneObject> tree = Content::Load<SceneObject>(name);
    if (!tree) std::fprintf(stderr, "Unknown tree %s\n", name.c_str());
    areAllLoaded &= tree != nullptr;
    if (tree && tree->Rect()) {
      SceneObject::Clone(*tree, tree->Get<Canvas>() ? m_top.Get() : &NewCanvas());
    } else if (tree) {
      edge = PlaceBeside(*SceneObject::Clone(*tree, m_top.Get()), right, edge);
    }
  }
  LookAtAll(*camera);
  return areAllLoaded;
}

void TreePreview::SetParameters(const std::vector<std::string>& a_names) const {
  for (Animator* animator : m_top->GetAllInChildren<Animator>()) {
    for (const std::string& name : a_names) animator->Set(name, true);
  }
}

SceneObject& TreePreview::NewCanvas() const {
  SceneObject* screen = SceneObject::New("Screen", m_top.Get());
  screen->Add<Canvas>();
  ScreenScale* scale = screen->Add<ScreenScale>();
  scale->SetReference({1136, 640});
  scale->SetSmallest(scale->Reference());  // as the game's root canvas does
  return *screen;
}

void TreePreview::LookAtAll(Camera& a_camera) const {
  const Bounds box = BoxOf(*m_top);
  SceneObject& eye = a_camera.Owner();
  eye.SetLocalAngles({25, m_turn, 0});
  a_camera.fieldOfView = 30;
  // Moves the camera as close as the corners of the box allow.
  float distance = 1;
  const float up = std::tan(0.2618f);
  const float across = up * a_camera.Aspect();
  for (int corner = 0; corner < 8; ++corner) {
    const Vector3 to(corner & 1 ? box.extents.x : -box.extents.x, corner & 2 ? box.extents.y : -box.extents.y,
                     corner & 4 ? box.extents.z : -box.extents.z);
    const Vector3 seen = eye.DirectionToLocal(to);
    distance = std::max(distance, std::max(std::abs(seen.x) / across, std::abs(seen.y) / up) * 1.1f - seen.z);
  }
  eye.SetPosition(box.center - eye.Forward() * distance);
  a_camera.farPlane = distance + 2 * box.extents.Magnitude() + 10;
}

}  // namespace qorv
