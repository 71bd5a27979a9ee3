// A catalog item in the shop. Items that cost gold or TP are bought in the same way as items that cost real money.
#pragma once

#include <functional>

#include "foundation/events/Event.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/shelves/QorvStoreItem.h"

namespace qorv {

class DMOfferGroup;
class PlayerData;
class SafeTemplate;

class QorvCatalogStoreItem : public QorvStoreItem {
  QORV_TYPE(QorvCatalogStoreItem, QorvStoreItem)
 public:
  // a_isFake: the item is shown, but cannot be bought.
  QorvCatalogStoreItem(Ref<Item> a_item, bool a_isFake);
  ~QorvCatalogStoreItem() override;

  static Event<> OnDecrementResource;  // raised after a price in game currency was paid

  Item* CatalogItem() const { return m_item.Get(); }
  std::string Sku() const override { return m_item ? m_item->sku : ""; }
  std::string Title() const override { return m_item ? m_item->title : ""; }
  std::string Description() const override { return m_item ? m_item->description : ""; }
  Decimal Cost() const override { return m_item ? m_item->cost : Decimal(); }
  Decimal SaleCost() const override { return m_item ? m_item->sale : Decimal(); }
  bool IsOnSale() const override { return Cost() != SaleCost(); }
  int32_t Count() const override { return static_cast<int32_t>(GetBundleProducts().size()); }
  TenderType Currency() const override { return m_item ? m_item->currency : TenderType::Unknown; }
  std::string CurrencyName() const override { return m_item ? m_item->currencyType : ""; }
  std::string Banner() const override { return m_item ? m_item->banner : ""; }
  std::string CostStr() const override { return m_item ? m_item->costStr() : ""; }
  bool IsFake() const override { return m_isFake; }
  Item::Availability Availability() const override;
  ShopViewCategory GetViewCategory() const override;
  void RefreshItem() override { RefreshCatalogItem(); }
  bool LooksLike(const QorvStoreItem& a_other) const override;

  // a_callback is called exactly once, even if the purchase fails.
  void Buy(const Purchasing::Callback& a_callback);
  void RefreshCatalogItem();
  const std::optional<DateTime>& Expiration() const { return m_expiration; }
  SafeTemplate* GetSafeTemplate() const;  // the first safe among the products; may be null
  const std::vector<Product>& GetBundleProducts() const;
  std::string GetFirstProductSku() const;

 private:
  void ReportPurchaseSuccess(const Purchasing::Response& a_response);
  void ReportPrice(const Ref<PlayerData>& a_payer) const;
  static void NoteBought(const Item& a_item);  // offers can only be bought once
  void ReportMissingGoods(const Ref<PlayerData>& a_payer, Item& a_item, bool a_isAnswered) const;
  void GiveMoneyBack(const Ref<PlayerData>& a_payer, Item& a_item) const;

  Ref<Item> m_item;  // the last version from the catalog
  bool m_isGone = false;
  bool m_isFake;
};

// Represents all offers of a group.
class QorvCatalogBundleItem final : public QorvCatalogStoreItem {
  QORV_TYPE(QorvCatalogBundleItem, QorvCatalogStoreItem)
 public:
  explicit QorvCatalogBundleItem(Ref<qorv::DMOfferGroup> a_group);
  ~QorvCatalogBundleItem() override;

  qorv::DMOfferGroup* DMOfferGroup() const;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::Bundle; }
  bool LooksLike(const QorvStoreItem& a_other) const override { return this == &a_other; }
  void ShowDMOffer(std::function<void()> a_onClosed, bool a_openedFromShop);

 private:
  Ref<qorv::DMOfferGroup> m_dmOfferGroup;
};

}  // namespace qorv
