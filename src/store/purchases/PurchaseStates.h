// The steps of a purchase that do not use the order service: checking the connection, paying, and creating the goods.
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

// Buys the item in the device's store.
class AppStoreState final : public ITransactionState {
 public:
  explicit AppStoreState(Ref<Item> a_purchaseItem);
  ~AppStoreState() override;
  bool MayTimeout() const override;  // false while the player is asked
  void Execute() override;

  Ref<IReceipt> Receipt;

 private:
  void PurchaseComplete(int32_t a_response, const Ref<IReceipt>& a_receipt);

  Ref<Item> m_purchaseItem;
};

// Checks that the player has enough of the game currency. The price is paid in CreateItemsState.
class GameStoreState final : public ITransactionState {
 public:
  explicit GameStoreState(Ref<Item> a_purchaseItem);
  ~GameStoreState() override;
  void Execute() override;

 private:
  Ref<Item> m_purchaseItem;
};

// Creates the products of an item, one per frame, and books a share of the price for each.
class CreateItemsState final : public ITransactionState {
 public:
  CreateItemsState(Ref<Item> a_purchasedItem, std::string a_transactionRefNumber, bool a_mayBeMade = false);
  ~CreateItemsState() override;
  void Execute() override;

  // Calculates the share of the price for one product. Subtracts the share from the remaining price and a_price from
  // the remaining sum of product prices.
  static Decimal TakeShare(Decimal& a_cost, Decimal& a_total, const Decimal& a_price, int a_places);

 private:
  static Routine CreateCR(Ref<CreateItemsState> a_self);
  void Grant(const Product& a_product, const Decimal& a_share, const std::string& a_ledgerReference);

  Ref<Item> m_purchasedItem;
  std::string m_transactionRefNumber;  // reference from the order service; empty for purchases with game currency
  bool m_mayBeMade;                    // an earlier run may already have created the goods
};

}  // namespace qorv
