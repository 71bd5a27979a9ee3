#include "store/catalog/Catalog.h"

#include <algorithm>

#include "engine/net/WebForm.h"
#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/QVLocale.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "platform/tasks/TaskProcessor.h"
#include "simulation/ports/AnalyticsPort.h"
#include "store/catalog/ImageCache.h"
#include "store/catalog/Item.h"
#include "store/purchases/Manager.h"
#include "store/purchases/NativeStore.h"

namespace qorv {

constexpr const char* c_routine = "Catalog";

LogSubSystem& Catalog::SubSys = LogSubSystem::Create("$$$", LogLevel::All);

struct Catalog::Data {
  QORV_STRUCT(Data)
  std::vector<Ref<ItemCategory>> categories;
  std::vector<Ref<Item>> items;
};

QORV_DESCRIBE_STRUCT(Catalog::Data) {
  type.In<Catalog>();
  QORV_FIELDS(categories, items);
}
QORV_DESCRIBE(Catalog) {
  type.Namespace("Store");
}

Catalog::Catalog() : m_processTasks(New<TaskProcessor>()) {}
Catalog::~Catalog() = default;

// --- File on the device ---

namespace {

// Errors are only logged. Callers continue without the file.
class FileTask : public BackgroundTask {
 public:
  void Process() final {
    Guarded(this, "reading or writing the catalog's file", [&] { Work(); });
  }
  Routine Complete() final { co_return; }

 protected:
  virtual void Work() = 0;
  const std::string m_path = OS::GetStableFilesDirectory() + "/Catalog.json";
};

class LoadLocalCatalog final : public FileTask {
 public:
  Catalog::Data data;

 protected:
  void Work() override {
    if (!Files::Exists(m_path)) return;
    const std::string text = Files::Read(m_path);
    if (!text.empty()) data = FromJson<Catalog::Data>(text);
  }
};

class SaveLocalCatalog final : public FileTask {
 public:
  explicit SaveLocalCatalog(Catalog::Data a_data) : m_data(std::move(a_data)) {}

 protected:
  void Work() override { Files::Replace(m_path, ToJson(m_data).ToText()); }

 private:
  const Catalog::Data m_data;
};

}  // namespace

Routine Catalog::Start() {
  const Ref<Catalog> self(Instance());
  if (!self || self->m_processTasks->IsActive()) co_return;
  self->m_processTasks->Start();
  const auto load = New<LoadLocalCatalog>();
  self->m_processTasks->AddTask(load);
  co_await While([&] { return !load->IsComplete(); });
  co_await Through(UpdateLists(self, load->data));
  self->m_itemsLoaded = true;
}

void Catalog::Stop() {
  if (!HasInstance()) return;
  const Ref<Catalog> self(Instance());
  if (self->m_processTasks->IsActive()) self->m_processTasks->Stop();
  Runnable::Cancel(c_routine);
  DestroyInstance(self.Get());
}

void Catalog::RequestSave() {
  if (m_itemsLoaded) Runnable::Run(SaveCurrentCatalog(this), c_routine);
}

Routine Catalog::SaveCurrentCatalog(Ref<Catalog> a_self) {
  co_await While([&] { return a_self->m_itemsSaving; });
  if (!a_self->m_processTasks->IsActive()) co_return;
  a_self->m_itemsSaving = true;
  // Save copies, because purchases can change the items meanwhile.
  Data data{a_self->m_lists.categories, {}};
  data.items.reserve(a_self->m_lists.items.size());
  for (const Ref<Item>& item : a_self->m_lists.items) data.items.push_back(New<Item>(*item));
  const auto save = New<SaveLocalCatalog>(std::move(data));
  a_self->m_processTasks->AddTask(save);
  co_await While([&] { return !save->IsComplete(); });
  a_self->m_itemsSaving = false;
}

// --- Loading from the order service ---

void Catalog::UpdateFromServer(const std::string& a_cid, ServerCatalogCallback a_statusCallback) {
  ++m_updates;
  Runnable::Run(GetCatalogFromServer(this, a_cid, std::move(a_statusCallback)), c_routine);
}

// Returns std::nullopt if the service reports an error or the response is invalid.
static std::optional<Catalog::Data> ReadReply(const QVWWW::Request& a_request);

// Runs in the background, because thousands of items take longer than a frame.
class ReadCatalog final : public BackgroundTask {
 public:
  explicit ReadCatalog(Ref<QVWWW::Request> a_request) : m_request(std::move(a_request)) {}
  void Process() override { data = ReadReply(*m_request); }
  Routine Complete() override { co_return; }

