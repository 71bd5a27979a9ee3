// The reason for a change of a balance: the item, the transaction and the kind of reason. The caller that pays or
// grants something fills it in, and the ledger stores it with the amount.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "foundation/Ref.h"

namespace qorv {

enum class PurchaseType : int32_t { Consumable, Resource, Durable, Subscription, Unknown };

// Ledger::Reason is an alias.
enum class LedgerReason : int32_t {
  Purchase,
  Reward,
  Gift,
  Refund,
  CSR,
  AdOffer,
  Consume,
  Convert,
  Default,  // the default balance of a new player
  Reset,
  Other,
  Unknown,
};

// The kinds of items in transactions, defined by the text resource "ItemTypes". Ledger::ItemType is an alias.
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

  static LedgerItemType* None();                                // has an empty name
  static LedgerItemType* GetItemType(std::string_view a_type);  // None() if the name is unknown
  // Throws if the resource contains an unknown PurchaseType.
  static void LoadTypes();

 private:
  std::string m_name;
  PurchaseType m_type = PurchaseType::Unknown;
};

class PurchaseInfo : public Object {
  QORV_TYPE(PurchaseInfo, Object)
 public:
  explicit PurchaseInfo(LedgerReason a_reason = LedgerReason::Purchase) : reason(a_reason) {}
  // Creates an info with the transactionType that matches the reason.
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
