// A currency of the game with whole amounts. Wraps a Currency of the Exchange, which must be started first.
#pragma once

#include <functional>
#include <string>

#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

class CurrencyInstance : public Object {
  QORV_TYPE(CurrencyInstance, Object)
 public:
  CurrencyInstance(std::string a_currencyName, std::string a_currencyID);  // throws if one is empty

  bool IsActive() const { return m_isActive; }
  Currency* ExchangeCurrency() const { return m_exchangeCurrency.Get(); }  // may be null
  const std::string& CurrencyID() const { return m_currencyID; }
  const std::string& Name() const { return m_name; }
  uint32_t TemplateID() const { return m_templateID; }
  int32_t Balance() const { return m_exchangeCurrency ? ClampToInt32(m_exchangeCurrency->Balance()) : 0; }
  // Removes the fraction and clamps the amount to the range of int32_t.
  static int32_t ClampToInt32(const Decimal& a_amount);

  void AttachToExchange();
  void InitializeCurrency(int32_t a_balance, bool a_settingDefault);
  void Add(int32_t a_amount, int32_t a_templateID, const std::string& a_reason, const std::string& a_transType,
           LedgerReason a_ledgerReason, Ref<LedgerItemType> a_itemType, const std::string& a_transRefNum);
  void Remove(int32_t a_amount, int32_t a_templateID, const std::string& a_reason, int32_t a_nBuyQuantity,
              const std::string& a_transType, LedgerReason a_ledgerReason, Ref<LedgerItemType> a_itemType,
              const std::string& a_transRefNum);
  std::string ToString() const override;

  std::function<void(CurrencyInstance&, int32_t a_newTotal, int32_t a_delta, const std::string& a_reason)> OnChanged;

 private:
  void AdjustBalance(int32_t a_delta, int32_t a_templateID, const std::string& a_reason, int32_t a_quantity,
                     const std::string& a_transType, LedgerReason a_ledgerReason, Ref<LedgerItemType> a_itemType,
                     const std::string& a_transRefNum);

  std::string m_name;
  std::string m_currencyID;
  uint32_t m_templateID;
  bool m_isActive = false;
  Ref<Currency> m_exchangeCurrency;
};

}  // namespace qorv
