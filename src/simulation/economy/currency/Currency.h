// A currency of the player: gold, TP, dust, the tokens of a citizen or tower, or real money. Each change of a balance
// requires a PurchaseInfo with the reason. The Ledger records it unless RecordInLedger returns false.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/text/Decimal.h"
#include "platform/instances/Singleton.h"
#include "serialization/ETLAttributes.h"
#include "storage/SecureData.h"

namespace qorv {

class PurchaseInfo;

enum class TenderType : int32_t { Basic, Premium, Real, Resource, Interim, Count, Unknown };
QORV_ENUM(TenderType)

class Currency : public Object {
  QORV_TYPE(Currency, Object)
 public:
  using TenderType = qorv::TenderType;

  Currency(TenderType a_type, int32_t a_index, std::string a_name, Decimal a_defaultAmount);

  const std::string& ID() const { return m_id; }
  const std::string& Name() const { return m_name; }
  TenderType Tender() const { return m_tender; }
  Decimal Balance() const { return m_balance; }  // may be negative
  const Decimal& DefaultAmount() const { return m_defaultAmount; }
  bool RecordInLedger() const { return m_tender != TenderType::Real && m_tender != TenderType::Interim; }

  void LoadFromStorage(const Decimal& a_balance) { m_balance = a_balance; }  // raises no event
  void SetToDefault();  // balance of a new player; recorded in the ledger
  // Both ignore the sign of a_value and throw if a_purchaseInfo is null.
  void Add(const Decimal& a_value, const PurchaseInfo* a_purchaseInfo) { Change(a_value.Abs(), a_purchaseInfo); }
  void Subtract(const Decimal& a_value, const PurchaseInfo* a_purchaseInfo) { Change(-a_value.Abs(), a_purchaseInfo); }

  static Event<const std::string&, const Decimal&> BalanceChanged;
  static Event<Currency&, const Decimal&, const PurchaseInfo&> CurrencyLog;

 protected:
  std::string m_id;

 private:
  void Change(const Decimal& a_change, const PurchaseInfo* a_purchaseInfo);

  std::string m_name;
  TenderType m_tender;
  SecureDecimal m_balance;
  Decimal m_defaultAmount;
};

// Real money. The id is the currency code. Add and Subtract do nothing here, but they are not virtual: through a
// reference to Currency they still change the balance.
class RealCurrency final : public Currency {
  QORV_TYPE(RealCurrency, Currency)
 public:
  explicit RealCurrency(std::string a_code);
  void Add(const Decimal&, const PurchaseInfo*) {}
  void Subtract(const Decimal&, const PurchaseInfo*) {}
};

// All currencies, read from the text resource "Currencies". Its first line is the id of the game. Each other line
// describes a currency: tender type, name and the default amount of a new player, separated by DELIM.
class Exchange final : public Singleton<Exchange>, public IETLGenerator {
  QORV_TYPE(Exchange, Singleton<Exchange>)
 public:
  static constexpr char DELIM = ':';
  static std::string gameID;

  Exchange();
  static bool IsInitialized();
  static void Start();  // also starts the ledger
  static void Stop();   // called when the program ends

  static Currency* GetCurrency(const std::string& a_id);  // null if the id is unknown
  static std::vector<Ref<Currency>> GetCurrencyList();
  static Currency* AddRealCurrency(const std::string& a_currencyCode);  // returns the existing one, if any
  std::vector<Ref<Object>> GetETLObjects() override { return {m_currencies.begin(), m_currencies.end()}; }

 private:
  std::vector<Ref<Currency>> m_currencies;  // in the order of the resource
  int32_t m_currencyCount[static_cast<size_t>(TenderType::Count)] = {};
  bool m_initialized = false;
};

}  // namespace qorv
