#include <benchmark/benchmark.h>

#include "engine/content/TemplateObject.h"
#include "platform/pools/GameObjectPool.h"

namespace qorv {
namespace {

// Takes one copy from a pool of the given size, shows it and releases it.
void TakeAndReleasePooledObject(benchmark::State& a_state) {
  const Ref<SceneObject> prefab = SceneObject::NewTemplate("marker");
  auto* id = prefab->Add<TemplateID>();
  id->Generate();
  GameObjectPool::OnLoadAsset = [&](int32_t) { return prefab; };
  const int32_t marker = id->TID();
  GameObjectPool::PrefillPool(marker, static_cast<int32_t>(a_state.range(0)));
  SceneObject* inUse = a_state.range(0) > 1 ? GameObjectPool::GetFromPool(marker) : nullptr;
  for (auto _ : a_state) {
    SceneObject* copy = GameObjectPool::GetFromPool(marker);
    copy->SetActive(true);
    GameObjectPool::ReleaseToPool(copy);
  }
  a_state.SetItemsProcessed(a_state.iterations());
  GameObjectPool::ReleaseToPool(inUse);
  GameObjectPool::UnloadPool(marker, false);
  GameObjectPool::OnLoadAsset = nullptr;
}
BENCHMARK(TakeAndReleasePooledObject)->Arg(1)->Arg(10)->Arg(1000);

}  // namespace
}  // namespace qorv
