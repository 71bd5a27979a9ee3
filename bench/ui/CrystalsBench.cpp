// Measures the crystal screens of a player with many crystals.
#include <benchmark/benchmark.h>

#include "bench/LongLists.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/ScrollView.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/army/ArsenalUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"

namespace qorv {
namespace {

constexpr int c_crystals = 2000;
constexpr float c_crystalsFrame = 1 / 60.0f;

// Gives the crystals mixed but repeatable attributes, so that sorting has work to do and runs can
// be compared.
void AddCrystals(const ScreenGame& a_game, int32_t a_count) {
  for (int32_t i = 0; i < a_count; ++i) {
    const auto attributes = New<CrystalAttributeData>();
    // The slots run from 1 to 5, the factions from -1 to 4 and the rarities from 1 to 4. For i = 1
    // they are 1 + 7 % 5 = 3, 11 % 6 - 1 = 4 and 1 + 13 % 4 = 2.
    attributes->Slot = 1 + i * 7 % 5;
    attributes->Faction = Enums::FACTION(i * 11 % 6 - 1);
    attributes->Rarity = Enums::RARITY(1 + i * 13 % 4);
    // Every third crystal, beginning with i = 0, gets DamageFlat and the other two HealthPercent.
    attributes->PrimaryModifierName = i % 3 ? "HealthPercent" : "DamageFlat";
    a_game.Player().Info->CrystalInventory->AddExistingCrystal(New<CrystalInstance>(attributes));
  }
}

// Holds a game whose crystal screen is open. The crystals are added before the arsenal opens, and
// the destructor removes the arsenal while the game member still exists.
class Crystals {
 public:
  Crystals() {
    AddCrystals(m_game, c_crystals);
    ArsenalUI::OpenArsenalUI(false)->InitCrystalArsenal(nullptr, false);
    ScreenGame::Settle();
  }
  ~Crystals() { DestroyNow(&ArsenalUI::Instance()->Owner()); }

  // Reaches the panel through the instance of the open screen, so the reference must not be kept
  // longer than this object.
  CrystalInventoryPanel& Grid() const { return *CrystalInventoryUI::Instance()->InventoryPanel(); }

 private:
  ScreenGame m_game{"content", "Trained"};
};

void RefreshAndSort2000Crystals(benchmark::State& a_state) {
  const Crystals crystals;
  for (auto _ : a_state) crystals.Grid().Refresh();
}
BENCHMARK(RefreshAndSort2000Crystals)->Unit(benchmark::kMillisecond);

// Scrolls through the whole list in 100 frames.
void ScrollThrough2000Crystals(benchmark::State& a_state) {
  const Crystals crystals;
  ScrollView& list = *crystals.Grid().Get<ScrollView>();
  int frame = 0;
  for (auto _ : a_state) {
    // Frame 0 gives position 0 and frame 99 gives 1. Frame 100 jumps back to 0, so longer runs
    // repeat the same way through the list.
    list.SetPositionY(static_cast<float>(frame++ % 100) / 99);
    FrameLoop::Step(c_crystalsFrame);
  }
  const size_t cells = crystals.Grid().Owner().GetAllInChildren<CrystalInventoryEntry>(true).size();
  a_state.counters["cells"] = static_cast<double>(cells);
  // Counted after scrolling, so cells added on the way are included. A list with a cell for each
  // crystal would have 2000; staying within 60 shows that cells are reused.
  if (cells > 60) a_state.SkipWithError("Invisible cells were created.");
}
BENCHMARK(ScrollThrough2000Crystals)->Unit(benchmark::kMillisecond);

void ScrollListOf300Crystals(benchmark::State& a_state) {
  // Uses a plain ScreenGame because Crystals would open the arsenal in its constructor, while here
  // the function given to MeasureList has to open it.
  const ScreenGame game("content", "Trained");
  AddCrystals(game, c_heavyCrystals);
  MeasureList(a_state, [] {
    ArsenalUI* arsenal = ArsenalUI::OpenArsenalUI(false);
    arsenal->InitCrystalArsenal(nullptr, false);
    return &arsenal->Owner();
  });
}
BENCHMARK(ScrollListOf300Crystals)->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
