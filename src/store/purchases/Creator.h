// Makes the goods of a bought product: each kind of goods has a class of its own.
#pragma once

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
    std::string StoreSKU;                         // of the item that was bought; empty for gifts
    bool MayBeMade = false;                       // by an earlier run: the player was loaded with it then
  };

  std::string ItemName;
  std::string ItemDesc;
  Ref<LedgerItemType> ItemType;
  std::string ReleasedVersion = "V.1.0.0";

  virtual bool CanRefund() const = 0;
  virtual std::string ExportProductCurrency() const { return ""; }
  virtual Ref<Object> CreateProduct(const StoreCreateParams& a_params) = 0;
  virtual void Refund(int32_t /*a_quantity*/, const std::string& /*a_transRefNum*/, LedgerReason /*a_reason*/) {}

  // Whether the game server makes the goods. Then they are owed to the player until it has answered: the creator says
  // so with TransactionReceiptDB::Settle.
  virtual bool AsksServer() const { return false; }
  // What an earlier run of the program still owed. The server makes nothing twice, and the player is loaded anew
  // afterwards: the answer is reported into the bundle, and not applied.
  virtual void AskAgain(const OwedProduct& /*a_product*/, const Ref<LootBundle>& /*a_bundle*/) {}

  Ref<Object> Create(const CreateParams& a_params) final;
  void OnBeforeSerialize() override;
};

// Gives a currency of the exchange, by which it is named.
class CurrencyCreator : public Creator {
  QORV_TYPE(CurrencyCreator, Creator)
 public:
  CurrencyCreator();

  uint32_t ID() const override { return m_id; }
  const std::string& CurrencyType() const { return Name(); }
  bool CanRefund() const override { return true; }
  Ref<Object> CreateProduct(const StoreCreateParams& a_params) override;  // the currency
  void Refund(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) override;
  void OnAfterDeserialize() override;

 private:
  Ref<PurchaseInfo> Info(int32_t a_quantity, const std::string& a_transRefNum, LedgerReason a_reason) const;

  uint32_t m_id = 0;
};

}  // namespace qorv
