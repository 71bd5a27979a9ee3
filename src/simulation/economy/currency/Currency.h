// The accounts that the client keeps, one for each currency: gold, TP, dust, the tokens of each citizen and tower, and
// real money. A balance changes only together with the reason for it, and the ledger writes that down.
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
  Decimal Balance() const { return m_balance; }  // may be below 0
  const Decimal& DefaultAmount() const { return m_defaultAmount; }
  bool RecordInLedger() const { return m_tender != TenderType::Real && m_tender != TenderType::Interim; }

  void LoadFromStorage(const Decimal& a_balance) { m_balance = a_balance; }  // tells nobody
  void SetToDefault();                                                       // of a new player; the ledger notes it
  // The sign of the value does not count. Throw without purchase info.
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

// Its id is the code of the currency. Only whoever knows it as a Currency changes its balance.
class RealCurrency final : public Currency {
  QORV_TYPE(RealCurrency, Currency)
 public:
  explicit RealCurrency(std::string a_code);
  void Add(const Decimal&, const PurchaseInfo*) {}
  void Subtract(const Decimal&, const PurchaseInfo*) {}
};

// All currencies, as the text resource "Currencies" lists them: the id of the game, then a line for each with its
// tender type, its name, and what a new player has of it.
class Exchange final : public Singleton<Exchange>, public IETLGenerator {
  QORV_TYPE(Exchange, Singleton<Exchange>)
 public:
  static constexpr char DELIM = ':';
  static std::string gameID;

  Exchange();
  static bool IsInitialized();
  static void Start();  // and the ledger with it
  static void Stop();   // the end of the program does so

  static Currency* GetCurrency(const std::string& a_id);  // may be none
  static std::vector<Ref<Currency>> GetCurrencyList();
  static Currency* AddRealCurrency(const std::string& a_currencyCode);  // or the one that is there
  std::vector<Ref<Object>> GetETLObjects() override { return {m_currencies.begin(), m_currencies.end()}; }

 private:
  std::vector<Ref<Currency>> m_currencies;  // in the order of the resource
  int32_t m_currencyCount[static_cast<size_t>(TenderType::Count)] = {};
  bool m_initialized = false;
};

}  // namespace qorv
