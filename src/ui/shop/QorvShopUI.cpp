#include "ui/shop/QorvShopUI.h"

#include <algorithm>
#include <cmath>

#include "analytics/events/QorvAnalytics.h"
#include "analytics/marketing/QSMarketingManager.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Input.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/Catalog.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/events/TieredSpenderEventTimer.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/BundlePurchaseNoSafeUI.h"
#include "ui/shop/ShopItemEntry.h"
#include "ui/shop/ShopSectionUI.h"
#include "ui/shop/ShopTabUI.h"
#include "ui/shop/TagData.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(QorvShopUI::SectionData) {
  type.In<QorvShopUI>();
  QORV_FIELDS(m_sectionTypes);
}
QORV_DESCRIBE(QorvShopUI) {
  QORV_FIELDS(m_canvasGroup, m_TitleText, m_shopTitleLT, m_shopSectionParent, m_scrollRect, m_popupShadeGO,
              m_waitingOnStoreGO, m_didiRenderTexture, m_bgParent, m_shopTitleParent, m_baseContainer, m_tagData,
              m_activeTabParent, m_inactiveTabParent, m_activeTabSpacer, m_inactiveTabSpacer, m_tieredSpenderEventTimer,
              m_timeToScroll, m_tabs, m_sectionData, m_tabOverflowPosition, m_shopSectionUITID,
              m_BundlePurchaseNoSafeTID, m_goldPurchaseJumpPrompt, m_dustPurchaseJumpPrompt, m_tpPurchaseJumpPrompt);
  QORV_METHODS(Close, OnScroll);
}

LogSubSystem& QorvShopUI::SubSys = LogSubSystem::Create("QorvShopUI", LogLevel::All);
Event<> QorvShopUI::OnStoreOpen;
Event<> QorvShopUI::OnStoreClose;

static QorvShopUI* s_instance = nullptr;

QorvShopUI::QorvShopUI() = default;
QorvShopUI::~QorvShopUI() = default;
QorvShopUI* QorvShopUI::Instance() {
  return s_instance;
}
qorv::TagData* QorvShopUI::TagData() const {
  return m_tagData.Get();
}

static void ShowShopkeeper(bool a_shows) {
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->ShowDidi(a_shows, 0, a_shows, false);
}
static bool HasOffers() {
  return DMOfferManager::HasInstance() && DMOfferManager::Instance()->HasOffers();
}

// --- Opening ---

void QorvShopUI::OnCreated() {
  s_instance = this;
  QorvStoreManager::Get().SetActiveShopUI(this, [self = Ref(this)] {
    if (self) self->PurchaseRequestFinished();
  });
  DMOfferUI::OnOpened.Add(this, &QorvShopUI::OnDMOfferOpened);
  ShopItemEntry::OnPurchaseComplete.Add(this, &QorvShopUI::OnItemPurchaseComplete);
  QorvCatalogStoreItem::OnDecrementResource.Add(this, &QorvShopUI::UpdateItemAffordability);
  SafeOpenUI::OnFadeInOutPeak.Add(this, &QorvShopUI::OnOpenSafeShown);
  Display::OnChanged.AddWhileRunning(this, &QorvShopUI::OnDisplayChanged);
}

void QorvShopUI::Init(CategoryType a_startingCategory, const std::string& a_accessPoint) {
  m_storeAccessPoint = a_accessPoint;
  if (m_currentCategory == CategoryType::None) {
    m_currentCategory = a_startingCategory;
  } else {
    DMOfferUI::CloseAllForShop() ? ReloadCategories() : ClosePopups();  // a bought offer must disappear
    JumpToCategory(a_startingCategory);
  }
}

void QorvShopUI::OnStarted() {
  if (m_didiRenderTexture) m_didiRenderTexture->SetColor({1, 1, 1, 0});
  UIUtils::SetText(m_TitleText, m_shopTitleLT);
  InitStore();
}

