// Replaces the combat HUD in programs without screens: tests, benchmarks, the server and qorv_battle. Passes the army
// to the recorder and pays the energy for deployed units. Only one may exist at a time.
//
//   BattleHud hud(*game);              // the attacked town is the game's current town
//   hud.squad = {New<CitizenData>(1, 1)};
//   hud.location = place;
//   hud.Start();
//   hud.Deploy(1, {100, 0, 0});
//   hud.Tick();
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "simulation/combat/CombatLocation.h"
#include "simulation/ports/CombatHudPort.h"

namespace qorv {

class BattleRecording;
class CombatManager;
class GameInstance;
class TownData;
class TownInstance;

class BattleHud : public CombatHudPort {
 public:
  // Returns a game with a clock, random numbers, combat and a recorder, but without a town.
  static Ref<GameInstance> NewGame();

  explicit BattleHud(GameInstance& a_game);
  ~BattleHud() override;
  BattleHud(const BattleHud&) = delete;
  BattleHud& operator=(const BattleHud&) = delete;

  std::vector<Ref<CitizenData>> squad;
  Location location;
  bool energyAlwaysFull = false;
  std::pair<int32_t, int32_t> preloaded;  // seconds and energy passed to Preload

  GameInstance& Game() const { return m_game; }
  CombatManager& Combat() const;
  TownInstance& Town() const;  // the attacked town

  // Sets the location, declares the attack and starts the fight.
  void Start();
  void Start(Location::LOCATIONTYPE a_type) {
    location.Type = a_type;
    Start();
  }
  // Deploys the unit at the start of the next tick. The caller must check that there is enough energy.
  void Deploy(int32_t a_unit, FixedVector3 a_position);
  void Tick();
  void Ticks(int32_t a_count) {
    for (int32_t i = 0; i < a_count; ++i) Tick();
  }

  // Returns the recording as another client receives it: serialized, deserialized, and with the town that the server
  // adds.
  Ref<BattleRecording> Received(std::string a_town) const;
  // Starts a replay, in the given town or in that of the recording. The town is shown for a moment before.
  void Replay(Ref<BattleRecording> a_recording, Ref<TownData> a_town = nullptr);

  std::optional<std::vector<Ref<CitizenData>>> BattleSquad() const override { return squad; }
  bool EnergyAlwaysFull() const override { return energyAlwaysFull; }
  void Preload(TownArmyList&, int32_t a_totalCombatTime, int32_t a_totalGoo) override {
    preloaded = {a_totalCombatTime, a_totalGoo};
  }
  void SetupScoutingPhase(const Location& a_location) override { location = a_location; }

 private:
  GameInstance& m_game;
  const CombatHudPort::Installation m_combatHudPort{*this};
};

}  // namespace qorv
