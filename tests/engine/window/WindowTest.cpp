#include "engine/window/Window.h"

#include <gtest/gtest.h>

#include "engine/debug/DebugLines.h"
#include "engine/debug/DebugPanel.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Camera.h"
#include "engine/view/Light.h"
#include "engine/view/LineDrawn.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/Particles.h"

namespace qorv {
namespace {

Ref<Mesh> Cube() {
  Ref<Mesh> mesh = New<Mesh>();
  std::vector<Vector3> at;
  std::vector<uint32_t> triangles;
  for (Vector3 side : {Vector3(1, 0, 0), Vector3(0, 1, 0), Vector3(0, 0, 1)}) {
    for (float sign : {-1.0f, 1.0f}) {
      const Vector3 out = side * sign;
      const Vector3 up(side.y, side.z, side.x);
      const Vector3 right = Cross(out, up);
      const uint32_t first = static_cast<uint32_t>(at.size());
      for (Vector3 corner : {-right - up, up - right, right - up, right + up}) at.push_back((out + corner) * 0.5f);
      for (uint32_t i : {0u, 1u, 2u, 2u, 1u, 3u}) triangles.push_back(first + i);
    }
  }
  mesh->SetVertices(at);
  mesh->SetTriangles(triangles);
  return mesh;
}

TEST(Window, Try) {
  std::string fault;
  ASSERT_TRUE(Window::Open(320, 240, "Test", true, fault)) << fault;
  SceneObject* eye = SceneObject::New("Camera");
  eye->SetPosition({0, 3, -8});
  eye->LookAt({0, 0, 0});
  eye->Add<Camera>()->main = true;
  auto add = [](const char* name, Vector3 at, Color c, const char* shader) {
    SceneObject* o = SceneObject::New(name);
    o->SetPosition(at);
    o->SetAngles({0, 30, 0});
    o->Add<MeshHolder>()->SetShared(Cube());
    Ref<Material> m = New<Material>(shader);
    m->SetColor("_Color", c);
    o->Add<MeshDrawn>()->SetSharedMaterial(m);
    return o;
  };
  add("a", {0, 0, 0}, {1, 0.2f, 0.2f}, "Lit");
  add("b", {2, 0, 0}, {0.2f, 1, 0.2f}, "Ghost");
  add("c", {-2, 0, 0}, {0.2f, 0.2f, 1}, "Unlit");
  auto* line = SceneObject::New("l")->Add<LineDrawn>();
  line->SetPoints({{-3, 1, 0}, {0, 2, 0}, {3, 1, 0}});
  line->startWidth = 0.3f;
  line->endWidth = 0.05f;
  DebugLines::Line({-3, -1, 0}, {3, -1, 0}, {1, 1, 0}, 5);
  auto* p = SceneObject::New("p")->Add<Particles>();
  p->burst = 30;
  p->Stop();
  p->startSize = 0.1f;
  p->startSpeed = 1;
  p->Play();
  for (int i = 0; i < 20; ++i) FrameLoop::Step(1 / 30.0f);
  EXPECT_TRUE(Window::Shot("/tmp/view-scratch/shot.png"));
  FrameLoop::Finish();
  Window::Close();
}

}  // namespace
}  // namespace qorv
