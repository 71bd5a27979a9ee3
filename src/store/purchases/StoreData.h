// An item as the device's store knows it, and how the services write kinds of purchases and of money.
#pragma once

#include <string>
#include <vector>

#include "foundation/json/JsonMarks.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

struct StoreData {
  QORV_STRUCT(StoreData)
  std::string sku;
  std::string price;  // for the player's eyes: "$0.99"
  std::string currencyCode;
  PurchaseType type = PurchaseType::Consumable;

  static std::vector<StoreData> ReadList(const std::string& a_json);
  static std::string WriteList(const std::vector<StoreData>& a_list);
};

// "consumable", "resource", "entitlement", "subscription"; anything else is Unknown.
class WebToPurchaseType final : public JsonConverter {
  QORV_TYPE(WebToPurchaseType, JsonConverter)
 public:
  bool Converts(const TypeInfo& a_type) const override;
  Json Write(const Value& a_value) const override;
  Value Read(const Json& a_json, const TypeInfo& a_type) const override;
};

// "basic", "premium", "real", "resource"; anything else is Unknown. For reading only.
class WebToTenderType final : public JsonConverter {
  QORV_TYPE(WebToTenderType, JsonConverter)
 public:
  bool Converts(const TypeInfo& a_type) const override;
  Json Write(const Value& a_value) const override;
  Value Read(const Json& a_json, const TypeInfo& a_type) const override;
};

}  // namespace qorv
