// A section of the shop with one or more categories, a headline and, if its items change daily, a countdown. QorvShopUI
// takes it from a pool, calls Init with the types of its categories, and loads each category as soon as the store knows
// it.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/time/TimeSpan.h"
#include "ui/shop/QorvShopCategory.h"

namespace qorv {

class LayoutGroup;
class LogSubSystem;
class Visual;

class ShopSectionUI final : public Component {
  QORV_TYPE(ShopSectionUI, Component)
 public:
  using CategoryType = QorvShopCategory::CategoryType;
  static LogSubSystem& SubSys;

  ShopSectionUI();
  ~ShopSectionUI() override;

  void Init(const std::vector<CategoryType>& a_categoryTypes);
  void LoadCategory(QorvStoreCategory& a_category);
  bool ContainsCategory(const QorvStoreCategory& a_category) const;
  bool Contains(CategoryType a_type) const;
  void AddLoadedCategories(std::vector<CategoryType>& a_types) const;
  void Refresh();
  void UpdateItemAffordability();
  void UpdateTokenQuantities();
  void Clear();

  const std::vector<CategoryType>& CategoryTypes() const { return m_categoryTypes; }
  const std::vector<Ref<QorvShopCategory>>& Categories() const { return m_categories; }
  LayoutGroup* CategoryParent() const;

  // Returns the seconds until the displayed time must be updated. 0: in the next frame.
  static float SecondsToNextTime(TimeSpan a_remaining);

  void OnEnabled() override;

 private:
  void ShowTimeLine(bool a_show);
  Routine RefreshTimeCR(Ref<QorvShopCategory> a_category);

  // Set by the .tree file.
  Ref<SceneObject> m_timeRemainingObject;
  Ref<Visual> m_timeText;
  Ref<SceneObject> m_normalLineObject;
  Ref<SceneObject> m_headObject;
  Ref<SceneObject> m_titleObject;  // contains m_headText
  Ref<Visual> m_headText;          // name of the category
  Ref<SceneObject> m_shadowObject;
  Ref<LayoutGroup> m_categoryParent;
  int32_t m_categoryUITID = 0;
  int32_t m_categoryBundleUITID = 0;

  std::vector<CategoryType> m_categoryTypes;
  std::vector<Ref<QorvShopCategory>> m_categories;  // in the order of m_categoryTypes
  bool m_showTime = false;
  Ref<QorvShopCategory> m_timedCategory;
  RoutineHandle m_refreshTimeCR;
};

}  // namespace qorv
