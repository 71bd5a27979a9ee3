/*
 * Keeps the balances of the currencies and builds their list from a text resource. A change
 * updates the balance first, then goes to the Ledger and last to the listeners of the two static
 * events. Exchange::Start must run before currencies are used through CurrencyInstance; it starts
 * the Ledger before it reports itself as initialized, and Stop takes both down again.
 */
#include "simulation/economy/currency/Currency.h"

#include <algorithm>
#include <stdexcept>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "serialization/ETLAttributes.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TenderType) {
  type.In<Currency>();
  QORV_MEMBERS(TenderType, Basic, Premium, Real, Resource, Interim, Count, Unknown);
}
QORV_DESCRIBE(Currency) {
  type.Namespace("Accounting");
  type.With(New<ETLObjectAttribute>("resource_default_amount"));
  type.Method("ID", &Self::ID).With(New<ETLDataAttribute>("currency_type"));
  type.Method("DefaultAmount", &Self::DefaultAmount).With(New<ETLDataAttribute>("default_amount"));
}
QORV_DESCRIBE(RealCurrency) {
  type.Namespace("Accounting");
}
QORV_DESCRIBE(Exchange) {
  type.Namespace("Accounting");
  type.Implements<IETLGenerator>();
}

Event<const std::string&, const Decimal&> Currency::BalanceChanged;
Event<Currency&, const Decimal&, const PurchaseInfo&> Currency::CurrencyLog;
std::string Exchange::gameID = "UNKNOWN";

// The id is built from the game id, the tender type and a number: game "abc", Premium and 2 give
// "QV-ABC-PREMIUM-2".
Currency::Currency(TenderType a_type, int32_t a_index, std::string a_name, Decimal a_defaultAmount)
    : m_id("QV-" + ToUpper(Exchange::gameID) + "-" + ToUpper(Value(a_type).ToText()) + "-" + std::to_string(a_index)),
      m_name(std::move(a_name)),
      m_tender(a_type),
      m_defaultAmount(a_defaultAmount) {}

// Bypasses Change, so no event is raised. The ledger gets the same number as amount and as new
// balance.
void Currency::SetToDefault() {
  m_balance = m_defaultAmount;
  if (!RecordInLedger()) return;
  const int64_t amount = m_defaultAmount.ToInt64();
  Ledger::Credit(m_id, amount, amount, PurchaseInfo(LedgerReason::Default));
}

void Currency::Change(const Decimal& a_change, const PurchaseInfo* a_purchaseInfo) {
  if (!a_purchaseInfo) throw std::invalid_argument("PurchaseInfo is required!");
  const Decimal balance = Balance() + a_change;
  // Set before the events are raised, so that listeners already read the new balance.
  m_balance = balance;
  if (RecordInLedger()) {
    // A change of 0 counts as a credit. The ledger receives whole numbers; a fraction remains only
    // in m_balance.
    const bool isDebit = a_change < Decimal();
    (isDebit ? Ledger::Debit : Ledger::Credit)(m_id, a_change.ToInt64(), balance.ToInt64(), *a_purchaseInfo);
  }
  BalanceChanged.Raise(m_id, a_change);
  CurrencyLog.Raise(*this, a_change, *a_purchaseInfo);
}

RealCurrency::RealCurrency(std::string a_code) : Currency(TenderType::Real, 0, "", Decimal()) {
  // Replaces the id built by the base class, so that GetCurrency finds real money by its code.
  m_id = std::move(a_code);
}

Exchange::Exchange() {
  const Ref<TextResource> resource = Content::Load<TextResource>("Currencies");
  if (!resource) return;
  bool isFirst = true;
  for (std::string_view rest = resource->Text(); !rest.empty();) {
    const size_t end = std::min(rest.find('\n'), rest.size());
    std::string_view line = rest.substr(0, end);
    // The limit keeps remove_prefix within the text when the last line has no line break.
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (std::exchange(isFirst, false)) {
      // Must be set before the first Currency is created, because its id contains gameID.
      gameID = line;
      continue;
    }
    if (line.empty()) continue;

    std::string_view fields[3];
    for (std::string_view& field : fields) {
      // The last field takes the whole rest of the line. "Basic:Gold:100" is split at 5 and 4,
      // leaving "100"; in "Basic:Gold" the amount is empty.
      const size_t split = &field == &fields[2] ? line.size() : std::min(line.find(DELIM), line.size());
      field = line.substr(0, split);
      line.remove_prefix(std::min(split + 1, line.size()));
    }
    TenderType tender{};
    // Count and Unknown are names of the enum as well, but would index past the end of
    // m_currencyCount.
    if (!Enum<TenderType>::TryParse(fields[0], tender) || tender >= TenderType::Count) {
      throw std::invalid_argument("Unknown tender type: " + std::string(fields[0]));
    }
    Decimal amount;
    if (!Decimal::TryParse(fields[2], amount)) amount = Decimal();
    // Numbers run per tender type in the order of the lines, so inserting or moving a line changes
    // the ids of later currencies of that type.
    const int32_t number = ++m_currencyCount[static_cast<size_t>(tender)];
    m_currencies.push_back(New<Currency>(tender, number, std::string(fields[1]), amount));
  }
}

bool Exchange::IsInitialized() {
  return HasInstance() && Instance()->m_initialized;
}

// Does nothing if already started. The static local registers Stop only once, even if Start runs
// again after a Stop.
void Exchange::Start() {
  if (IsInitialized() || !Instance()) return;
  // Must run after everything that can still change a balance.
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Closing, &Exchange::Stop);
  Ledger::Start();
  Instance()->m_initialized = true;
}

void Exchange::Stop() {
  if (!HasInstance()) return;
  // Keeps the exchange alive until DestroyInstance is done with it.
  const Ref<Exchange> exchange(Instance());
  OnApplicationQuit();
  Ledger::Stop();
  exchange->m_initialized = false;
  DestroyInstance(exchange.Get());
}

Currency* Exchange::GetCurrency(const std::string& a_id) {
  const Exchange* exchange = Instance();
  if (!exchange) return nullptr;
  const auto found = std::ranges::find(exchange->m_currencies, a_id, &Currency::ID);
  return found == exchange->m_currencies.end() ? nullptr : found->Get();
}

std::vector<Ref<Currency>> Exchange::GetCurrencyList() {
  return Instance() ? Instance()->m_currencies : std::vector<Ref<Currency>>();
}

Currency* Exchange::AddRealCurrency(const std::string& a_currencyCode) {
  if (Currency* known = GetCurrency(a_currencyCode)) return known;
  // The list holds Refs, so the returned pointer stays valid when the vector grows.
  return Instance()->m_currencies.emplace_back(New<RealCurrency>(a_currencyCode)).Get();
}

}  // namespace qorv
