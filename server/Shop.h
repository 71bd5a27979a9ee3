// The items of the shop, defined in content/server/Catalog.json, and their payment. Game currencies are charged with
// the first goods of a purchase; real money is charged by the device's store, whose receipt the order service has
// checked.
#pragma once

#include <optional>
#include <string>

#include "foundation/types/Enums.h"
#include "server/GameServer.h"

namespace qorv {

struct Shop {
  // Includes the player's offers.
  static Json Catalog(GameServer& a_server, const Player& a_player);
  // Returns the picture of an item, by its name in the catalog file.
  static Listener::Reply Picture(const GameServer& a_server, const std::string& a_name);
  // Returns the item of an order as it was when it was ordered, because an update may have removed it since. Without an
  // order with this reference, returns the item as the player last saw it, or else that in the catalog. Throws a
  // Refusal for an unknown item.
  static Json GetItem(GameServer& a_server, const Player& a_player, const std::string& a_sku,
                      const std::string& a_reference = "");

  // Charges the price with the first goods of a purchase. Throws a Refusal if the goods do not belong to the item, or
  // if the player cannot afford it or was shown another price; the other goods of the purchase are then refused, too.
  // If an update has replaced the goods of an order, the client may request either the old or the new ones, but not
  // both.
  static void Sell(ServerCall& a_call, const std::string& a_sku, const std::string& a_product, int32_t a_quantity,
                   const std::string& a_reference, std::optional<int32_t> a_shownPrice);
  // Completes a purchase with game currencies, which the client has reported. Throws a Refusal if there was none.
  static void CompletePurchase(ServerCall& a_call, const std::string& a_sku);
  static bool IsRealMoney(const Json& a_item);
  // Returns the currency of the price; RTYPE::NONE for real money.
  static Enums::RTYPE CurrencyOf(const Json& a_item);

  // A purchase with real money, identified by its reference.
  static Json Order(GameServer& a_server, const std::string& a_reference);  // null for an unknown reference
  static void StoreOrder(GameServer& a_server, const std::string& a_reference, const Json& a_order);
  // Refunds the newest purchase of the item. The client is notified until it has deducted the goods, and goods that
  // were not created yet are cancelled. Returns false if there was no purchase.
  static bool Refund(GameServer& a_server, const Player& a_player, const std::string& a_sku);
  static Json ReportRefunds(ServerCall& a_call);
  // Completes the refund of an order and returns true if all its currencies were deducted. Must be called as soon as
  // they are: a server of an older version, to which the operator may return, would deduct them again.
  static bool CompleteRefund(ServerCall& a_call, const std::string& a_reference);
  static constexpr const char* c_deducted = "deducted";  // kind of the calls that deduct refunded goods

 private:
  static void Charge(ServerCall& a_call, const Json& a_item, const std::string& a_sku, const std::string& a_reference,
                     std::optional<int32_t> a_shownPrice);
};

}  // namespace qorv
