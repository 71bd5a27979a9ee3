// Base class for items that the game server offers for one day. The server creates the goods and takes the payment. The
// client applies both when the response arrives. If there is no response, the request is repeated; the server creates
// the goods only once.
#pragma once

#include <cstdint>
#include <functional>

#include "net/QVServiceClient.h"
#include "store/shop/shelves/QorvStoreItem.h"

namespace qorv {

class LedgerItemType;
class LootTableRewards;
class PurchaseInfo;
class PurchaseMessage;

class DailyStoreItem : public QorvStoreItem {
  QORV_TYPE(DailyStoreItem, QorvStoreItem)
 public:
  using Reply = QVServiceClient::ServiceResponse;
  using Callback = std::function<void(const Reply*)>;  // null if there was no response

  DailyStoreItem();
  ~DailyStoreItem() override;

  virtual void RefreshDisplayCost() {}  // called when the item's card is updated, and after a purchase
  Decimal Cost() const override { return m_cost; }
  Decimal SaleCost() const override { return Cost(); }
  bool IsOnSale() const override { return false; }

 protected:
  struct Purchase {
    const char* action;
    Ref<PurchaseMessage> message;  // only contains fields that are specific to the item; SendPurchase sets the others
    int32_t quantity = 1;
    int32_t crateID = -1;
    // Subtracts the price and updates the number of purchases as reported by the server. Returns the purchased goods,
    // or null if the response is invalid.
    std::function<Ref<LootTableRewards>(const Reply&, PurchaseInfo&)> take;
  };
  // Returns false and does not call a_callback if another purchase of this item is running. After the day of the offer,
  // refuses the purchase without a request.
  bool SendPurchase(Purchase a_purchase, Callback a_callback);

  bool m_waitingForResponse = false;
  Ref<LedgerItemType> m_itemType;
  uint32_t m_templateID = 0;
  Decimal m_cost;
};

}  // namespace qorv
