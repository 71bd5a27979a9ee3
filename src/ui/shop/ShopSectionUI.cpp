#include "ui/shop/ShopSectionUI.h"

#include <algorithm>

#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Visual.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "platform/pools/GameObjectPool.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(ShopSectionUI) {
  QORV_FIELDS(m_timeRemainingObject, m_timeText, m_normalLineObject, m_headObject, m_titleObject, m_headText,
              m_shadowObject, m_categoryParent, m_categoryUITID, m_categoryBundleUITID);
}

LogSubSystem& ShopSectionUI::SubSys = LogSubSystem::Create("ShopSectionUI", LogLevel::All);

ShopSectionUI::ShopSectionUI() = default;
ShopSectionUI::~ShopSectionUI() = default;

LayoutGroup* ShopSectionUI::CategoryParent() const {
  return m_categoryParent.Get();
}
bool ShopSectionUI::Contains(CategoryType a_type) const {
  return std::ranges::find(m_categoryTypes, a_type) != m_categoryTypes.end();
}
bool ShopSectionUI::ContainsCategory(const QorvStoreCategory& a_category) const {
  return std::ranges::any_of(m_categories, [&](const Ref<QorvShopCategory>& a_shelf) {
    return QorvShopCategory::NameEqualsType(a_category.name(), a_shelf->ShopCategoryType());
  });
}
void ShopSectionUI::AddLoadedCategories(std::vector<CategoryType>& a_types) const {
  for (const Ref<QorvShopCategory>& shelf : m_categories) {
    if (shelf->Loaded()) a_types.push_back(shelf->ShopCategoryType());
  }
}

void ShopSectionUI::ShowTimeLine(bool a_show) {
  UIUtils::SetActive(m_timeRemainingObject, a_show);
  UIUtils::SetActive(m_normalLineObject, !a_show && !Contains(CategoryType::Featured));
}

// --- Categories ---

void ShopSectionUI::Init(const std::vector<CategoryType>& a_categoryTypes) {
  m_categoryTypes.insert(m_categoryTypes.end(), a_categoryTypes.begin(), a_categoryTypes.end());
  m_showTime = Contains(CategoryType::Token);
  for (const CategoryType type : a_categoryTypes) {
    const int32_t tid = type == CategoryType::Featured ? m_categoryBundleUITID : m_categoryUITID;
    auto* shelf = GameObjectPool::GetFromPool<QorvShopCategory>(tid);
    if (!shelf) continue;
    shelf->Owner().SetParent(m_categoryParent ? &m_categoryParent->Owner() : &Owner(), Keep::Local);
    shelf->Owner().SetActive(true);
    shelf->Initialize(type);
    m_categories.emplace_back(shelf);
  }
  UIUtils::SetActive(m_timeText, false);
  UIUtils::SetActive(m_titleObject, false);
  UIUtils::SetActive(m_headObject, !Contains(CategoryType::Featured));  // offers are higher than other items
  ShowTimeLine(false);
  UIUtils::SetActive(m_shadowObject, !Contains(CategoryType::Featured));
}

void ShopSectionUI::LoadCategory(QorvStoreCategory& a_category) {
  for (const Ref<QorvShopCategory>& shelf : m_categories) {
    if (shelf->Loaded() || !QorvShopCategory::NameEqualsType(a_category.name(), shelf->ShopCategoryType())) continue;
    shelf->LoadCategory(&a_category);
    if (m_titleObject && !m_titleObject->Active()) {
      UIUtils::SetMadlibArgs(m_headText, LocSettings::GENERIC_MESSAGE_MADLIB, Value(a_category.displayName()), true);
      m_titleObject->SetActive(true);
    }
    const bool isFeatured = shelf->ShopCategoryType() == CategoryType::Featured;
    if (isFeatured || !a_category.IsTimed()) {
      ShowTimeLine(false);
      continue;
    }
    if (!m_timedCategory) {
      m_timedCategory = shelf;
      m_refreshTimeCR = Start(RefreshTimeCR(shelf));
    }
    ShowTimeLine(true);
  }
}

// --- Countdown ---

float ShopSectionUI::SecondsToNextTime(TimeSpan a_remaining) {
  if (a_remaining.TotalHours() >= 1) return static_cast<float>(a_remaining.Seconds() + 1);
  return a_remaining.TotalMinutes() >= 1 ? 1 : 0;
}

// Hides the time once it is over, because the new items are still being loaded.
Routine ShopSectionUI::RefreshTimeCR(Ref<QorvShopCategory> a_category) {
  while (true) {
    co_await While([&] { return !a_category->StoreCategory(); });
    const TimeSpan remaining = a_category->StoreCategory()->TimeRemaining();
    UIUtils::SetMadlibArgs(m_timeText, "TIME", Value(LocSettings::Current().GetTimeString(remaining)), true);
    UIUtils::SetActive(m_timeText, remaining > TimeSpan());
    co_await RealSeconds(SecondsToNextTime(remaining));
  }
}

// Restarts the countdown, which stops while an offer screen hides the shop.
void ShopSectionUI::OnEnabled() {
  if (m_timedCategory && !m_refreshTimeCR.Running()) m_refreshTimeCR = Start(RefreshTimeCR(m_timedCategory));
}

// --- Updating all categories ---

void ShopSectionUI::Refresh() {
  ShowTimeLine(m_showTime);
  for (const Ref<QorvShopCategory>& shelf : m_categories) shelf->Refresh();
}
void ShopSectionUI::UpdateItemAffordability() {
  for (const Ref<QorvShopCategory>& shelf : m_categories) shelf->UpdateItemAffordability();
}
void ShopSectionUI::UpdateTokenQuantities() {
  for (const Ref<QorvShopCategory>& shelf : m_categories) shelf->UpdateTokenQuantities();
}

void ShopSectionUI::Clear() {
  m_refreshTimeCR.Stop();
  m_timedCategory = nullptr;
  for (size_t i = m_categories.size(); i-- > 0;) {
    m_categories[i]->Clear();
    GameObjectPool::ReleaseToPool(m_categories[i].Get());
  }
  m_categories.clear();
  m_categoryTypes.clear();
  m_showTime = false;
}

}  // namespace qorv
