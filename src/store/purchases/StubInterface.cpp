#include "store/purchases/StubInterface.h"

#include "foundation/files/Cipher.h"
#include "foundation/types/Describe.h"
#include "store/purchases/StoreListeners.h"

namespace qorv {

QORV_DESCRIBE(StubInterface) {
  type.Namespace("Store");
}
QORV_DESCRIBE(StubReceipt) {
  type.Namespace("Store");
}

namespace {

struct StubStartListener final : StartTask {
  using StartTask::StartTask;
  void Execute() override { Answer(0); }
};

struct StubCatalog final : CatalogTask {
  using CatalogTask::CatalogTask;
  void Execute() override {
    std::vector<StoreData> data;
    for (const std::string& sku : m_skuList) data.push_back({sku, "$0.99", "USD", PurchaseType::Consumable});
    OnCatalogList(0, StoreData::WriteList(data));
  }
};

struct StubPurchase final : PurchaseTask {
  using PurchaseTask::PurchaseTask;
  void Execute() override {
    m_receipt = New<StubReceipt>(m_sku, Cipher::NewGuid(), "");
    Answer(0);
  }
};

// Lists no purchases. Calls the callback twice with a null receipt.
struct StubPendingPurchases final : PurchaseTask {
  explicit StubPendingPurchases(Store::NativeStore::PurchaseCallback a_callback)
      : PurchaseTask("", std::move(a_callback)) {}
  void Execute() override { Answer(0); }
  void Callback() override {
    PurchaseTask::Callback();
    PurchaseTask::Callback();
  }
};

struct StubFulfillment final : FulfillmentTask {
  using FulfillmentTask::FulfillmentTask;
  void Execute() override { Answer(0); }
};

}  // namespace

Ref<IStoreTask> StubInterface::Start(NativeStore::OnStarted a_callback) {
  return New<StubStartListener>(this, std::move(a_callback));
}
Ref<IStoreTask> StubInterface::GetCatalog(std::vector<std::string> a_skuList, std::vector<StoreData> a_cachedData,
                                          NativeStore::CatalogCallback a_callback) {
  return New<StubCatalog>(std::move(a_skuList), std::move(a_cachedData), std::move(a_callback));
}
Ref<IStoreTask> StubInterface::GetPendingPurchases(NativeStore::PurchaseCallback a_callback) {
  return New<StubPendingPurchases>(std::move(a_callback));
}
Ref<IStoreTask> StubInterface::InitiatePurchase(std::string a_sku, std::string /*a_type*/,
                                                NativeStore::PurchaseCallback a_callback) {
  return New<StubPurchase>(std::move(a_sku), std::move(a_callback));
}
Ref<IStoreTask> StubInterface::FulfillPurchase(std::string /*a_token*/, NativeStore::FulfillmentCallback a_callback) {
  return New<StubFulfillment>(std::move(a_callback));
}

}  // namespace qorv
