#include "server/battle/Battle.h"

#include "engine/content/Content.h"
#include "foundation/types/Types.h"
#include "net/ServerActionManager.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/CoreManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "simulation/world/POIData.h"

namespace qorv {

void Battle::StartManagers(const std::string& a_content) {
  Content::SetFolder(a_content);
  for (const TypeInfo* manager : Types::Derived(CoreManager::StaticType())) {
    if (manager->CanCreate()) manager->Create();  // CoreManager stores the instance
  }
}

Battle::Battle(Ref<GameInstance> a_game, const TownDefinition& a_town, Place a_place)
    : BattleHud(*a_game), m_ownGame(std::move(a_game)), m_town(a_town), m_place(a_place) {}

static std::vector<Ref<CitizenData>> MakeSquad(const std::vector<int32_t>& a_army, int32_t a_level) {
  std::vector<Ref<CitizenData>> squad;
  for (const int32_t unit : a_army) squad.push_back(New<CitizenData>(unit, a_level));
  return squad;
}
Battle::Battle(const TownDefinition& a_town, Place a_place, const std::vector<int32_t>& a_army, int32_t a_level)
    : Battle(a_town, a_place, MakeSquad(a_army, a_level)) {}

Battle::Battle(const TownDefinition& a_town, Place a_place, std::vector<Ref<CitizenData>> a_squad)
    : Battle(NewGame(), a_town, a_place) {
  squad = std::move(a_squad);
  const auto home = New<TownData>();
  home->AllCitizens = squad;
  Game().PlayerTown = New<TownInstance>(home, &Game());

  const POIData& layout = a_town.Layout();
  // These types of fights are not declared to a server.
  location.Type = a_place == Place::Point ? Location::LOCATIONTYPE::TUTORIAL : Location::LOCATIONTYPE::OWNTOWN;
  location.Name = a_town.Name();
  location.Tier = layout.Level;
  TownArmyList::Seats seats;
  for (const Ref<CitizenData>& unit : squad) seats.push_back(unit->TemplateID());
  location.TownArmyOverride = New<TownArmyList>(seats);
  location.GooRechargeTime = layout.EnergyRechargeTime();
  location.InitialGoo = layout.InitialEnergy();
  location.InitialCombatTime = layout.InitialCombatTime();
  location.MinVictoryStars = layout.MinStarsForVictory();
  if (a_place == Place::PlayerTown) SetTown(a_town.PlayerTown());
}

void Battle::SetTown(const Json& a_town) {
  m_record = Json::Object({{"Obj", a_town}}).ToText();
}

Battle::~Battle() {
  if (m_ownGame && Game().CurrentTown) Leave();
}

void Battle::Leave() {
  if (Combat().CurrentStage != CombatManager::Stage::OutOfCombat) End();
  Combat().FinalCombatCleanup();
  Game().Logic->ClearActiveProcesses();
}

// Returns the town for a new visit. Only the grid of a point is filled by its layout; that of a player's record is
// created here.
Ref<TownData> Battle::MakeTown() const {
  if (m_place == Place::Point) return POIData::MakeTownData(&m_town.Layout(), &Game(), true);
  const auto town = SerializerBridge::FromJson(m_record).GetObject<TownData>();
  town->Grid->m_autoRouteRoads = true;
  town->Grid->CreateGrid(*town);
  return town;
}

void Battle::Visit(int32_t a_seed) {
  m_isReplay = false;
  Game().Random->ResetSequence(a_seed);
  Game().Input->ResetUnitIDs();
  TownInstance::LoadNewTown(Game(), MakeTown());
  Combat().SetLocation(location);
}

// SendingBlocker discards the declaration of the attack, since there is no server.
void Battle::Start() {
  const ServerActionManager::SendingBlocker sendingBlocker;
  BattleHud::Start();
}

void Battle::End() {
  Combat().ShutdownCombat(true);
  // Cancels the routines that would show the end of the fight on the screen.
  for (const char* sequence : {"EndOfCombatSequence", "SharedEndOfCombatSequence", "DestroyBuildingsAsyncCR"}) {
    Runnable::Cancel(sequence);
  }
  Runnable::Get().PulseRunnables();
}

void Battle::Replay() {
  ReplayRecording(Received(m_record));
}

void Battle::ReplayRecording(Ref<BattleRecording> a_recording) {
  m_isReplay = true;
  BattleHud::Replay(std::move(a_recording), m_place == Place::Point ? MakeTown() : nullptr);
}

void Battle::DestroyGame() {
  m_ownGame = nullptr;
}

bool Battle::IsRunning() const {
  return Combat().InCombat();
}
bool Battle::CanPay(int32_t a_unit) const {
  return Combat().Goo >= FixedValue(UnitManager::Get().FindUnit(a_unit)->DeploymentCost);
}

static bool IsInOpenZone(const TownInstance& a_town, IntVector2 a_tile) {
  const DeploymentType type = a_town.DeploymentGrid->GetDeploymentType(a_tile.X, a_tile.Y);
  return type == DeploymentType::Deployable ||
         (type == DeploymentType::Suppressible && !a_town.DeploymentZonesSuppressed);
}
bool Battle::IsOpen(IntVector2 a_tile) const {
  // A deployment zone that opens during the fight may contain buildings.
  return IsInOpenZone(Town(), a_tile) &&
         Town().Data->Grid->IsNodeClear(GridData::GridToWorldCoordinatesCentered(a_tile), NodePassageRules());
}
bool Battle::CanDeploy(const UnitTemplate& a_unit, FixedVector3 a_position) const {
  // The client rounds the position after it has chosen the tile, so it may lie slightly beyond the tile's edge.
  constexpr float c_rounding = 2.0f / FixedValue::c_one;
  const Vector3 at = a_position.ToVector();
  const auto isOpen = [&](float a_x, float a_z) {
    return IsInOpenZone(Town(), GridData::WorldToGridCoordinatesFloorInt(at.x + a_x, at.z + a_z));
  };
  return (isOpen(-c_rounding, -c_rounding) || isOpen(-c_rounding, c_rounding) || isOpen(c_rounding, -c_rounding) ||
          isOpen(c_rounding, c_rounding)) &&
         Town().Data->Grid->IsNodeClear(a_position, a_unit.BaseNodePassageRules());
}

}  // namespace qorv
