// A whole fight as the combat HUD leads it, against a town with three star buildings: scouting, declaration, start,
// deployments, and the replay of what was recorded. The army's one citizen is of unit kind 1.
//
//   TestFight fight;
//   fight.Start(Location::LOCATIONTYPE::OWNTOWN);
//   fight.Deploy({100, 0, 0});
//   fight.Ticks(30);
#pragma once

#include <fmt/format.h>

#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/BattleRecording.h"
#include "simulation/combat/CombatPowerContainer.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/DeployCitizenRecord.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/state/CitizenData.h"
#include "simulation/state/CitizenInstance.h"
#include "simulation/state/TownArmyList.h"
#include "simulation/units/TestBattle.h"

namespace qorv {

class TestFight : public TestBattle, public CombatHudPort {
 public:
  static constexpr int32_t c_soldier = 1;

  Ref<CombatRulesManager> rulesManager = New<CombatRulesManager>();
  Ref<CombatRulesTemplate> rules = New<CombatRulesTemplate>();
  UnitTemplate& soldier = AddUnitKind(c_soldier);
  std::vector<Ref<CitizenData>> squad;
  Location location;
  std::vector<Ref<BuildingData>> stars;
  std::pair<int32_t, int32_t> preloaded;  // seconds and energy
  Location scouted;

  // 180 seconds, and 15 more with 2 energy for each star; an energy needs 2 seconds.
  TestFight() {
    rules->m_templateID = CombatRulesManager::GENERIC_RULESET_ID;
    rules->m_initialCombatDuration = 180;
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
    CombatHudPort::Install(this);
  }
  ~TestFight() override {
    if (game->CurrentTown != town) {
      game->CurrentTown->RemoveBattleUnits();
      game->CurrentTown = town;
    }
    game->Combat->Powers().ClearPowers();
    CombatHudPort::Install(nullptr);
  }

  CombatManager& Combat() const { return *game->Combat; }
  TownInstance& Town() const { return *game->CurrentTown; }

  std::string TownText() const { return SerializerBridge::ToJson(game->CurrentTown->Data); }
  // Goes to that town, as it comes from the server. The player's own stays behind.
  void Visit(const std::string& a_town) {
    data = SerializerBridge::FromJson(a_town).GetObject<TownData>();
    data->Grid->m_autoRouteRoads = true;
    data->Grid->CreateGrid(*data);
    TownInstance::LoadNewTown(*game, data);
    town = game->CurrentTown;
  }

  void Start(Location::LOCATIONTYPE a_type) {
    location.Type = a_type;
    Start();
  }
  void Start() {
    Combat().SetLocation(location);
    Combat().SetLocation(location);
    Combat().DeclareAttack();
    Combat().InitiateCombat();
  }

  void Deploy(FixedVector3 a_position) {
    game->Input->Record(New<DeployCitizenRecord>(game.Get(), a_position, c_soldier));
    Combat().DeductGoo(soldier.DeploymentCost);
  }

  Ref<BuildingInstance> Star(size_t a_index) const { return Town().GetBuildingById(stars[a_index]->m_buildingId); }
  void DestroyStar(size_t a_index) { Star(a_index)->Destroy(true, nullptr); }

  // All that a tick decides, and what comes next.
  std::string State() const {
    std::string state =
        fmt::format("goo {} left {} stars {} effect {}", Combat().Goo.ToHex(), Combat().RemainingCombatTicks,
                    Combat().StarsAwarded, Combat().GetNextCombatEffectID());
    RandomManager random = *game->Random;
    state += fmt::format(" random {}", random.NextInt(0, 1 << 30));
    for (const auto& building : Town().Data->Grid->GetBuildings(true)) {
      state += fmt::format(" b{}", building->BuildingInstance()->HP);
    }
    for (const auto& unit : Town().ActiveCombatUnits()) {
      state += fmt::format("\n{} at {} turned {} hp {}", unit->InstanceID(), unit->Position().ToString(),
                           unit->Rotation(), unit->HP);
    }
    return state;
  }
  std::vector<std::string> States(int32_t a_ticks) {
    std::vector<std::string> states;
    for (int32_t i = 0; i < a_ticks; ++i) {
      Tick();
      states.push_back(State());
    }
    return states;
  }

  // The server adds the town as it was before the fight. Comes back from its text, as the defence log gets it.
  Ref<BattleRecording> Received(const std::string& a_town) const {
    const std::string text = SerializerBridge::ToJson(Ref<BattleRecording>(game->Input->Recording()));
    Ref<BattleRecording> recording = SerializerBridge::FromJson(text).GetObject<BattleRecording>();
    recording->m_initialTownStateJSON = a_town;
    return recording;
  }
  void Replay(Ref<BattleRecording> a_recording) {
    Combat().FinalCombatCleanup();
    game->Input->SetRecording(std::move(a_recording));
    game->Input->PreparePlayback(nullptr, nullptr);
    location = scouted;
    Start();
  }

  // --- As the HUD ---
  std::optional<std::vector<Ref<CitizenData>>> BattleSquad() const override { return squad; }
  void Preload(TownArmyList&, int32_t a_totalCombatTime, int32_t a_totalGoo) override {
    preloaded = {a_totalCombatTime, a_totalGoo};
  }
  void SetupScoutingPhase(const Location& a_location) override { scouted = a_location; }
};

}  // namespace qorv
