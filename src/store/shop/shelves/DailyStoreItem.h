// What the game server has put on sale for one day. It makes and is paid for the goods at once; the client follows when
// the answer comes. A lost answer is asked for again, and the goods are made once.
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
  using Callback = std::function<void(const Reply*)>;  // none: no answer came

  DailyStoreItem();
  ~DailyStoreItem() override;

  virtual void RefreshDisplayCost() {}  // after a tap or a purchase
  Decimal Cost() const override { return m_cost; }
  Decimal SaleCost() const override { return Cost(); }
  bool IsOnSale() const override { return false; }

 protected:
  struct Purchase {
    const char* action;
    Ref<PurchaseMessage> message;  // with what is special to it; the rest is filled in
    int32_t quantity = 1;
    int32_t crateID = -1;
    // Pays and counts what the answer says was sold. What it brings; none for an answer of no use.
    std::function<Ref<LootTableRewards>(const Reply&, PurchaseInfo&)> take;
  };
  // False while another purchase of it runs: then nobody is called back.
  bool Ask(Purchase a_purchase, Callback a_callback);

  bool m_waitingForResponse = false;
  Ref<LedgerItemType> m_itemType;
  uint32_t m_templateID = 0;
  Decimal m_cost;
};

}  // namespace qorv
