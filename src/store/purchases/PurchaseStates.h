// The steps of a purchase that need no order service: whether the services answer, the purchase itself, and the goods.
#pragma once

#include "foundation/text/Decimal.h"
#include "store/purchases/IReceipt.h"
#include "store/purchases/ITransactionState.h"

namespace qorv {

class Item;
struct Product;

class CheckServiceState final : public ITransactionState {
 public:
  void Execute() override;

 private:
  static Routine CheckCR(Ref<CheckServiceState> a_self);
};

// In the device's store.
class AppStoreState final : public ITransactionState {
 public:
  explicit AppStoreState(Ref<Item> a_purchaseItem);
  ~AppStoreState() override;
  bool MayTimeout() const override;  // not while the player is asked
  void Execute() override;

  Ref<IReceipt> Receipt;

 private:
  void PurchaseComplete(int32_t a_response, const Ref<IReceipt>& a_receipt);

  Ref<Item> m_purchaseItem;
};

// With a currency of the game: whether there is enough. The price is taken with the goods.
class GameStoreState final : public ITransactionState {
 public:
  explicit GameStoreState(Ref<Item> a_purchaseItem);
  ~GameStoreState() override;
  void Execute() override;

 private:
  Ref<Item> m_purchaseItem;
};

// Grants the products, one in a frame, and books its share of the price with each.
class CreateItemsState final : public ITransactionState {
 public:
  CreateItemsState(Ref<Item> a_purchasedItem, std::string a_transactionRefNumber, bool a_mayBeMade = false);
  ~CreateItemsState() override;
  void Execute() override;

  // Takes the share of one product out of what is left of the price and of the products' own prices.
  static Decimal TakeShare(Decimal& a_cost, Decimal& a_total, const Decimal& a_price, int a_places);

 private:
  static Routine CreateCR(Ref<CreateItemsState> a_self);
  void Grant(const Product& a_product, const Decimal& a_share, const std::string& a_ledgerReference);

  Ref<Item> m_purchasedItem;
  std::string m_transactionRefNumber;  // of the order service; empty for purchases with game money
  bool m_mayBeMade;                    // by an earlier run
};

}  // namespace qorv
