// A complete fight against a town with three star buildings, controlled as by the combat HUD: scouting, declaration,
// start, deployments, and the replay of the recording. The army has one citizen, whose template id is c_soldier.
//
//   TestFight fight;
//   fight.Start(Location::LOCATIONTYPE::OWNTOWN);
//   fight.Deploy({100, 0, 0});
//   fight.Ticks(30);
#pragma once

#include "serialization/json/SerializerBridge.h"
#include "server/battle/BattleState.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

class TestFight : public TestBattle, public BattleHud {
 public:
  static constexpr int32_t c_soldier = 1;

  Ref<CombatRulesManager> rulesManager;
  Ref<CombatRulesTemplate> rules;
  UnitTemplate& soldier;
  std::vector<Ref<BuildingData>> stars;

  // Sets these rules: 180 seconds, plus 15 seconds and 2 energy for each star building. A unit of energy recharges in 2
  // seconds.
  TestFight();
  ~TestFight() override;

  using BattleHud::Tick;
  using BattleHud::Ticks;

  std::string TownText() const;
  // Loads and shows a town from its JSON, as received from the server. The player's own town does not change.
  void Visit(const std::string& a_town);

  using BattleHud::Deploy;
  void Deploy(FixedVector3 a_position);

  Ref<BuildingInstance> Star(size_t a_index) const;
  void DestroyStar(size_t a_index);

  std::string State() const;
  std::vector<std::string> States(int32_t a_ticks);
};

}  // namespace qorv
