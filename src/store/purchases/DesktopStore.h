// The store of a desktop, which has none: it takes the place of the phone's plug-in. It asks the player before it sells
// anything, takes no money, and remembers what he has bought until it is delivered, as that of a phone does. What is to
// be paid later counts as paid after a minute, or when the program starts again.
//
// Its prices stand in the text resource "DesktopPrices". It answers on a thread of its own.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/device/NativeBridge.h"
#include "engine/routines/Routine.h"
#include "foundation/json/Json.h"
#include "foundation/threads/Signal.h"
#include "foundation/threads/SyncQueue.h"
#include "foundation/threads/Thread.h"

namespace qorv {

class DesktopStore final : public Object {
  QORV_TYPE(DesktopStore, Object)
 public:
  // What the game hears beside 0.
  enum Response : int32_t { Failed = -1, Unfinished = 4, Canceled = -1008 };
  enum class Answer { None, Buy, PayLater };  // of the player

  // On the main thread, unless there is one already.
  static void Install();

  DesktopStore();
  ~DesktopStore() override;

  struct Purchase {
    QORV_STRUCT(Purchase)
    std::string sku;
    std::string purchaseToken;
    std::string developerPayload;  // who has bought it
    int64_t paidAt = 0;            // milliseconds since 1970
  };

 private:
  using Listener = Ref<Object>;

  // Called by name.
  Ref<Object> Instance() { return this; }
  void Start(const Listener& a_listener);
  void Stop();
  void OnPause() {}
  void GetCatalog(const std::vector<std::string>& a_skus, const Listener& a_listener);
  void GetPendingPurchases(const Listener& a_listener);
  void InitiatePurchase(const std::string& a_sku, const std::string& a_type, const std::string& a_payload,
                        const Listener& a_listener);
  void FulfillPurchase(const std::string& a_token, const Listener& a_listener);

  static Routine AskCR(Ref<DesktopStore> a_self, Json a_article, std::function<void(Answer)> a_onAnswer);
  void Sell(const std::string& a_sku, const std::string& a_payload, Answer a_answer, const NativeObject& a_listener);

  void Post(std::function<void()> a_work);
  void Work();
  void Load();
  void Save() const;
  Json Article(const std::string& a_sku) const;  // null for an unknown one

  const std::string m_path;
  Json m_articles;
  // Of the thread.
  std::vector<Purchase> m_purchases;

  SyncQueue<std::function<void()>> m_work;
  Signal m_hasWork;
  Signal m_isOver;
  Thread m_thread;
};

}  // namespace qorv
