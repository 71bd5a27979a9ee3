#include "simulation/combat/recording/InputRecorder.h"

#include <algorithm>

#include "foundation/collections/StableSort.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/TimeUtility.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/BuildingDestroyedRecord.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/world/PvPData.h"

namespace qorv {

QORV_DESCRIBE(InputRecorder) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& InputRecorder::SubSys = LogSubSystem::Create("InputRecorder", LogLevel::All, LogLevel::Status);

static InputRecorder* s_instance = nullptr;

InputRecorder::InputRecorder() = default;
InputRecorder::~InputRecorder() {
  if (s_instance == this) s_instance = nullptr;
}
InputRecorder* InputRecorder::Instance() {
  return s_instance;
}
void InputRecorder::LockInstance() {
  s_instance = this;
}

int32_t InputRecorder::FrameNumber() const {
  return Game->Logic->FrameNumber();
}

// --- Recording ---

static Ref<StartingUnitInfo> Describe(const UnitInstance& a_unit) {
  auto info = New<StartingUnitInfo>();
  info->m_templateID = a_unit.TemplateID();
  info->m_position = a_unit.Position();
  info->m_rotation = a_unit.Rotation();
  info->m_wandering = a_unit.Wandering();
  info->m_useRoads = a_unit.UseRoadsWhenPathing();
  info->m_level = a_unit.Level();
  return info;
}

void InputRecorder::StartRecording(TownInstance& a_town) {
  using enum Location::LOCATIONTYPE;
  const Location::LOCATIONTYPE location = Game->Combat->LastCombatLocationType();
  m_record = New<BattleRecording>();
  m_record->m_rndSeed = Game->Random->Seed;
  m_record->m_pvp = location == PVPTOWNS || location == OWNTOWN;
  m_record->m_adj = BuildingInstance::DebugDamageFactor > 1.0f || !CombatManager::s_damageEnabled ||
                    TowerControl::s_AllDefenseBuildingsPaused || CombatHudPort::Get().EnergyAlwaysFull() ||
                    !Game->Combat->UpdateCombatTimer();
  if (const auto squad = CombatHudPort::Get().BattleSquad()) {
    m_record->m_army.emplace();
    for (const Ref<CitizenData>& citizen : *squad) m_record->m_army->push_back(citizen->Clone());
  }
  m_record->m_startingEnergy = Game->Combat->LastCombatLocation().InitialGoo;
  if (const ClientConfig* config = ClientConfig::Loaded()) m_record->m_version = config->GetVersionInformation(false);
  for (const Ref<UnitInstance>& defender : a_town.Defenders()) {
    // Skip summoned units, because their parents summon them again.
    if (defender->IsAlive() && !defender->HasParent()) m_record->m_startingUnits.push_back(Describe(*defender));
  }
  Game->Logic->ResetFrameCount();
  PlaceStartingUnits();
  m_pendingRecords.clear();
  m_record->m_combatStart = QorvTime(TimeUtility::Local());
  m_state = State::Recording;
}

void InputRecorder::StopRecording() {
  const TimeSpan duration = TimeUtility::Local() - m_record->m_combatStart.AsDateTime();
  m_record->m_combatDuration = FixedValue(duration.TotalSeconds());
  m_state = State::Stopped;
}

void InputRecorder::Record(Ref<InputRecord> a_record) {
  if (!IsRecording()) return;
  a_record->Game = Game;
  if (const auto deployment = As<DeployCitizenRecord>(a_record)) {
    m_record->m_deployRecords.push_back(deployment);
  } else if (const auto destruction = As<BuildingDestroyedRecord>(a_record)) {
    m_record->m_destroyRecords.push_back(destruction);
  } else {
    m_record->m_otherInputRecords.push_back(a_record);
  }
  m_pendingRecords.push_back(std::move(a_record));
}

void InputRecorder::FilterDeathRecords() {
  if (!m_record) return;
  std::erase_if(m_record->m_otherInputRecords, [](const auto& a_record) { return As<UnitDeathRecord>(a_record); });
}

// Recreates the defenders for each fight, so that their state, effects and ids do not depend on earlier events, which a
// replay does not contain.
void InputRecorder::PlaceStartingUnits() {
  Game->Random->ResetSequence(m_record->m_rndSeed);
  Game->CurrentTown->RemoveDefenders();
  ResetUnitIDs();
  for (const Ref<StartingUnitInfo>& info : m_record->m_startingUnits) {
    const Ref<UnitInstance> unit =
        TownInstance::CreateCombatant(*Game, info->m_templateID, TargetableInstance::BattleSide::Defender,
                                      info->m_level, false, true, info->m_wandering);
    unit->SetRotation(info->m_rotation);
    unit->SetUseRoadsWhenPathing(info->m_useRoads);
    unit->AddToWorld(info->m_position, true);
    Game->CurrentTown->AddCombatant(unit, false, nullptr);
  }
  ResetUnitIDs();
}

// --- Logic tick ---

void InputRecorder::Playback() {
  if (IsPlayback()) {
    PlayDue();
  } else {
    PlayPending();
  }
}

// Executes the records in the same order as a replay: deployments first.
void InputRecorder::PlayPending() {
  while (!m_pendingRecords.empty()) {
    const std::deque<Ref<InputRecord>> records = std::exchange(m_pendingRecords, {});
    for (const bool isDeployment : {true, false}) {
      for (const Ref<InputRecord>& record : records) {
        if (static_cast<bool>(As<DeployCitizenRecord>(record)) != isDeployment) continue;
        if (record->ExecuteWhenRecorded()) record->Playback();
      }
    }
  }
}

void InputRecorder::PlayDue() {
  while (m_playbackPos < m_combinedRecords.size()) {
    if (!IsPlayback() || FrameNumber() < m_combinedRecords[m_playbackPos]->m_frameNumber) return;
    const Ref<InputRecord> record = m_combinedRecords[m_playbackPos];
    record->Playback();
    ++m_playbackPos;
  }
  if (IsPlayback()) m_state = State::PlaybackEndReached;
}

// --- Playback ---

void InputRecorder::CombineRecords() {
  m_combinedRecords.clear();
  const auto add = [this](const auto& a_records) {
    for (const auto& record : a_records) {
      if (record) m_combinedRecords.push_back(record);
    }
  };
  add(m_record->m_deployRecords);
  add(m_record->m_destroyRecords);
  add(m_record->m_otherInputRecords);
  StableSort(m_combinedRecords, [](const Ref<InputRecord>& a_left, const Ref<InputRecord>& a_right) {
    return (a_left->m_frameNumber > a_right->m_frameNumber) - (a_left->m_frameNumber < a_right->m_frameNumber);
  });
  for (const Ref<InputRecord>& record : m_combinedRecords) record->Game = Game;
}

Ref<TownData> InputRecorder::ReadTown() const {
  if (!m_record->m_initialTownStateJSON) return nullptr;
  return SerializerBridge::FromJson(*m_record->m_initialTownStateJSON).GetObject<TownData>();
}

void InputRecorder::SetUpTown(TownData& a_town) {
  TownViewPort& view = TownViewPort::Get();
  GridData& grid = *a_town.Grid;
  view.DeselectObject();
  view.SetMode(m_record->m_pvp ? TownMode::PvP : TownMode::SupplyRun);
  if (!grid.HasCells() || grid.IsPacked()) {  // an existing grid, such as that of a displayed town, is not changed
    grid.m_autoRouteRoads = m_record->m_pvp;
    grid.CreateGrid(a_town);
  }
  TownInstance::LoadNewTown(*Game, &a_town);
  view.SetTileGridActive(true, false);
  CombatHudPort::Get().ShowHud(true);
  CombatHudPort::Get().SetVisible(true);  // the cinematic of an earlier fight may have hidden it
  CombatHudPort::Get().InitEnergyBar();

  PlaceStartingUnits();
}

// Returns the location that the screens display for a replay.
static Location ReplayLocation(const TownInstance& a_town, const BattleRecordPvP* a_record,
                               const BattleRecording& a_recording) {
  Location location;
  location.Type = Location::LOCATIONTYPE::REPLAY;
  location.Name = a_record ? a_record->m_attackerName : a_town.DisplayName();
  location.Tier = a_record ? a_record->m_attackerLevel : a_town.TownLevel();
  if (a_record) location.ELO = PvPData::GetDisplayELO(a_record->m_attackerELO, a_record->m_attackerBand);
  if (a_recording.m_army) location.TownArmyOverride = New<TownArmyReplayList>(*a_recording.m_army);
  if (const CombatRulesTemplate* rules = CombatRulesManager::Get().GetGenericRules()) {
    location.GooRechargeTime = rules->m_energyRenewalDuration.ToFloat();
    location.InitialGoo = a_recording.m_startingEnergy.value_or(rules->m_startingEnergy);
    location.MinVictoryStars = rules->m_minStarsForVictory;
  }
  return location;
}

void InputRecorder::PreparePlayback(Ref<BattleRecordPvP> a_pvpRecord, Ref<TownData> a_targetTown) {
  m_previousPvpRecord = a_pvpRecord;
  m_playbackSeed = Game->Random->Seed;
  Game->Random->ResetSequence(m_record->m_rndSeed);
  ResetUnitIDs();
  CombineRecords();
  // Until the replay starts, the screens would show the time and the guild of the last fight.
  Game->Combat->LoadCombatRules();
  Game->Combat->DefendingPlayer = nullptr;
  if (const Ref<TownData> town = a_targetTown ? a_targetTown : ReadTown()) {
    m_attackedHome = a_pvpRecord ? town : nullptr;
    SetUpTown(*town);
    CombatHudPort::Get().SetupScoutingPhase(ReplayLocation(*Game->CurrentTown, a_pvpRecord.Get(), *m_record));
  }
  if (!m_record->m_army) throw std::runtime_error("A recording without an army cannot be played back.");
  for (const Ref<CitizenData>& citizen : *m_record->m_army) {
    if (const UnitTemplate* unit = citizen->Template()) {
      Game->Combat->Powers().RegisterActivePower(unit->ActivePowerTID, citizen->Level());
    }
  }
  for (const Ref<BuildingDestroyedRecord>& record : m_record->m_destroyRecords) {
    const auto building = record && record->m_building ? record->m_building->GetInstance(*Game) : nullptr;
    if (const auto instance = As<BuildingInstance>(building)) instance->ReplayDeathFrame = record->m_frameNumber;
  }
  Game->CurrentTown->InitializeAttackerCrystalData(*m_record->m_army);
}

bool InputRecorder::IsAttackedHome(const TownInstance& a_town) const {
  return m_attackedHome && a_town.Data == m_attackedHome;
}

void InputRecorder::SetReplayDeathFrame(BuildingInstance& a_building) const {
  if (!IsPlayback()) return;
  for (const Ref<BuildingDestroyedRecord>& record : m_record->m_destroyRecords) {
    if (record && record->m_building && record->m_building->InstanceID() == a_building.InstanceID()) {
      a_building.ReplayDeathFrame = record->m_frameNumber;
    }
  }
}

void InputRecorder::StartPlayback() {
  Game->Logic->ResetFrameCount();
  PlaceStartingUnits();
  m_record->m_combatStart = QorvTime(TimeUtility::Local());
  m_state = State::Playback;
  m_playbackPos = 0;
}
void InputRecorder::EndPlayback() {
  if (m_playbackSeed) Game->Random->ResetSequence(*m_playbackSeed);
  m_playbackSeed.reset();
  m_state = State::Stopped;
}

// --- Current recording ---

void InputRecorder::SetRecording(Ref<BattleRecording> a_recording) {
  m_record = std::move(a_recording);
}
BattleRecording* InputRecorder::Recording() const {
  return m_record.Get();
}

std::string InputRecorder::RecordingFolder() {
  return Folders::Files() + "/Recordings";
}
// Names are entered in the console and become part of a path, so they must not contain separators.
static bool IsPlainName(const std::string& a_name) {
  return !a_name.empty() && a_name.find_first_of(std::string_view("/\\\0", 3)) == a_name.npos &&
         a_name.find("..") == a_name.npos;
}

bool InputRecorder::SaveRecording(const std::string& a_name) const {
  if (!m_record || !IsPlainName(a_name)) return false;
  try {
    Files::MakeFolders(RecordingFolder());
    Files::Replace(RecordingFolder() + "/" + a_name + ".json",
                   SerializerBridge::ToJson(m_record, JsonLayout::Indented));
    return true;
  } catch (const FileError& error) {
    log::Final(SubSys.Error() + "The recording " + a_name + " was not written: " + error.what());
    return false;
  }
}
bool InputRecorder::LoadRecording(const std::string& a_name) {
  if (!IsPlainName(a_name)) return false;
  try {
    const std::string text = Files::Read(RecordingFolder() + "/" + a_name + ".json");
    m_record = SerializerBridge::FromJson(text).GetObject<BattleRecording>();
    return static_cast<bool>(m_record);
  } catch (const FileError& error) {
    log::Final(SubSys.Warning() + "The recording " + a_name + " was not read: " + error.what());
    return false;
  }
}

const InputRecorder::Army& InputRecorder::GetArmyList() const {
  static const Army s_none;
  return m_record ? m_record->m_army : s_none;
}
int32_t InputRecorder::GetArmyIndex(int32_t a_citizenID) const {
  const Army& army = GetArmyList();
  if (!army) return -1;
  const auto found =
      std::ranges::find(*army, a_citizenID, [](const auto& a_citizen) { return a_citizen->TemplateID(); });
  return found == army->end() ? -1 : static_cast<int32_t>(found - army->begin());
}
CitizenData* InputRecorder::GetArmyMember(int32_t a_index) const {
  const Army& army = GetArmyList();
  return army && a_index >= 0 && a_index < std::ssize(*army) ? (*army)[static_cast<size_t>(a_index)].Get() : nullptr;
}

}  // namespace qorv
