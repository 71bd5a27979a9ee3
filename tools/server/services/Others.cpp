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

// --- The shop. Money is never taken here. ---

static Json VerifyPurchase(ServerCall& a_call) {
  return Json::Object({{"transRefNum", "T" + std::to_string(a_call.server.Random())}});
}

static Json GetOffer(ServerCall&) {
  constexpr int32_t c_noOffer = 1112;
  throw Refusal(c_noOffer, "There is no offer.");
}

static Json GenerateCodes(ServerCall& a_call) {
  const double end = a_call.server.Milliseconds() + TimeSpan::FromDays(1).TotalMilliseconds();
  return Json::Object({{"promotionCode", "QORV" + std::to_string(a_call.server.Random())},
                       {"expireTime", std::to_string(static_cast<int64_t>(end))}});
}

static Json GetDailyReward(ServerCall&) {
  return Json::Object({{"result", 0},
                       {"hasReward", false},
                       {"activeDay", 1},
                       {"totalNumberOfDays", 7},
                       {"chosen", Json::Array()},
                       {"notChosen", Json::Array()},
                       {"ladder", Json::Object()}});
}

void AddOtherCalls(GameServer::Calls& a_game, GameServer::Calls& a_platform) {
  a_game["QorvExternalMessagingAPI/NotifyGameDownload"] = &Nothing;
  for (const char* name : {"PersistService/acceptGameState", "PersistService/rejectGameState",
                           "AuthService/registerPushToken", "LoggerService/logFlexEventBatch",
                           "LoggerService/logOpsEvent", "OrderService/fulfillOrderV2", "ScoringService/submitScore"}) {
    a_platform[name] = &NoResult;
  }
  a_platform["OrderService/pendingRefunds"] = &NoItems;
  for (const char* name : {"getDailyRewardSchedule", "getDailyRewards", "hasDailyReward"}) {
    a_platform["OrderService/" + std::string(name)] = &GetDailyReward;
  }
  a_platform["OrderService/generateCodes"] = &GenerateCodes;
  a_platform["OrderService/getCatalog"] = &GetCatalog;
  a_platform["OrderService/getInterstitialOfferV2"] = &GetOffer;
  a_platform["OrderService/verifyPurchase2"] = &VerifyPurchase;
}

}  // namespace qorv
