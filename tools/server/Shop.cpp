#include "server/Shop.h"

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"

namespace qorv {

Json Shop::Catalog(const GameServer& a_server) {
  return Json::Parse(Files::Read(a_server.Settings().content + "/server/Catalog.json"));
}

Json Shop::Article(const GameServer& a_server, const std::string& a_sku) {
  const Json catalog = Catalog(a_server);
  for (const Json& article : catalog["bundles"].Items()) {
    if (article["sku"].AsText() == a_sku) return article;
  }
  throw Refusal("UnknownSKU", "The shop has no " + a_sku + ".");
}

bool Shop::IsReal(const Json& a_article) {
  return a_article["currency"].AsText() == "real";
}
std::string Shop::PaidWith(const Json& a_article) {
  if (IsReal(a_article)) return "";
  return a_article["currency"].AsText() == "premium" ? "TP" : "GOLD";
}

Json Shop::Order(GameServer& a_server, const std::string& a_reference) {
  const auto rows = a_server.State().Query("select answer from answers where call = 'order' and id = ?", a_reference);
  return rows.empty() ? Json() : Json::Parse(rows[0].Text("answer"));
}

static bool IsOver(const GameServer& a_server, const Json& a_article) {
  int64_t end = 0;
  return TryParse(a_article["expireTime"].AsText().value_or(""), end) &&
         static_cast<double>(end) < a_server.Milliseconds();
}

void Shop::CheckSale(ServerCall& a_call, const std::string& a_sku, const std::string& a_product, int32_t a_quantity,
                     const std::string& a_reference) {
  const Json article = Article(a_call.server, a_sku);
  if (IsOver(a_call.server, article)) throw Refusal("InvalidPurchase", "The offer is over.");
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
  } else if (a_call.Caller().Balance(PaidWith(article)) < article["cost"].AsWhole().value_or(0)) {
    throw Refusal("InsufficientFunds", "The player cannot pay " + a_sku + ".");
  }
}

}  // namespace qorv
