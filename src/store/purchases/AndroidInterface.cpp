/*
 * Turns store requests into tasks that talk to the Java plug-in. The methods of AndroidInterface
 * mostly just create a task; its Execute calls the plug-in with a listener whose functions hold a
 * Ref to the task and pass the answer back to it. Purchases arrive as JSON text, which
 * AndroidReceipt reads into the fields that are later sent as a form. Stop and OnPause have no
 * answer to wait for and call the plug-in directly.
 */
#include "store/purchases/AndroidInterface.h"

#include "engine/device/NativeBridge.h"
#include "engine/net/WebForm.h"
#include "foundation/json/Json.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "services/login/LoginIDs.h"
#include "store/purchases/StoreListeners.h"

namespace qorv {

QORV_DESCRIBE(AndroidInterface) {
  type.Namespace("Store");
}
QORV_DESCRIBE(AndroidReceipt) {
  type.Namespace("Store");
}

constexpr const char* c_google = "GOOGLE";
constexpr const char* c_amazon = "AMAZON";
constexpr const char* c_desktop = "DESKTOP";

// --- Calls to the plug-in ---

template <class... Arguments>
static void CallFunction(const char* a_name, const Arguments&... a_arguments) {
  // Looked up at the first call and then kept. Each combination of argument types has its own
  // copy, because the function is a template.
  static const NativeObject s_plugIn = NativeBridge::Class("com.Felderwyn.iap.InAppPurchasing");
  const auto instance = s_plugIn.Call<NativeObject>("Instance");
  // One larger than the number of arguments: the four of InitiatePurchase give 5, and Stop gives
  // 1.
  const NativeFrame frame(sizeof...(a_arguments) + 1);
  instance.Call(a_name, a_arguments...);
}

// The names must match the plug-in: a_name is a type in its package, and the keys of a_methods are
// the methods that it calls.
static NativeObject Listener(const char* a_name, NativeMethods a_methods) {
  return NativeBridge::Listener("com.Felderwyn.iap." + std::string(a_name), std::move(a_methods));
}

namespace {

// Returns null if the data is invalid. The error is logged, and the device's store will list the purchase again.
Ref<AndroidReceipt> ReadReceipt(const Object* a_listener, const std::string& a_sku, const std::string& a_purchaseData,
                                const std::string& a_signature) {
  Ref<AndroidReceipt> receipt;
  // If the constructor throws, the assignment doesn't happen and receipt stays null.
  Guarded(a_listener, "reading a purchase of the device's store",
          [&] { receipt = New<AndroidReceipt>(a_sku, a_purchaseData, a_signature); });
  return receipt;
}

// Serves both Start and OnResume of the interface. They differ in the plug-in method called, but
// both are answered through onStartFinished.
class AndroidStartListener final : public StartTask {
 public:
  AndroidStartListener(Ref<Store::NativeStore::Interface> a_storeInterface, Store::NativeStore::OnStarted a_callback,
                       bool a_resume)
      : StartTask(std::move(a_storeInterface), std::move(a_callback)), m_resume(a_resume) {}
  void Execute() override {
    const auto onStartFinished = [self = Ref(this)](int32_t a_response) { self->Answer(a_response); };
    CallFunction(m_resume ? "OnResume" : "Start", Listener("StartListener", {{"onStartFinished", onStartFinished}}));
  }

 private:
  const bool m_resume;
};

class AndroidCatalog final : public CatalogTask {
 public:
  using CatalogTask::CatalogTask;
  void Execute() override {
    const auto onCatalogList = [self = Ref(this)](int32_t a_response, const std::string& a_jsonList) {
      self->OnCatalogList(a_response, a_jsonList);
    };
    CallFunction("GetCatalog", m_skuList, Listener("CatalogListener", {{"onCatalogList", onCatalogList}}));
  }
};

class AndroidPurchase final : public PurchaseTask {
 public:
  AndroidPurchase(std::string a_sku, std::string a_type, Store::NativeStore::PurchaseCallback a_callback)
      : PurchaseTask(std::move(a_sku), std::move(a_callback)), m_type(std::move(a_type)) {}
  void Start(std::shared_ptr<Signal> a_finished) override {
    PurchaseTask::Start(std::move(a_finished));
    // Read when the task starts, not when it is created, so it belongs to the player logged in at
    // that moment. Execute sends it, so Start must run first.
    m_supportID = LoginIDs::PID();
  }
  void Execute() override {
    const auto onPurchased = [self = Ref(this)](int32_t a_response, const std::string& a_sku,
                                                const std::string& a_purchaseData, const std::string& a_signature) {
      if (a_response == 0) self->m_receipt = ReadReceipt(self.Get(), a_sku, a_purchaseData, a_signature);
      // A success without a readable receipt is reported as -1, so response 0 always comes with a
      // receipt. Other codes pass through unchanged.
      self->Answer(a_response == 0 && !self->m_receipt ? -1 : a_response);
    };
    CallFunction("InitiatePurchase", m_sku, m_type, m_supportID,
                 Listener("PurchaseListener", {{"onPurchased", onPurchased}}));
  }

