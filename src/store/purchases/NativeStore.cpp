#include "store/purchases/NativeStore.h"

#include "foundation/logging/Guarded.h"
#include "foundation/threads/Signal.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/TaskProcessor.h"
#include "store/purchases/AndroidInterface.h"

namespace qorv {

QORV_DESCRIBE(IStoreTask) {
  type.Namespace("Store");
}

void IStoreTask::Answer(int32_t a_response) {
  m_response = a_response;
  m_finished->Set();
}

namespace Store {

QORV_DESCRIBE(NativeStore) {
  type.Namespace("Store");
}
QORV_DESCRIBE(NativeStore::Interface) {
  type.In<NativeStore>();
}

namespace {

class StoreTask final : public BackgroundTask {
 public:
  StoreTask(Ref<IStoreTask> a_listener, std::shared_ptr<Signal> a_stopped)
      : m_listener(std::move(a_listener)), m_stopped(std::move(a_stopped)) {}

  void PreProcess() override { m_listener->Start(m_finished); }
  void Process() override {
    if (!m_stopped->Test() &&
        !Guarded(m_listener.Get(), "a call to the device's store", [&] { m_listener->Execute(); })) {
      m_listener->Fail();
    }
    m_isAnswered = Signal::WaitAny({m_finished.get(), m_stopped.get()}) == 0;
  }
  Routine Complete() override {
    if (m_isAnswered) Guarded(m_listener.Get(), "the callback for the device's store", [&] { m_listener->Callback(); });
    co_return;
  }

 private:
  const std::shared_ptr<Signal> m_finished = std::make_shared<Signal>(Signal::Manual);
  const Ref<IStoreTask> m_listener;
  const std::shared_ptr<Signal> m_stopped;
  bool m_isAnswered = false;
};

struct CachedData {
  double time;  // real time, independent of the device's clock
  StoreData data;
};
std::map<std::string, CachedData>& ValidSkuCache() {
  static auto& s_cache = *new std::map<std::string, CachedData>;
  return s_cache;
}

}  // namespace

NativeStore::NativeStore()
    : m_interface(New<AndroidInterface>()),
      m_TaskProcessor(New<TaskProcessor>()),
      m_stopped(std::make_shared<Signal>(Signal::Manual)) {}
NativeStore::~NativeStore() = default;

void NativeStore::Run(Ref<IStoreTask> a_task) {
  if (!m_TaskProcessor->IsActive()) m_TaskProcessor->Start();
  m_TaskProcessor->AddTask(New<StoreTask>(std::move(a_task), m_stopped));
}

Routine NativeStore::Start() {
  const Ref<NativeStore> store(Instance());
  if (!store || store->m_interface->Active || store->m_starting) co_return;
  store->m_starting = true;
  store->Run(store->m_interface->Start([store] { store->m_starting = false; }));
  co_await While([&] { return store->m_starting && !ShuttingDown(); });
}

void NativeStore::OnResume() {
  const Ref<NativeStore> store(Instance());
  if (!store || store->m_interface->Active || store->m_starting) return;
  store->m_starting = true;
  store->Run(store->m_interface->OnResume([store] { store->m_starting = false; }));
}

void NativeStore::OnPause() {
  if (NativeStore* store = Instance()) store->m_interface->OnPause();
}

void NativeStore::Stop() {
  const Ref<NativeStore> store(HasInstance() ? Instance() : nullptr);
  OnApplicationQuit();
  if (!store) return;
  if (store->m_interface->Active) store->m_interface->Stop();
  store->m_stopped->Set();
  if (store->m_TaskProcessor->IsActive()) store->m_TaskProcessor->Stop();
  DestroyInstance(store.Get());
}

bool NativeStore::Active() {
  const NativeStore* store = Instance();
  return store && store->m_interface->Active;
}

void NativeStore::GetCatalog(const std::vector<std::string>& a_skuList, const CatalogCallback& a_callback) {
  std::vector<std::string> asked;
  std::vector<StoreData> known;
  for (const std::string& sku : a_skuList) {
    const auto cached = ValidSkuCache().find(sku);
    if (cached == ValidSkuCache().end()) {
      asked.push_back(sku);
    } else if (Clock::Real() - cached->second.time < SKU_CACHE_TIME_SECS) {
      known.push_back(cached->second.data);
    } else {
      ValidSkuCache().erase(cached);
      asked.push_back(sku);
    }
  }
  NativeStore* store = Instance();
  if (!store || asked.empty()) {
    a_callback(0, known);
  } else {
    store->Run(store->m_interface->GetCatalog(std::move(asked), std::move(known), a_callback));
  }
}

void NativeStore::CacheStoreData(const std::vector<StoreData>& a_storeData) {
  for (const StoreData& data : a_storeData) {
    if (!data.sku.empty()) ValidSkuCache()[data.sku] = {Clock::Real(), data};
  }
}

void NativeStore::GetPendingPurchases(const PurchaseCallback& a_callback) {
  if (NativeStore* store = Instance()) {
    store->Run(store->m_interface->GetPendingPurchases(a_callback));
  } else if (a_callback) {
    a_callback(0, nullptr);
  }
}

void NativeStore::InitiatePurchase(const std::string& a_sku, const std::string& a_type, PurchaseCallback a_callback) {
  if (NativeStore* store = Instance()) {
    store->Run(store->m_interface->InitiatePurchase(a_sku, a_type, std::move(a_callback)));
  }
}

void NativeStore::FinalizePurchase(const std::string& a_token, FulfillmentCallback a_callback) {
  if (NativeStore* store = Instance()) {
    store->Run(store->m_interface->FulfillPurchase(a_token, std::move(a_callback)));
  }
}

}  // namespace Store
}  // namespace qorv
