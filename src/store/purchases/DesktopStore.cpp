#include "store/purchases/DesktopStore.h"

#include <algorithm>
#include <filesystem>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/frame/MainThread.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"
#include "platform/tasks/TaskProcessor.h"
#include "ui/base/boxes/DesktopQuestion.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(DesktopStore::Purchase) {
  type.In<DesktopStore>();
  QORV_FIELDS(sku, purchaseToken, developerPayload, paidAt);
}
QORV_DESCRIBE(DesktopStore) {
  QORV_METHODS(Instance, Start, Stop, OnPause, GetCatalog, GetPendingPurchases, InitiatePurchase, FulfillPurchase);
  type.Method("OnResume", &Self::Start);
}

constexpr int64_t c_timeToPay = 60 * 1000;

static int64_t Now() {
  return Clock::Utc().ToUnixMilliseconds();
}

void DesktopStore::Install() {
  static bool s_isInstalled = false;
  if (std::exchange(s_isInstalled, true)) return;
  NativeBridge::Install("com.Felderwyn.iap.InAppPurchasing", New<DesktopStore>());
}

DesktopStore::DesktopStore()
    : m_path(OS::GetStableFilesDirectory() + "/DesktopStore.json"), m_thread("DesktopStore", [this] { Work(); }) {
  Guarded(this, "reading the prices", [&] {
    if (const auto prices = Content::Load<TextResource>("DesktopPrices")) {
      m_articles = Json::Parse(std::string(prices->Text()));
    }
  });
  Guarded(this, "reading earlier purchases", [&] { Load(); });
  m_thread.Start();
}
DesktopStore::~DesktopStore() {
  m_isOver.Set();
}

// --- Thread ---

void DesktopStore::Post(std::function<void()> a_work) {
  m_work.LockEnqueue(std::move(a_work));
  m_hasWork.Set();
}

void DesktopStore::Work() {
  NativeBridge::AttachThread();
  while (Signal::WaitAny({&m_hasWork, &m_isOver}) == 0) {
    while (const std::function<void()> work = m_work.LockDequeue()) Guarded(this, "a task of the store", work);
  }
  NativeBridge::DetachThread();
}

void DesktopStore::Stop() {
  m_isOver.Set();
}

// --- Saving purchases ---

// Keep a second file, so that no purchase is lost if the first one is damaged.
static std::string CopyOf(const std::string& a_path) {
  return a_path + ".copy";
}

void DesktopStore::Load() {
  const std::string copy = CopyOf(m_path);
  if (!Files::Exists(m_path) && !Files::Exists(copy)) return;
  try {
    m_purchases = FromJson<std::vector<Purchase>>(Files::Read(m_path));
  } catch (const std::exception&) {
    std::error_code error;
    std::filesystem::rename(m_path, m_path + ".damaged", error);  // the next purchase would replace it
    if (!Files::Exists(copy)) throw;
    m_purchases = FromJson<std::vector<Purchase>>(Files::Read(copy));
  }
  for (Purchase& purchase : m_purchases) purchase.paidAt = std::min(purchase.paidAt, Now());
}
void DesktopStore::Save() const {
  const std::string text = ToJson(m_purchases).ToText();
  Files::Replace(CopyOf(m_path), text);
  Files::Replace(m_path, text);
}

Json DesktopStore::Article(const std::string& a_sku) const {
  for (const Json& article : m_articles.Items()) {
    if (article["sku"].AsText() == a_sku) return article;
  }
  return {};
}

// --- Functions of the plug-in ---

void DesktopStore::Start(const Listener& a_listener) {
  Post([listener = NativeObject(a_listener)] { listener.Call("onStartFinished", 0); });
}

void DesktopStore::GetCatalog(const std::vector<std::string>& a_skus, const Listener& a_listener) {
  Json found = Json::Array();
  for (const std::string& sku : a_skus) {
    const Json article = Article(sku);
    if (!article.IsNull()) found.Add(article);
  }
  Post([listener = NativeObject(a_listener), text = found.ToText()] { listener.Call("onCatalogList", 0, text); });
}

