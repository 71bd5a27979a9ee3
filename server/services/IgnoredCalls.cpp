// Calls that are only logged or ignored.

#include "server/GameServer.h"

namespace qorv {

static Json ReturnEmptyText(ServerCall&) {
  return "";
}
static Json ReturnEmptyObject(ServerCall&) {
  return Json::Object();
}

// Logs each event as "event SAFEOPEN [7,0,12] 31": its type, its values, and its number in the account's sequence.
static Json LogEvents(ServerCall& a_call) {
  const Json batch = a_call.ReadJson("data");
  for (const Json& event : batch["events"].Items()) {
    std::vector<Json> values;
    for (const JsonMember& value : event["eventData"].Members()) values.push_back(value.value);
    const std::string type = event["eventType"].AsText().value_or("");
    a_call.server.Log("event " + type + " " + Json::Array(std::move(values)).ToText() + " " +
                      std::to_string(event["clientSequence"].AsInt().value_or(0)));
  }
  return Json::Object();
}

void AddIgnoredCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  // Not needed here: every fight is verified when it arrives, and there are always opponents.
  for (const char* name :
       {"AttackLedger/CSRLookForDodgyReplays", "PlayerDataStore/CSRSeedMatchmaking", "PlayerSummary/TestRead",
        "PlayerSummary/TestWrite", "QorvExternalMessagingAPI/NotifyGameDownload"}) {
    a_game[name] = &ReturnEmptyText;
  }
  a_platform["LoggerService/logFlexEventBatch"] = &LogEvents;
  for (const char* name :
       {"PersistService/acceptGameState", "PersistService/rejectGameState", "LoggerService/logOpsEvent"}) {
    a_platform[name] = &ReturnEmptyObject;
  }
}

}  // namespace qorv
