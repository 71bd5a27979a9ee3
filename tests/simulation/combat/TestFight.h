// A whole fight as the combat HUD leads it, against a town with three star buildings: scouting, declaration, start,
// deployments, and the replay of what was recorded. The army's one citizen is of unit kind 1.
//
//   TestFight fight;
//   fight.Start(Location::LOCATIONTYPE::OWNTOWN);
//   fight.Deploy({100, 0, 0});
//   fight.Ticks(30);
#pragma once

#include "battle/BattleState.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/BattleRecording.h"
#include "simulation/combat/CombatPowerContainer.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/state/CitizenData.h"
#include "simulation/state/CitizenInstance.h"
#include "simulation/state/TownArmyList.h"
#include "simulation/units/TestBattle.h"

namespace qorv {

class TestFight : public TestBattle, public BattleHud {
 public:
  static constexpr int32_t c_soldier = 1;

  Ref<CombatRulesManager> rulesManager = New<CombatRulesManager>();
  Ref<CombatRulesTemplate> rules = New<CombatRulesTemplate>();
  UnitTemplate& soldier = AddUnitKind(c_soldier);
  std::vector<Ref<BuildingData>> stars;

  // 180 seconds, and 15 more with 2 energy for each star; an energy needs 2 seconds.
  TestFight() : BattleHud(*game) {
    rules->m_templateID = CombatRulesManager::GENERIC_RULESET_ID;
    rules->m_initialCombatDuration = 180;
    rules->m_minStarsForVictory = 2;
    rules->m_startingEnergy = 5;
    rules->m_energyRenewalDuration = FixedValue(2);
    rules->m_starBuildingTimeAdded = 15;
    rules->m_starBuildingEnergyAdded = 2;
    rulesManager->Manifest = New<CombatRulesManager::CombatRulesManifest>();
    rulesManager->Manifest->Rules = {rules};

    location.Name = "Here";
    location.GooRechargeTime = 2;
    location.InitialGoo = 5;
    location.InitialCombatTime = 180;
    location.MinVictoryStars = 2;
    location.TownArmyOverride = New<TownArmyList>(TownArmyList::Seats{0, c_soldier});

    soldier.DeploymentCost = 2;
    squad = {New<CitizenData>(c_soldier, 1)};
    data->AllCitizens = squad;
    for (const int32_t x : {-10, 0, 10}) {
      stars.push_back(Record(House2, {x, 0}));
      stars.back()->SetStarBuilding(true);
    }
  }
  ~TestFight() override {
    if (game->CurrentTown != town) {
      game->CurrentTown->RemoveBattleUnits();
      game->CurrentTown = town;
    }
    game->Combat->Powers().ClearPowers();
  }

  using BattleHud::Tick;
  using BattleHud::Ticks;

  std::string TownText() const { return SerializerBridge::ToJson(game->CurrentTown->Data); }
  // Goes to that town, as it comes from the server. The player's own stays behind.
  void Visit(const std::string& a_town) {
    data = SerializerBridge::FromJson(a_town).GetObject<TownData>();
    data->Grid->m_autoRouteRoads = true;
    data->Grid->CreateGrid(*data);
    TownInstance::LoadNewTown(*game, data);
    town = game->CurrentTown;
  }

  using BattleHud::Deploy;
  void Deploy(FixedVector3 a_position) { Deploy(c_soldier, a_position); }

  Ref<BuildingInstance> Star(size_t a_index) const { return Town().GetBuildingById(stars[a_index]->m_buildingId); }
  void DestroyStar(size_t a_index) { Star(a_index)->Destroy(true, nullptr); }

  std::string State() const { return DescribeBattle(*game); }
  std::vector<std::string> States(int32_t a_ticks) {
    std::vector<std::string> states;
    for (int32_t i = 0; i < a_ticks; ++i) {
      Tick();
      states.push_back(State());
    }
    return states;
  }
};

}  // namespace qorv
