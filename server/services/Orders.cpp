// The order service: the catalog, purchases with real money, and daily rewards. No money is charged: only the desktop's
// simulated store is supported, and its receipts are accepted without verification.
#include <algorithm>

#include "server/Offers.h"
#include "server/Shop.h"

namespace qorv {
namespace {

Json GetCatalog(ServerCall& a_call) {
  return Shop::Catalog(a_call.server, a_call.Caller());
}

// --- Real money ---

constexpr char c_store[] = "DESKTOP";
constexpr int32_t c_refused = 1102;       // error code: permanently refused
constexpr int32_t c_knownReceipt = 1114;  // error code: already completed, so the device can delete the purchase

// Each receipt stands for one purchase, even if it is sent repeatedly, and delivers its goods to one account. The price
// is not checked: after a change, the device's store may have charged another one than the catalog contains.
Json VerifyPurchase(ServerCall& a_call) {
  const std::string receipt = a_call.Text("receiptId");
  const std::string sku = a_call.Text("productId");
  if (a_call.Text("storeId") != c_store || receipt.empty())
    throw Refusal(c_refused, "Only receipts of the desktop store are accepted.");
  const std::string reference = "T-" + receipt;
  Json order = Shop::Order(a_call.server, reference);
  if (order.IsNull()) {
    const Json item = Shop::GetItem(a_call.server, a_call.Caller(), sku);
    if (!Shop::IsRealMoney(item)) throw Refusal(c_refused, "The item is not sold for real money.");
    order = Json::Object({{"cid", a_call.Caller().cid}, {"sku", sku}, {"item", item}, {"isFulfilled", false}});
    Shop::StoreOrder(a_call.server, reference, order);
  }
  if (order["cid"].AsText() != a_call.Caller().cid) throw Refusal(c_refused, "The receipt belongs to another account.");
  if (order["isFulfilled"].AsBool().value_or(false))
    throw Refusal(c_knownReceipt, "The purchase was already completed.");
  return Json::Object({{"transRefNum", reference}});
}

Json FulfillOrder(ServerCall& a_call) {
  Json order = Shop::Order(a_call.server, a_call.Text("transRefNum"));
  if (order["cid"].AsText() != a_call.Caller().cid) throw Refusal(c_refused, "Unknown purchase.");
  order.Set("isFulfilled", true);
  Shop::StoreOrder(a_call.server, a_call.Text("transRefNum"), order);
  return Json::Object();
}

Json GetRefunds(ServerCall& a_call) {
  return Json::Object({{"result", Shop::ReportRefunds(a_call)}});
}

// --- Offers ---

Json GetOffer(ServerCall& a_call) {
  constexpr int32_t c_noOffer = 1112;
  Json ids = Json::Array();
  if (a_call.server.Settings().offers) {
    for (std::string& id : Offers(a_call.server, a_call.Caller()).Trigger(a_call.Text("event"))) ids.Add(std::move(id));
  }
  // A normal result, so it is not thrown as a Refusal.
  if (ids.Items().empty()) return Json::Object({{"status", c_noOffer}, {"statusMessage", "There is no offer."}});
  return Json::Object({{"publicRelIds", ids}});
}

Json GenerateCodes(ServerCall& a_call) {
  const double end = a_call.server.Milliseconds() + TimeSpan::FromDays(1).TotalMilliseconds();
  return Json::Object({{"promotionCode", "QORV" + std::to_string(a_call.server.Random())},
                       {"expireTime", std::to_string(static_cast<int64_t>(end))}});
}

// --- Daily rewards ---

struct Reward {
  const char* product;
  int32_t quantity;
};
constexpr Reward c_ladder[] = {{"QV-QS-BASIC-1", 50},  {"QV-QS-BASIC-2", 5},   {"QV-QS-BASIC-1", 100},
                               {"QV-QS-BASIC-2", 10},  {"QV-QS-BASIC-1", 200}, {"QV-QS-BASIC-2", 20},
                               {"QV-QS-PREMIUM-1", 20}};
constexpr auto c_days = static_cast<int32_t>(std::size(c_ladder));

Json RewardOf(int32_t a_day) {
  const Reward& reward = c_ladder[a_day - 1];
  return Json::Object({{"templateId", reward.product}, {"quantity", reward.quantity}});
}

struct Ladder {
  int32_t day = 1;  // the next day, or the one that was just collected
  bool hasReward = true;
};

Ladder LadderOf(ServerCall& a_call) {
  const Json last = a_call.server.LoadValue("daily", a_call.Caller().cid);
  if (last.IsNull()) return {};
  const int32_t day = last["day"].AsInt().value_or(0);
  const bool hasReward = last["date"].AsInt64() != a_call.server.Today();
  return {hasReward ? day % c_days + 1 : day, hasReward};
}

Json HasDailyReward(ServerCall& a_call) {
  const Ladder ladder = LadderOf(a_call);
  return Json::Object(
      {{"result", int32_t(ladder.hasReward)}, {"activeDay", ladder.day}, {"totalNumberOfDays", c_days}});
}

// Sends the reward by mail if the client requests it; otherwise the client adds it as a gift.
Json GetDailyRewards(ServerCall& a_call) {
  constexpr int32_t c_noReward = 1;
  const Ladder ladder = LadderOf(a_call);
  if (!ladder.hasReward) throw Refusal(c_noReward, "Today's reward was already collected.");
  const Json taken = Json::Object({{"day", ladder.day}, {"date", a_call.server.Today()}});
  a_call.server.StoreValue("daily", a_call.Caller().cid, taken);
  const Json reward = RewardOf(ladder.day);
  if (a_call.Text("mailboxDelivery") == "true") {
    a_call.server.SendMail(
        Json::Object({{"subject", "Daily reward"},
                      {"body", "For day " + std::to_string(ladder.day) + "."},
                      {"action", Json::Object({{"consumed", Json::Object({{"items", false}})}, {"items", reward}})}}),
        a_call.Caller().handle);
  }
  return Json::Object({{"rewardKey", "Day" + std::to_string(ladder.day)},
                       {"activeDay", ladder.day},
                       {"totalNumberOfDays", c_days},
                       {"chosen", Json::Array({Json::Object({{"items", Json::Array({reward})}})})},
                       {"notChosen", Json::Array()}});
}

Json GetDailyRewardSchedule(ServerCall& a_call) {
  const Ladder now = LadderOf(a_call);
  Json ladder = Json::Object();
  for (int32_t day = 1; day <= c_days; ++day) {
    const bool isTaken = day < now.day || (day == now.day && !now.hasReward);
    const Json reward = Json::Array({RewardOf(day)});
    ladder.Set(std::to_string(day), Json::Object({{"availableRewards", isTaken ? Json::Array() : reward},
                                                  {"issuedRewards", isTaken ? reward : Json::Array()}}));
  }
  const double wait = (a_call.server.DayEnd() - a_call.server.Now()).TotalMilliseconds();
  return Json::Object({{"hasReward", now.hasReward},
                       {"activeDay", now.day},
                       {"millisecondsToNext", now.hasReward ? 0 : static_cast<int64_t>(wait)},
                       {"ladder", ladder}});
}

}  // namespace

void AddOrderCalls(GameServer::Calls& a_platform) {
  const std::pair<const char*, GameServer::Call> calls[] = {
      {"fulfillOrderV2", &FulfillOrder},     {"generateCodes", &GenerateCodes},
      {"getCatalog", &GetCatalog},           {"getDailyRewardSchedule", &GetDailyRewardSchedule},
      {"getDailyRewards", &GetDailyRewards}, {"getInterstitialOfferV2", &GetOffer},
      {"hasDailyReward", &HasDailyReward},   {"pendingRefunds", &GetRefunds},
      {"verifyPurchase2", &VerifyPurchase},
  };
  for (const auto& [name, call] : calls) a_platform["OrderService/" + std::string(name)] = call;
}

}  // namespace qorv
