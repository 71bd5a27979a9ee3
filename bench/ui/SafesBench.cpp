// Measures a frame with four safes that are being unlocked, and opening twenty safes with ten rewards each. "objects
// left" counts the scene objects that each iteration leaves behind.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "net/TimeUtility.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/UIManager.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

constexpr float c_safesFrame = 1 / 30.0f;

void FrameWithFourUnlockingSafes(benchmark::State& a_state) {
  constexpr int32_t c_diamond = 14;
  ScreenGame game("content", "Trained");
  // A reference to the player's own pointer, so the assignment below replaces the locksmith that
  // the screens find there.
  Ref<Locksmith>& locksmith = game.Player().Info->Locksmith;
  locksmith = New<Locksmith>(4);
  for (int32_t slot = 0; slot < 4; ++slot) {
    locksmith->AddSafe(New<SafeData>(*SafeManager::Find(c_diamond), 3));
    // Expects the safe added in the line above to be in this slot, which relies on AddSafe filling
    // an empty locksmith in order.
    locksmith->GetSafe(slot)->BeginUnlock(TimeUtility::Server());
  }
  game.Open("TownHUDUI");
  for (int i = 0; i < 60; ++i) FrameLoop::Step(c_safesFrame);
  // Taken after two seconds of frames, so the allocations for opening the HUD and for its first
  // updates are not counted.
  const size_t before = Allocations();
  for (auto _ : a_state) FrameLoop::Step(c_safesFrame);
  // The average per iteration: 20000 allocations in 10000 frames would be shown as 2.
  a_state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameWithFourUnlockingSafes)->Unit(benchmark::kMicrosecond)->Iterations(10000);

// Adds up the objects of all kinds. OpenTwentySafes subtracts two such sums, so only their
// difference matters.
double LiveObjects() {
  double count = 0;
  for (const Scenes::Count& kind : Scenes::CountObjects()) count += static_cast<double>(kind.number);
  return count;
}

void OpenTwentySafes(benchmark::State& a_state) {
  constexpr int32_t c_rareCrate = 22;
  ScreenGame game("content", "Trained");
  const auto open = [] {
    SafeOpenUI::Rewards safes;
    for (int i = 0; i < 20; ++i) {
      const auto rolled = New<LootTableRewards>();
      for (int k = 0; k < 10; ++k) {
        // Declared with the base type so that both branches of the conditional below have a common
        // type. Each safe gets gold for even k and tokens for odd k. Since k % 4 is then 1 or 3,
        // the first argument of the token reward is 2 or 4.
        const Ref<LootTableReward> gold = New<ResourceReward>(Enums::RTYPE::GOLD, 10);
        rolled->Rewards.push_back(k % 2 == 0 ? gold : New<CitizenTokenReward>(1 + k % 4, 3));
      }
      safes.push_back(New<LootRewardInfo>(rolled, SafeManager::Find(c_rareCrate)));
    }
    SafeOpenUI::OpenSafeOpen(std::move(safes), nullptr, false, SafePrefabType::STEEL, false, -1, false, false);
    // Taps once per second of game time until the screen has closed. The limit of 1000 taps ends
    // the loop even if the screen never closes.
    for (int taps = 0; taps < 1000 && SafeOpenUI::IsOpen(); ++taps) {
      for (int i = 0; i < 30; ++i) FrameLoop::Step(c_safesFrame);
      // The screen can close during the 30 frames above, and then there is nothing left to tap.
      if (auto* screen = UIManager::Get().GetUI<SafeOpenUI>()) screen->Animator_OnClick();
    }
    for (int i = 0; i < 60; ++i) FrameLoop::Step(c_safesFrame);
  };
  open();  // fills the caches
  // Counted after the first opening, so objects that stay in the caches are not reported as left
  // behind.
  const double before = LiveObjects();
  for (auto _ : a_state) open();
  a_state.counters["objects left"] = benchmark::Counter(LiveObjects() - before, benchmark::Counter::kAvgIterations);
}
BENCHMARK(OpenTwentySafes)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace qorv
