// Calls that are only taken note of.
#include "server/GameServer.h"

namespace qorv {

static Json Nothing(ServerCall&) {
  return "";
}
static Json NoResult(ServerCall&) {
  return Json::Object();
}

void AddOtherCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  a_game["QorvExternalMessagingAPI/NotifyGameDownload"] = &Nothing;
  for (const char* name : {"PersistService/acceptGameState", "PersistService/rejectGameState",
                           "LoggerService/logFlexEventBatch", "LoggerService/logOpsEvent"}) {
    a_platform[name] = &NoResult;
  }
}

}  // namespace qorv
