// The game scene after start-up: a player from `content/players`, the camera, the input, and a TownClientManager, which
// creates the player's town during the next frames.
#pragma once

#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "driver/TestClock.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"

namespace qorv {

class TestTownScene {
 public:
  explicit TestTownScene(const char* a_player = "Trained");
  ~TestTownScene();

  void Frames(int a_count) { TestClock::Frames(a_count, 1 / 30.0f); }
  void Load();  // runs frames until the town is loaded

  GameInstance& Game() const { return *Current::Game(); }
  TownRenderer& Renderer() const { return *manager->Renderer(); }
  // Creates the town of another player.
  static Ref<TownData> Foreign(int32_t a_rows, int32_t a_columns, Enums::ENVITYPE a_land = Enums::ENVITYPE::FOREST);

  TestClock clock;
  QorvSimClient* client = nullptr;
  TownClientManager* manager = nullptr;
};

}  // namespace qorv
