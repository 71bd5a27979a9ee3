/*
 * Measures moving models, frames with models at rest, projecting a point and casting a ray. Town
 * supplies the objects, on a grid below one root, and each benchmark adds the components it needs.
 * Inputs that change in every pass keep a result of the last pass from being used again.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Camera.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/RayBox.h"
#include "engine/view/Rays.h"

namespace qorv {
namespace {

Vector3 Place(int a_number) {
  // Rows of 32: number 33 gives {1, 0, 1}, which Town stretches to {11, 0, 11}.
  return {static_cast<float>(a_number % 32), 0, static_cast<float>(a_number / 32)};
}

struct Town {
  SceneObject* root = SceneObject::New("Town");
  std::vector<SceneObject*> objects;

  explicit Town(int a_count) {
    for (int i = 0; i < a_count; ++i) {
      objects.push_back(SceneObject::New("Building", root));
      objects.back()->SetPosition(Place(i) * 11);
    }
  }
  // The buildings go with the root, after which the pointers in objects are no longer valid.
  ~Town() { DestroyNow(root); }
};

// Target: less than 100 us.
void MoveAndMeasure1000Models(benchmark::State& a_state) {
  Town town(1000);
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({{0, 0, 0}, {0, 5, 0}, {5, 0, 5}});
  std::vector<MeshDrawn*> models;
  for (SceneObject* object : town.objects) {
    object->Add<MeshHolder>()->SetShared(mesh);
    models.push_back(object->Add<MeshDrawn>());
  }
  float x = 0;
  for (auto _ : a_state) {
    x += 0.01f;
    for (MeshDrawn* model : models) {
      // The box is read right after the move of the same model, so each read follows a change. All
      // models leave the grid and share one place, which does not matter for the measurement.
      model->Owner().SetLocalPosition({x, 0, 0});
      benchmark::DoNotOptimize(model->Box());
    }
  }
}
BENCHMARK(MoveAndMeasure1000Models)->Unit(benchmark::kMicrosecond);

// Target: no more than an empty frame.
void FrameWithStaticModels(benchmark::State& a_state) {
  Town town(static_cast<int>(a_state.range(0)));
  for (SceneObject* object : town.objects) object->Add<MeshDrawn>();
  for (auto _ : a_state) FrameLoop::Step(0.01f);
}
// The run with 0 models is the empty frame that the target refers to.
BENCHMARK(FrameWithStaticModels)->Arg(0)->Arg(1000)->Unit(benchmark::kNanosecond);

// Target: less than 20 ns.
void PointToViewport(benchmark::State& a_state) {
  SceneObject* eye = SceneObject::New("Camera");
  eye->SetPosition({0, 10, -10});
  eye->LookAt({0, 0, 0});
  auto* camera = eye->Add<Camera>();
  Vector3 point;
  for (auto _ : a_state) {
    point.x += 0.001f;
    benchmark::DoNotOptimize(camera->WorldToViewport(point));
  }
  DestroyNow(eye);
}
BENCHMARK(PointToViewport);

// Target: less than 10 us.
void RayAgainst1000Boxes(benchmark::State& a_state) {
  Town town(1000);
  for (SceneObject* object : town.objects) object->Add<RayBox>()->SetSize({10, 10, 10});
  // The ray comes down from a height of 300 and reaches height 0 at x = 150 + 0.1 * 300 = 180 and
  // z = 0, which is on the first row of the town.
  const Ray ray{{150, 300, -300}, Vector3(0.1f, -1, 1).Normalized()};
  for (auto _ : a_state) benchmark::DoNotOptimize(Rays::First(ray));
}
BENCHMARK(RayAgainst1000Boxes)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
