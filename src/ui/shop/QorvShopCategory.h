// Shows one category of the store, with a ShopItemEntry for each item. Checks each frame whether the items must be
// reloaded. The entries come from GameObjectPool.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "localisation/TemplateParser.h"
#include "ui/shop/ShopShelf.h"

namespace qorv {

class LayoutGroup;
class LogSubSystem;
class QorvStoreCategory;
class QorvStoreItem;
class ShopItemEntry;

class QorvShopCategory final : public Component {
  QORV_TYPE(QorvShopCategory, Component)
 public:
  using CategoryType = ShopShelf;
  static LogSubSystem& SubSys;

  QorvShopCategory();
  ~QorvShopCategory() override;

  // Returns true if a_name without spaces is the name of a_type.
  static bool NameEqualsType(std::string_view a_name, CategoryType a_type);

  void Initialize(CategoryType a_type);
  void LoadCategory(QorvStoreCategory* a_category);
  void RefreshStoreItems();
  void Refresh();
  void RefreshCategoryDisplay();
  void UpdateItemAffordability();
  void UpdateTokenQuantities();
  void RemoveEntry(ShopItemEntry* a_entry);
  void Clear();

  QorvStoreCategory* StoreCategory() const;  // null until it is loaded
  CategoryType ShopCategoryType() const { return m_type; }
  bool Loaded() const { return m_loaded; }
  const std::vector<Ref<ShopItemEntry>>& Entries() const { return m_itemEntries; }

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool ShowCategory() const;
  void HandleRecieveItemList();
  void PlaceSpacers();  // shows them only beside a single entry
  int32_t EntryTemplateFor(const QorvStoreItem& a_item) const;

  // Set by the .tree file.
  Ref<LayoutGroup> m_layoutParent;
  Ref<SceneObject> m_loadingObject;
  Ref<SceneObject> m_startSpacer;
  Ref<SceneObject> m_endSpacer;
  int32_t m_shopItemUITID = 0;
  int32_t m_shopResourceItemUITID = 0;
  int32_t m_shopItemBundleUITID = 0;

  bool m_loaded = false;
  CategoryType m_type = CategoryType::None;
  Ref<QorvStoreCategory> m_category;
  std::vector<Ref<ShopItemEntry>> m_itemEntries;  // in display order
  std::vector<Ref<QorvStoreItem>> m_storeItems;
};

}  // namespace qorv
