// CombatManager: from the selection of a location to the first tick of the fight.
#include <cmath>

#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "net/TimeUtility.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/AttackDeclaration.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/effects/CombatEffectContainer.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/PlayerTownBuildingData.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"
#include "storage/LocalData.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

void CombatManager::CombatSelected(const Location& a_loc) {
  m_location = a_loc;
  OnCombatStarted.Raise(true);
}

// --- Scouting ---

// Returns the energy gained per tick.
static FixedValue EnergyPerTick(FixedValue a_renewalSeconds) {
  const int32_t ticks = std::max(1, (a_renewalSeconds * InputRecorder::COMBAT_FRAME_RATE).ToInt());
  return FixedValue::FromRaw(FixedValue::c_one / ticks);
}

void CombatManager::SetLocation(const Location& a_location) {
  LoadCombatRules();
  m_location = a_location;
  MinVictoryStars = m_location.MinVictoryStars;
  m_gooFrameIncrement = EnergyPerTick(m_combatRules->m_energyRenewalDuration);
  if (CurrentStage == Stage::PreCombat || InCombat()) return;

  if (Game->Player) Game->Player->PauseEventSyncRequests();
  IsRevenge = false;
  SetStage(Stage::PreCombat);
  ResetCombatEffectID();
  Game->CurrentTown->PlayScoutingEffects();
  Game->Logic->AddProcess(m_combatEffects);
  for (const Ref<BuildingTileOccupant>& building : Game->CurrentTown->Data->Grid->GetBuildings(true)) {
    Game->Logic->AddProcess(building->BuildingInstance());
  }
  if (m_location.Type != QUEST) Quest = nullptr;
  if (m_location.Type != PVPTOWNS) DefendingPlayer = nullptr;
  if (m_location.Type != EVENT) EventMapComponentInstance = nullptr;
}

void CombatManager::ExitWhileInScouting() {
  SetStage(Stage::OutOfCombat);
  if (Game->Player) Game->Player->ResumeEventSyncRequests();
}

// --- Attack declaration ---

static int32_t StarsOf(const BuildingData& a_building) {
  return a_building.StarBuilding() ? a_building.StarValue() : 0;
}
int32_t CombatManager::CountStars() const {
  int32_t stars = 0;
  for (const Ref<BuildingTileOccupant>& building : Game->CurrentTown->Data->Grid->GetBuildings(false)) {
    stars += StarsOf(*building->BuildingData());
  }
  return stars;
}

static std::vector<int32_t> Occupants(const TownArmyList* a_army) {
  std::vector<int32_t> occupants;
  for (int32_t seat = 0; a_army && seat < a_army->NumSeats(); ++seat) {
    if (a_army->GetOccupant(seat) > 0) occupants.push_back(a_army->GetOccupant(seat));
  }
  return occupants;
}

std::vector<Ref<CitizenData>> CombatManager::RegisterArmyPowers() {
  std::vector<Ref<CitizenData>> army;
  for (const int32_t id : Occupants(LocationArmyList())) {
    const Ref<CitizenData> citizen = Game->PlayerTown->Data->GetCitizenDataByID(id);
    if (!citizen) continue;
    army.push_back(citizen);
    if (citizen->Template()) Powers().RegisterActivePower(citizen->Template()->ActivePowerTID, citizen->Level());
  }
  return army;
}

