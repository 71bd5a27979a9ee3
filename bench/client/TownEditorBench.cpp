// Measures the town editor: dragging a line of walls, picking up all buildings and refreshing the cards. Also measures
// damage to every building of a town.
#include <benchmark/benchmark.h>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/PlacementManager.h"
#include "client/buildings/WallPlacementManager.h"
#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "driver/screens/ScreenGame.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

constexpr int32_t c_house = 1;  // template id of a house that covers one tile

// The player's town without buildings, with the editor open. A process can hold only one, so each benchmark sets its
// number of iterations.
class EditedTown {
 public:
  EditedTown() {
    m_game.Client().PlayerDataContainer = ReadPlayer("content", "Trained");
    Exchange::Start();
    const auto* towns = SceneObject::Clone(*Content::Load<SceneObject>("Game/Town"))->Get<TownClientManager>();
    do FrameLoop::Step(1 / 30.0f);
    while (towns->IsLoadingTown());
    Clear();
    auto* flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();
    flow->OpenBuildingMovePanel(false);
    editor = flow->TownEditHUD();
    editor->SetTowerTabActive(false);
  }
  TownInstance& Town() const { return *m_game.Game().PlayerTown; }
  void Clear() const {
    for (const Ref<BuildingInstance>& building : Town().GetBuildingTargets(true)) {
      Town().RemoveBuilding(*building, false, false);
    }
  }
  void Add(const Ref<BuildingTemplate>& a_kind, IntVector2 a_tile) const {
    const auto group = PlacementManager::Get().CreateAllBuildingDataAndInstances(a_kind.Get());
    const Vector3 place = GridData::GridToWorldCoordinatesCentered(a_tile).ToVector();
    PlacementManager::Get().TryPositionBuildingGroup(group, place, false, false);
  }
  void AddHouses(int32_t a_count) const {
    const Ref<BuildingTemplate> house = BuildingManager::Get().FindBuilding(c_house);
    for (int32_t i = 0; i < a_count; ++i) Add(house, {i % 24 - 12, i / 24 - 12});
  }

  TownEditHUDUI* editor = nullptr;

 private:
  ScreenGame m_game{"content", "Trained"};
};

void DrawWallOver20Tiles(benchmark::State& a_state) {
  const EditedTown town;
  town.Add(BuildingManager::Get().GetWallTemplate(WallType::Straight), {-10, 0});
  const BuildingRenderBehavior* wall = BuildingRenderBehavior::Of(*town.Town().Walls().front());
  InputManager::Get().OnBuildingSelected(&wall->Owner(), false);
  InputManager::Get().OnBuildingMoving(&wall->Owner());
  int32_t length = 0;
  for (auto _ : a_state) {
    length = length % 20 + 1;
    WallPlacementManager::Get().UpdateWallDrag(GridData::GridToWorldCoordinatesCentered(-10 + length, 0).ToVector());
  }
}
BENCHMARK(DrawWallOver20Tiles)->Unit(benchmark::kMicrosecond)->Iterations(2000);

void PickUpAllBuildings(benchmark::State& a_state) {
  const EditedTown town;
  for (auto _ : a_state) {
    a_state.PauseTiming();
    town.AddHouses(24 * 24);
    FrameLoop::Step(1 / 30.0f);
    a_state.ResumeTiming();
    town.editor->OnRemoveAllConfirmed();
  }
}
BENCHMARK(PickUpAllBuildings)->Unit(benchmark::kMillisecond)->Iterations(5);

void RefreshCards(benchmark::State& a_state) {
  const EditedTown town;
  for (auto _ : a_state) town.editor->RefreshAllCards();
}
BENCHMARK(RefreshCards)->Unit(benchmark::kMicrosecond)->Iterations(2000);

void Hit200Buildings(benchmark::State& a_state) {
  const EditedTown town;
  town.AddHouses(200);
  for (auto _ : a_state) {
    for (const Ref<BuildingInstance>& house : town.Town().Buildings()) {
      house->HP = house->HP > 1 ? house->HP - 1 : house->MaxHP();
      BuildingRenderBehavior::Of(*house)->OnDamageApplied();
    }
    FrameLoop::Step(1 / 30.0f);
  }
}
BENCHMARK(Hit200Buildings)->Unit(benchmark::kMillisecond)->Iterations(50);

}  // namespace
}  // namespace qorv