  std::optional<Catalog::Data> data;

 private:
  const Ref<QVWWW::Request> m_request;
};

static Ref<QVWWW::Request> AskForCatalog(const std::string& a_cid) {
  const ClientConfig& config = ClientConfig::Get();
  WebForm form;
  if (!a_cid.empty()) form.Add("cid", a_cid);
  form.Add("appId", config.Get("AppID"));
  form.Add("version", config.Get("AppVersion"));
  form.Add("locale", QVLocale::Get().IsoCode());
  const std::string url = config.GetVeskarURL("OrderService") + "getCatalog";
  return a_cid.empty() ? QVWWW::RequestContents(url, std::move(form))
                       : QVWWW::RequestContentsWithTransaction(url, a_cid, std::move(form));
}

Routine Catalog::GetCatalogFromServer(Ref<Catalog> a_self, std::string a_cid, ServerCatalogCallback a_statusCallback) {
  Catalog& self = *a_self;
  const auto tell = [&](bool a_isSuccessful) {
    if (a_statusCallback)
      Guarded(a_self.Get(), "the callback for the catalog", [&] { a_statusCallback(a_isSuccessful); });
  };
  co_await While([&] { return !self.m_itemsLoaded; });
  self.m_itemsLoaded = false;
  const Ref<QVWWW::Request> request = AskForCatalog(a_cid);
  co_await request;
  const auto reading = New<ReadCatalog>(request);
  self.m_processTasks->AddTask(reading);
  co_await While([&] { return !reading->IsComplete(); });
  std::optional<Data>& data = reading->data;
  if (!data) {
    tell(false);
    self.m_itemsLoaded = true;
    --self.m_updates;
    co_return;
  }
  co_await Through(UpdateLists(a_self, *data));
  const auto native = std::make_shared<NativeAnswer>();
  co_await Through(AskNativeStore(a_self, native));
  const int32_t count = self.Merge(*native);
  self.m_itemsLoaded = true;
  --self.m_updates;
  tell(true);
  for (const std::string& sku : self.m_lists.storeSkuList) {
    Item* item = self.m_lists.itemsBySku[sku];
    if (item->availability() == Item::Availability::NotAvailable) item->missingFromVendor = true;
  }
  if (!self.m_lists.storeSkuList.empty()) {
    AnalyticsPort::Get().LogEvent("NATIVESTORESKUCOUNT", {std::to_string(count)});
  }
  co_await Through(SaveCurrentCatalog(a_self));
}

static std::optional<Catalog::Data> ReadReply(const QVWWW::Request& a_request) {
  std::optional<Catalog::Data> data;
  if (a_request.Status() != QVWWW::Status::Success) return data;
  const Json& reply = a_request.json();
  if (reply["status"].AsInt() != 0) return data;
  const bool isGood = Guarded(nullptr, "reading the catalog of the order service", [&] {
    const JsonOptions options{.converters = {New<WebToPurchaseType>(), New<WebToTenderType>()}};
    data.emplace();
    const Json &categories = reply["categories"], &bundles = reply["bundles"];
    if (!categories.IsNull()) data->categories = FromJson<std::vector<Ref<ItemCategory>>>(categories, options);
    if (!bundles.IsNull()) data->items = FromJson<std::vector<Ref<Item>>>(bundles, options);
  });
  if (!isGood) data.reset();
  return data;
}

// --- Updating the lists ---

// Returns true if any item of the category has a banner and can be bought.
static bool ContainsBanner(const ItemCategory& a_category, const std::unordered_map<std::string, Item*>& a_items) {
  return std::ranges::any_of(a_category.skus, [&](const std::string& a_sku) {
    const auto found = a_items.find(a_sku);
    return found != a_items.end() && !found->second->banner.empty() &&
           found->second->availability() == Item::Availability::Available;
  });
}

Routine Catalog::UpdateLists(Ref<Catalog> a_self, Data& a_data) {
  constexpr double c_longestStep = 3;
  Lists lists;
  double start = Clock::Real();
  for (const Ref<Item>& item : a_data.items) {
    if (!item || item->sku.empty() || !lists.itemsBySku.try_emplace(item->sku, item.Get()).second) continue;
    if (!DelayLoadingImages) item->LoadImage(nullptr);
    lists.items.push_back(item);
    if (item->currency == TenderType::Real) {
      lists.storeSkuList.push_back(item->sku);
    } else {
      item->SetAvailability(Item::Availability::Available);
    }
    if (Clock::Real() - start <= c_longestStep) continue;
    co_await NextFrame();
    start = Clock::Real();
  }
  for (const Ref<ItemCategory>& category : a_data.categories) {
    const auto isSame = [&](const Ref<ItemCategory>& a_other) { return a_other->name == category->name; };
    if (!category || category->name.empty() || std::ranges::any_of(lists.categories, isSame)) continue;
    if (!DelayLoadingImages) category->LoadImage(nullptr);
    category->containsBanner = ContainsBanner(*category, lists.itemsBySku);
    lists.categories.push_back(category);
    if (Clock::Real() - start <= c_longestStep) continue;
    co_await NextFrame();
    start = Clock::Real();
  }
  a_self->m_lists = std::move(lists);
}

// Response of the device's store. It may arrive after the caller has stopped waiting.
struct Catalog::NativeAnswer {
  bool waits = true;
  std::vector<StoreData> prices;
  std::unordered_map<std::string, Ref<IReceipt>> pending;  // by SKU; only the first receipt of each item
};

Routine Catalog::AskNativeStore(Ref<Catalog> a_self, std::shared_ptr<NativeAnswer> a_answer) {
  const auto onPrices = [a_self, a_answer](int32_t a_status, const std::vector<StoreData>& a_prices) {
    a_self->m_nativeStatus = a_status;
    if (a_status == 0) a_answer->prices = a_prices;
    a_answer->waits = false;
  };
  Store::NativeStore::GetCatalog(a_self->m_lists.storeSkuList, onPrices);
  co_await While([&] { return a_answer->waits; });
  a_answer->waits = true;
  const auto onPending = [a_answer](int32_t /*a_response*/, const Ref<IReceipt>& a_receipt) {
    if (!a_receipt) a_answer->waits = false;
    if (a_receipt && !a_receipt->IsCanceled()) a_answer->pending.try_emplace(a_receipt->Sku(), a_receipt);
  };
  Store::NativeStore::GetPendingPurchases(onPending);
  co_await While([&] { return a_answer->waits; });
}

int32_t Catalog::Merge(const NativeAnswer& a_answer) {
  int32_t count = 0;
  for (const StoreData& price : a_answer.prices) {
    const auto found = m_lists.itemsBySku.find(price.sku);
    if (found == m_lists.itemsBySku.end()) continue;
    ++count;
    Item& item = *found->second;
    const auto receipt = a_answer.pending.find(price.sku);
    const bool isPending = receipt != a_answer.pending.end();
    item.SetAvailability(isPending ? Item::Availability::Pending : Item::Availability::Available);
    item.pendingReceipt = isPending ? receipt->second : nullptr;
    item.SetCost(price.price);
    item.SetSale(price.price);
    item.currencyType = price.currencyCode;
    Exchange::AddRealCurrency(price.currencyCode);
  }
  return count;
}

// --- Access to items and categories ---

template <class T>
static std::vector<Ref<T>> InOrder(std::vector<Ref<T>> a_list) {
  std::ranges::stable_sort(a_list, {}, [](const Ref<T>& a_entry) { return a_entry->position; });
  return a_list;
}

std::vector<Ref<Item>> Catalog::GetAllItems(const std::string& a_category, const std::string& /*a_sku*/) const {
  if (!Store::Manager::IsOpen()) return {};
  if (a_category.empty()) return InOrder(m_lists.items);
  std::vector<Ref<Item>> items;
  const auto category = std::ranges::find(m_lists.categories, a_category, [](const auto& a) { return a->name; });
  if (category == m_lists.categories.end()) return items;
  for (const std::string& sku : (*category)->skus) {
    const auto found = m_lists.itemsBySku.find(sku);
    if (found != m_lists.itemsBySku.end()) items.emplace_back(found->second);
  }
  return InOrder(std::move(items));
}

Item* Catalog::GetItem(const std::string& a_sku) const {
  const auto found = m_lists.itemsBySku.find(a_sku);
  return found == m_lists.itemsBySku.end() || !Store::Manager::IsOpen() ? nullptr : found->second;
}

std::vector<Ref<ItemCategory>> Catalog::GetCategories() const {
  return InOrder(m_lists.categories);
}

void Catalog::ClearImages() {
  for (const Ref<ItemCategory>& category : m_lists.categories) category->ClearImage();
  for (const Ref<Item>& item : m_lists.items) item->ClearImage();
  ImageCache::Clear();
}

}  // namespace qorv
