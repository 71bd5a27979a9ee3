// Buys items of the catalog, one at a time. Whoever asks gets one answer, and what a purchase ended with is rated by
// EvaluatePurchase.
//
//   Purchasing::Purchase("tp_small", [](const Purchasing::Response& a_response) {
//     if (Purchasing::EvaluatePurchase(a_response) == Purchasing::Result::Success) Celebrate();
//   });
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class Item;
struct Product;

class Purchasing final : public Singleton<Purchasing> {
  QORV_TYPE(Purchasing, Singleton<Purchasing>)
 public:
  // In the order in which a purchase goes through them.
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

    std::string Sku;
    Ref<qorv::Item> Item;                                   // may be none
    Purchasing::State State = Purchasing::State::Validate;  // in which it ended
    int32_t ResponseCode = 0;                               // 0: all went well
    std::string ResponseMessage;
  };
  using Callback = std::function<void(const Response&)>;

  static void Purchase(const std::string& a_sku, const Callback& a_callback);
  static Result EvaluatePurchase(const Response& a_response);
  // Goes on with what the device's store lists as paid and not delivered. Their answers go to PendingCallback.
  void GetPendingPurchases(std::function<void()> a_onComplete = nullptr);

  static Event<const Response&> PendingCallback;
  static Event<const Product&> RefundEvent;
};

QORV_ENUM(Purchasing::State)
QORV_ENUM(Purchasing::Result)

}  // namespace qorv
