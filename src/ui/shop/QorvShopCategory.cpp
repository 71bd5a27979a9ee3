#include "ui/shop/QorvShopCategory.h"

#include <algorithm>

#include "engine/content/TemplateObject.h"
#include "engine/screen/LayoutGroup.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "store/shop/shelves/QorvStoreItem.h"
#include "ui/base/UIUtils.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

using Availability = Item::Availability;

QORV_DESCRIBE_ENUM(QorvShopCategory::CategoryType) {
  QORV_MEMBERS(ShopShelf, None, Token, Safes, DustMeteor, DustCrystal, Featured, Dust, Gold, ToiletPaper);
}
QORV_DESCRIBE(QorvShopCategory) {
  QORV_FIELDS(m_layoutParent, m_loadingObject, m_startSpacer, m_endSpacer, m_shopItemUITID, m_shopResourceItemUITID,
              m_shopItemBundleUITID);
}

LogSubSystem& QorvShopCategory::SubSys = LogSubSystem::Create("QorvShopCategory", LogLevel::All);

QorvShopCategory::QorvShopCategory() {
  m_storeItems.reserve(20);
}
QorvShopCategory::~QorvShopCategory() = default;

bool QorvShopCategory::NameEqualsType(std::string_view a_name, CategoryType a_type) {
  std::string name(a_name);
  std::erase(name, ' ');
  return name == Value(a_type).ToText();
}

QorvStoreCategory* QorvShopCategory::StoreCategory() const {
  return m_category.Get();
}

// --- Loading ---

void QorvShopCategory::Initialize(CategoryType a_type) {
  m_type = a_type;
  UIUtils::SetActive(m_loadingObject, true);
}

void QorvShopCategory::LoadCategory(QorvStoreCategory* a_category) {
  m_loaded = true;
  m_category = Ref<QorvStoreCategory>(a_category);
  UIUtils::SetActive(m_loadingObject, m_category && m_category->MeetsRequirements());
  RefreshStoreItems();
}

void QorvShopCategory::RefreshStoreItems() {
  if (!m_category) return;
  m_category->GetStoreItems(m_storeItems);
  HandleRecieveItemList();
}

bool QorvShopCategory::ShowCategory() const {
  return m_category->AlwaysDisplay() || std::ranges::any_of(m_storeItems, [](const Ref<QorvStoreItem>& a_item) {
           return a_item->Availability() == Availability::Available;
         });
}

int32_t QorvShopCategory::EntryTemplateFor(const QorvStoreItem& a_item) const {
  switch (a_item.GetViewCategory()) {
    case QorvStoreItem::ShopViewCategory::Resource:
      return m_shopResourceItemUITID;
    case QorvStoreItem::ShopViewCategory::Bundle:
      return m_shopItemBundleUITID;
    default:
      return m_shopItemUITID;
  }
}

static int32_t TemplateIdOf(const ShopItemEntry& a_entry) {
  const auto* id = a_entry.Owner().Get<TemplateID>();
  return id ? id->TID() : 0;
}

void QorvShopCategory::HandleRecieveItemList() {
  if (!ShowCategory()) return;
  UIUtils::SetActive(m_loadingObject, false);
  while (m_itemEntries.size() > m_storeItems.size()) RemoveEntry(m_itemEntries.back().Get());
  const std::vector<Ref<QorvStoreItem>> items = m_storeItems;
  for (size_t i = 0; i < items.size(); ++i) {
    const int32_t tid = EntryTemplateFor(*items[i]);
    // Replaces entries of the wrong template. The following ones are replaced, too, to keep the order.
    while (i < m_itemEntries.size() && TemplateIdOf(*m_itemEntries[i]) != tid) RemoveEntry(m_itemEntries.back().Get());
    if (i < m_itemEntries.size()) {
      ShopItemEntry& entry = *m_itemEntries[i];
      if (entry.StoreItem() && entry.StoreItem()->LooksLike(*items[i])) {
        entry.CheckIfCanAfford();
      } else {
        entry.Initialize(items[i].Get(), this);
      }
      entry.Owner().SetActive(true);
      continue;
    }
    auto* entry = tid == 0 ? nullptr : GameObjectPool::GetFromPool<ShopItemEntry>(tid);
    if (!entry) continue;
    entry->Owner().SetParent(m_layoutParent ? &m_layoutParent->Owner() : &Owner(), Keep::Local);
    entry->Owner().SetActive(true);
    m_itemEntries.emplace_back(entry);
    entry->Initialize(items[i].Get(), this);
  }
  PlaceSpacers();
}

void QorvShopCategory::OnFrame() {
  if (m_category && m_category->RequiresRefresh()) RefreshStoreItems();
}

// --- Updating ---

void QorvShopCategory::Refresh() {
  for (size_t i = m_itemEntries.size(); i-- > 0;) m_itemEntries[i]->Refresh();
  PlaceSpacers();
}
void QorvShopCategory::PlaceSpacers() {
  const bool isSingle = m_itemEntries.size() == 1;
  UIUtils::SetActive(m_startSpacer, isSingle);
  UIUtils::SetActive(m_endSpacer, isSingle);
  if (m_endSpacer) m_endSpacer->MoveLast();
}

void QorvShopCategory::RefreshCategoryDisplay() {
  if (m_itemEntries.empty()) {
    RefreshStoreItems();
    return;
  }
  bool isAllSoldOut = true;
  for (const Ref<ShopItemEntry>& entry : m_itemEntries) {
    QorvStoreItem* item = entry->StoreItem();
    if (item) {
      item->RefreshItem();
      entry->SetSoldOut(item->Availability() == Availability::NotAvailable);
      isAllSoldOut = isAllSoldOut && entry->SoldOut();
    }
    entry->Owner().SetActive(item != nullptr);
  }
  Owner().SetActive(!isAllSoldOut || (m_category && m_category->AlwaysDisplay()));
}

void QorvShopCategory::UpdateItemAffordability() {
  for (const Ref<ShopItemEntry>& entry : m_itemEntries) entry->CheckIfCanAfford();
}
void QorvShopCategory::UpdateTokenQuantities() {
  for (const Ref<ShopItemEntry>& entry : m_itemEntries) entry->UpdateTokenQuantity();
}

// --- Cleanup ---

void QorvShopCategory::RemoveEntry(ShopItemEntry* a_entry) {
  const Ref<ShopItemEntry> entry(a_entry);
  std::erase(m_itemEntries, entry);
  if (!entry) return;
  entry->Clear();
  GameObjectPool::ReleaseToPool(entry.Get());
}

void QorvShopCategory::Clear() {
  while (!m_itemEntries.empty()) RemoveEntry(m_itemEntries.back().Get());
  m_storeItems.clear();
  m_category = nullptr;
  m_loaded = false;
}

void QorvShopCategory::OnDestroyed() {
  Clear();
}

}  // namespace qorv
