// Items, products and categories that the order service sells. An item consists of one or more products.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Object.h"
#include "foundation/text/Decimal.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "store/catalog/StorePicture.h"

namespace qorv {

class IReceipt;

struct Product {
  QORV_STRUCT(Product)
  int32_t quantity = 0;
  std::string itemId;  // name of the Creator that creates the product
  Decimal price;       // share of the item's price, relative to the other products
};

class Item final : public StorePicture {
  QORV_TYPE(Item, StorePicture)
 public:
  // Pending: a purchase of the item is not finished.
  enum class Availability : int32_t { Available, NotAvailable, Pending };

  Item();
  Item(const Item&);
  ~Item() override;

  std::string title;
  std::string description;
  int32_t position = 0;
  std::string banner;
  std::string sku;
  Decimal cost;
  Decimal sale;  // the price that is charged
  TenderType currency = TenderType::Unknown;
  std::string currencyType;  // for example "QV-QS-BASIC-1", or "USD" for real money
  std::vector<Product> products;
  std::vector<std::string> tags;
  PurchaseType type = PurchaseType::Unknown;
  std::string expireTime;   // milliseconds since 1970; empty: never expires
  bool offer = false;       // can only be bought once
  std::string publicRelId;  // only set for offers
  int32_t purchasable = 1;  // number of purchases that are still possible; negative: no limit

  // Returns NotAvailable if no more purchases are possible.
  Availability availability() const;
  void SetAvailability(Availability a_availability) { m_availability = a_availability; }
  bool missingFromVendor = false;  // the device's store does not sell the item
  Ref<IReceipt> pendingReceipt;

  // Set prices as they are written by the device's store, for example "$4.99", "4,99 €" or "1 299,00".
  void SetCost(const std::string& a_cost);
  void SetSale(const std::string& a_sale);
  const std::string& costStr() const { return m_costStr; }
  const std::string& saleStr() const { return m_saleStr; }
  static Decimal LocalizedCostToDecimal(const std::string& a_text);  // returns 0 if a_text is not a price

  std::string ToString() const override;

 private:
  std::string CacheName() const override { return "item_" + sku; }

  Availability m_availability = Availability::NotAvailable;
  std::string m_costStr;
  std::string m_saleStr;
};

class ItemCategory final : public StorePicture {
  QORV_TYPE(ItemCategory, StorePicture)
 public:
  std::string name;
  std::string displayName;
  const std::string& title() const { return displayName; }
  bool containsBanner = false;  // true if any item has a banner and can be bought
  int32_t position = 0;
  std::vector<std::string> skus;
  std::vector<std::string> tags;

 private:
  std::string CacheName() const override { return "category_" + name; }
};
QORV_ENUM(Item::Availability)

}  // namespace qorv
