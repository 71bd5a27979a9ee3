/*
 * Gives the game whole-number access to a Currency of the Exchange. An instance is constructed,
 * attached with AttachToExchange and filled by InitializeCurrency; after that, Add and Remove both
 * pass through AdjustBalance, which packs the reason into a PurchaseInfo and lets the Currency do
 * the change. If the exchange does not know the id, the balance reads as 0 and changes have no
 * effect.
 */
#include "simulation/economy/currency/CurrencyInstance.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <stdexcept>

#include <fmt/format.h>

#include "foundation/ids/HashAlgorithms.h"
#include "foundation/logging/Log.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"

namespace qorv {

QORV_DESCRIBE(CurrencyInstance) {}

// The hash reads the member m_currencyID, as the parameter has been moved from by then.
// m_currencyID must therefore stay declared before m_templateID.
CurrencyInstance::CurrencyInstance(std::string a_currencyName, std::string a_currencyID)
    : m_name(std::move(a_currencyName)),
      m_currencyID(std::move(a_currencyID)),
      m_templateID(static_cast<uint32_t>(HashAlgorithms::DJBHash(m_currencyID))) {
  if (m_name.empty()) throw std::invalid_argument("Name cannot be blank.");
  if (m_currencyID.empty()) throw std::invalid_argument("ID cannot be blank.");
}

int32_t CurrencyInstance::ClampToInt32(const Decimal& a_amount) {
  using Limits = std::numeric_limits<int32_t>;
  // Clamped before the conversion, so that 3,000,000,000 becomes 2,147,483,647 instead of
  // overflowing.
  return std::clamp(a_amount, Decimal(Limits::min()), Decimal(Limits::max())).ToInt32();
}

void CurrencyInstance::AttachToExchange() {
  if (!Exchange::IsInitialized()) throw std::logic_error("Exchange must be initialized before currency creation.");
  m_exchangeCurrency = Exchange::GetCurrency(m_currencyID);
  // Set even if the currency is not found: InitializeCurrency then returns quietly instead of
  // throwing.
  m_isActive = true;
  if (!m_exchangeCurrency) {
    log::Final(QorvCurrencyManager::SubSys.Error() + "The exchange has no currency " + m_currencyID);
  }
}

void CurrencyInstance::InitializeCurrency(int32_t a_balance, bool a_settingDefault) {
  if (!m_isActive) {
    throw std::logic_error(fmt::format(
        "Cannot not initialize {} currency to {}. Currency not attached to exchange yet.", m_name, a_balance));
  }
  if (!m_exchangeCurrency) return;
  // Loading a stored balance is no change, so it reaches neither the ledger nor the events. With
  // a_settingDefault, a_balance is ignored and SetToDefault records the default amount.
  m_exchangeCurrency->LoadFromStorage(a_settingDefault ? 0 : a_balance);
  if (a_settingDefault) m_exchangeCurrency->SetToDefault();
}

void CurrencyInstance::Add(int32_t a_amount, int32_t a_templateID, const std::string& a_reason,
                           const std::string& a_transType, LedgerReason a_ledgerReason, Ref<LedgerItemType> a_itemType,
                           const std::string& a_transRefNum) {
  AdjustBalance(std::abs(a_amount), a_templateID, a_reason, 0, a_transType, a_ledgerReason, std::move(a_itemType),
                a_transRefNum);
}

void CurrencyInstance::Remove(int32_t a_amount, int32_t a_templateID, const std::string& a_reason,
                              int32_t a_nBuyQuantity, const std::string& a_transType, LedgerReason a_ledgerReason,
                              Ref<LedgerItemType> a_itemType, const std::string& a_transRefNum) {
  // The sign of a_amount does not matter: 5 and -5 both remove 5.
  AdjustBalance(-std::abs(a_amount), a_templateID, a_reason, a_nBuyQuantity, a_transType, a_ledgerReason,
                std::move(a_itemType), a_transRefNum);
}

void CurrencyInstance::AdjustBalance(int32_t a_delta, int32_t a_templateID, const std::string& a_reason,
                                     int32_t a_quantity, const std::string& a_transType, LedgerReason a_ledgerReason,
                                     Ref<LedgerItemType> a_itemType, const std::string& a_transRefNum) {
  // Tested first, so a blocked or zero change is dropped without an exception, whatever its
  // reason.
  if (!QorvCurrencyManager::CanAdjustBalance() || a_delta == 0) return;
  if (a_ledgerReason == LedgerReason::Default) throw std::invalid_argument("Default is for internal use only.");
  if (!m_exchangeCurrency) return;
  PurchaseInfo info(a_ledgerReason);
  info.gameDetails = a_reason;
  info.quantity = a_quantity;
  // Without a template the hash of the currency id is used, since the ledger leaves out an item id
  // of 0.
  info.templateId = a_templateID == 0 ? m_templateID : static_cast<uint32_t>(a_templateID);
  info.transactionType = a_transType;
  info.itemType = a_itemType ? a_itemType : Ref<LedgerItemType>(LedgerItemType::None());
  info.transactionReferenceNumber = a_transRefNum;
  if (a_delta < 0) {
    // Subtract takes the absolute value itself, so the negative delta is not negated twice.
    m_exchangeCurrency->Subtract(a_delta, &info);
  } else {
    m_exchangeCurrency->Add(a_delta, &info);
  }
}

std::string CurrencyInstance::ToString() const {
  const int32_t balance = Balance();
  const char* sign = balance == 0 ? "" : balance < 0 ? "(-)" : "(+)";
  // Widened to 64 bits because the absolute value of the smallest int32_t does not fit into 32. A
  // balance of -1234 gives "1,234(-)" after the name, and 0 gets no sign.
  return m_name + "=" + FormatNumber(std::abs(int64_t{balance}), "#,##0") + sign;
}

}  // namespace qorv