// Returns the description of a purchase in the format of a phone's store.
static std::string Describe(const std::string& a_sku, const std::string& a_token, const std::string& a_payload) {
  return Json::Object({{"storeId", "DESKTOP"},
                       {"packageName", "com.Felderwyn.qorv"},
                       {"productId", a_sku},
                       {"orderId", "D-" + a_token},
                       {"purchaseToken", a_token},
                       {"purchaseState", 0},
                       {"developerPayload", a_payload}})
      .ToText();
}

void DesktopStore::GetPendingPurchases(const Listener& a_listener) {
  Post([this, listener = NativeObject(a_listener)] {
    for (const Purchase& purchase : m_purchases) {
      if (purchase.paidAt > Now()) continue;
      listener.Call("onPurchased", 0, purchase.sku,
                    Describe(purchase.sku, purchase.purchaseToken, purchase.developerPayload), "");
    }
    listener.Call("onFinished");
  });
}

void DesktopStore::FulfillPurchase(const std::string& a_token, const Listener& a_listener) {
  Post([this, a_token, listener = NativeObject(a_listener)] {
    const auto isMeant = [&](const Purchase& a_purchase) { return a_purchase.purchaseToken == a_token; };
    const std::vector<Purchase> before = m_purchases;
    const bool isDone = std::erase_if(m_purchases, isMeant) > 0 && Guarded(this, "saving a purchase", [&] { Save(); });
    if (!isDone) m_purchases = before;
    listener.Call("onOrderFilled", isDone ? 0 : int32_t(Failed));  // without a response, all further calls would wait
  });
}

void DesktopStore::InitiatePurchase(const std::string& a_sku, const std::string& /*a_type*/,
                                    const std::string& a_payload, const Listener& a_listener) {
  Post([this, a_sku, a_payload, listener = NativeObject(a_listener)] {
    const Json article = Article(a_sku);
    if (std::ranges::find(m_purchases, a_sku, &Purchase::sku) != m_purchases.end() || article.IsNull()) {
      listener.Call("onPurchased", int32_t(article.IsNull() ? Failed : Unfinished), a_sku, "", "");
      return;
    }
    const Ref<DesktopStore> self(this);
    const auto onAnswer = [self, a_sku, a_payload, listener](Answer a_answer) {
      self->Post([=] { self->Sell(a_sku, a_payload, a_answer, listener); });
    };
    MainThread::Post([=] { Runnable::Run(AskCR(self, article, onAnswer), "DesktopStore"); });
  });
}

void DesktopStore::Sell(const std::string& a_sku, const std::string& a_payload, Answer a_answer,
                        const NativeObject& a_listener) {
  if (a_answer == Answer::None) {
    a_listener.Call("onPurchased", int32_t(Canceled), a_sku, "", "");
    return;
  }
  const bool isPaid = a_answer == Answer::Buy;
  const Purchase purchase{a_sku, Cipher::NewGuid(), a_payload, Now() + (isPaid ? 0 : c_timeToPay)};
  m_purchases.push_back(purchase);
  if (!Guarded(this, "saving a purchase", [&] { Save(); })) {
    m_purchases.pop_back();
    a_listener.Call("onPurchased", int32_t(Failed), a_sku, "", "");
    return;
  }
  a_listener.Call("onPurchased", isPaid ? 0 : int32_t(Unfinished), a_sku,
                  isPaid ? Describe(a_sku, purchase.purchaseToken, a_payload) : "", "");
}

// --- Asking the player ---

Routine DesktopStore::AskCR(Ref<DesktopStore> /*a_self*/, Json a_article, std::function<void(Answer)> a_onAnswer) {
  const auto text = [](const char* a_key) { return New<LocalizationText>("DesktopStore", a_key); };
  const auto madlibs = New<MadlibBlock>();
  madlibs->AddArg("ITEM", a_article["title"].AsText().value_or(""));
  madlibs->AddArg("PRICE", a_article["price"].AsText().value_or(""));
  const std::vector<Ref<LocalizationText>> buttons = {text("Buy"), text("PayLater"), text("Cancel")};
  int32_t answer = DesktopQuestion::c_none;
  {
    const TaskProcessor::Pause pause;  // do not count the time until the player has answered
    co_await Through(DesktopQuestion::AskCR(text("Title"), text("Question"), madlibs, buttons, answer));
  }
  a_onAnswer(answer == 0 ? Answer::Buy : answer == 1 ? Answer::PayLater : Answer::None);
}

}  // namespace qorv
