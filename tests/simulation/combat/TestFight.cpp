#include "tests/simulation/combat/TestFight.h"

namespace qorv {

TestFight::TestFight()
    : BattleHud(*game),
      rulesManager(New<CombatRulesManager>()),
      rules(New<CombatRulesTemplate>()),
      soldier(AddUnitKind(c_soldier)) {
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

TestFight::~TestFight() {
  if (game->CurrentTown != town) {
    game->CurrentTown->RemoveBattleUnits();
    game->CurrentTown = town;
  }
  game->Combat->Powers().ClearPowers();
}

std::string TestFight::TownText() const {
  return SerializerBridge::ToJson(game->CurrentTown->Data);
}

void TestFight::Visit(const std::string& a_town) {
  data = SerializerBridge::FromJson(a_town).GetObject<TownData>();
  data->Grid->m_autoRouteRoads = true;
  data->Grid->CreateGrid(*data);
  TownInstance::LoadNewTown(*game, data);
  town = game->CurrentTown;
}

void TestFight::Deploy(FixedVector3 a_position) {
  Deploy(c_soldier, a_position);
}

Ref<BuildingInstance> TestFight::Star(size_t a_index) const {
  return Town().GetBuildingById(stars[a_index]->m_buildingId);
}

void TestFight::DestroyStar(size_t a_index) {
  Star(a_index)->Destroy(true, nullptr);
}

std::string TestFight::State() const {
  return DescribeBattle(*game);
}

std::vector<std::string> TestFight::States(int32_t a_ticks) {
  std::vector<std::string> states;
  for (int32_t i = 0; i < a_ticks; ++i) {
    Tick();
    states.push_back(State());
  }
  return states;
}

}  // namespace qorv
