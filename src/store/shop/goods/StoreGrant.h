// Asks the game server for the goods of one product, applies what it answers, and reports that into the loot of the
// purchase. All creators share this; each says what it asks, and reads the answer:
//
//   StoreGrant::Ask(*this, a_params, {.action = "QorvStoreAPI/RqCRC", .message = message, .read = &ReadCurrency});
//
// A lost answer is asked for up to three more times, and for what is owed until it comes; the server makes the goods
// once.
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

  // What a reply brings.
  struct Loot {
    Ref<LootTableRewards> rewards;  // none: it went into the storage
    int32_t crateID = -1;
    std::function<void(const Ref<PurchaseInfo>&)> apply;  // to the player
    std::function<void()> afterwards = nullptr;           // once it is reported
  };
  struct Request {
    std::string action;
    std::string giftAction = {};                            // empty: there is none
    Ref<CatalogPurchaseMessage> message;                    // with what is special to it; the rest is filled in
    std::function<std::optional<Loot>(const Reply&)> read;  // none when it cannot be used
    bool isStored = false;
  };

  static void Ask(const Creator& a_creator, const Creator::StoreCreateParams& a_params, Request a_request);
  // For what an earlier run was owed: reported, and not applied.
  static void AskAgain(const Creator& a_creator, const OwedProduct& a_product, const Ref<LootBundle>& a_bundle,
                       Request a_request);

  // Any request of the store with one message. The callback gets none when nothing came. a_isOwed: the player is asked
  // to try again while nobody answers.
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
  bool m_mayBeMade = false;  // by an earlier run
  Ref<PlayerData> m_player;  // as it was then
};

}  // namespace qorv
