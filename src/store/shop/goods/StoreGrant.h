// Requests the goods of a product from the game server, applies the response to the player, and reports it to the
// LootBundle of the purchase. Used by all creators, which provide the request and a function that reads the response:
//
//   StoreGrant::RequestGoods(*this, a_params,
//                            {.action = "QorvStoreAPI/RqCRC", .message = message, .read = &ReadCurrency});
//
// If there is no response, the request is repeated up to three times; for owed goods, until there is one. The server
// creates the goods only once.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "net/QVServiceClient.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "store/purchases/Creator.h"

namespace qorv {

class CatalogPurchaseMessage;
class PlayerData;

class StoreGrant final : public Object {
  QORV_TYPE(StoreGrant, Object)
 public:
  using Reply = QVServiceClient::ServiceResponse;

  // The contents of a response.
  struct Loot {
    Ref<LootTableRewards> rewards;  // null: the goods were stored
    int32_t crateID = -1;
    std::function<void(const Ref<PurchaseInfo>&)> apply;  // adds the goods to the player's data
    std::function<void()> afterwards = nullptr;           // called after the result was reported, if apply was called
  };
  struct Request {
    std::string action;
    std::string giftAction = {};  // action for gifts; empty: use action
    // Only contains fields that are specific to the product; StoreGrant sets the others.
    Ref<CatalogPurchaseMessage> message;
    std::function<std::optional<Loot>(const Reply&)> read;  // returns std::nullopt if the response is invalid
    bool isStored = false;
  };

  static void RequestGoods(const Creator& a_creator, const Creator::StoreCreateParams& a_params, Request a_request);
  // Requests goods that the player is still owed (see OwedGoods). The response is reported, but not applied to the
  // player.
  static void RequestAgain(const Creator& a_creator, const OwedProduct& a_product, const Ref<LootBundle>& a_bundle,
                           Request a_request);

  // Sends a request with one message to the store API. a_onReply receives null if there was no response. If a_isOwed is
  // true, the player is asked to try again until there is a response.
  static void Send(const std::string& a_action, const char* a_field, const Ref<Object>& a_message,
                   std::function<void(const Reply*)> a_onReply, bool a_isOwed = false);

 private:
  void Start();
  void OnReply(const Reply* a_reply);
  void Note(const char* a_event) const;
  bool IsOwed() const;

  std::string m_product;
  Request m_request;
  Ref<PurchaseInfo> m_info;
  Ref<LootBundle> m_bundle;
  bool m_isApplied = true;
  bool m_mayBeMade = false;  // an earlier run may already have created the goods
  bool m_mayFail = false;
  Ref<PlayerData> m_player;  // the player's data at the time of the request
};

}  // namespace qorv