void QorvShopUI::InitStore() {
  if (QSMarketingManager* marketing = QSMarketingManager::Instance()) marketing->CatalogUpdate(false, nullptr);
  QorvStoreManager::Get().CheckForPendingPurchases();
  // A purchase may already be running. PurchaseRequestFinished allows the next one when the queue is empty.
  m_canPurchaseItem = !QorvStoreManager::Get().IsQueueActive();
  SetWaitingOnStoreActive(!m_canPurchaseItem);
  OnStoreOpen.Raise();
  if (DMOfferManager::HasInstance()) DMOfferManager::Instance()->SetHasUnviewedDMOffers(false);
  if (PvPData* standing = PvPData::Current(); standing && !standing->ViewedStoreSinceReset) {
    standing->ViewedStoreSinceReset = true;
    ServerActionManager::SendAction(New<MarkStoreAsViewedAction>());
  }
  ShowShopkeeper(true);
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->CoverPlates(true);

  const bool hasOffers = HasOffers();
  AddSections(hasOffers);
  UIUtils::SetActive(m_activeTabSpacer, hasOffers);
  for (const Ref<ShopTabUI>& tab : m_tabs) {
    if (!tab) continue;
    const bool isUsed = tab->CategoryType() != CategoryType::Featured || hasOffers;
    tab->Owner().SetActive(isUsed);
    tab->SetActive(false);
    if (isUsed) m_validShopTabs.push_back(tab);
  }

  Start(SendStoreOpenETLEventCR());
  JumpToCategory(m_currentCategory);
  if (m_didiRenderTexture) Start(DMOfferUI::LoadDidiCR(m_didiRenderTexture));
  InitFullStore();
  m_waitForCatalogRoutine = Start(WaitForCatalogCR());
}

void QorvShopUI::AddSections(bool a_hasOffers) {
  for (const SectionData& data : m_sectionData) {
    const bool isFeatured = std::ranges::find(data.m_sectionTypes, CategoryType::Featured) != data.m_sectionTypes.end();
    if (isFeatured && !a_hasOffers) continue;
    auto* section = GameObjectPool::GetFromPool<ShopSectionUI>(m_shopSectionUITID);
    if (!section) continue;
    section->Owner().SetActive(true);
    m_shopSectionUIs.emplace_back(section);
    section->Init(data.m_sectionTypes);
    if (m_shopSectionParent) section->Owner().SetParent(&m_shopSectionParent->Owner(), Keep::Local);
  }
}

Routine QorvShopUI::WaitForCatalogCR() {
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  InitFullStore();
}

// Loads the categories that the store knows by now and that are not loaded yet.
void QorvShopUI::InitFullStore() {
  m_tempCategoryList.clear();
  for (const Ref<ShopSectionUI>& section : m_shopSectionUIs) section->AddLoadedCategories(m_tempCategoryList);
  for (const Ref<QorvStoreCategory>& category : QorvStoreManager::Get().GetAllCategories()) {
    const bool isLoaded = std::ranges::any_of(m_tempCategoryList, [&](CategoryType a_type) {
      return QorvShopCategory::NameEqualsType(category->name(), a_type);
    });
    if (isLoaded) continue;
    for (const Ref<ShopSectionUI>& section : m_shopSectionUIs) {
      if (section->ContainsCategory(*category)) section->LoadCategory(*category);
    }
  }
  Start(SelectTabCR());
}

void QorvShopUI::ReloadCategories() {
  ClosePopups();
  for (const Ref<ShopSectionUI>& section : m_shopSectionUIs) {
    for (const Ref<QorvShopCategory>& shelf : section->Categories()) shelf->Clear();
  }
  InitFullStore();
  m_waitForCatalogRoutine.Stop();
  m_waitForCatalogRoutine = Start(WaitForCatalogCR());  // a new catalog may just be loading
}
void QorvShopUI::RefreshCategories() {
  for (const Ref<ShopSectionUI>& section : m_shopSectionUIs) section->Refresh();
}
void QorvShopUI::UpdateItemAffordability() {
  for (const Ref<ShopSectionUI>& section : m_shopSectionUIs) section->UpdateItemAffordability();
}
void QorvShopUI::UpdateTokenQuantities() {
  for (const Ref<ShopSectionUI>& section : m_shopSectionUIs) section->UpdateTokenQuantities();
}

