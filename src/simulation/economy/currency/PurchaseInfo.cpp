/*
 * Registers the accounting types with the type system and keeps the table of item types by name.
 * LoadTypes fills the table from a text resource; until then, GetItemType returns None() for every
 * name.
 */
#include "simulation/economy/currency/PurchaseInfo.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "serialization/ETLAttributes.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PurchaseType) {
  type.Namespace("Accounting");
  QORV_MEMBERS(PurchaseType, Consumable, Resource, Durable, Subscription, Unknown);
}
// The ledger stores reasons as text and parses them when it loads rows, so renaming a member makes
// rows stored earlier unreadable.
QORV_DESCRIBE_ENUM(LedgerReason) {
  type.Name("Reason");
  type.Namespace("Accounting");
  QORV_MEMBERS(LedgerReason, Purchase, Reward, Gift, Refund, CSR, AdOffer, Consume, Convert, Default, Reset, Other,
               Unknown);
}
QORV_DESCRIBE(LedgerItemType) {
  type.Name("ItemType");
  type.Namespace("Accounting");
  type.With(New<ETLObjectAttribute>("purchase_type"));
  type.Add("Name", &Self::m_name).With(New<ETLDataAttribute>("item_type"));
  type.Add("Type", &Self::m_type).With(New<ETLDataAttribute>("purchase_type"));
}
QORV_DESCRIBE(PurchaseInfo) {
  type.Namespace("Accounting");
}

static std::map<std::string, Ref<LedgerItemType>, std::less<>>& ItemTypes() {
  // Not freed on purpose: the table stays usable while other static objects are destroyed.
  static auto& types = *new std::map<std::string, Ref<LedgerItemType>, std::less<>>;
  return types;
}

LedgerItemType* LedgerItemType::None() {
  static const auto& none = *new Ref<LedgerItemType>(New<LedgerItemType>("", PurchaseType::Consumable));
  return none.Get();
}

LedgerItemType* LedgerItemType::GetItemType(std::string_view a_type) {
  const auto found = ItemTypes().find(a_type);
  return found == ItemTypes().end() ? None() : found->second.Get();
}

void LedgerItemType::LoadTypes() {
  const Ref<TextResource> resource = Content::Load<TextResource>("ItemTypes");
  if (!resource) return;
  // Releases the old types. A plain pointer from GetItemType is only valid afterwards if a Ref
  // still holds its type.
  ItemTypes().clear();
  for (std::string_view rest = resource->Text(); !rest.empty();) {
    // The last line may lack a line break; then find returns npos, and the line extends to the end
    // of the text.
    const size_t end = std::min(rest.find('\n'), rest.size());
    std::string_view line = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (line.empty()) continue;
    const size_t split = line.find(DELIM);
    const std::string name(line.substr(0, split));
    // "Sword:Durable" gives the name "Sword" and the type Durable. A line without a delimiter is a
    // name of type Unknown.
    auto type = PurchaseType::Unknown;
    if (split != line.npos && !Enum<PurchaseType>::TryParse(line.substr(split + 1), type)) {
      // The table has been cleared by now and holds only the lines before this one.
      throw std::invalid_argument("Unknown kind of purchase: " + std::string(line));
    }
    // If a name occurs twice, emplace keeps the first type.
    ItemTypes().emplace(name, New<LedgerItemType>(name, type));
  }
}

Ref<PurchaseInfo> PurchaseInfo::Booked(LedgerReason a_reason) {
  auto info = New<PurchaseInfo>(a_reason);
  info->transactionType = a_reason == LedgerReason::Purchase ? "Pur" : Value(a_reason).ToText();
  return info;
}

std::string PurchaseInfo::ToString() const {
  // Empty texts are written as "null", so that the number of fields stays the same.
  const auto orNull = [](const std::string& a_text) { return a_text.empty() ? std::string("null") : a_text; };
  return fmt::format("{} {} {} {} {} {} {}", templateId, itemType ? itemType->Type().FullName() : "null", quantity,
                     orNull(transactionType), orNull(transactionReferenceNumber), Value(reason).ToText(),
                     orNull(gameDetails));
}

}  // namespace qorv
