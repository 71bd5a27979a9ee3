/*
 * Draws a town and a screen of controls into a real window and measures whole frames. The window
 * must be open before the scene is built, and the scene is destroyed before the window closes. One
 * frame runs before the timing, so that work needed only once is left out.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Camera.h"
#include "engine/view/MeshDrawn.h"
#include "engine/window/Window.h"

namespace qorv {
namespace {

Ref<Mesh> Box(float a_height) {
  Ref<Mesh> mesh = New<Mesh>();
  // Only the front at z = 0 and the top are built, two triangles each. That is enough for the
  // camera below, which looks down from the front.
  mesh->SetVertices({{0, 0, 0}, {0, a_height, 0}, {5, a_height, 0}, {5, 0, 0}, {0, a_height, 5}, {5, a_height, 5}});
  mesh->SetTriangles({0, 1, 2, 0, 2, 3, 1, 4, 5, 1, 5, 2});
  return mesh;
}

// Adds rows of a background, an icon and a text.
void FillScreen(SceneObject* a_root, int a_controls) {
  auto* canvas = SceneObject::New("Canvas", a_root)->Add<Canvas>();
  std::vector<Ref<Sprite>> icons;
  for (int i = 0; i < 20; ++i) icons.push_back(Sprite::Make(Texture::Make(32, 32)));
  // The division drops the remainder: 1,000 controls become 333 rows, that is 999 controls.
  for (int i = 0; i < a_controls / 3; ++i) {
    SceneObject* row = SceneObject::New("Row", &canvas->Owner());
    auto* background = row->Add<Picture>();
    background->Place().SetSizeDelta({60, 10});
    // Ten columns, 62 apart, in lines of 10. Row 23 is at {-114, -150}. The 34 lines end at y =
    // 160, so 333 rows fit on a canvas of 640 by 360 around the centre.
    background->Place().SetAt(Vector2(static_cast<float>(i % 10) * 62 - 300, static_cast<float>(i / 10) * 10 - 170));
    auto* icon = SceneObject::New("Icon", row)->Add<Picture>();
    // The rows take turns with 20 sprites, each with a texture of its own, so neighbouring icons
    // never share one.
    icon->SetSprite(icons[static_cast<size_t>(i) % icons.size()]);
    icon->Place().SetSizeDelta({10, 10});
    icon->Place().SetAt({-20, 0});
    auto* label = SceneObject::New("Name", row)->Add<Label>();
    label->SetText("Row " + std::to_string(i));
    label->SetSize(8);
    label->Place().SetSizeDelta({40, 10});
    label->Place().SetAt({10, 0});
  }
}

// A town of 2,000 objects of 40 kinds and a screen of 1,000 controls. Target: less than 4 ms and 300 draw calls.
void DrawTownAndScreen(benchmark::State& a_state) {
  std::string fault;
  // Returns before anything is created, so there is nothing to clean up.
  if (!Window::Open(640, 360, "Bench", true, fault)) return a_state.SkipWithError(fault.c_str());
  SceneObject* root = SceneObject::New("Town");
  auto* camera = SceneObject::New("Camera", root)->Add<Camera>();
  camera->Owner().SetPosition({170, 300, -200});
  camera->Owner().LookAt({170, 0, 300});
  std::vector<Ref<Mesh>> meshes;
  // Forty separate meshes with only ten heights: meshes 3, 13, 23 and 33 have the same shape but
  // remain different objects to the renderer.
  for (int i = 0; i < 40; ++i) meshes.push_back(Box(static_cast<float>(i % 10 + 1)));
  // Shared by all buildings, so they differ only in mesh and place.
  Ref<Material> material = New<Material>("Lit");
  for (int i = 0; i < 2000; ++i) {
    SceneObject* object = SceneObject::New("Building", root);
    object->SetPosition(Vector3(static_cast<float>(i % 32), 0, static_cast<float>(i / 32)) * 11);
    object->Add<MeshHolder>()->SetShared(meshes[static_cast<size_t>(i) % meshes.size()]);
    object->Add<MeshDrawn>()->SetSharedMaterial(material);
  }
  FillScreen(root, 1000);
  FrameLoop::Step(0.01f);
  for (auto _ : a_state) FrameLoop::Step(0.01f);
  // Must be read before the window closes.
  a_state.counters["calls"] = Window::DrawCalls();
  DestroyNow(root);
  Window::Close();
}
BENCHMARK(DrawTownAndScreen)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