 private:
  const std::string m_type;
  std::string m_supportID;  // returned by the store with the purchase
};

// Collects the pending purchases one by one and hands them over together, once the plug-in has
// called onFinished.
class AndroidPendingPurchases final : public IStoreTask {
 public:
  explicit AndroidPendingPurchases(Store::NativeStore::PurchaseCallback a_callback)
      : IStoreTask(0), m_callback(std::move(a_callback)) {}
  void Execute() override {
    const auto onPurchased = [self = Ref(this)](int32_t a_response, const std::string& a_sku,
                                                const std::string& a_purchaseData, const std::string& a_signature) {
      // Purchases with an error or an unreadable receipt are skipped; they don't make the whole
      // request fail.
      if (a_response != 0) return;
      const auto receipt = ReadReceipt(self.Get(), a_sku, a_purchaseData, a_signature);
      if (receipt) self->m_receipt.push_back(receipt);
    };
    const auto onFinished = [self = Ref(this)] { self->Answer(0); };
    CallFunction("GetPendingPurchases",
                 Listener("PendingPurchasesListener", {{"onPurchased", onPurchased}, {"onFinished", onFinished}}));
  }
  void Callback() override {
    if (!m_callback) return;
    for (const Ref<AndroidReceipt>& receipt : m_receipt) m_callback(0, receipt);
    // A last call with a null receipt marks the end of the list: two receipts give three calls,
    // and an empty list gives one.
    m_callback(m_response, nullptr);
  }

 private:
  const Store::NativeStore::PurchaseCallback m_callback;
  std::vector<Ref<AndroidReceipt>> m_receipt;
};

class AndroidFulfillment final : public FulfillmentTask {
 public:
  AndroidFulfillment(std::string a_token, Store::NativeStore::FulfillmentCallback a_callback)
      : FulfillmentTask(std::move(a_callback)), m_token(std::move(a_token)) {}
  void Execute() override {
    const auto onOrderFilled = [self = Ref(this)](int32_t a_result) { self->Answer(a_result); };
    CallFunction("FulfillPurchase", m_token, Listener("FulfillmentListener", {{"onOrderFilled", onOrderFilled}}));
  }

 private:
  const std::string m_token;
};

}  // namespace

Ref<IStoreTask> AndroidInterface::Start(NativeStore::OnStarted a_callback) {
  return New<AndroidStartListener>(this, std::move(a_callback), false);
}
void AndroidInterface::Stop() {
  CallFunction("Stop");
  Active = false;
}
Ref<IStoreTask> AndroidInterface::OnResume(NativeStore::OnStarted a_callback) {
  return New<AndroidStartListener>(this, std::move(a_callback), true);
}
void AndroidInterface::OnPause() {
  CallFunction("OnPause");
}
Ref<IStoreTask> AndroidInterface::GetCatalog(std::vector<std::string> a_skuList, std::vector<StoreData> a_cachedData,
                                             NativeStore::CatalogCallback a_callback) {
  return New<AndroidCatalog>(std::move(a_skuList), std::move(a_cachedData), std::move(a_callback));
}
Ref<IStoreTask> AndroidInterface::GetPendingPurchases(NativeStore::PurchaseCallback a_callback) {
  return New<AndroidPendingPurchases>(std::move(a_callback));
}
Ref<IStoreTask> AndroidInterface::InitiatePurchase(std::string a_sku, std::string a_type,
                                                   NativeStore::PurchaseCallback a_callback) {
  return New<AndroidPurchase>(std::move(a_sku), std::move(a_type), std::move(a_callback));
}
Ref<IStoreTask> AndroidInterface::FulfillPurchase(std::string a_token, NativeStore::FulfillmentCallback a_callback) {
  return New<AndroidFulfillment>(std::move(a_token), std::move(a_callback));
}

// --- Receipts ---

bool AndroidReceipt::IsLikeGoogle() const {
  return m_storeId == c_google || m_storeId == c_desktop;
}

// The store name is put in upper case to match the constants above. For a store that is none of
// the three, just the store id and the SKU are set.
AndroidReceipt::AndroidReceipt(std::string a_sku, const std::string& a_purchaseData, const std::string& a_security)
    : m_storeId(ToUpper(OS::GetStoreName())), m_sku(std::move(a_sku)) {
  const Json data = Json::Parse(a_purchaseData);
  // A field that is missing or isn't text gives a_without.
  const auto text = [&](const char* a_name, const char* a_without = "") {
    return data[a_name].AsText().value_or(a_without);
  };
  // The data can change the store id to the desktop one only; other values in it are ignored, and
  // the id of the device's store stays.
  if (text("storeId") == c_desktop) m_storeId = c_desktop;
  if (m_storeId == c_amazon) {
    m_receiptId = text("receiptId");
    // For Amazon, the last argument carries the user id.
    m_amazonUserId = a_security;
    m_canceled = data["isCanceled"].AsBool().value_or(false);
  } else if (IsLikeGoogle()) {
    m_receiptId = text("purchaseToken");
    m_packageName = text("packageName");
    // A purchase without an order id gets this text, so the form still has a value for it.
    m_orderId = text("orderId", "AndroidSandbox");
    m_googleSupportId = text("developerPayload");
    // States 1 and 2 count as canceled. A missing state is read as 0 and doesn't.
    const int32_t state = data["purchaseState"].AsInt().value_or(0);
    m_canceled = state == 1 || state == 2;
  }
}

bool AndroidReceipt::PromptToAcceptPending() const {
  // True if the purchase carries neither id of the current player, for example because another
  // account on this device started it. AndroidPurchase sends the PID; the support id is accepted
  // too. For Amazon the result is always false.
  return IsLikeGoogle() && m_googleSupportId != LoginIDs::SupportID() && m_googleSupportId != LoginIDs::PID();
}

void AndroidReceipt::PopulateFormData(WebForm& a_form) const {
  a_form.Add("storeId", m_storeId);
  a_form.Add("receiptId", m_receiptId);
  // The receiver can tell from storeId which of the following fields to expect.
  if (m_storeId == c_amazon) {
    a_form.Add("userId", m_amazonUserId);
  } else if (IsLikeGoogle()) {
    a_form.Add("packageName", m_packageName);
    a_form.Add("productId", m_sku);
    a_form.Add("orderId", m_orderId);
  }
}

}  // namespace qorv
