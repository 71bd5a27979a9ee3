// Measures the local server: its start, a single call, and the verification of a fight. Each call uses its own
// connection, as in the client.
#include <benchmark/benchmark.h>

#include "driver/servers/LocalServer.h"
#include "foundation/files/Files.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/player/CitizenData.h"

namespace qorv {
namespace {

// From the start of the process until it prints its port.
void StartServer(benchmark::State& a_state) {
  LocalServer server;
  for (auto _ : a_state) {
    a_state.PauseTiming();
    server.Kill();
    a_state.ResumeTiming();
    server.Start();
  }
}
BENCHMARK(StartServer)->Unit(benchmark::kMillisecond)->UseRealTime();

std::string SignIn(const LocalServer& a_server, const char* a_member) {
  const std::string reply =
      a_server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=one");
  return Json::Parse(reply)[a_member].AsText().value_or("");
}

std::string Call(const LocalServer& a_server, const std::string& a_call, const std::string& a_fields) {
  std::string reply = a_server.SendRequest("/Game/" + a_call, a_fields);
  if (Json::Parse(reply)["status"].AsInt() != 0) throw std::runtime_error(a_call + " failed: " + reply.substr(0, 300));
  return reply;
}

void SendServerRequest(benchmark::State& a_state, const char* a_call) {
  const LocalServer server;
  const std::string by = "ContactID=" + SignIn(server, "cid");
  for (auto _ : a_state) Call(server, a_call, by);
}
BENCHMARK_CAPTURE(SendServerRequest, GetServerTime, "DefaultAPI/GetServerTime")->UseRealTime();
BENCHMARK_CAPTURE(SendServerRequest, LoadPlayerData, "PlayerDataStore/LoadPlayerData")->UseRealTime();
BENCHMARK_CAPTURE(SendServerRequest, UpdateGuildState, "QorvGuildAPI/UpdatePlayerGuildState")->UseRealTime();
BENCHMARK_CAPTURE(SendServerRequest, SyncEventData, "QorvEventsAPI/SyncEventData")->UseRealTime();

void SendServerAction(benchmark::State& a_state) {
  const LocalServer server;
  const std::string by = "ContactID=" + SignIn(server, "cid");
  Call(server, "ServerActionProcess/ResetBatchCounter", by);
  int32_t number = 0;
  for (auto _ : a_state) {
    const std::string batch = R"({"m_batchNumber":)" + std::to_string(number++) +
                              R"(,"m_actions":[{"$type":"CSRSyncXPAction","m_amount":1}]})";
    Call(server, "ServerActionProcess/ProcessBatch", by + "&Batch=" + Listener::Encode(batch));
  }
}
BENCHMARK(SendServerAction)->UseRealTime();

void SendFight(benchmark::State& a_state) {
  const LocalServer server;
  const std::string by = "ContactID=" + SignIn(server, "cid");
  Battle::StartManagers("content");
  const auto record = New<BattleRecordSupplyRun>();
  {
    std::vector<Ref<CitizenData>> squad;
    const Json player = server.Record(SignIn(server, "playerId"));
    for (const Json& unit : player["Town"]["AllCitizens"].Items()) {
      squad.push_back(New<CitizenData>(unit["TID"].AsInt().value_or(0), unit["LVL"].AsInt().value_or(1)));
    }
    const TownDefinition town = TownDefinition::Load("content", "Hamlet");
    Battle battle(town, Battle::Place::Point, squad);
    ScriptedAttacker(battle, {}, 4711).Play();
    record->m_poiTemplateID = 1;
    record->m_starsAwarded = battle.Combat().StarsAwarded;
    record->m_replayData = battle.Received("");
    record->m_replayData->m_initialTownStateJSON.reset();
  }
  int32_t number = 0;
  for (auto _ : a_state) {
    record->m_guid = server.Address() + "/" + std::to_string(number++);  // an id that no earlier run has used
    const std::string fight = "&BattleData=" + Listener::Encode(SerializerBridge::ToJson(record));
    Call(server, "AttackLedger/RegisterPvEBattle", by + fight);
  }
  if (!server.Log("fight rejected").empty()) a_state.SkipWithError("The server rejected a fight.");
}
BENCHMARK(SendFight)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace qorv
