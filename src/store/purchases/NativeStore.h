// Access to the device's store: prices, undelivered purchases, starting a purchase and finishing it. The calls may
// block, so a background thread runs them one after another. Callbacks are called on the main thread. Prices are cached
// for one hour.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/time/DateTime.h"
#include "platform/instances/Singleton.h"
#include "store/purchases/IReceipt.h"
#include "store/purchases/StoreData.h"

namespace qorv {

class Signal;
class TaskProcessor;

// A single call to the device's store.
class IStoreTask : public Object {
  QORV_TYPE(IStoreTask, Object)
 public:
  // Called on the main thread.
  virtual void Start(std::shared_ptr<Signal> a_finished) { m_finished = std::move(a_finished); }
  // Called on the background thread; Answer may be called immediately or later, on any thread.
  virtual void Execute() = 0;
  virtual void Callback() = 0;  // called on the main thread after Answer
  void Fail() { Answer(-1); }

 protected:
  explicit IStoreTask(int32_t a_response = -1) : m_response(a_response) {}
  // Subclasses must store other results before they call this.
  void Answer(int32_t a_response);

  std::shared_ptr<Signal> m_finished;
  int32_t m_response;
};

// The namespace is necessary because there is another class with the same name, which opens pages of the device's
// store.
namespace Store {

class NativeStore final : public Singleton<NativeStore> {
  QORV_TYPE(NativeStore, Singleton<NativeStore>)
 public:
  // a_response and a_status are 0 for success. When purchases are listed, the callback is called once for each purchase
  // and finally with a null receipt.
  using OnStarted = std::function<void()>;
  using CatalogCallback = std::function<void(int32_t a_status, const std::vector<StoreData>& a_storeData)>;
  using PurchaseCallback = std::function<void(int32_t a_response, const Ref<IReceipt>& a_receipt)>;
  using FulfillmentCallback = std::function<void(int32_t a_response)>;

  // The implementation for a platform.
  class Interface : public Object {
    QORV_TYPE(Interface, Object)
   public:
    bool Active = false;  // true while connected to the device's store
    virtual Ref<IStoreTask> Start(OnStarted a_callback) = 0;
    virtual void Stop() = 0;
    virtual Ref<IStoreTask> OnResume(OnStarted a_callback) = 0;
    virtual void OnPause() = 0;
    virtual Ref<IStoreTask> GetCatalog(std::vector<std::string> a_skuList, std::vector<StoreData> a_cachedData,
                                       CatalogCallback a_callback) = 0;
    virtual Ref<IStoreTask> GetPendingPurchases(PurchaseCallback a_callback) = 0;
    virtual Ref<IStoreTask> InitiatePurchase(std::string a_sku, std::string a_type, PurchaseCallback a_callback) = 0;
    virtual Ref<IStoreTask> FulfillPurchase(std::string a_token, FulfillmentCallback a_callback) = 0;
  };

  static constexpr double SKU_CACHE_TIME_SECS = 3600;

  NativeStore();
  ~NativeStore() override;

  static Routine Start();  // finishes when the device's store has responded
  static void OnResume();
  static void OnPause();
  // Called when the program ends. Callbacks of pending calls are not called anymore, and later calls do not reach the
  // store.
  static void Stop();
  static bool Active();

  static void GetCatalog(const std::vector<std::string>& a_skuList, const CatalogCallback& a_callback);
  static void CacheStoreData(const std::vector<StoreData>& a_storeData);
  static void GetPendingPurchases(const PurchaseCallback& a_callback);
  static void InitiatePurchase(const std::string& a_sku, const std::string& a_type, PurchaseCallback a_callback);
  static void FinalizePurchase(const std::string& a_token, FulfillmentCallback a_callback);

  // Replaces the default implementation. Call this before Start.
  void SetInterface(Ref<Interface> a_interface) { m_interface = std::move(a_interface); }

 private:
  void Run(Ref<IStoreTask> a_task);

  Ref<Interface> m_interface;
  bool m_starting = false;
  Ref<TaskProcessor> m_TaskProcessor;
  std::shared_ptr<Signal> m_stopped;
};

}  // namespace Store
}  // namespace qorv