// --- Analytics ---

// Returns the SKUs of available offers from groups in which the player has bought something.
static std::string OfferSkus() {
  DMOfferManager& offers = DMOfferManager::Get();
  std::string skus;
  for (const Ref<Item>& item : Catalog::Get().GetAllItems("")) {
    if (item->publicRelId.empty() || item->availability() != Item::Availability::Available ||
        !offers.IsPurchasedItem(*item)) {
      continue;
    }
    const double left =
        DMOfferManager::CalculateTimeRemaining(item->expireTime) - DMOfferManager::CSRDMTimeAdjustment().TotalSeconds();
    if (item->expireTime.empty() || left > 0) skus += item->sku + "|";
  }
  return skus;
}

Routine QorvShopUI::SendStoreOpenETLEventCR() {
  const auto isOver = [] {
    const PvPData* standing = PvPData::Current();
    return standing && standing->DailyRecordResetTime && standing->DailyRecordResetTime->IsExpired();
  };
  while (isOver()) co_await Seconds(1);
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  const PvPData* standing = PvPData::Current();
  if (!standing) co_return;
  std::string tokens[3];
  const auto& slots = standing->m_tokenPurchaseInfo;
  for (size_t i = 0; i < std::min<size_t>(3, slots.size()); ++i) tokens[i] = slots[i]->TokenResourceID;
  const PlayerInstance* player = Current::Player();
  QorvAnalytics::StoreOpenedState(tokens[0], tokens[1], tokens[2], player ? player->TownLevel() : 0,
                                  standing->CurrentBandID(), DMOfferManager::HasInstance() ? OfferSkus() : "",
                                  m_storeAccessPoint);
}

// --- Tabs and scrolling ---

// Waits one frame, because the layout has to calculate the widths of the sections first.
Routine QorvShopUI::SelectTabCR() {
  co_await NextFrame();
  if (m_shopSectionUIs.size() > 1) OnScroll({});
}

void QorvShopUI::UpdateTabPositions() {
  if (m_shopSectionUIs.size() < 2) return;
  const auto widthOf = [this](size_t a_index) {
    const ScreenRect* place = m_shopSectionUIs[a_index]->Owner().Rect();
    return place ? place->Width() : 0;
  };
  const auto* row = As<LineLayout>(m_shopSectionParent.Get());
  const float spacing = row ? row->Spacing() : 0;
  const float first = widthOf(0);
  m_shopSectionWidth = spacing + widthOf(1);
  m_tabPositions = {0};
  for (size_t i = 1; i < m_validShopTabs.size(); ++i) {
    m_tabPositions.push_back(first + spacing + (static_cast<float>(i - 1) - 0.5f) * m_shopSectionWidth);
  }
}

float QorvShopUI::ScrolledBy() const {
  return m_scrollRect && m_scrollRect->Content() ? std::abs(m_scrollRect->Content()->At().x) : 0;
}
void QorvShopUI::ScrollTo(float a_x) {
  if (m_scrollRect && m_scrollRect->Content()) m_scrollRect->Content()->SetAtX(-a_x);
}

// Also called when the content becomes wider or narrower, such as after the end of an offer.
void QorvShopUI::OnScroll(Vector2 /*a_position*/) {
  UpdateTabPositions();
  const float x = ScrolledBy();
  size_t i = 0;
  while (i + 1 < m_tabPositions.size() && x >= m_tabPositions[i + 1]) ++i;
  if (i < m_validShopTabs.size()) OnTabSelected(m_validShopTabs[i].Get(), false);
}

