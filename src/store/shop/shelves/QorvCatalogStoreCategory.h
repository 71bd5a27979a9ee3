// Categories of the catalog in the shop.
#pragma once

#include "store/catalog/Item.h"
#include "store/shop/shelves/QorvStoreCategory.h"

namespace qorv {

class QorvCatalogStoreCategory : public QorvStoreCategory {
  QORV_TYPE(QorvCatalogStoreCategory, QorvStoreCategory)
 public:
  explicit QorvCatalogStoreCategory(Ref<ItemCategory> a_itemCategory) : m_itemCategory(std::move(a_itemCategory)) {}
  // Creates an object of the class for this category.
  static Ref<QorvStoreCategory> Make(const Ref<ItemCategory>& a_itemCategory);

  // Adds a single entry for all offers of the same group.
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  std::string name() const override { return m_itemCategory->name; }
  std::string displayName() const override { return m_itemCategory->displayName; }
  bool IsTimed() const override { return false; }
  TimeSpan TimeRemaining() const override { return {}; }
  bool RequiresRefresh() override { return false; }
  bool IsRefreshing() const override { return false; }
  bool AlwaysDisplay() const override { return false; }

 protected:
  const Ref<ItemCategory> m_itemCategory;
};

// Only shows the safes for the player's rank.
class QorvSafeStoreCategory final : public QorvCatalogStoreCategory {
  QORV_TYPE(QorvSafeStoreCategory, QorvCatalogStoreCategory)
 public:
  using QorvCatalogStoreCategory::QorvCatalogStoreCategory;
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  bool RequiresRefresh() override;

 private:
  int32_t m_lastPvpBandID = 1;
};

// Dust is only useful for players with access to crystals. Until then, the items are shown as locked.
class QorvCatalogDustStoreCategory final : public QorvCatalogStoreCategory {
  QORV_TYPE(QorvCatalogDustStoreCategory, QorvCatalogStoreCategory)
 public:
  using QorvCatalogStoreCategory::QorvCatalogStoreCategory;
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  bool AlwaysDisplay() const override { return true; }
  bool MeetsRequirements() const override;
};

// Shown while the catalog is loading.
class QorvLoadingStoreCategory final : public QorvStoreCategory {
  QORV_TYPE(QorvLoadingStoreCategory, QorvStoreCategory)
 public:
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override;
  std::string name() const override { return "None"; }
  std::string displayName() const override;
  bool IsTimed() const override { return false; }
  TimeSpan TimeRemaining() const override { return {}; }
  bool RequiresRefresh() override { return false; }
  bool IsRefreshing() const override { return false; }
  bool AlwaysDisplay() const override { return true; }
};

}  // namespace qorv
