// What the shop sells, as content/server/Catalog.json tells it, and who has paid for it. Game money is taken with
// the first goods; real money by a store of the device, whose receipt the order service has checked.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "server/GameServer.h"

namespace qorv {

struct Shop {
  // With the offers that are made to the player.
  static Json Catalog(GameServer& a_server, const Player& a_player);
  // Of an article, by the name that the file gives it.
  static Listener::Reply Picture(const GameServer& a_server, const std::string& a_name);
  // Refuses an unknown one.
  static Json Article(GameServer& a_server, const Player& a_player, const std::string& a_sku);

  // Takes the price with the first goods of a purchase. Refuses those that are no part of the article, or that the
  // player cannot pay.
  static void Sell(ServerCall& a_call, const std::string& a_sku, const std::string& a_product, int32_t a_quantity,
                   const std::string& a_reference);
  // The client has reported a purchase with game money. Refuses it when nothing was bought.
  static void Settle(ServerCall& a_call, const std::string& a_sku);
  static bool IsReal(const Json& a_article);
  // The balance that pays; none for real money.
  static Enums::RTYPE PaidWith(const Json& a_article);

  // A purchase with real money, by the reference that stands for it everywhere.
  static Json Order(GameServer& a_server, const std::string& a_reference);  // null for an unknown one
  static void KeepOrder(GameServer& a_server, const std::string& a_reference, const Json& a_order);
  // Gives the money for the newest one back. The client hears of it once, and its goods are made no more. False when
  // there is none.
  static bool Refund(GameServer& a_server, const Player& a_player, const std::string& a_sku);
  static Json TellRefunds(ServerCall& a_call);

 private:
  static void TakePrice(ServerCall& a_call, const Json& a_article, const std::string& a_sku,
                        const std::string& a_reference);
};

}  // namespace qorv
