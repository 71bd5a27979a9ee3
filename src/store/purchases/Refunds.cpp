// The part of Purchasing for refunds.
#include "engine/net/WebForm.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"
#include "store/purchases/Purchasing.h"

namespace qorv {

// A refunded purchase, as reported by the order service.
struct RefundData {
  QORV_STRUCT(RefundData)
  std::string transRefNum;
  std::string currencyCode;
  Decimal price;
  std::vector<Product> items;
};
QORV_DESCRIBE_STRUCT(RefundData) {
  type.Namespace("Store");
  QORV_FIELDS(transRefNum, currencyCode, price, items);
}

void Purchasing::Start() {
  Purchasing* purchasing = Instance();
  if (!purchasing || purchasing->m_networkListener) return;
  purchasing->m_networkListener = Reachability::AddStatusChanged(
      purchasing, [purchasing](ReachabilityStatus a_status) { purchasing->NetworkStatusChanged(a_status); });
  const ReachabilityStatus status = Reachability::CurrentStatus();
  if (status != ReachabilityStatus::No_Connection) purchasing->NetworkStatusChanged(status);
}

void Purchasing::Stop() {
  if (!HasInstance()) return;
  const Ref<Purchasing> purchasing(Instance());
  if (purchasing->m_networkListener) Reachability::RemoveStatusChanged(purchasing->m_networkListener);
  purchasing->m_contCheckRefund = false;
  DestroyInstance(purchasing.Get());
}

void Purchasing::NetworkStatusChanged(ReachabilityStatus a_status) {
  if (IsFullConnection(a_status)) {
    StartCheckRefunds();
  } else {
    m_contCheckRefund = false;  // takes effect after the current wait
  }
}

void Purchasing::StartCheckRefunds() {
  m_contCheckRefund = true;
  if (!std::exchange(m_refundProcessingActive, true)) Runnable::Run(RefundProcessor(this), "PurchaseRefundProcessor");
}

static std::vector<RefundData> ReadRefunds(const Json& a_reply) {
  std::vector<RefundData> refunds;
  if (a_reply["status"].AsInt() != 0 || !a_reply["result"].IsArray()) return refunds;
  Guarded(nullptr, "reading the refunds", [&] { refunds = FromJson<std::vector<RefundData>>(a_reply["result"]); });
  return refunds;
}

Routine Purchasing::RefundProcessor(Ref<Purchasing> a_self) {
  constexpr float c_interval = 300;
  do {
    WebForm form = LoginIDs::Form();
    const Ref<QVWWW::Request> request = QVWWW::RequestContentsWithTransaction(
        ClientConfig::Get().GetVeskarURL("OrderService") + "pendingRefunds", LoginIDs::CID(), std::move(form));
    co_await request;
    std::vector<RefundData> refunds;
    if (request->Status() == QVWWW::Status::Success) refunds = ReadRefunds(request->json());
    for (const RefundData& refund : refunds) {
      Guarded(a_self.Get(), "removing refunded items", [&] { RefundItems(refund); });
      co_await NextFrame();
    }
    co_await RealSeconds(c_interval);
  } while (a_self->m_contCheckRefund);
  a_self->m_refundProcessingActive = false;
}

void Purchasing::RefundItems(const RefundData& a_refund) {
  Currency* currency = Exchange::GetCurrency(a_refund.currencyCode);
  for (const Product& product : a_refund.items) {
    auto* creator = Factory::ItemFactory().GetCreator<Creator>(product.itemId);
    if (!creator || !creator->CanRefund()) continue;
    if (currency) {
      currency->Add(product.price, creator->Info(product.quantity, a_refund.transRefNum, LedgerReason::Refund).Get());
    }
    creator->Refund(product.quantity, a_refund.transRefNum, LedgerReason::Refund);
    RefundEvent.Raise(product);
  }
}

}  // namespace qorv
