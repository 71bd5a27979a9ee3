// A frame of a fight with 80 guarding units and 300 visible effects, in which no object is created or destroyed.
#include <benchmark/benchmark.h>

#include "assets/AssetFactory.h"
#include "bench/Allocations.h"
#include "client/combat/UnitViews.h"
#include "client/effects/EffectViews.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/view/Particles.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

// Used both to play the effect and to look up its pool, so that the "effects" counter counts the
// objects of this prefab.
constexpr int32_t c_dome = 5000107;

struct Fight {
  TestBattle battle;
  UnitViews units;
  EffectViews effects;

  Fight() {
    Content::SetFolder("content");
    AssetFactory::Instance();
    battle.AddUnitKind(1).CombatPrefabID = 2000001;
    battle.Load();
    battle.StartCombat();

    // One description serves all 300 effects.
    const auto info = New<PresentationEffectInfo>("Dome", 0, 0);
    info->m_type = PresentationEffectInfo::EffectType::Point;
    info->m_pointInfo.m_effectPrefabID = c_dome;
    info->m_pointInfo.m_destroyOnOwnerDeath = true;
    // The units stand in ten columns and eight rows, 10 apart. Unit 27 is at {20, 0, -20}.
    for (int i = 0; i < 80; ++i) {
      const Ref<UnitInstance> unit =
          battle.Spawn(1, TestBattle::Side::Attacker, {10 * (i % 10) - 50, 0, 10 * (i / 10) - 40});
      // The first 60 units get four effects and the other 20 get three, which makes 240 + 60 =
      // 300.
      for (int more = 0; more < (i < 60 ? 4 : 3); ++more) {
        CombatEffectsHelper::PlayPresentationEffects(unit.Get(), unit.Get(), {info});
      }
    }
    // One second of fight runs before any measurement, so that work done only in the first frames
    // does not count in the allocations per frame.
    for (int i = 0; i < 30; ++i) Frame();
  }
  void Frame() {
    battle.Tick();
    FrameLoop::Step(1 / 30.0f);
  }
  // Members are initialized in the order of declaration, before the constructor body. The views
  // therefore exist when they are installed, and both ports are in place when the constructor
  // spawns units and plays effects. On destruction the installations go first.
  const UnitViewPort::Installation unitViewPort{units};
  const EffectViewPort::Installation effectViewPort{effects};
};

void ShowFight(benchmark::State& a_state) {
  // The benchmark library may call this function several times to find an iteration count. The
  // static fight is built once and goes on from call to call.
  static Fight fight;
  // Taken after the fight is built, so that the setup is left out of the count.
  const size_t before = Allocations();
  for (auto _ : a_state) fight.Frame();
  a_state.counters["effects"] = GameObjectPool::GetPool(c_dome)->CountActive();
  a_state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ShowFight);

// Sixty smoking chimneys and twenty fires, each of which restarts every two thirds of a second. Target: at most 0.3 ms
// per frame.
struct FireAndSmoke {
  std::vector<Ref<SceneObject>> fires;
  size_t next = 0;

  FireAndSmoke() {
    Content::SetFolder("content");
    AssetFactory::Instance();
    for (int i = 0; i < 60; ++i) SceneObject::Clone(*Content::Load<SceneObject>("Looks/ChimneySmoke"));
    for (int i = 0; i < 20; ++i) {
      fires.emplace_back(SceneObject::Clone(*Content::Load<SceneObject>("Looks/Effects/Fire")));
    }
    // The 200 frames last about 6.7 seconds, in which each of the twenty fires restarts ten times
    // before the timing begins.
    for (int i = 0; i < 200; ++i) Frame();
  }
  void Frame() {
    // One fire restarts per frame, in turn. With twenty fires each has its turn every 20 frames,
    // and 20 / 30 s is the two thirds of a second. Another number of fires changes that interval.
    SceneObject& fire = *fires[next++ % fires.size()];
    fire.SetActive(false);
    fire.SetActive(true);
    FrameLoop::Step(1 / 30.0f);
  }
};

void ShowFireAndSmoke(benchmark::State& a_state) {
  static FireAndSmoke all;
  for (auto _ : a_state) all.Frame();
  int count = 0;
  // Adds up the particles of every source that the scenes report, so the sum is not limited to the
  // fires.
  for (const Particles* source : Scenes::All<Particles>()) count += source->Count();
  a_state.counters["particles"] = count;
}
BENCHMARK(ShowFireAndSmoke)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
