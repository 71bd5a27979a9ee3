#include "server/FightCheck.h"

#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <thread>
#include <vector>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentZoneContainer.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecord.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/WorldMapManager.h"

extern char** environ;

namespace qorv {

using VerifyResult = BattleRecord::VerifyResult;

// Returns the name of the point's .town file: "Hamlet" for the location "Region/Hamlet".
static std::string TownAt(int32_t a_point) {
  const MapPOITemplate* point = WorldMapManager::Get().GetPOITemplate(a_point);
  if (!point) throw std::runtime_error("Unknown point of interest " + std::to_string(a_point) + ".");
  return point->m_poiLocation.substr(point->m_poiLocation.rfind('/') + 1);
}

// Returns the name of the .town file, or an empty string for a player's town.
static std::string PlaceOf(BattleRecord& a_record) {
  if (const auto* run = As<BattleRecordSupplyRun>(&a_record)) return TownAt(run->m_poiTemplateID);
  if (const auto* event = As<BattleRecordEvent>(&a_record)) return TownAt(event->m_poiTemplateID);
  const auto* fight = As<BattleRecordQuest>(&a_record);
  const QuestTemplate* quest = fight ? QuestManager::Get().GetQuestTemplate(fight->m_questTemplateID) : nullptr;
  return quest ? quest->POI : "";
}

// Returns the tick in which the fight ended for the attacker.
static int32_t EndOf(const BattleRecording& a_recording) {
  const auto isEnd = [](const Ref<InputRecord>& a_record) { return As<EndOfBattleRecord>(a_record.Get()) != nullptr; };
  const auto end = std::ranges::find_if(a_recording.m_otherInputRecords, isEnd);
  return end == a_recording.m_otherInputRecords.end() ? INT32_MAX : (*end)->m_frameNumber;
}

FightCheck FightCheck::Run(const std::string& a_content, const Json& a_record, const Json& a_town) {
  const auto record = SerializerBridge::FromJson(Json::Object({{"Obj", a_record}}).ToText()).GetObject<BattleRecord>();
  const BattleRecording* recording = record ? record->m_replayData.Get() : nullptr;
  if (!recording || !recording->m_army) return {VerifyResult::Fail_InternalError, "The recording has no army."};

  const std::string place = PlaceOf(*record);
  const TownDefinition definition = TownDefinition::Load(a_content, place.empty() ? "Home" : place);
  Battle battle(definition, place.empty() ? Battle::Place::PlayerTown : Battle::Place::Point, *recording->m_army);
  battle.Visit(recording->m_rndSeed);
  CombatManager& combat = battle.Combat();
  FightCheck check{VerifyResult::Passed, ""};
  const auto fail = [&check](VerifyResult a_result, const std::string& a_reason) {
    if (check.result == VerifyResult::Passed) check = {a_result, a_reason};
  };
  const EventToken token = combat.OnUnitDeployed.Add(nullptr, [&](UnitInstance* a_unit) {
    const UnitTemplate& kind = *a_unit->Template();
    if (!battle.CanDeploy(kind, a_unit->Position())) {
      fail(VerifyResult::Fail_BadDeployLocation, "A unit was deployed outside of the open zones.");
    }
    if (combat.Goo < FixedValue(kind.DeploymentCost)) {
      fail(VerifyResult::Fail_GooAbuse, "A unit was deployed without enough energy.");
    }
  });
  if (!a_town.IsNull()) {
    record->m_replayData->m_initialTownStateJSON = Json::Object({{"Obj", a_town}}).ToText();
  }
  // If the player gives up, the fight ends within a tick, but its replay one tick later. Buildings destroyed in between
  // do not count for the attacker and are not in his record.
  const int32_t end = EndOf(*recording);
  int32_t lateStars = 0;
  const EventToken onDestroyed = combat.OnBuildingDestroyed.Add(nullptr, [&](CombatEffectParticipant& a_death) {
    const auto* building = As<BuildingInstance>(CombatResultTargetData::GetTargetFromParticipant(a_death));
    const bool isLate = combat.Game->Logic->FrameNumber() >= end;
    if (!building || !isLate || building->ReplayDeathFrame != 0) return;
    if (building->Data->StarBuilding()) lateStars += building->Data->StarValue();
  });
  // Recordings do not contain the starting energy, which can differ between points.
  if (!place.empty()) record->m_replayData->m_startingEnergy = definition.Layout().InitialEnergy();
  battle.ReplayRecording(record->m_replayData);
  // In a replay, the combat only registers the zones of players' towns.
  const Ref<DeploymentZoneContainer> zones = place.empty() ? nullptr : battle.Town().Data->DeploymentZones;
  if (zones) zones->RegisterActivatableZones(combat);
  while (battle.IsRunning()) battle.Tick();
  if (zones) zones->ClearActivatableZones();
  combat.OnUnitDeployed.Remove(token);
  combat.OnBuildingDestroyed.Remove(onDestroyed);
  const int32_t stars = combat.StarsAwarded - lateStars;
  // The client awards all stars if less than 1 % of the town's health is left.
  const bool isRazed = combat.RemainingTownHealthPercent() == 0 && record->m_starsAwarded == combat.MaxStars;
  if (!isRazed && stars != record->m_starsAwarded) {
    fail(VerifyResult::Fail_StarsMismatch, "The replay ends with " + std::to_string(stars) + " stars instead of " +
                                               std::to_string(record->m_starsAwarded) + ".");
  }
  return check;
}

// --- Scripted attacks ---

static Json PlayAttack(const std::string& a_content, const Json& a_task) {
  std::vector<Ref<CitizenData>> squad;
  Json ids = Json::Array();
  Json levels = Json::Array();
  for (const Json& unit : a_task["units"].Items()) {
    squad.push_back(New<CitizenData>(unit["TID"].AsInt().value_or(0), unit["LVL"].AsInt().value_or(1)));
    ids.Add(unit["TID"]);
    levels.Add(unit["LVL"]);
  }
  const TownDefinition definition = TownDefinition::Load(a_content, "Home");
  Battle battle(definition, Battle::Place::PlayerTown, squad);
  battle.SetTown(a_task["town"]);
  std::map<int32_t, int32_t> deaths;  // by unit
  CombatManager& combat = battle.Combat();
  const EventToken token = combat.OnUnitDeath.Add(nullptr, [&deaths](CombatEffectParticipant& a_death) {
    const auto* unit = As<CitizenInstance>(CombatResultTargetData::GetTargetFromParticipant(a_death));
    if (unit) ++deaths[unit->TemplateID()];
  });
  const AttackStrategy strategy{.pause = a_task["pause"].AsInt().value_or(0)};
  ScriptedAttacker(battle, strategy, a_task["seed"].AsInt().value_or(0)).Play();
  combat.OnUnitDeath.Remove(token);
  Json killed = Json::Array();
  for (const Ref<CitizenData>& unit : squad) killed.Add(deaths[unit->TemplateID()]);
  const int32_t left = combat.StarsAwarded == combat.MaxStars ? 0 : combat.RemainingTownHealthPercent();
  const std::string recording = SerializerBridge::ToJson(battle.Received(""));
  return Json::Object({{"m_starsAwarded", combat.StarsAwarded},
                       {"m_damageDone", 100 - left},
                       {"m_citizenIDs", ids},
                       {"m_citizenLevels", levels},
                       {"m_citizensKilled", killed},
                       {"m_timeRemaining", combat.SecondsLeft()},
                       {"m_energyUsed", combat.UsedEnergy()},
                       {"m_replayData", Json::Parse(recording)["Obj"]}});
}

// --- Child process ---

int FightCheck::Main(const std::string& a_content, const std::string& a_file) {
  constexpr rlimit c_seconds{10, 10};  // CPU time, so that a busy machine does not fail the check
  ::setrlimit(RLIMIT_CPU, &c_seconds);
  Battle::StartManagers(a_content);
  const Json task = Json::Parse(Files::Read(a_file));
  Json answer;
  if (task.Find("units")) {
    answer = PlayAttack(a_content, task);
  } else {
    FightCheck check;
    try {
      check = Run(a_content, task["record"], task["town"]);
    } catch (const std::exception& error) {
      check.reason = error.what();
    }
    answer = Json::Object({{"result", static_cast<int32_t>(check.result)}, {"reason", check.reason}});
  }
  Files::ReplaceUnsynced(a_file, answer.ToText());
  std::_Exit(0);  // skips the leak check, because an interrupted fight leaves objects behind
}

static bool HasEnded(pid_t a_process) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
  int status = 0;
  while (::waitpid(a_process, &status, WNOHANG) == 0) {
    if (std::chrono::steady_clock::now() > end) {
      ::kill(a_process, SIGKILL);
      ::waitpid(a_process, &status, 0);
      return false;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

// Returns null if the process fails.
static Json RunChildProcess(const std::string& a_content, const std::string& a_folder, const Json& a_task) {
  // A unique file, because a child process of a killed server may still be running.
  const std::string file = a_folder + "/fight" + std::to_string(::getpid()) + ".json";
  Files::ReplaceUnsynced(file, a_task.ToText());
  std::string program = "/proc/self/exe";
  std::string arguments[] = {"qorv_server", "--with-parent", "--content", a_content, "--verify", file};
  char* list[std::size(arguments) + 1] = {};
  std::ranges::transform(arguments, list, [](std::string& a_argument) { return a_argument.data(); });
  pid_t process = 0;
  if (const int error = ::posix_spawn(&process, program.data(), nullptr, nullptr, list, environ)) {
    Files::Delete(file);
    // Not the player's fault: the call fails, and the client repeats it later.
    throw std::system_error(error, std::generic_category(), "Cannot start a process to replay the fight");
  }
  const Json answer = HasEnded(process) ? Json::Parse(Files::Read(file)) : Json();
  Files::Delete(file);
  return answer;
}

static void KeepRejected(const std::string& a_folder, const Json& a_fight) {
  constexpr size_t c_kept = 20;
  Files::MakeFolders(a_folder);
  Files::Replace(a_folder + "/" + ToText(Clock::Utc().ToUnixMilliseconds()) + ".json", a_fight.ToText());
  const std::vector<std::string> files = Files::List(a_folder);
  if (files.size() > c_kept) Files::Delete(a_folder + "/" + files.front());
}

FightCheck FightCheck::RunInChildProcess(const std::string& a_content, const std::string& a_folder,
                                         const Json& a_record, const Json& a_town) {
  const Json fight = Json::Object({{"record", a_record}, {"town", a_town}});
  const Json answer = RunChildProcess(a_content, a_folder, fight);
  FightCheck check{VerifyResult::Fail_InternalError, "The process that replays the recording has failed."};
  if (!answer.IsNull()) {
    check = {VerifyResult(answer["result"].AsInt().value_or(0)), answer["reason"].AsText().value_or("")};
  }
  if (check.result != VerifyResult::Passed) KeepRejected(a_folder + "/rejected", fight);
  return check;
}

Json FightCheck::SimulateAttack(const std::string& a_content, const std::string& a_folder, const Json& a_units,
                                const Json& a_town, int32_t a_pause, int32_t a_seed) {
  return RunChildProcess(a_content, a_folder,
                         Json::Object({{"units", a_units}, {"town", a_town}, {"pause", a_pause}, {"seed", a_seed}}));
}

}  // namespace qorv
