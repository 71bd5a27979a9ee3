// The only door to the store of the device: prices, what was bought and not delivered yet, a purchase, and its end.
// Calls of the device take as long as they take, so a worker of its own makes them, one after another; answers come
// back on the main thread. Prices are kept for an hour.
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

// One call of the device.
class IStoreTask : public Object {
  QORV_TYPE(IStoreTask, Object)
 public:
  virtual void Start(std::shared_ptr<Signal> a_finished) { m_finished = std::move(a_finished); }  // main thread
  virtual void Execute() = 0;   // on the worker; the answer comes then or later, on any thread
  virtual void Callback() = 0;  // main thread, once it is there
  void Fail() { Answer(-1); }

 protected:
  explicit IStoreTask(int32_t a_response = -1) : m_response(a_response) {}
  // What else it brings is stored before.
  void Answer(int32_t a_response);

  std::shared_ptr<Signal> m_finished;
  int32_t m_response;
};

// There is another one, which opens pages of the device's store.
namespace Store {

class NativeStore final : public Singleton<NativeStore> {
  QORV_TYPE(NativeStore, Singleton<NativeStore>)
 public:
  // 0 is success. Whoever lists purchases hears of each, and then of none, which ends the list.
  using OnStarted = std::function<void()>;
  using CatalogCallback = std::function<void(int32_t a_status, const std::vector<StoreData>& a_storeData)>;
  using PurchaseCallback = std::function<void(int32_t a_response, const Ref<IReceipt>& a_receipt)>;
  using FulfillmentCallback = std::function<void(int32_t a_response)>;

  // What a platform has behind it.
  class Interface : public Object {
    QORV_TYPE(Interface, Object)
   public:
    bool Active = false;  // connected to the device's store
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

  static Routine Start();  // ends when the device has answered
  static void OnResume();
  static void OnPause();
  // At the end of the program. What the device still owes is reported no more, and later calls find no store.
  static void Stop();
  static bool Active();

  static void GetCatalog(const std::vector<std::string>& a_skuList, const CatalogCallback& a_callback);
  static void CacheStoreData(const std::vector<StoreData>& a_storeData);
  static void GetPendingPurchases(const PurchaseCallback& a_callback);
  static void InitiatePurchase(const std::string& a_sku, const std::string& a_type, PurchaseCallback a_callback);
  static void FinalizePurchase(const std::string& a_token, FulfillmentCallback a_callback);

  // In place of the device's own, before the start.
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
