#include "server/Shop.h"

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "server/Offers.h"
#include "server/PlayerGame.h"

namespace qorv {

static Json Shelf(const GameServer& a_server) {
  return Json::Parse(Files::Read(a_server.Settings().content + "/server/Catalog.json"));
}

// Returns the end of the week, which begins on Monday.
static int64_t EndOfWeek(const GameServer& a_server) {
  constexpr int64_t c_day = 24 * 60 * 60 * 1000;
  constexpr int64_t c_week = 7 * c_day;
  constexpr int64_t c_firstMonday = 4 * c_day;  // 1 January 1970 was a Thursday
  const auto now = static_cast<int64_t>(a_server.Milliseconds());
  return now - (now - c_firstMonday) % c_week + c_week;
}

// Replaces "week" by the end of the current week, and the picture's name by its address.
static Json ForSale(const GameServer& a_server, Json a_article) {
  if (a_article["expireTime"].AsText() == "week") {
    a_article.Set("expireTime", std::to_string(EndOfWeek(a_server)));
  }
  const std::string image = a_article["image"].AsText().value_or("");
  if (!image.empty()) a_article.Set("image", a_server.Address("/goods/") + image);
  return a_article;
}

Listener::Reply Shop::Picture(const GameServer& a_server, const std::string& a_name) {
  const Json shelf = Shelf(a_server);
  for (const Json& article : shelf["bundles"].Items()) {
    if (a_name.empty() || article["image"].AsText() != a_name) continue;
    return {.headers = "Content-Type: image/png\r\n",
            .body = Files::Read(a_server.Settings().content + "/resources/Icons/" + a_name + ".png")};
  }
  return {.status = "404 Not Found"};
}

Json Shop::Catalog(GameServer& a_server, const Player& a_player) {
  Json catalog = Shelf(a_server);
  Json articles = Json::Array();
  for (const Json& article : catalog["bundles"].Items()) articles.Add(ForSale(a_server, article));
  catalog.Set("bundles", std::move(articles));
  Offers(a_server, a_player).AddTo(catalog);
  return catalog;
}

Json Shop::Article(GameServer& a_server, const Player& a_player, const std::string& a_sku) {
  const Json shelf = Shelf(a_server);
  for (const Json& article : shelf["bundles"].Items()) {
    if (article["sku"].AsText() == a_sku) return ForSale(a_server, article);
  }
  if (const Json offer = Offers(a_server, a_player).Find(a_sku); !offer.IsNull()) return offer;
  throw Refusal("UnknownSKU", "The shop has no " + a_sku + ".");
}

bool Shop::IsReal(const Json& a_article) {
  return a_article["currency"].AsText() == "real";
}
Enums::RTYPE Shop::PaidWith(const Json& a_article) {
  if (IsReal(a_article)) return Enums::RTYPE::NONE;
  return a_article["currency"].AsText() == "premium" ? Enums::RTYPE::TP : Enums::RTYPE::GOLD;
}

Json Shop::Order(GameServer& a_server, const std::string& a_reference) {
  return a_server.Noted("order", a_reference);
}

void Shop::KeepOrder(GameServer& a_server, const std::string& a_reference, const Json& a_order) {
  a_server.Note("order", a_reference, a_order);
}

// --- Refunds ---

constexpr const char* c_refund = "refund";  // member of refunded orders: whether the client knows of the refund

// Returns the player's orders by reference, the newest first.
static std::vector<std::pair<std::string, Json>> OrdersOf(GameServer& a_server, const Player& a_player) {
  auto orders = a_server.AllNoted("order");
  std::erase_if(orders, [&](const auto& a_order) { return a_order.second["cid"].AsText() != a_player.cid; });
  return orders;
}

bool Shop::Refund(GameServer& a_server, const Player& a_player, const std::string& a_sku) {
  for (auto& [reference, order] : OrdersOf(a_server, a_player)) {
    if (order["sku"].AsText() != a_sku || order.Find(c_refund)) continue;
    order.Set(c_refund, false);
    KeepOrder(a_server, reference, order);
    return true;
  }
  return false;
}

Json Shop::TellRefunds(ServerCall& a_call) {
  Json refunds = Json::Array();
  for (auto& [reference, order] : OrdersOf(a_call.server, a_call.Caller())) {
    if (order[c_refund].AsBool() != false) continue;
    const Json article = Article(a_call.server, a_call.Caller(), order["sku"].AsText().value_or(""));
    refunds.Add(Json::Object({{"transRefNum", reference},
                              {"currencyCode", article["currencyType"]},
                              {"price", article["sale"]},
                              {"items", article["products"]}}));
    order.Set(c_refund, true);
    KeepOrder(a_call.server, reference, order);
  }
  return refunds;
}

// --- Purchases ---

// Kind of notes for purchases with game currencies. A note contains the item until the client has reported the
// purchase.
static std::string Sales(const Player& a_player) {
  return "sale " + a_player.cid;
}

static bool IsOver(const GameServer& a_server, const Json& a_article) {
  int64_t end = 0;
  return TryParse(a_article["expireTime"].AsText().value_or(""), end) &&
         static_cast<double>(end) < a_server.Milliseconds();
}

void Shop::Sell(ServerCall& a_call, const std::string& a_sku, const std::string& a_product, int32_t a_quantity,
                const std::string& a_reference) {
  const Json article = Article(a_call.server, a_call.Caller(), a_sku);
  // An item paid with real money is delivered even if the offer has ended since.
  if (!IsReal(article) && IsOver(a_call.server, article)) throw Refusal("InvalidPurchase", "The offer is over.");
  bool isPart = false;
  for (const Json& product : article["products"].Items()) {
    isPart = isPart || (product["itemId"].AsText() == a_product && product["quantity"].AsInt() == a_quantity);
  }
  if (!isPart) throw Refusal("InvalidPurchase", a_sku + " has no " + std::to_string(a_quantity) + " " + a_product);
  if (IsReal(article)) {
    const Json order = Order(a_call.server, a_reference);
    if (order["cid"].AsText() != a_call.Caller().cid || order["sku"].AsText() != a_sku) {
      throw Refusal("InvalidPurchase", "Nobody has paid for this.");
    }
    if (order.Find(c_refund)) throw Refusal("InvalidPurchase", "The money was given back.");
  } else {
    TakePrice(a_call, article, a_sku, a_reference);
  }
}

void Shop::TakePrice(ServerCall& a_call, const Json& a_article, const std::string& a_sku,
                     const std::string& a_reference) {
  // Goods without a reference count as separate purchases.
  const std::string id = a_reference + "/" + a_sku;
  const std::string sales = Sales(a_call.Caller());
  if (!a_reference.empty() && !a_call.server.Noted(sales, id).IsNull()) return;
  PlayerGame game(a_call.server, a_call.Caller());
  game.Pay(PaidWith(a_article), a_article["sale"].AsInt().value_or(0));
  game.Store();
  a_call.server.Note(sales, id, a_sku);
}

void Shop::Settle(ServerCall& a_call, const std::string& a_sku) {
  const std::string sales = Sales(a_call.Caller());
  const auto bought = a_call.server.AllNoted(sales);
  const auto open = std::ranges::find(bought, Json(a_sku), &std::pair<std::string, Json>::second);
  if (open == bought.end()) throw Refusal("InvalidPurchase", "The player has bought no " + a_sku + ".");
  a_call.server.Note(sales, open->first, "");
}

}  // namespace qorv