// Moves the selected tab to a separate row. A spacer keeps its place among the other tabs.
void QorvShopUI::OnTabSelected(ShopTabUI* a_tab, bool a_jumpToCategory) {
  if (!a_tab || m_currentTabSelected == a_tab) return;
  const auto moveTo = [](ShopTabUI& a_moved, const Ref<SceneObject>& a_row) {
    if (!a_row || a_moved.Owner().Parent() == a_row.Get()) return;
    const int order = a_moved.Owner().Order();
    a_moved.Owner().SetParent(a_row.Get(), Keep::Local);
    a_moved.Owner().SetOrder(order);
  };
  if (m_currentTabSelected) {
    moveTo(*m_currentTabSelected, m_inactiveTabParent);
    if (m_inactiveTabSpacer) m_inactiveTabSpacer->MoveLast();
    m_currentTabSelected->SetActive(false);
  }
  m_currentTabSelected = Ref<ShopTabUI>(a_tab);
  a_tab->SetActive(true);
  UIUtils::SetActive(m_inactiveTabSpacer, true);
  const int order = a_tab->Owner().Order();
  moveTo(*a_tab, m_activeTabParent);
  if (m_inactiveTabSpacer) m_inactiveTabSpacer->SetOrder(order);
  if (a_jumpToCategory) JumpToCategory(a_tab->CategoryType());
}

void QorvShopUI::TabClicked(ShopTabUI* a_tab) {
  if (!a_tab || m_currentTabSelected == a_tab) return;
  const int count = static_cast<int>(std::min(m_validShopTabs.size(), m_tabPositions.size()));
  const auto pageAt = [this](int a_index) {
    return m_tabPositions[a_index] + (a_index == 0 ? 0 : 0.5f * m_shopSectionWidth);
  };
  int i = static_cast<int>(std::ranges::find(m_validShopTabs, a_tab) - m_validShopTabs.begin());
  float target = 0;
  if (i < count) {
    target = pageAt(i) + m_tabOverflowPosition;
    i += m_tabPositions[i] < ScrolledBy() ? 1 : -1;
  } else {
    --i;
  }
  // Jumps to the section next to the target first, so that the animation only scrolls the rest.
  if (count > 0) {
    i = std::clamp(i, 0, count - 1);
    if (m_validShopTabs[i] != m_currentTabSelected) ScrollTo(pageAt(i));
  }
  if (m_scrollRect) m_scrollRect->SetVelocity({});
  m_categoryLockCR.Stop();
  m_scrollCR.Stop();
  m_scrollCR = Start(ScrollCR(target));
}

Routine QorvShopUI::ScrollCR(float a_target) {
  const float start = ScrolledBy();
  const double begin = Clock::Game();
  while (Clock::Game() - begin < m_timeToScroll) {
    ScrollTo(SmoothStep(start, a_target, static_cast<float>(Clock::Game() - begin) / m_timeToScroll));
    co_await NextFrame();
  }
  ScrollTo(a_target);
}

void QorvShopUI::JumpToCategory(CategoryType a_category) {
  m_categoryLockCR.Stop();
  m_categoryLockCR = Start(JumpToCategoryCR(a_category));
}

// Aligns the selected page with the new display. A running jump does this anyway.
void QorvShopUI::OnDisplayChanged() {
  if (m_currentTabSelected && !m_categoryLockCR.Running()) JumpToCategory(m_currentTabSelected->CategoryType());
}

Routine QorvShopUI::JumpToCategoryCR(CategoryType a_category) {
  m_currentCategory = a_category;
  if (a_category == CategoryType::None || !m_scrollRect) co_return;
  const auto found = std::ranges::find_if(
      m_shopSectionUIs, [&](const Ref<ShopSectionUI>& a_section) { return a_section->Contains(a_category); });
  if (found == m_shopSectionUIs.end()) co_return;
  const Ref<ShopSectionUI> section = *found;
  co_await While([] { return !Catalog::Get().IsCatalogLoaded(); });
  co_await EndOfFrame();
  while (Input::Down() || !Input::Fingers().empty()) co_await NextFrame();
  m_scrollCR.Stop();
  const Ref<ScreenRect> page(section->Owner().Rect());
  ScrollRectUtils::ScrollRectToRightCenterItem(m_scrollRect, page, 20, 0);
  // If the offers are wider than the screen, shows the first ones.
  if (section == m_shopSectionUIs.front() && page->Corners()[0].x < Owner().Rect()->Corners()[0].x) ScrollTo(0);
}

