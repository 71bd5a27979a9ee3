#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/view/Camera.h"
#include "engine/view/MeshDrawn.h"
#include "engine/window/Window.h"

namespace qorv {
namespace {

Ref<Mesh> Box(float a_height) {
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({{0, 0, 0}, {0, a_height, 0}, {5, a_height, 0}, {5, 0, 0}, {0, a_height, 5}, {5, a_height, 5}});
  mesh->SetTriangles({0, 1, 2, 0, 2, 3, 1, 4, 5, 1, 5, 2});
  return mesh;
}

// 2,000 objects of 40 kinds. Wanted: under 4 ms, under 300 draw calls.
void HandingATownToTheLibrary(benchmark::State& a_state) {
  std::string fault;
  if (!Window::Open(640, 360, "Bench", true, fault)) return a_state.SkipWithError(fault.c_str());
  SceneObject* root = SceneObject::New("Town");
  auto* camera = SceneObject::New("Camera", root)->Add<Camera>();
  camera->Owner().SetPosition({170, 300, -200});
  camera->Owner().LookAt({170, 0, 300});
  std::vector<Ref<Mesh>> meshes;
  for (int i = 0; i < 40; ++i) meshes.push_back(Box(static_cast<float>(i % 10 + 1)));
  Ref<Material> material = New<Material>("Lit");
  for (int i = 0; i < 2000; ++i) {
    SceneObject* object = SceneObject::New("Building", root);
    object->SetPosition(Vector3(static_cast<float>(i % 32), 0, static_cast<float>(i / 32)) * 11);
    object->Add<MeshHolder>()->SetShared(meshes[static_cast<size_t>(i) % meshes.size()]);
    object->Add<MeshDrawn>()->SetSharedMaterial(material);
  }
  for (auto _ : a_state) FrameLoop::Step(0.01f);
  a_state.counters["calls"] = Window::DrawCalls();
  DestroyNow(root);
  Window::Close();
}
BENCHMARK(HandingATownToTheLibrary)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
