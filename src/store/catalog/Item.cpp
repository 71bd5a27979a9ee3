#include "store/catalog/Item.h"

#include <algorithm>

#include "foundation/patterns/Pattern.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "store/purchases/IReceipt.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Product) {
  type.Namespace("Store");
  QORV_FIELDS(quantity, itemId, price);
}
QORV_DESCRIBE_ENUM(Item::Availability) {
  type.In<Item>();
  QORV_MEMBERS(Item::Availability, Available, NotAvailable, Pending);
}
QORV_DESCRIBE(Item) {
  type.Namespace("Store");
  QORV_FIELDS(title, description);
  type.Add("imagePath", &Self::imagePath).JsonName("image");
  QORV_FIELDS(position, banner, sku, cost, sale, currency, currencyType, products, tags, type, expireTime, offer,
              publicRelId, purchasable);
}
QORV_DESCRIBE(ItemCategory) {
  type.Namespace("Store");
  QORV_FIELDS(name, displayName);
  type.Property("title", &Self::title, nullptr);
  QORV_FIELDS(imagePath, position, skus, tags);
}

Item::Item() = default;
Item::Item(const Item&) = default;
Item::~Item() = default;

Item::Availability Item::availability() const {
  const bool hasRunOut = m_availability == Availability::Available && purchasable == 0;
  return hasRunOut ? Availability::NotAvailable : m_availability;
}

void Item::SetCost(const std::string& a_cost) {
  cost = LocalizedCostToDecimal(a_cost);
  m_costStr = a_cost;
}
void Item::SetSale(const std::string& a_sale) {
  sale = LocalizedCostToDecimal(a_sale);
  m_saleStr = a_sale;
}

// Comma, period, space, apostrophe, middle dot, thin space, no-break space, dot above, narrow no-break space and
// typographic apostrophe.
#define SEPARATORS ",. '\\x{00B7}\\x{2009}\\x{00A0}\\x{02D9}\\x{202F}\\x{2019}"

Decimal Item::LocalizedCostToDecimal(const std::string& a_text) {
  // The currency can contain spaces and periods, as in "CA $4.99".
  static const Pattern c_price("[" SEPARATORS "]?[0-9][0-9" SEPARATORS "]*");
  static const Pattern c_separator("[" SEPARATORS "]");
  const auto found = c_price.Find(a_text);
  if (!found) return {};
  std::vector<std::string_view> parts = c_separator.Split(found->Text());
  while (!parts.empty() && parts.back().empty()) parts.pop_back();
  while (!parts.empty() && parts.front().empty()) parts.erase(parts.begin());
  std::string digits;
  for (const std::string_view part : parts) digits += part;
  // If the last part has two digits, they are cents.
  const size_t cents = digits.size() - std::min<size_t>(digits.size(), 2);
  if (parts.size() > 1 && parts.back().size() == 2) digits = digits.substr(0, cents) + "." + digits.substr(cents);
  Decimal price;
  return Decimal::TryParse(digits, price) ? price : Decimal();
}

std::string Item::ToString() const {
  return Fill("[SKU: {0}][Cost: {1}][Sale: {2}][Currency: {3}][Availability: {4}]", sku, cost.ToText(), sale.ToText(),
              Value(currency).ToText(), Value(availability()).ToText());
}

}  // namespace qorv
