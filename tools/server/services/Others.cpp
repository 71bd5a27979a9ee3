// Calls that get an answer that changes nothing: what they belong to is not there yet.
#include "server/GameServer.h"

namespace qorv {

static Json Nothing(ServerCall&) {
  return "";
}
static Json NoResult(ServerCall&) {
  return Json::Object();
}
static Json NoItems(ServerCall&) {
  return Json::Object({{"result", Json::Array()}});
}

static Json GetCatalog(ServerCall&) {
  return Json::Object({{"categories", Json::Array()}, {"bundles", Json::Array()}});
}

static Json GetRelationships(ServerCall&) {
  return Json::Object({{"friends", Json::Array()}, {"invitations", Json::Array()}});
}

void AddOtherCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  for (const char* name : {"QorvEventsAPI/SyncEventData", "QorvExternalMessagingAPI/NotifyGameDownload",
                           "MissionsAPI/RequestSyncDailyMissionGroup", "QorvGuildAPI/UpdatePlayerGuildState",
                           "WeeklyCounterLog/GetWeeklyCounter"}) {
    a_game[name] = &Nothing;
  }
  for (const char* name : {"LoggerService/logFlexEventBatch", "LoggerService/logOpsEvent",
                           "AuthService/registerPushToken", "ScoringService/submitScore"}) {
    a_platform[name] = &NoResult;
  }
  for (const char* name : {"MailboxService/getMessagesV2", "ChatService/listChannels", "ChatService/getMessages",
                           "WorldEventService/listEvents", "OrderService/pendingRefunds", "PersistService/load"}) {
    a_platform[name] = &NoItems;
  }
  a_platform["OrderService/getCatalog"] = &GetCatalog;
  a_platform["FriendService/getRelationships"] = &GetRelationships;
}

}  // namespace qorv
