#include "store/purchases/Purchasing.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Purchasing::State) {
  type.In<Purchasing>();
  QORV_MEMBERS(Purchasing::State, Validate, Store, ReceiptValidation, Finalize, Creation, Completed);
}
QORV_DESCRIBE_ENUM(Purchasing::Result) {
  type.In<Purchasing>();
  QORV_MEMBERS(Purchasing::Result, Success, Pending, Canceled, Failed);
}
QORV_DESCRIBE(Purchasing) {}

Event<const Purchasing::Response&> Purchasing::PendingCallback;
Event<const Product&> Purchasing::RefundEvent;

Purchasing::Response::Response(std::string a_sku) : Sku(std::move(a_sku)), Item(Catalog::Instance()->GetItem(Sku)) {}
Purchasing::Response::Response(Ref<qorv::Item> a_item) : Sku(a_item ? a_item->sku : ""), Item(std::move(a_item)) {}
Purchasing::Response::Response(Ref<qorv::Item> a_item, Purchasing::State a_state, int32_t a_code, std::string a_message)
    : Response(std::move(a_item)) {
  State = a_state;
  ResponseCode = a_code;
  ResponseMessage = std::move(a_message);
}
Purchasing::Response::Response(const Response&) = default;
Purchasing::Response& Purchasing::Response::operator=(const Response&) = default;
Purchasing::Response::~Response() = default;

void Purchasing::Purchase(const std::string& /*a_sku*/, const Callback& /*a_callback*/) {
  NotBuilt("Purchasing::Purchase");
}

Purchasing::Result Purchasing::EvaluatePurchase(const Response& a_response) {
  constexpr int32_t c_refusedReceipt = 1102;
  const int32_t code = a_response.ResponseCode;
  if (code == 0) return Result::Success;
  // What could not be verified yet is listed again by the device's store.
  if (a_response.State == State::ReceiptValidation && code != c_refusedReceipt) return Result::Pending;
  if (code == 1) return Result::Pending;
  return code == 2 ? Result::Canceled : Result::Failed;
}

void Purchasing::GetPendingPurchases(std::function<void()> a_onComplete) {
  if (a_onComplete) a_onComplete();
}

}  // namespace qorv
