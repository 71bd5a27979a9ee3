// Replaces the device's store in tests. Sells every item immediately for $0.99.
#pragma once

#include "store/purchases/NativeStore.h"

namespace qorv {

class StubInterface : public Store::NativeStore::Interface {
  QORV_TYPE(StubInterface, Store::NativeStore::Interface)
 public:
  using NativeStore = Store::NativeStore;
  Ref<IStoreTask> Start(NativeStore::OnStarted a_callback) override;
  void Stop() override { Active = false; }
  Ref<IStoreTask> OnResume(NativeStore::OnStarted a_callback) override { return Start(std::move(a_callback)); }
  void OnPause() override {}
  Ref<IStoreTask> GetCatalog(std::vector<std::string> a_skuList, std::vector<StoreData> a_cachedData,
                             NativeStore::CatalogCallback a_callback) override;
  Ref<IStoreTask> GetPendingPurchases(NativeStore::PurchaseCallback a_callback) override;
  Ref<IStoreTask> InitiatePurchase(std::string a_sku, std::string a_type,
                                   NativeStore::PurchaseCallback a_callback) override;
  Ref<IStoreTask> FulfillPurchase(std::string a_token, NativeStore::FulfillmentCallback a_callback) override;
};

class StubReceipt final : public IReceipt {
  QORV_TYPE(StubReceipt, IReceipt)
 public:
  StubReceipt(std::string a_sku, std::string a_purchaseData, std::string a_signature)
      : m_receiptId(std::move(a_purchaseData)), m_sku(std::move(a_sku)), m_signature(std::move(a_signature)) {}

  std::string Sku() const override { return m_sku; }
  std::string ReceiptToken() const override { return m_receiptId; }
  bool IsCanceled() const override { return false; }
  bool PromptToAcceptPending() const override { return m_signature == "showPending"; }
  void PopulateFormData(WebForm& /*a_form*/) const override {}

 private:
  std::string m_receiptId;
  std::string m_sku;
  std::string m_signature;
};

}  // namespace qorv
