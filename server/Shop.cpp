#include "server/Shop.h"

#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "server/Offers.h"
#include "server/PlayerGame.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"

namespace qorv {

static Json LoadCatalog(const GameServer& a_server) {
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
static Json PrepareItem(const GameServer& a_server, Json a_item) {
  if (a_item["expireTime"].AsText() == "week") {
    a_item.Set("expireTime", std::to_string(EndOfWeek(a_server)));
  }
  const std::string image = a_item["image"].AsText().value_or("");
  if (!image.empty()) a_item.Set("image", a_server.Address("/goods/") + image);
  return a_item;
}

Listener::Reply Shop::Picture(const GameServer& a_server, const std::string& a_name) {
  const Json catalog = LoadCatalog(a_server);
  for (const Json& item : catalog["bundles"].Items()) {
    if (a_name.empty() || item["image"].AsText() != a_name) continue;
    return {.headers = "Content-Type: image/png\r\n",
            .body = Files::Read(a_server.Settings().content + "/resources/Icons/" + a_name + ".png")};
  }
  return {.status = "404 Not Found"};
}

// Kind of the stored values for the items that the player's client displays. They are sold as displayed, even if the
// catalog has changed since. A value contains the item and its former versions, the newest first. The client still
// displays the former version if the response with the new one was lost, and requests the goods of an earlier one if
// the player has paid later.
constexpr char c_displayed[] = "displayed ";
static std::string DisplayedTo(const Player& a_player) {
  return c_displayed + a_player.cid;
}

static Json AddVersion(const Json& a_item, const Json& a_known) {
  constexpr size_t c_max = 20;
  Json versions = Json::Array({a_item});
  for (const Json& version : a_known.Items()) {
    if (version != a_item && versions.Items().size() < c_max) versions.Add(version);
  }
  return versions;
}

Json Shop::Catalog(GameServer& a_server, const Player& a_player) {
  Json catalog = LoadCatalog(a_server);
  Offers(a_server, a_player).AddTo(catalog);
  Json articles = Json::Array();
  for (const Json& item : catalog["bundles"].Items()) {
    const std::string sku = item["sku"].AsText().value_or("");
    const Json known = a_server.LoadValue(DisplayedTo(a_player), sku);
    if (known[0] != item) a_server.StoreValue(DisplayedTo(a_player), sku, AddVersion(item, known));
    articles.Add(PrepareItem(a_server, item));
  }
  catalog.Set("bundles", std::move(articles));
  return catalog;
}

Json Shop::GetItem(GameServer& a_server, const Player& a_player, const std::string& a_sku,
                   const std::string& a_reference) {
  const Json order = Order(a_server, a_reference);
  if (order["sku"].AsText() == a_sku && order.Find("item")) return order["item"];
  if (Json displayed = a_server.LoadValue(DisplayedTo(a_player), a_sku)[0]; !displayed.IsNull()) return displayed;
  const Json catalog = LoadCatalog(a_server);
  for (const Json& item : catalog["bundles"].Items()) {
    if (item["sku"].AsText() == a_sku) return item;
  }
  if (const Json offer = Offers(a_server, a_player).Find(a_sku); !offer.IsNull()) return offer;
  throw Refusal("UnknownSKU", "Unknown item " + a_sku + ".");
}

bool Shop::IsRealMoney(const Json& a_item) {
  return a_item["currency"].AsText() == "real";
}
Enums::RTYPE Shop::CurrencyOf(const Json& a_item) {
  return QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item["currencyType"].AsText().value_or(""));
}

Json Shop::Order(GameServer& a_server, const std::string& a_reference) {
  return a_server.LoadValue("order", a_reference);
}

void Shop::StoreOrder(GameServer& a_server, const std::string& a_reference, const Json& a_order) {
  a_server.StoreValue("order", a_reference, a_order);
}

// --- Refunds ---

constexpr const char* c_refund = "refund";  // member of refunded orders: whether the goods were deducted

// Returns the player's orders by reference, the newest first.
static std::vector<std::pair<std::string, Json>> OrdersOf(GameServer& a_server, const Player& a_player) {
  auto orders = a_server.LoadValues("order");
  std::erase_if(orders, [&](const auto& a_order) { return a_order.second["cid"].AsText() != a_player.cid; });
  return orders;
}

bool Shop::Refund(GameServer& a_server, const Player& a_player, const std::string& a_sku) {
  for (auto& [reference, order] : OrdersOf(a_server, a_player)) {
    if (order["sku"].AsText() != a_sku || order.Find(c_refund)) continue;
    order.Set(c_refund, false);
    StoreOrder(a_server, reference, order);
    return true;
  }
  return false;
}

// Returns true if the client has deducted all currencies of the item. Other goods are not deducted.
static bool IsDeducted(const ServerCall& a_call, const Json& a_item, const std::string& a_reference) {
  return std::ranges::all_of(a_item["products"].Items(), [&](const Json& a_part) {
    const std::string product = a_part["itemId"].AsText().value_or("");
    return QorvCurrencyConverter::GetResourceTypeForCurrencyName(product) == Enums::RTYPE::NONE ||
           a_call.IsDone(Shop::c_deducted, a_reference + "/" + product);
  });
}

bool Shop::CompleteRefund(ServerCall& a_call, const std::string& a_reference) {
  Json order = Order(a_call.server, a_reference);
  if (order["cid"].AsText() != a_call.Caller().cid || order[c_refund].AsBool() != false) return false;
  const Json item = GetItem(a_call.server, a_call.Caller(), order["sku"].AsText().value_or(""), a_reference);
  if (!IsDeducted(a_call, item, a_reference)) return false;
  order.Set(c_refund, true);
  StoreOrder(a_call.server, a_reference, order);
  return true;
}

Json Shop::ReportRefunds(ServerCall& a_call) {
  Json refunds = Json::Array();
  for (const auto& [reference, order] : OrdersOf(a_call.server, a_call.Caller())) {
    if (order[c_refund].AsBool() != false || CompleteRefund(a_call, reference)) continue;
    const Json item = GetItem(a_call.server, a_call.Caller(), order["sku"].AsText().value_or(""), reference);
    refunds.Add(Json::Object({{"transRefNum", reference},
                              {"currencyCode", item["currencyType"]},
                              {"price", item["sale"]},
                              {"items", item["products"]}}));
  }
  return refunds;
}

// --- Purchases ---

// Kind of the stored values for purchases with game currencies. A value contains the SKU until the client has reported
// the purchase. It is false if some of the goods were refused before the player has paid.
static std::string SalesOf(const Player& a_player) {
  return "sale " + a_player.cid;
}
// Returns null for a new purchase. Goods without a reference count as separate purchases.
static Json FindSale(ServerCall& a_call, const std::string& a_sku, const std::string& a_reference) {
  return a_reference.empty() ? Json() : a_call.server.LoadValue(SalesOf(a_call.Caller()), a_reference + "/" + a_sku);
}
static void StoreSale(ServerCall& a_call, const std::string& a_sku, const std::string& a_reference,
                      const Json& a_value) {
  a_call.server.StoreValue(SalesOf(a_call.Caller()), a_reference + "/" + a_sku, a_value);
}

static bool IsExpired(const GameServer& a_server, const Json& a_item) {
  int64_t end = 0;
  return TryParse(a_item["expireTime"].AsText().value_or(""), end) &&
         static_cast<double>(end) < a_server.Milliseconds();
}

// Returns true if the item contains this quantity of the product, or any quantity if a_quantity is 0.
static bool Contains(const Json& a_item, const Json& a_product, int32_t a_quantity = 0) {
  return std::ranges::any_of(a_item["products"].Items(), [&](const Json& a_part) {
    return a_part["itemId"] == a_product && (a_quantity == 0 || a_part["quantity"].AsInt() == a_quantity);
  });
}

// Returns a version of the item that contains these goods, or null. It may have been displayed to another player, who
// has paid on the same device: the client asks whether the goods shall go to the current account.
static Json FindVersion(GameServer& a_server, const std::string& a_sku, const std::string& a_product,
                        int32_t a_quantity) {
  for (const DatabaseRow& row : a_server.State().Query("select text from notes where kind like ? and id = ?",
                                                       std::string(c_displayed) + "%", a_sku)) {
    const Json versions = Json::Parse(row.Text("text"));
    for (const Json& version : versions.Items()) {
      if (Contains(version, a_product, a_quantity)) return version;
    }
  }
  return {};
}

// A client that resumes a purchase after an update requests the goods of the new catalog. They replace the ordered
// ones, unless some of those are already delivered.
static bool ReplaceOrdered(ServerCall& a_call, const std::string& a_reference, const Json& a_current) {
  Json order = Shop::Order(a_call.server, a_reference);
  for (const Json& part : order["item"]["products"].Items()) {
    const Json& product = part["itemId"];
    const std::string goods = a_reference + "/" + product.AsText().value_or("");
    if (!Contains(a_current, product) && a_call.IsDone("goods", goods)) return false;
  }
  Player::Member(order, "item").Set("products", a_current["products"]);
  Shop::StoreOrder(a_call.server, a_reference, order);
  return true;
}

void Shop::Sell(ServerCall& a_call, const std::string& a_sku, const std::string& a_product, int32_t a_quantity,
                const std::string& a_reference, std::optional<int32_t> a_shownPrice) {
  const Json item = GetItem(a_call.server, a_call.Caller(), a_sku, a_reference);
  if (!Contains(item, a_product, a_quantity)) {
    Json current = GetItem(a_call.server, a_call.Caller(), a_sku);
    const bool isPaid = IsRealMoney(item) || FindSale(a_call, a_sku, a_reference).IsText();
    if (isPaid && !Contains(current, a_product, a_quantity)) {
      current = FindVersion(a_call.server, a_sku, a_product, a_quantity);
    }
    if (!Contains(current, a_product, a_quantity) || !ReplaceOrdered(a_call, a_reference, current)) {
      Refusal refusal("InvalidPurchase",
                      a_sku + " does not contain " + std::to_string(a_quantity) + " " + a_product + ".");
      if (!isPaid) {
        StoreSale(a_call, a_sku, a_reference, false);  // the rest of the pack must not be sold for the whole price
        refusal.keepsChanges = true;
      }
      throw refusal;
    }
  }
  if (IsRealMoney(item)) {
    const Json order = Order(a_call.server, a_reference);
    if (order["cid"].AsText() != a_call.Caller().cid || order["sku"].AsText() != a_sku) {
      throw Refusal("InvalidPurchase", "There is no payment for this purchase.");
    }
    if (order.Find(c_refund)) throw Refusal("InvalidPurchase", "The purchase was refunded.");
  } else {
    Charge(a_call, item, a_sku, a_reference, a_shownPrice);
  }
}

void Shop::Charge(ServerCall& a_call, const Json& a_item, const std::string& a_sku, const std::string& a_reference,
                  std::optional<int32_t> a_shownPrice) {
  const Json sale = FindSale(a_call, a_sku, a_reference);
  if (sale.IsText()) return;
  if (!sale.IsNull()) throw Refusal("InvalidPurchase", "Other goods of this purchase were refused.");
  // Goods that are already paid for are delivered even if the offer has ended since.
  if (IsExpired(a_call.server, a_item)) throw Refusal("InvalidPurchase", "The offer is over.");
  const int32_t price = a_item["sale"].AsInt().value_or(0);
  // The response with the new catalog may have been lost.
  if (a_shownPrice.value_or(price) != price) throw Refusal("CostMessageError", "The price has changed.");
  PlayerGame game(a_call.server, a_call.Caller());
  game.Pay(CurrencyOf(a_item), price);
  game.Store();
  StoreSale(a_call, a_sku, a_reference, a_sku);
}

void Shop::CompletePurchase(ServerCall& a_call, const std::string& a_sku) {
  const std::string sales = SalesOf(a_call.Caller());
  const auto bought = a_call.server.LoadValues(sales);
  const auto open = std::ranges::find(bought, Json(a_sku), &std::pair<std::string, Json>::second);
  if (open == bought.end()) throw Refusal("InvalidPurchase", "The player has bought no " + a_sku + ".");
  a_call.server.StoreValue(sales, open->first, "");
}

}  // namespace qorv
