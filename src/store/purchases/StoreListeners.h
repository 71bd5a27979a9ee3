// Base classes for calls to the device's store that handle the responses. Subclasses for each platform override
// Execute.
#pragma once

#include "foundation/logging/Guarded.h"
#include "store/purchases/NativeStore.h"

namespace qorv {

class StartTask : public IStoreTask {
 public:
  StartTask(Ref<Store::NativeStore::Interface> a_storeInterface, Store::NativeStore::OnStarted a_callback)
      : m_storeInterface(std::move(a_storeInterface)), m_callback(std::move(a_callback)) {}
  void Callback() override {
    m_storeInterface->Active = m_response == 0;
    if (m_callback) m_callback();
  }

 private:
  const Ref<Store::NativeStore::Interface> m_storeInterface;
  const Store::NativeStore::OnStarted m_callback;
};

class CatalogTask : public IStoreTask {
 public:
  CatalogTask(std::vector<std::string> a_skuList, std::vector<StoreData> a_cachedData,
              Store::NativeStore::CatalogCallback a_callback)
      : m_skuList(std::move(a_skuList)), m_cachedData(std::move(a_cachedData)), m_callback(std::move(a_callback)) {}
  void Callback() override {
    Store::NativeStore::CacheStoreData(m_storeData);
    if (!m_callback) return;
    m_storeData.insert(m_storeData.end(), m_cachedData.begin(), m_cachedData.end());
    m_callback(m_response, m_storeData);
  }

 protected:
  void OnCatalogList(int32_t a_response, const std::string& a_jsonList) {
    const bool isGood = Guarded(this, "reading the prices of the device's store", [&] {
      if (a_response == 0 && !a_jsonList.empty()) m_storeData = StoreData::ReadList(a_jsonList);
    });
    Answer(isGood ? a_response : -1);
  }

  const std::vector<std::string> m_skuList;

 private:
  std::vector<StoreData> m_storeData;
  const std::vector<StoreData> m_cachedData;
  const Store::NativeStore::CatalogCallback m_callback;
};

class PurchaseTask : public IStoreTask {
 public:
  PurchaseTask(std::string a_sku, Store::NativeStore::PurchaseCallback a_callback)
      : IStoreTask(0), m_sku(std::move(a_sku)), m_callback(std::move(a_callback)) {}
  void Callback() override {
    if (m_callback) m_callback(m_response, m_receipt);
  }

 protected:
  const std::string m_sku;
  Ref<IReceipt> m_receipt;

 private:
  const Store::NativeStore::PurchaseCallback m_callback;
};

class FulfillmentTask : public IStoreTask {
 public:
  explicit FulfillmentTask(Store::NativeStore::FulfillmentCallback a_callback) : m_callback(std::move(a_callback)) {}
  void Callback() override {
    if (m_callback) m_callback(m_response);
  }

 private:
  const Store::NativeStore::FulfillmentCallback m_callback;
};

}  // namespace qorv
