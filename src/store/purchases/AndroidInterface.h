// Accesses the device's store through the Java plug-in "com.Felderwyn.iap.InAppPurchasing". On desktops, DesktopStore
// replaces the plug-in.
#pragma once

#include "store/purchases/NativeStore.h"

namespace qorv {

class AndroidInterface final : public Store::NativeStore::Interface {
  QORV_TYPE(AndroidInterface, Store::NativeStore::Interface)
 public:
  using NativeStore = Store::NativeStore;
  Ref<IStoreTask> Start(NativeStore::OnStarted a_callback) override;
  void Stop() override;
  Ref<IStoreTask> OnResume(NativeStore::OnStarted a_callback) override;
  void OnPause() override;
  Ref<IStoreTask> GetCatalog(std::vector<std::string> a_skuList, std::vector<StoreData> a_cachedData,
                             NativeStore::CatalogCallback a_callback) override;
  Ref<IStoreTask> GetPendingPurchases(NativeStore::PurchaseCallback a_callback) override;
  Ref<IStoreTask> InitiatePurchase(std::string a_sku, std::string a_type,
                                   NativeStore::PurchaseCallback a_callback) override;
  Ref<IStoreTask> FulfillPurchase(std::string a_token, NativeStore::FulfillmentCallback a_callback) override;
};

// A purchase as described by the stores of Google and Amazon. DesktopStore uses Google's format with its own store id.
class AndroidReceipt final : public IReceipt {
  QORV_TYPE(AndroidReceipt, IReceipt)
 public:
  // Throws if the data is invalid.
  AndroidReceipt(std::string a_sku, const std::string& a_purchaseData, const std::string& a_security);

  std::string Sku() const override { return m_sku; }
  std::string ReceiptToken() const override { return m_receiptId; }
  bool IsCanceled() const override { return m_canceled; }
  bool PromptToAcceptPending() const override;
  void PopulateFormData(WebForm& a_form) const override;

 private:
  bool IsLikeGoogle() const;

  std::string m_storeId;
  std::string m_receiptId;
  std::string m_packageName;
  std::string m_sku;
  std::string m_orderId;
  std::string m_googleSupportId;
  std::string m_amazonUserId;
  bool m_canceled = false;
};

}  // namespace qorv
