#include "store/purchases/PurchaseStates.h"

#include "net/PingService.h"
#include "platform/tasks/TaskProcessor.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/ports/AnalyticsPort.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"
#include "store/purchases/NativeStore.h"
#include "store/purchases/TransactionReceiptDB.h"

namespace qorv {

// --- CheckServiceState ---

void CheckServiceState::Execute() {
  Begin();
  Run(CheckCR(this), "StoreTransactionCheckService");
}

Routine CheckServiceState::CheckCR(Ref<CheckServiceState> a_self) {
  const Ref<PingService> ping = New<PingService>();
  ping->Ping();
  co_await While([&] { return !ping->IsDone(); });
  a_self->m_result = ping->Result();
  a_self->m_resultMsg = ping->ResultMsg();
  a_self->m_isComplete = true;
}

// --- AppStoreState and GameStoreState ---

AppStoreState::AppStoreState(Ref<Item> a_purchaseItem) : m_purchaseItem(std::move(a_purchaseItem)) {}
AppStoreState::~AppStoreState() = default;
bool AppStoreState::MayTimeout() const {
  return !TaskProcessor::WaitsForPlayer();
}

void AppStoreState::Execute() {
  Begin();
  Receipt = nullptr;
  AnalyticsPort::Get().LogEvent("NATIVESTOREPURCHASESTART", {m_purchaseItem->sku});
  TransactionReceiptDB::Get().NoteBought(*m_purchaseItem);
  const Ref<AppStoreState> self(this);
  Store::NativeStore::InitiatePurchase(
      m_purchaseItem->sku, Value(m_purchaseItem->type).ToText(),
      [self](int32_t a_response, const Ref<IReceipt>& a_receipt) { self->PurchaseComplete(a_response, a_receipt); });
}

void AppStoreState::PurchaseComplete(int32_t a_response, const Ref<IReceipt>& a_receipt) {
  constexpr int32_t c_unfinished = 4;  // to be paid later, or an earlier purchase of the item is not finished
  m_result = a_response;
  TransactionReceiptDB& journal = TransactionReceiptDB::Get();
  if (a_response == 0 || (a_response == c_unfinished && !journal.GetUnfinished(m_purchaseItem->sku))) {
    journal.NoteUnfinished(*m_purchaseItem);
  }
  if (a_receipt) {
    a_receipt->Price = m_purchaseItem->sale;
    a_receipt->CurrencyCode = m_purchaseItem->currencyType;
  }
  Receipt = a_receipt;
  m_isComplete = true;
}

GameStoreState::GameStoreState(Ref<Item> a_purchaseItem) : m_purchaseItem(std::move(a_purchaseItem)) {}
GameStoreState::~GameStoreState() = default;

void GameStoreState::Execute() {
  constexpr int32_t c_tooLittle = 3;
  const Currency* currency = Exchange::GetCurrency(m_purchaseItem->currencyType);
  m_result = currency && currency->Balance() >= m_purchaseItem->sale ? 0 : c_tooLittle;
  m_isComplete = true;
}

// --- CreateItemsState ---

CreateItemsState::CreateItemsState(Ref<Item> a_purchasedItem, std::string a_transactionRefNumber, bool a_mayBeMade)
    : m_purchasedItem(std::move(a_purchasedItem)),
      m_transactionRefNumber(std::move(a_transactionRefNumber)),
      m_mayBeMade(a_mayBeMade) {}
CreateItemsState::~CreateItemsState() = default;

void CreateItemsState::Execute() {
  Begin();
  Run(CreateCR(this), "StoreTransactionCreateItems");
}

Decimal CreateItemsState::TakeShare(Decimal& a_cost, Decimal& a_total, const Decimal& a_price, int a_places) {
  const Decimal ratio = a_total == Decimal() ? Decimal() : a_price / a_total;
  const Decimal share = (a_cost * ratio).Round(a_places);
  a_cost -= share;
  a_total -= a_price;
  return share;
}

Routine CreateItemsState::CreateCR(Ref<CreateItemsState> a_self) {
  CreateItemsState& self = *a_self;
  self.m_result = 0;
  const Item& item = *self.m_purchasedItem;
  Decimal total;
  for (const Product& product : item.products) total += product.price;
  const bool isEven = total <= Decimal();
  if (isEven) total = Decimal(item.products.size());
  const std::string reference =
      self.m_transactionRefNumber.empty() ? GenerateTransactionID() : self.m_transactionRefNumber;
  // For game currencies. The player begins to pay with the first product. Record all products as owed, in case the
  // program ends before the last one is created.
  if (self.m_transactionRefNumber.empty()) {
    TransactionReceiptDB::Get().AddOwed(item, reference, LoginIDs::CID());
    TransactionReceiptDB::Get().NoteBought(item);  // the offer may be over when the goods are requested again
  }

  Decimal cost = item.sale;
  // If an earlier run started the purchase, its currency may not exist in this run yet.
  const Currency* paid = item.currency == TenderType::Real ? Exchange::AddRealCurrency(item.currencyType)
                                                           : Exchange::GetCurrency(item.currencyType);
  const int places = paid && paid->Tender() == TenderType::Real ? 2 : 0;
  for (size_t i = 0; i < item.products.size(); ++i) {
    const Product& product = item.products[i];
    const Decimal share = TakeShare(cost, total, isEven ? Decimal(1) : product.price, places);
    self.Grant(product, share, reference);
    co_await NextFrame();
  }
  self.m_isComplete = true;
}

void CreateItemsState::Grant(const Product& a_product, const Decimal& a_share, const std::string& a_ledgerReference) {
  auto* creator = Factory::ItemFactory().GetCreator<Creator>(a_product.itemId);
  if (!creator) {
    m_result = -1;
    m_resultMsg += (m_resultMsg.empty() ? "No Creator for " : ", ") + a_product.itemId;
    return;
  }
  const bool isJournaled = !m_transactionRefNumber.empty();
  TransactionReceiptDB& journal = TransactionReceiptDB::Get();
  if (journal.IsOwedToAnother(a_ledgerReference)) {
    constexpr int32_t c_later = 1;
    m_result = c_later;
    m_resultMsg = "The goods wait for the account that has paid";
    return;
  }
  if (isJournaled && journal.HasCreatedItem(m_transactionRefNumber, a_product.itemId)) return;
  Currency* paid = Exchange::GetCurrency(m_purchasedItem->currencyType);
  if (!paid) throw std::runtime_error("Unknown currency " + m_purchasedItem->currencyType);
  paid->Subtract(a_share, creator->Info(a_product.quantity, a_ledgerReference, LedgerReason::Purchase).Get());

  Creator::StoreCreateParams params;
  params.Quantity = a_product.quantity;
  params.TransRefNum = a_ledgerReference;
  params.Reason = LedgerReason::Purchase;
  params.GameDetail = m_purchasedItem->sku;
  params.StoreSKU = m_purchasedItem->sku;
  if (!isJournaled) params.Price = m_purchasedItem->sale.ToInt32();
  params.MayBeMade = m_mayBeMade;
  // Not for packs, because the player may already have other parts.
  params.MayFail = !isJournaled && m_purchasedItem->products.size() == 1;
  creator->Create(params);
  if (isJournaled) journal.CreatedItem(m_transactionRefNumber, a_product.itemId);
  if (!creator->UsesServer()) journal.RemoveOwed(a_ledgerReference, a_product.itemId);
}

}  // namespace qorv
