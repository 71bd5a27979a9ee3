// Calls of the developer console. On the local server, every player may use them.
#include <map>

#include "server/FightCheck.h"
#include "server/GameServer.h"

namespace qorv {
namespace {

// Returns players as "name|handle", up to the given number per rank band.
Json GetPlayerList(ServerCall& a_call) {
  std::map<int32_t, int32_t> counts;
  Json players = Json::Array();
  for (const Player* player : a_call.server.Players()) {
    const int32_t band = player->Band();
    if (++counts[band] <= a_call.Int("a_maxPerBand")) players.Add(player->name + "|" + player->handle);
  }
  return players;
}

Json GetBattleRecords(ServerCall& a_call) {
  return a_call.server.ReportsOf(a_call.server.RequirePlayer(a_call.Text("a_playerHandleID")));
}

// Simulates an attack of the first player on the second.
Json Replay(ServerCall& a_call) {
  a_call.server.SimulateAttack(a_call.server.RequirePlayer(a_call.Text("att")),
                               a_call.server.RequirePlayer(a_call.Text("def")));
  return "";
}

// Verifies a recording that contains its town.
Json VerifyFight(ServerCall& a_call) {
  const GameServer::Options& settings = a_call.server.Settings();
  const Json recording = a_call.ReadJson("a_recording");
  const Json record = Json::Object({{"$type", "QorvSim.Common.BattleRecordPvP, QVClient"},
                                    {"m_starsAwarded", recording["m_starsAwarded"]},
                                    {"m_replayData", recording}});
  const FightCheck check = FightCheck::RunInChildProcess(settings.content, settings.folder, record, Json());
  a_call.statusMessage = std::to_string(int32_t(check.result)) + " " + check.reason;
  return "";
}

Json WipeBadReplays(ServerCall& a_call) {
  a_call.server.State().Execute("delete from objects where context = ?", GameServer::c_badReplays);
  return "";
}

}  // namespace

void AddConsoleCalls(GameServer::Calls& a_game) {
  a_game["AttackLedger/CSRFetchOtherPlayerBattleRecords"] = &GetBattleRecords;
  a_game["AttackLedger/CSRVTSReplay"] = &Replay;
  a_game["AttackLedger/CSRVerifyCombat"] = &VerifyFight;
  a_game["PlayerDataStore/CSRGetPlayerList"] = &GetPlayerList;
  a_game["AttackLedger/CSRWipeDebugReplayLog"] = &WipeBadReplays;
}

}  // namespace qorv
