// Why a balance changes: for which item, in which transaction, and for what reason. The ledger writes it beside the
// amount. Whoever pays or grants fills one in.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "foundation/Ref.h"

namespace qorv {

enum class PurchaseType : int32_t { Consumable, Resource, Durable, Subscription, Unknown };

// Ledger::Reason and Ledger::ItemType are these.
enum class LedgerReason : int32_t {
  Purchase,
  Reward,
  Gift,
  Refund,
  CSR,
  AdOffer,
  Consume,
  Convert,
  Default,  // the first balance of a new player
  Reset,
  Other,
  Unknown,
};

// The kinds of items that balances change for. The text resource "ItemTypes" names them.
class LedgerItemType final : public Object {
  QORV_TYPE(LedgerItemType, Object)
 public:
  static constexpr char DELIM = ':';

  LedgerItemType() = default;
  LedgerItemType(std::string a_name, PurchaseType a_type) : m_name(std::move(a_name)), m_type(a_type) {}

  const std::string& Name() const { return m_name; }
  PurchaseType Kind() const { return m_type; }
  std::string ToString() const override { return m_name; }
  bool operator==(const LedgerItemType& a_other) const { return m_name == a_other.m_name && m_type == a_other.m_type; }

  static LedgerItemType* None();                                // without a name
  static LedgerItemType* GetItemType(std::string_view a_type);  // None for an unknown one
  // Throws for a kind of purchase that there is not.
  static void LoadTypes();

 private:
  std::string m_name;
  PurchaseType m_type = PurchaseType::Unknown;
};

class PurchaseInfo : public Object {
  QORV_TYPE(PurchaseInfo, Object)
 public:
  explicit PurchaseInfo(LedgerReason a_reason = LedgerReason::Purchase) : reason(a_reason) {}
  // With the transactionType that belongs to the reason: what the game itself books.
  static Ref<PurchaseInfo> Booked(LedgerReason a_reason);
  std::string ToString() const override;

  uint32_t templateId = 0;
  Ref<LedgerItemType> itemType;
  int32_t quantity = 0;
  std::string transactionType;  // "Reward", "Consume", "Pur", ...
  std::string transactionReferenceNumber;
  LedgerReason reason;
  std::string gameDetails;
};

QORV_ENUM(PurchaseType)
QORV_ENUM(LedgerReason)

}  // namespace qorv
