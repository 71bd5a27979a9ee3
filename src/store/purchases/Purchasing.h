// Buys items of the catalog, one at a time. The callback of a purchase is called exactly once; EvaluatePurchase
// classifies the result. Interrupted purchases are resumed at the next start. Refunds are requested while there is a
// connection.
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
  // The steps of a purchase in their order. The values are saved on the device.
  enum class State : int32_t { Validate, Store, ReceiptValidation, Finalize, Creation, Completed };
  // Pending: the purchase will be resumed automatically.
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
    Ref<qorv::Item> Item;                                   // may be null
    Purchasing::State State = Purchasing::State::Validate;  // the last step
    int32_t ResponseCode = 0;                               // 0: success
    std::string ResponseMessage;
  };
  using Callback = std::function<void(const Response&)>;

  Purchasing();
  ~Purchasing() override;

  static void Start();  // call this after the catalog was loaded
  static void Stop();   // call this when the program ends

  static void Purchase(const std::string& a_sku, const Callback& a_callback);
  static Result EvaluatePurchase(const Response& a_response);
  static int32_t RealTransactionCount();  // includes the running purchase

  // Resumes purchases that the device's store lists as paid but not delivered. Their results are reported with
  // PendingCallback. a_onComplete is called when all of them are in the queue.
  static void GetPendingPurchases(const std::function<void()>& a_onComplete = nullptr);
  static Event<const Response&> PendingCallback;
  // Asks the player whether to resume a purchase that another account has made on this device. If the listener returns
  // false, the purchase is not resumed. Otherwise, the listener must call the callback with the answer.
  using PromptAnswer = std::function<void(bool a_accept)>;
  static Event<bool(Item&, bool a_explicitRequest, const PromptAnswer&)> PendingPrompt;

  static Event<const Product&> RefundEvent;  // raised for each refunded product

  // Return true if a waiting or running transaction has this receipt or reference.
  bool IsUnderWay(const std::string& a_receiptToken) const;
  bool HasReference(const std::string& a_transRefNum) const;
  // Returns true if a purchase of this item was paid but not verified by the order service yet.
  bool IsUnverified(const std::string& a_sku) const;
  void PurchaseFinished(Transaction* a_transaction);  // called by the transaction at its end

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

  std::vector<Ref<Transaction>> m_pendingTransactions;  // the first one is running
  EventToken m_networkListener;
  bool m_contCheckRefund = false;
  bool m_refundProcessingActive = false;
};

QORV_ENUM(Purchasing::State)
QORV_ENUM(Purchasing::Result)

}  // namespace qorv