// --- Purchases ---

bool QorvShopUI::TryStartPurchase(bool a_hasItem) {
  if (!a_hasItem || !m_canPurchaseItem) return false;
  m_canPurchaseItem = false;
  SetWaitingOnStoreActive(true);
  return true;
}
bool QorvShopUI::SetupBuy(const QorvCatalogStoreItem* a_item) {
  if (!TryStartPurchase(a_item != nullptr)) return false;
  if (a_item->IsBundle) ClosePopups();
  return true;
}
void QorvShopUI::SetWaitingOnStoreActive(bool a_waits) {
  UIUtils::SetActive(m_waitingOnStoreGO, a_waits);
  if (!a_waits) m_clickBlock = {};
}
void QorvShopUI::PurchaseRequestFinished() {
  SetWaitingOnStoreActive(false);
  m_canPurchaseItem = true;
}

void QorvShopUI::OnItemPurchaseComplete() {
  if (m_tieredSpenderEventTimer && m_tieredSpenderEventTimer->IsTimerActive()) {
    m_tieredSpenderEventTimer->CheckRewardPop(0.5f);
  }
  UpdateItemAffordability();
}

QorvPlatformMessageBox* QorvShopUI::PromptForJump(const Ref<LocalizationText>& a_message, CategoryType a_category) {
  const auto no = [self = Ref(this)] {
    if (self) self->m_jumpQuestion = nullptr;
  };
  const auto yes = [self = Ref(this), no, a_category] {
    no();
    if (!self) return;
    self->JumpToCategory(a_category);
    self->ClosePopups();
  };
  m_jumpQuestion = QorvPlatformMessageBox::QorvYesNo(nullptr, a_message, yes, no);
  if (m_jumpQuestion) m_jumpQuestion->SetCloseAnswer(no);
  return m_jumpQuestion.Get();
}
void QorvShopUI::PromptForGoldJump() {
  if (auto* question = PromptForJump(m_goldPurchaseJumpPrompt, CategoryType::Gold)) question->ShowGoldFX();
}
void QorvShopUI::PromptForDustJump() {
  PromptForJump(m_dustPurchaseJumpPrompt, CategoryType::Dust);
}
void QorvShopUI::PromptForTPJump() {
  PromptForJump(m_tpPurchaseJumpPrompt, CategoryType::ToiletPaper);
}

void QorvShopUI::ClosePopups() {
  if (const Ref<QorvPlatformMessageBox> question = std::exchange(m_jumpQuestion, nullptr)) question->ForceCloseUI();
  UIUtils::SetActive(m_popupShadeGO, false);
  if (!UIManager::HasInstance()) return;
  const QorvUISettings& screens = GameSettings::Screens();
  for (const int32_t tid : {screens.UnitDetailsShopUITID(), screens.CrystalInspectionTID(),
                            screens.CurrencyDetailsPopupUITID(), screens.SafeDetailsShopPopupTID()}) {
    UIManager::Instance()->CloseUI(tid);
  }
}

// --- Purchased items ---

// Hides the shop while a safe is opened above it. The object remains active, so its routines continue.
void QorvShopUI::Hide(bool a_hides) {
  if (!m_canvasGroup) return;
  m_canvasGroup->SetOpacity(a_hides ? 0 : 1);
  m_canvasGroup->SetInteractive(!a_hides);
  m_canvasGroup->SetBlocksHits(!a_hides);
}

void QorvShopUI::OnRewardsDisplayed(bool a_isSafe, LootBundle& a_bundle) {
  SetWaitingOnStoreActive(false);
  if (!a_isSafe) return;
  const SafeTemplate* safe = SafeManager::Find(a_bundle.PurchasedCrateID);
  if (safe && safe->IsMeteorSafe()) {
    Hide(true);
    OpenMeteorUI::OnShow.Add(this, &QorvShopUI::OnMeteorViewClosed);
  }
  ShowShopkeeper(false);
}

