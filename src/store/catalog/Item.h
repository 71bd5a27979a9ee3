// What the order service has to sell: items with their products, in categories.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Object.h"
#include "foundation/text/Decimal.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

struct Product {
  QORV_STRUCT(Product)
  int32_t quantity = 0;
  std::string itemId;  // who makes the goods
  Decimal price;
};

class Item final : public Object {
  QORV_TYPE(Item, Object)
 public:
  // Pending: a purchase of it is under way.
  enum class Availability : int32_t { Available, NotAvailable, Pending };

  std::string title;
  std::string description;
  std::string imagePath;
  int32_t position = 0;
  std::string banner;
  std::string sku;
  Decimal cost;
  Decimal sale;  // what is charged
  TenderType currency = TenderType::Unknown;
  std::string currencyType;
  std::vector<Product> products;
  std::vector<std::string> tags;
  PurchaseType type = PurchaseType::Unknown;
  std::string expireTime;   // milliseconds since 1970; empty: never
  bool offer = false;       // bought once
  std::string publicRelId;  // of an offer
  int32_t purchasable = 1;  // so often still
  Availability availability = Availability::NotAvailable;
};

class ItemCategory final : public Object {
  QORV_TYPE(ItemCategory, Object)
 public:
  std::string name;
  std::string displayName;
  std::string imagePath;
  int32_t position = 0;
  std::vector<std::string> skus;
  std::vector<std::string> tags;
};
QORV_ENUM(Item::Availability)

}  // namespace qorv