void CombatManager::DeclareAttack() {
  StarsAwarded = 0;
  m_townHealth = 100;
  CombatDeclarationResponse = ValidationResponse::Unknown;
  m_battleGUID.emplace().GenerateID();
  if (!IsReplay()) {
    Powers().ClearPowers();
    Game->CurrentTown->InitializeAttackerCrystalData(RegisterArmyPowers());
  }

  const int32_t time = m_location.InitialCombatTime + m_combatRules->m_starBuildingTimeAdded * (CountStars() - 1);
  const float recharge = m_location.GooRechargeTime > 0 ? m_location.GooRechargeTime : 1;
  const float energy = static_cast<float>(m_location.InitialGoo) + static_cast<float>(time) / recharge;
  if (TownArmyList* army = LocationArmyList()) {
    CombatHudPort::Get().Preload(*army, time, FixedValue::Truncate(std::nearbyint(energy)));
  }

  if (!RequiresAttackDeclaration(m_location.Type)) return;
  TownData& town = *Game->CurrentTown->Data;
  town.AllCitizens.clear();
  town.BuildingLibrary.clear();
  ProcessDeclarationResponse = true;
  AttackLedgerManager& ledger = AttackLedgerManager::Get();
  const Ref<CombatManager> self = this;
  if (m_location.Type == PVPTOWNS) {
    ledger.DeclarePvPAttack(m_battleGUID->ID(), Occupants(LocationArmyList()), m_location.Name,
                            [self](const auto* a_response) { self->OnDeclareAttackPvpResponse(a_response); });
  } else {
    ledger.DeclarePvEAttack(m_battleGUID->ID(), Occupants(LocationArmyList()), m_location.Name,
                            [self](const auto* a_response) { self->OnDeclareAttackResponse(a_response); });
  }
}

void CombatManager::OnDeclareAttackResponse(const AttackDeclarationResponse* a_response) {
  CombatDeclarationResponse =
      a_response && a_response->IsValid ? ValidationResponse::Valid : ValidationResponse::Invalid;
  if (!a_response || !Game->Player) return;
  const Ref<ChallengeData> challenges = Game->Player->Data->Challenges;
  if (!challenges || !challenges->m_playerMissionData) return;
  challenges->m_playerMissionData->ProcessDailyMissionResponseData(a_response->MissionSyncData.Get());
}

void CombatManager::OnDeclareAttackPvpResponse(const AttackDeclarationResponse* a_response) {
  OnDeclareAttackResponse(a_response);
  if (CombatDeclarationResponse == ValidationResponse::Valid && ProcessDeclarationResponse) StoreDeclaredBattle();
  ProcessDeclarationResponse = false;
}

void CombatManager::StoreDeclaredBattle() {
  LocalData* local = ClientPort::Get().LocalDataContainer();
  if (!local) return;
  const Ref<BattleRecordPvP> known = local->LastActivePvPBattle();
  const Ref<BattleRecordPvP> record = known ? known : New<BattleRecordPvP>();
  record->m_guid = m_battleGUID->ID();
  record->m_attackTime = QorvTime(TimeUtility::Server());
  const TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr;
  record->m_citizenIDs = army ? army->m_occupantIDs : TownArmyList::Seats();
  record->m_citizenLevels = CitizenLevels(record->m_citizenIDs);
  record->m_citizensKilled.assign(record->m_citizenIDs.size(), 0);
  record->m_attackerName = Game->PlayerTown->DisplayName();
  record->m_attackerLevel = Game->PlayerTown->TownLevel();
  local->SetLastActivePvPBattle(record);
}

std::vector<int32_t> CombatManager::CitizenLevels(const std::vector<int32_t>& a_seats) const {
  std::vector<int32_t> levels;
  for (const int32_t id : a_seats) {
    const CitizenData* citizen = id != 0 ? Game->PlayerTown->Data->GetCitizenDataByID(id) : nullptr;
    levels.push_back(citizen ? citizen->Level() : 0);
  }
  return levels;
}

// --- Start of the fight ---

void CombatManager::InitiateCombat() {
  m_initFailed = true;
  try {
    StartFight();
    m_initFailed = false;
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "The battle could not be set up: " + LogText(error));
    Game->Logic->AddProcess(this);  // without the tick, the player could not leave the fight
  }
}

