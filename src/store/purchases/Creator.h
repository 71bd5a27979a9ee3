// Creates the goods of a purchased product. There is a subclass for each type of goods.
#pragma once

#include <optional>
#include <string>

#include "simulation/economy/currency/PurchaseInfo.h"
#include "store/purchases/Factory.h"
#include "store/purchases/OwedProduct.h"

namespace qorv {

class LootBundle;

class Creator : public Factory::ICreator {
  QORV_TYPE(Creator, Factory::ICreator)
 public:
  struct StoreCreateParams : CreateParams {
    int32_t Quantity = 0;
    std::string TransRefNum;                      // for the ledger
    LedgerReason Reason = LedgerReason::Unknown;  // for the ledger
    std::string GameDetail;                       // for the ledger
    std::string StoreSKU;                         // SKU of the purchased item; empty for gifts
    std::optional<int32_t> Price;                 // displayed price of the item; null for real money and gifts
    // True if an earlier run may already have created the goods; in this case, the loaded player data includes them.
    bool MayBeMade = false;
    // If true, the purchase fails if the server does not respond after some attempts. If false, owed goods are
    // requested until there is a response.
    bool MayFail = false;
  };

  std::string ItemName;
  std::string ItemDesc;
  Ref<LedgerItemType> ItemType;
  std::string ReleasedVersion = "V.1.0.0";

  virtual bool CanRefund() const = 0;
  virtual bool CanCreate() const { return true; }              // false if the player has no use for the product now
  static bool CanCreateProduct(const std::string& a_product);  // true if its creator is unknown
  virtual std::string ExportProductCurrency() const { return ""; }
  virtual Ref<Object> CreateProduct(const StoreCreateParams& a_params) = 0;
  virtual void Refund(int32_t /*a_quantity*/, const std::string& /*a_transRefNum*/, LedgerReason /*a_reason*/) {}

  // True if the game server creates the goods. They are then recorded as owed to the player until the server has
  // responded (see StoreGrant).
  virtual bool UsesServer() const { return false; }
  // Requests goods again that the player is still owed (see OwedGoods). The server never creates the same goods twice.
  // The player's data is reloaded afterwards, so the response is only added to a_bundle and not applied to the player.
  virtual void RequestAgain(const OwedProduct& /*a_product*/, const Ref<LootBundle>& /*a_bundle*/) {}

  Ref<Object> Create(const CreateParams& a_params) final;
  // Describes a purchase or refund of this product for the ledger.
  Ref<PurchaseInfo> Info(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) const;
  void OnBeforeSerialize() override;
};

// Adds an amount to a currency. The name of the creator is the name of the currency.
class CurrencyCreator : public Creator {
  QORV_TYPE(CurrencyCreator, Creator)
 public:
  CurrencyCreator();

  uint32_t ID() const override { return m_id; }
  const std::string& CurrencyType() const { return Name(); }
  bool CanRefund() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override;  // returns the currency
  void Refund(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) override;
  void OnAfterDeserialize() override;

 private:
  uint32_t m_id = 0;
};

}  // namespace qorv
