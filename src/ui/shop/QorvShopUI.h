// The shop: sections side by side that scroll under a row of tabs. Runs one purchase at a time and covers the items
// meanwhile, offers to jump to the currency that the player lacks, and hides itself while a safe is opened.
//
// Opened by TownHUDUI::OpenShop. There is at most one instance.
#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "ui/base/ClickBlock.h"
#include "ui/base/QorvBaseUI.h"
#include "ui/shop/QorvShopCategory.h"

namespace qorv {

class FadeGroup;
class LayoutGroup;
class LocalizationText;
class LogSubSystem;
class LootBundle;
class QorvCatalogStoreItem;
class QorvDustStoreCrystalSlotItem;
class QorvDustStoreMeteorSlotItem;
class QorvPlatformMessageBox;
class QorvTokenStoreItem;
class ScrollView;
class ShopSectionUI;
class ShopTabUI;
class TagData;
class TieredSpenderEventTimer;
class Visual;

class QorvShopUI final : public QorvBaseUI {
  QORV_TYPE(QorvShopUI, QorvBaseUI)
 public:
  using CategoryType = QorvShopCategory::CategoryType;
  struct SectionData {
    QORV_STRUCT(SectionData)
    std::vector<CategoryType> m_sectionTypes;
  };
  static LogSubSystem& SubSys;
  static Event<> OnStoreOpen;
  static Event<> OnStoreClose;

  QorvShopUI();
  ~QorvShopUI() override;
  static QorvShopUI* Instance();  // null if the shop is not open

  // a_accessPoint: where the shop was opened from, for analytics.
  void Init(CategoryType a_startingCategory, const std::string& a_accessPoint);
  void JumpToCategory(CategoryType a_category);
  void RefreshCategories();
  // Reloads all categories after the player was reloaded, because the items may already be sold.
  void ReloadCategories();
  void UpdateItemAffordability();
  void UpdateTokenQuantities();
  qorv::TagData* TagData() const;
  const std::vector<Ref<ShopSectionUI>>& Sections() const { return m_shopSectionUIs; }

  // Returns true if a purchase of a_item can start now. Then blocks further purchases until this one is finished,
  // except for tokens.
  bool SetupBuy(const QorvCatalogStoreItem* a_item);
  bool SetupBuy(const QorvDustStoreCrystalSlotItem* a_item) { return TryStartPurchase(a_item != nullptr); }
  bool SetupBuy(const QorvDustStoreMeteorSlotItem* a_item) { return TryStartPurchase(a_item != nullptr); }
  bool SetupBuy(const QorvTokenStoreItem* a_item) const { return a_item && m_canPurchaseItem; }
  void SetWaitingOnStoreActive(bool a_waits);                 // covers the items during a purchase
  void BlockClicks() { m_clickBlock = ClickBlock::Begin(); }  // blocks all taps until SetWaitingOnStoreActive(false)

  // Ask the player whether to jump to the category that sells the missing currency.
  void PromptForGoldJump();
  void PromptForDustJump();
  void PromptForTPJump();

  // Called when the display of purchased items begins, and when the display of a safe's contents ends.
  void OnRewardsDisplayed(bool a_isSafe, LootBundle& a_bundle);
  void ClosedCrateRewardsCallback();

  void ClosePopups();
  void HideDidi(bool a_hide);
  void ShowBundlePurchasedUI(const std::string& a_title);
  void TabClicked(ShopTabUI* a_tab);

  void CleanUpAndCloseUI();
  void ForceCloseUI();  // cancels running purchases
  void BackButtonClicked() override { Close(); }

  // Called by name from the .tree file.
  void Close();  // waits until no purchase is running
  void OnScroll(Vector2 a_position);

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  void FinishClose() override;

 private:
  // --- Loading ---
  void InitStore();
  void InitFullStore();
  void AddSections(bool a_hasOffers);
  Routine WaitForCatalogCR();
  Routine SendStoreOpenETLEventCR();

  // --- Tabs ---
  Routine SelectTabCR();
  void UpdateTabPositions();
  void OnTabSelected(ShopTabUI* a_tab, bool a_jumpToCategory);
  float ScrolledBy() const;
  void ScrollTo(float a_x);
  Routine ScrollCR(float a_target);
  Routine JumpToCategoryCR(CategoryType a_category);
  void OnDisplayChanged();

  // --- Purchases ---
  bool TryStartPurchase(bool a_hasItem);
  void PurchaseRequestFinished();
  Routine CloseWhenIdleCR();
  QorvPlatformMessageBox* PromptForJump(const Ref<LocalizationText>& a_message, CategoryType a_category);
  void OnItemPurchaseComplete();
  void OnMeteorViewClosed(bool a_shown);
  void OnOpenSafeShown(bool a_shown);
  void Hide(bool a_hides);
  void OnDMOfferOpened(bool a_opened, bool a_purchased);

  // Set by the .tree file.
  Ref<FadeGroup> m_canvasGroup;
  Ref<Visual> m_TitleText;
  Ref<LocalizationText> m_shopTitleLT;
  Ref<LayoutGroup> m_shopSectionParent;
  Ref<ScrollView> m_scrollRect;
  Ref<SceneObject> m_popupShadeGO;
  Ref<SceneObject> m_waitingOnStoreGO;
  Ref<Visual> m_didiRenderTexture;
  Ref<SceneObject> m_bgParent;
  Ref<SceneObject> m_shopTitleParent;
  Ref<SceneObject> m_baseContainer;
  Ref<qorv::TagData> m_tagData;
  Ref<SceneObject> m_activeTabParent;
  Ref<SceneObject> m_inactiveTabParent;
  Ref<SceneObject> m_activeTabSpacer;
  Ref<SceneObject> m_inactiveTabSpacer;
  Ref<TieredSpenderEventTimer> m_tieredSpenderEventTimer;
  float m_timeToScroll = 0.3f;
  std::vector<Ref<ShopTabUI>> m_tabs;
  std::vector<SectionData> m_sectionData;
  float m_tabOverflowPosition = 12;
  int32_t m_shopSectionUITID = 0;
  int32_t m_BundlePurchaseNoSafeTID = 0;
  Ref<LocalizationText> m_goldPurchaseJumpPrompt;
  Ref<LocalizationText> m_dustPurchaseJumpPrompt;
  Ref<LocalizationText> m_tpPurchaseJumpPrompt;

  std::vector<Ref<ShopSectionUI>> m_shopSectionUIs;
  std::vector<Ref<ShopTabUI>> m_validShopTabs;
  std::vector<float> m_tabPositions;  // scroll positions at which the tabs change
  float m_shopSectionWidth = 0;
  Ref<ShopTabUI> m_currentTabSelected;
  CategoryType m_currentCategory = CategoryType::None;  // the last requested category
  bool m_canPurchaseItem = false;
  ClickBlock m_clickBlock;
  bool m_isWaitingToClose = false;
  Ref<QorvPlatformMessageBox> m_jumpQuestion;  // null if the question is not open
  std::string m_storeAccessPoint;
  std::vector<CategoryType> m_tempCategoryList;
  RoutineHandle m_waitForCatalogRoutine;
  RoutineHandle m_categoryLockCR;
  RoutineHandle m_scrollCR;
};

}  // namespace qorv
