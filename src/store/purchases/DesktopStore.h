// Replaces the phone's store plug-in on desktops, which have no store. Asks the player before each purchase and charges
// no money. Like a phone's store, it remembers purchases until they are delivered. "Pay later" purchases count as paid
// after one minute or when the program starts again.
//
// Prices are in the text resource "DesktopPrices". Responses are sent from a separate thread.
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
  // Response codes in addition to 0 (success).
  enum Response : int32_t { Failed = -1, Unfinished = 4, Canceled = -1008 };
  enum class Answer { None, Buy, PayLater };  // the player's answer

  // Must be called on the main thread. Only the first call has an effect.
  static void Install();

  DesktopStore();
  ~DesktopStore() override;

  struct Purchase {
    QORV_STRUCT(Purchase)
    std::string sku;
    std::string purchaseToken;
    std::string developerPayload;  // id of the buyer
    int64_t paidAt = 0;            // milliseconds since 1970
  };

 private:
  using Listener = Ref<Object>;

  // Called by name, like the functions of the Java plug-in.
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
  Json Article(const std::string& a_sku) const;  // null if the SKU is unknown

  const std::string m_path;
  Json m_articles;
  // Used by the thread.
  std::vector<Purchase> m_purchases;

  SyncQueue<std::function<void()>> m_work;
  Signal m_hasWork;
  Signal m_isOver;
  Thread m_thread;
};

}  // namespace qorv
