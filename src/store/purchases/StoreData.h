// An item as described by the device's store, and converters for the JSON names of purchase types and currency types.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/JsonMarks.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

struct StoreData {
  QORV_STRUCT(StoreData)
  std::string sku;
  std::string price;  // formatted for display, for example "$0.99"
  std::string currencyCode;
  PurchaseType type = PurchaseType::Consumable;

  static std::vector<StoreData> ReadList(const std::string& a_json);
  static std::string WriteList(const std::vector<StoreData>& a_list);
};

// Converts "consumable", "resource", "entitlement" and "subscription". All other texts become Unknown.
class WebToPurchaseType final : public JsonConverter {
  QORV_TYPE(WebToPurchaseType, JsonConverter)
 public:
  bool Converts(const TypeInfo& a_type) const override;
  Json Write(const Value& a_value) const override;
  Value Read(const Json& a_json, const TypeInfo& a_type) const override;
};

// Converts "basic", "premium", "real" and "resource". All other texts become Unknown. Only supports reading.
class WebToTenderType final : public JsonConverter {
  QORV_TYPE(WebToTenderType, JsonConverter)
 public:
  bool Converts(const TypeInfo& a_type) const override;
  Json Write(const Value& a_value) const override;
  Value Read(const Json& a_json, const TypeInfo& a_type) const override;
};

}  // namespace qorv
