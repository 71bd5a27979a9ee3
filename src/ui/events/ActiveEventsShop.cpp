// Part of ActiveEventsUI: the shop, in which the currencies of events are spent.
#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "foundation/logging/Log.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventMarketComponentInstance.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/base/UIUtils.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/events/ActiveEventEntry.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/events/EventMarketSectionView.h"
#include "ui/events/LiveEvents.h"
#include "ui/hud/ResourceBarPanel.h"

namespace qorv {

// --- Creating the items of all markets ---

void ActiveEventsUI::SetupSectionViews() {
  while (m_shopSectionViews.size() < m_showingSection.size()) {
    auto* section = AssetCacher::Get().InstantiateComponent<EventMarketSectionView>(m_marketSectionTID,
                                                                                    m_marketSectionsParent.Get());
    if (!section) return;  // the asset loader has logged the reason
    section->Init(this);
    m_shopSectionViews.push_back(section);
  }
  for (const Ref<EventMarketItemEntry>& item : m_shopItemViews) {
    if (item) Destroy(&item->Owner());
  }
  m_shopItemViews.clear();
  for (const Ref<EventMarketSectionView>& section : m_shopSectionViews) section->ShowItemTemplate(true);
}
void ActiveEventsUI::CleanupSectionViews() {
  for (const Ref<EventMarketSectionView>& section : m_shopSectionViews) section->ShowItemTemplate(false);
}

// Returns the section's index from the last character of the category ("Tier1" to "Tier4").
static size_t SectionOf(const QorvEventMarketItemTemplate& a_item) {
  return a_item.Category.empty() ? SIZE_MAX : static_cast<size_t>(a_item.Category.back() - '1');
}

void ActiveEventsUI::InitShop() {
  SetupSectionViews();
  const PlayerData* player = PlayerData::Current();
  const QorvEventData* record = LiveEvents::Record();
  if (!record || record->m_activeMarketContainer.m_componentInstances.empty()) return CleanupSectionViews();
  const auto& markets = record->m_activeMarketContainer.m_componentInstances;
  ShowFirstBalance();
  for (const Ref<QorvEventMarketComponentInstance>& market : markets) {
    if (!market->Template()) continue;
    const int32_t currency = GetCurrencyImage(GetFactionFromMarketComponent(market.Get()), true);
    for (const Ref<QorvEventMarketItemTemplate>& item : market->Template()->Items) {
      const size_t tier = SectionOf(*item);
      if (tier >= m_shopSectionViews.size()) {
        log::Final(EventMarketItemEntry::SubSys.Error() + "The event market has no section for category " +
                   item->Category + ".");
        continue;
      }
      const EventMarketSectionView& section = *m_shopSectionViews[tier];
      auto* tile = AssetCacher::Get().InstantiateComponent<EventMarketItemEntry>(section.MarketItemTID(),
                                                                                 section.MarketItemParent());
      if (!tile) break;
      tile->Init(this);
      tile->SetMarketComponentInstance(market);
      tile->SetItemData(item);
      tile->tierIndex = static_cast<int32_t>(tier);
      tile->SetLockState(item->IsUnlocked(player->Town.Get(), player->MapData.Get(), player->PvP.Get()));
      tile->del_OnDetailsShown.Add(this, &ActiveEventsUI::OnShopItemDetailsShown);
      tile->SetCurrencyIcon(currency);
      m_shopItemViews.push_back(tile);
    }
  }
  CleanupSectionViews();
}

// --- Showing one market ---

void ActiveEventsUI::OnShopButtonClicked(ActiveEventEntry* a_eventView) {
  QorvEventMarketComponentInstance* market = a_eventView ? a_eventView->MarketComponentInstance() : nullptr;
  if (!market) return;
  m_shopEvent = a_eventView->EventInstance();
  UIUtils::SetBool(m_animator, "showingShop", true);
  SetBGColorForMarket(market);
  UpdateShopResourceBar(market, true);
  FilterShop(market);
  Load3DModel(a_eventView->EventInstance());
  Start(FitToDisplayCR(true));  // until the shop is shown, it has the size for landscape
}

// Compares the markets themselves: an event can start again while its previous run is in the grace period. Both have
// the same items, but separate currency balances.
void ActiveEventsUI::FilterShop(const QorvEventMarketComponentInstance* a_market) {
  m_showingSection.fill(false);
  for (const Ref<EventMarketItemEntry>& item : m_shopItemViews) {
    const bool isShown = item->MarketComponentInstance() == a_market;
    UIUtils::SetActive(item, isShown);
    if (isShown) m_showingSection[static_cast<size_t>(item->tierIndex)] = true;
  }
  if (m_shopSectionViews.empty()) return;
  FitSections();
  m_selectedTab = -1;
  UpdateTabViews(static_cast<int32_t>(std::ranges::find(m_showingSection, true) - m_showingSection.begin()));
  ScrollRectUtils::ScrollRectToRightCenterItem(m_shopSectionScrollRect, m_shopSectionViews[0]->Get<ScreenRect>(), 125,
                                               0);
}

void ActiveEventsUI::FitSections() {
  // Leaves part of the next section visible. With a smaller width, tapping a tab would select the wrong one, see
  // OnScroll.
  const float width = 0.57f * m_shopSectionScrollRect->View().Width();
  m_tabPositions.clear();
  float left = 0;  // hidden sections take up no space
  for (size_t i = 0; i < m_shopSectionViews.size(); ++i) {
    m_shopSectionViews[i]->Get<SizeHint>()->SetPreferredWidth(width);
    UIUtils::SetActive(m_shopSectionViews[i], m_showingSection[i]);
    m_tabPositions.push_back(m_showingSection[i] ? left + 0.5f * width : -1);
    if (m_showingSection[i]) left += width;
  }
}

// Called when the shop was opened or the display was rotated. After a rotation, the ScrollView keeps its position.
Routine ActiveEventsUI::FitToDisplayCR(bool a_selectsTab) {
  co_await NextFrame();  // waits for the new layout
  if (m_tabPositions.empty()) co_return;
  FitSections();
  if (!a_selectsTab) co_return;
  co_await NextFrame();
  if (m_selectedTab >= 0 && m_selectedTab < static_cast<int32_t>(m_shopSectionViews.size())) SelectTab(m_selectedTab);
}

void ActiveEventsUI::SelectTab(int32_t a_num) {
  auto* section = m_shopSectionViews.at(static_cast<size_t>(a_num))->Get<ScreenRect>();
  ScrollRectUtils::ScrollRectToRightCenterItem(m_shopSectionScrollRect, section, 175, 0.25f);
}

void ActiveEventsUI::OnScroll(Vector2 /*a_val*/) {
  const float scrolled = -m_shopSectionScrollRect->Content()->Owner().LocalPosition().x;
  const auto reached = std::ranges::find_if(m_tabPositions, [&](float a_position) { return a_position > scrolled; });
  if (reached != m_tabPositions.end()) UpdateTabViews(static_cast<int32_t>(reached - m_tabPositions.begin()));
}

// Each tab has one object for its selected state and one for its unselected state, each with a placeholder.
void ActiveEventsUI::UpdateTabViews(int32_t a_num) {
  if (a_num == m_selectedTab) return;
  m_selectedTab = a_num;
  const auto show = [](const auto& a_parts, size_t a_index, bool a_isShown) {
    if (a_index < a_parts.size()) UIUtils::SetActive(a_parts[a_index], a_isShown);
  };
  for (size_t i = 0; i < m_showingSection.size(); ++i) {
    const bool isPicked = static_cast<int32_t>(i) == a_num;
    show(m_tabsActive, i, m_showingSection[i] && isPicked);
    show(m_tabsInactive, i, m_showingSection[i] && !isPicked);
    show(m_tabsPlaceholdersActive, i, m_showingSection[i] && !isPicked);
    show(m_tabsPlaceholdersInactive, i, m_showingSection[i] && isPicked);
  }
}

void ActiveEventsUI::OnShopItemDetailsShown(EventMarketItemEntry* a_shopItem) {
  ScrollRectUtils::CenterScrollRectToItem(m_shopItemsScrollRect, a_shopItem->Get<ScreenRect>(), 0.25f);
}

void ActiveEventsUI::UpdateShopResourceBar(QorvEventMarketComponentInstance* a_marketComponentInstance,
                                           bool m_immediateUpdate) {
  if (!a_marketComponentInstance || !m_eventResourceBar) return;
  ++m_balancesShown;
  const bool isHidden = m_eventsParentObject && !m_eventsParentObject->Active();  // while QorvShopUI is open
  UIUtils::SetActive(m_eventResourceBar, !isHidden);
  m_eventResourceBar->ForceIcon(GetCurrencyImage(GetFactionFromMarketComponent(a_marketComponentInstance), true));
  m_eventResourceBar->UpdateDisplay(a_marketComponentInstance->CurrencyBalance, !m_immediateUpdate);
  for (const Ref<EventMarketItemEntry>& item : m_shopItemViews) {
    // Updates which items the player can afford.
    if (item->MarketComponentInstance() == a_marketComponentInstance) item->RefreshView();
  }
}

// If the bar was updated since the icons started, its value already includes the amount.
std::function<void()> ActiveEventsUI::AddsToBalance(int32_t a_amount) {
  return [self = Ref(this), shown = m_balancesShown, a_amount] {
    if (!self || !self->m_eventResourceBar) return;
    self->m_eventResourceBar->TriggerIconPulse(self->m_balancesShown == shown ? a_amount : 0);
  };
}

}  // namespace qorv