void QorvShopUI::ClosedCrateRewardsCallback() {
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->UpdateSAFEIndicators(false, false);
  SafeOpenUI::CloseSafeOpen();
  ShowShopkeeper(true);
}

void QorvShopUI::OnMeteorViewClosed(bool /*a_shown*/) {
  Hide(false);
  OpenMeteorUI::OnShow.Remove(this, &QorvShopUI::OnMeteorViewClosed);
}
void QorvShopUI::OnOpenSafeShown(bool a_shown) {
  Hide(a_shown);
  if (a_shown) return;
  UpdateTokenQuantities();
}

void QorvShopUI::OnDMOfferOpened(bool a_opened, bool a_purchased) {
  if (DMOfferUI::NumInstancesOpen() > 1) return;
  UIUtils::SetActive(m_shopSectionParent, !a_opened);
  UIUtils::SetActive(m_shopTitleParent, !a_opened);
  UIUtils::SetActive(m_bgParent, !a_opened);
  UIUtils::SetActive(m_baseContainer, !a_opened);
  // Closing the offer screen has made the town visible, so hide it again if the shop covers it completely.
  const auto* cover = Get<FullScreenUI>();
  if (!a_opened && !a_purchased && cover && cover->HidingComplete()) FullScreenUI::SetBackgroundVisible(false, true);
}

void QorvShopUI::HideDidi(bool a_hide) {
  UIUtils::SetEnabled(m_didiRenderTexture, !a_hide);
}
void QorvShopUI::ShowBundlePurchasedUI(const std::string& a_title) {
  MainUICanvas* canvas = MainUICanvas::Instance();
  auto* popup = canvas ? canvas->LoadAndInstantiateTID<BundlePurchaseNoSafeUI>(m_BundlePurchaseNoSafeTID) : nullptr;
  if (popup) popup->SetBundleName(a_title);
}

// --- Closing ---

void QorvShopUI::Close() {
  if (m_isWaitingToClose) return;
  if (!QorvStoreManager::Get().IsQueueActive()) {
    BaseClose(true);
    return;
  }
  m_isWaitingToClose = true;
  m_canPurchaseItem = false;
  SetWaitingOnStoreActive(true);
  Start(CloseWhenIdleCR());
}
Routine QorvShopUI::CloseWhenIdleCR() {
  co_await While([] { return QorvStoreManager::Get().IsQueueActive(); });
  SetWaitingOnStoreActive(false);
  BaseClose(true);
}
void QorvShopUI::CleanUpAndCloseUI() {
  BaseClose(true);
}

void QorvShopUI::ForceCloseUI() {
  StopAll();
  if (QorvStoreManager::Get().IsQueueActive()) {
    QorvStoreManager::Get().ProcessQueue().ForceClearAllProcesses();
  }
  BaseClose(true);
}

void QorvShopUI::FinishClose() {
  m_canPurchaseItem = true;
  SetWaitingOnStoreActive(false);
  ShowShopkeeper(false);
  OnStoreClose.Raise();
  DestroySelf();
}

void QorvShopUI::OnDestroyed() {
  m_clickBlock = {};
  m_waitForCatalogRoutine.Stop();
  for (const Ref<ShopSectionUI>& section : std::exchange(m_shopSectionUIs, {})) {
    if (!section) continue;
    section->Clear();
    GameObjectPool::ReleaseToPool(section.Get());
  }
  if (s_instance == this) {
    s_instance = nullptr;
    if (QorvStoreManager::HasInstance()) QorvStoreManager::Instance()->SetActiveShopUI(nullptr, nullptr);
    if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->CoverPlates(DMOfferUI::InstanceOpen());
  }
  if (TownHUDUI* town = Screens::TownHUD()) town->DisplayAchievementNotifications(0);
}

}  // namespace qorv
