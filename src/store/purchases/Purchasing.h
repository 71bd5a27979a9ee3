// Buys items of the catalog, one at a time. Whoever asks gets one answer, and what a purchase ended with is rated by
// EvaluatePurchase. What was interrupted goes on at the next start; refunds are fetched while there is a connection.
//
//   Purchasing::Purchase("tp_small", [](const Purchasing::Response& a_response) {
//     if (Purchasing::EvaluatePurchase(a_response) == Purchasing::Result::Success) Celebrate();
//   });
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class IReceipt;
class Item;
class Transaction;
struct Product;
struct RefundData;
enum class ReachabilityStatus;

class Purchasing final : public Singleton<Purchasing> {
  QORV_TYPE(Purchasing, Singleton<Purchasing>)
 public:
  // In the order in which a purchase goes through them. Stored.
  enum class State : int32_t { Validate, Store, ReceiptValidation, Finalize, Creation, Completed };
  // Pending: it goes on later, by itself.
  enum class Result : int32_t { Success, Pending, Canceled, Failed };

  static constexpr int32_t RESPONSE_CODE_OFFLINE = -1;
  static constexpr int32_t RESPONSE_CODE_TIMEOUT = -2;

  struct Response {
    explicit Response(std::string a_sku);
    explicit Response(Ref<qorv::Item> a_item);
    Response(Ref<qorv::Item> a_item, Purchasing::State a_state, int32_t a_code, std::string a_message);
    Response(const Response&);
    Response& operator=(const Response&);
    ~Response();
    std::string ToString() const;

    std::string Sku;
    Ref<qorv::Item> Item;                                   // may be none
    Purchasing::State State = Purchasing::State::Validate;  // in which it ended
    int32_t ResponseCode = 0;                               // 0: all went well
    std::string ResponseMessage;
  };
  using Callback = std::function<void(const Response&)>;

  Purchasing();
  ~Purchasing() override;

  static void Start();  // once the catalog is there
  static void Stop();   // at the end of the program

  static void Purchase(const std::string& a_sku, const Callback& a_callback);
  static Result EvaluatePurchase(const Response& a_response);
  static int32_t RealTransactionCount();  // with the one that runs

  // Goes on with what the device's store lists as paid and not delivered. Their answers go to PendingCallback;
  // a_onComplete hears when all of them wait in the queue.
  static void GetPendingPurchases(const std::function<void()>& a_onComplete = nullptr);
  static Event<const Response&> PendingCallback;
  // Asks whether a purchase that somebody else has made on this device shall go on. False: it shall not; else the
  // answer goes to the callback.
  using PromptAnswer = std::function<void(bool a_accept)>;
  static Event<bool(Item&, bool a_explicitRequest, const PromptAnswer&)> PendingPrompt;

  static Event<const Product&> RefundEvent;  // was taken back

  // Whether a transaction that waits or runs has that receipt, or that reference.
  bool IsUnderWay(const std::string& a_receiptToken) const;
  bool HasReference(const std::string& a_transRefNum) const;
  // Whether such an item was paid, and the order service has yet to say for which purchase.
  bool IsUnverified(const std::string& a_sku) const;
  void PurchaseFinished(Transaction* a_transaction);  // said by the one that ran

 private:
  void StartPurchase(const Ref<Item>& a_item, const Callback& a_callback);
  void QueueTransaction(Ref<Transaction> a_transaction);
  static void HandlePendingPurchases(int32_t a_response, const Ref<IReceipt>& a_receipt);
  static void NotifyPendingPurchasesComplete();

  void NetworkStatusChanged(ReachabilityStatus a_status);
  void StartCheckRefunds();
  static Routine RefundProcessor(Ref<Purchasing> a_self);
  static void RefundItems(const RefundData& a_refund);

  static std::function<void()> OnPendingPurchasesFinished;

  std::vector<Ref<Transaction>> m_pendingTransactions;  // the first one runs
  EventToken m_networkListener;
  bool m_contCheckRefund = false;
  bool m_refundProcessingActive = false;
};

QORV_ENUM(Purchasing::State)
QORV_ENUM(Purchasing::Result)

}  // namespace qorv