void CombatManager::StartFight() {
  RetreatWhileScouting = false;
  BuildingDestructionOutOfSync = false;
  CombatHudPort::Get().RegisterCombatEvents();
  CombatHudPort::Get().ShowReplayControls(IsReplay());
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::Low);
  BailOutOfCombat = false;
  m_townHealth = 100;
  SetStage(Stage::CombatUnderWay);
  StarsAwarded = 0;
  m_unitsKilled.clear();
  if (m_location.Type != QUEST) Quest = nullptr;

  OpenDeploymentZones();
  Game->Logic->ClearActiveProcesses();
  EndScoutingEffects();
  CountTown();
  m_combatTime = m_checkTime = m_combatDuration = 0;
  RemainingCombatTicks = m_combatRules->m_initialCombatDuration * 30;
  CombatTimer->Set(RemainingCombatTicks);

  if (IsReplay()) {
    Game->Input->StartPlayback();
  } else {
    Game->Input->StartRecording(*Game->CurrentTown);
  }
  Game->Random->ResetSequence(Game->Random->Seed);
  AddProcesses();
  Goo = FixedValue(m_location.InitialGoo);

  AnalyticsPort& analytics = AnalyticsPort::Get();
  analytics.BattleStart();
  for (const Ref<BuildingTileOccupant>& building : Game->CurrentTown->Data->Grid->GetBuildings(false)) {
    if (building->Template()->IsDefenseBuilding()) analytics.RegisterTower(*building->BuildingInstance());
  }
}

void CombatManager::OpenDeploymentZones() {
  if (m_location.Type != OWNTOWN) m_combatStart = TimeUtility::Server();
  const bool isPlayersTown = m_location.Type == OWNTOWN || m_location.Type == PVPTOWNS || IsReplay();
  m_deploymentZones =
      isPlayersTown ? TownData::GetPlayerDeploymentZones() : Game->CurrentTown->Data->DeploymentZones.Get();
  if (m_deploymentZones) m_deploymentZones->RegisterActivatableZones(*this);
  Game->CurrentTown->DeploymentGrid->RegisterCombatListeners(*this);
}

// Removes everything that effects have done while the player was scouting, because a replay does not contain that
// phase.
void CombatManager::EndScoutingEffects() {
  GridData& grid = *Game->CurrentTown->Data->Grid;
  m_combatEffects->DestroyEffects();
  RemoveTempBuildings();
  grid.RebuildPathData();
  grid.ReuseBuildingIds();
  for (const Ref<BuildingTileOccupant>& building : grid.GetBuildings(true)) {
    building->BuildingInstance()->StatusEffects()->ClearStatusEffects();
  }
  ResetCombatEffectID();
}

void CombatManager::CountTown() {
  m_usedEnergy = m_precombatTownHP = SurvivingBuildings = MaxStars = 0;
  MinVictoryStars = m_location.MinVictoryStars;
  for (const Ref<BuildingTileOccupant>& occupant : Game->CurrentTown->Data->Grid->GetBuildings(true)) {
    BuildingInstance& building = *occupant->BuildingInstance();
    building.EnterCombatMode();
    if (building.IsWall()) continue;
    ++SurvivingBuildings;
    m_precombatTownHP += building.MaxHP();
    MaxStars += StarsOf(*building.Data);
  }
  m_currentTownHP = m_precombatTownHP;
  Game->CurrentTown->ClearAreas();
  Game->CurrentTown->Data->Dirty = true;
}

// Adds everything that ticks except the buildings, which were added by EnterCombatMode. StartRecording has recreated
// the defenders before, so that they are called in the same order as in a replay.
void CombatManager::AddProcesses() {
  GameLogicProcessManager& logic = *Game->Logic;
  logic.AddProcess(m_combatEffects);
  logic.AddProcess(m_powers);
  for (const Ref<UnitInstance>& unit : Game->CurrentTown->ActiveCombatUnits()) logic.AddProcess(unit);
  logic.AddProcess(this);
}

}  // namespace qorv
