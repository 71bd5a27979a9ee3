#include "store/purchases/StoreData.h"

#include <array>

#include "foundation/json/JsonRecords.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/currency/Currency.h"
#include "store/purchases/IReceipt.h"

namespace qorv {

QORV_DESCRIBE(IReceipt) {}
QORV_DESCRIBE_STRUCT(StoreData) {
  QORV_FIELDS(sku, price, currencyCode, type);
}
QORV_DESCRIBE(WebToPurchaseType) {}
QORV_DESCRIBE(WebToTenderType) {}

// In the order of the enum values.
static constexpr std::array<const char*, 4> c_purchaseTypes = {"consumable", "resource", "entitlement", "subscription"};
static constexpr std::array<const char*, 4> c_tenderTypes = {"basic", "premium", "real", "resource"};

template <class T>
static T Find(const std::array<const char*, 4>& a_names, const Json& a_json) {
  const std::string text = a_json.IsText() ? ToLower(*a_json.AsText()) : "";
  for (size_t i = 0; i < a_names.size(); ++i) {
    if (text == a_names[i]) return static_cast<T>(i);
  }
  return T::Unknown;
}

std::vector<StoreData> StoreData::ReadList(const std::string& a_json) {
  return FromJson<std::vector<StoreData>>(a_json, {.converters = {New<WebToPurchaseType>()}});
}
std::string StoreData::WriteList(const std::vector<StoreData>& a_list) {
  return ToJson(a_list, {.converters = {New<WebToPurchaseType>()}}).ToText();
}

bool WebToPurchaseType::Converts(const TypeInfo& a_type) const {
  return &a_type == &TypeOf<PurchaseType>();
}
Json WebToPurchaseType::Write(const Value& a_value) const {
  const auto type = static_cast<size_t>(a_value.To<PurchaseType>());
  return type < c_purchaseTypes.size() ? c_purchaseTypes[type] : "unknown";
}
Value WebToPurchaseType::Read(const Json& a_json, const TypeInfo& /*a_type*/) const {
  return Find<PurchaseType>(c_purchaseTypes, a_json);
}

bool WebToTenderType::Converts(const TypeInfo& a_type) const {
  return &a_type == &TypeOf<TenderType>();
}
Json WebToTenderType::Write(const Value& /*a_value*/) const {
  return {};
}
Value WebToTenderType::Read(const Json& a_json, const TypeInfo& /*a_type*/) const {
  return Find<TenderType>(c_tenderTypes, a_json);
}

}  // namespace qorv
