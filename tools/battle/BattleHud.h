// Leads battles as the combat HUD does, for programs that have no screens: tests, benchmarks, servers, qorv_battle. It
// gives the recorder the army and pays the energy of what is placed. One at a time.
//
//   BattleHud hud(*game);              // the game stands in the town that is attacked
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
  // A game with clock, chance, combat and recorder, and no town yet.
  static Ref<GameInstance> NewGame();

  explicit BattleHud(GameInstance& a_game);
  ~BattleHud() override;
  BattleHud(const BattleHud&) = delete;
  BattleHud& operator=(const BattleHud&) = delete;

  std::vector<Ref<CitizenData>> squad;
  Location location;
  bool energyAlwaysFull = false;
  std::pair<int32_t, int32_t> preloaded;  // the seconds and the energy that the fight was prepared for

  GameInstance& Game() const { return m_game; }
  CombatManager& Combat() const;
  TownInstance& Town() const;  // the one that is attacked

  // From the choice of the place to the first tick.
  void Start();
  void Start(Location::LOCATIONTYPE a_type) {
    location.Type = a_type;
    Start();
  }
  // Acts at the start of the next tick. Whoever calls looks first whether there is energy enough.
  void Deploy(int32_t a_unit, FixedVector3 a_position);
  void Tick();
  void Ticks(int32_t a_count) {
    for (int32_t i = 0; i < a_count; ++i) Tick();
  }

  // The recording as others get it: written, read again, and with the town that the server adds.
  Ref<BattleRecording> Received(std::string a_town) const;
  // Starts to play it back, in the given town or else in its own. It is shown for a moment before.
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
