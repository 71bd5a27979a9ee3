// The events screen: a list of the player's live events, the details of one event, and the shop for event currencies.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class ActiveEventDetailsPanel;
class ActiveEventEntry;
class Animator;
class Button;
class EventMarketItemEntry;
class EventMarketSectionView;
class FullScreenUI;
class GuildSafeEventEntry;
class LayoutGroup;
class MapEventsDetailsPanel;
class Picture;
class QorvEventInstance;
class QorvEventMapComponentInstance;
class QorvEventMarketComponentInstance;
class RegionData;
class RegionInstance;
class ResourceBarPanel;
class ScrollView;
class Visual;

class ActiveEventsUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(ActiveEventsUI, Component)
 public:
  ActiveEventsUI();
  ~ActiveEventsUI() override;

  // Kept after the screen is closed, for returning from a battle of an event.
  static WORLDMAP_STATE PreviousMapState;
  static int32_t RegionMapID;
  static int32_t PreviousOpenEventID;
  static Event<bool> OnOpen;  // true: opened, false: closed

  void OpenToEvent(int32_t a_eventID);
  void CloseUI(bool a_force) override;
  void OnEventsButtonClicked();
  void OnCloseButtonClicked(bool a_force, bool a_enteringPOI);
  void ReadyToClose(bool a_closeImmediate);
  void CloseFromDetailsScreen();
  void OpenArtifactArsenal();
  ResourceBarPanel* EventResourceBar() const;
  void ShowUI(bool a_show);

  void ShowDetails(Ref<QorvEventInstance> a_event);
  void HideDetails();
  void OnEventItemDetailsShown(ActiveEventEntry* a_eventItem);
  void RemoveEvent(ActiveEventEntry* a_eventView);
  void RemoveRewardsAvailableBanner(ActiveEventEntry* a_eventItem);
  // Returns a negative number if a_left comes first in the list.
  static int32_t EventSorter(const QorvEventInstance& a_left, const QorvEventInstance& a_right);
  static bool EventHasUnclaimedRewards(const QorvEventInstance& a_event);

  // Loads the map of an event, which replaces the view behind the screen.
  void LoadRegion(MapEventsDetailsPanel* a_eventItem, Ref<QorvEventMapComponentInstance> a_selectedRegion);
  void OnTransitionTriggered();
  void Load3DModel(Ref<QorvEventInstance> a_eventInstance);
  void Cleanup3D();

  // --- Shop (ActiveEventsShop.cpp): contains the items of all markets, but shows one market at a time ---
  void InitShop();
  void OnShopButtonClicked(ActiveEventEntry* a_eventView);
  void FilterShop(const QorvEventMarketComponentInstance* a_market);
  void SelectTab(int32_t a_num);
  void OnScroll(Vector2 a_val);
  void UpdateTabViews(int32_t a_num);
  void OnShopItemDetailsShown(EventMarketItemEntry* a_shopItem);
  void UpdateShopResourceBar(QorvEventMarketComponentInstance* a_marketComponentInstance, bool m_immediateUpdate);
  void RefreshAfterReload();
  // Returns a callback for icons that fly to the currency bar. It adds a_amount to the bar.
  std::function<void()> AddsToBalance(int32_t a_amount);

  // Markets use the colours and images of a faction. The images are template ids of sprites; 0 if the faction has none.
  static Enums::FACTION GetFactionFromMarketComponent(
      const QorvEventMarketComponentInstance* a_marketComponentInstance);
  static int32_t GetPanelImage(Enums::FACTION a_faction, bool a_darker);
  static int32_t GetCurrencyImage(Enums::FACTION a_faction, bool a_small);
  static Color GetOutlineColor(Enums::FACTION a_faction, bool a_accent);
  void SetBGColorForMarket(const QorvEventMarketComponentInstance* a_marketComp);
  void SetBGColorForFaction(Enums::FACTION a_faction);

  void Animator_OnExitAnimationComplete();
  void Animator_DetailsHidden();
  void Animator_OnFinishRevealEvent();

  void OnStarted() override;
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void Leave(bool a_force);
  void InitEvents();
  void OnEventsSynced();
  Routine ListNewEventsCR();
  void InitGuildBanner();
  Routine WaitForLoading();
  Routine ScrollToTopCR();
  Routine OpenToEventCR(int32_t a_eventID);
  bool IsShowingDetails() const;
  void ShowFirstBalance();
  void CloseMarket();
  void OnStoreOpen();
  void OnStoreClose();
  void OnMapClosed();
  Routine RegionMapSetupCR(Ref<MapEventsDetailsPanel> a_eventItem, Ref<QorvEventMapComponentInstance> a_selected);
  Routine ReloadRegionMapCR(Ref<RegionData> a_region);

  void FitSections();
  void OnDisplayChanged() { Start(FitToDisplayCR(false)); }
  Routine FitToDisplayCR(bool a_selectsTab);
  void SetupSectionViews();
  void CleanupSectionViews();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<FullScreenUI> m_fsui;
  Ref<SceneObject> m_3DRenderTextureGO;
  Ref<SceneObject> m_backgroundParentObject;
  Ref<SceneObject> m_eventsParentObject;
  Ref<Button> m_closeButton;
  Ref<ResourceBarPanel> m_eventResourceBar;
  int32_t m_activeEventEntryTID = 0;
  Ref<SceneObject> m_activeEventEntryParent;
  Ref<ScrollView> m_eventItemsScrollRect;
  Ref<LayoutGroup> m_eventItemsGrid;
  Ref<SceneObject> m_noEventsGO;
  int32_t m_guildInfoPanelTID = 0;
  std::vector<Ref<Visual>> m_topColorGraphics;
  std::vector<Ref<Visual>> m_botColorGraphics;

  Ref<ActiveEventDetailsPanel> m_eventItemDetails;
  // For the shop. The lists of tabs have one element for each of its four sections.
  Ref<ScrollView> m_shopSectionScrollRect;
  Ref<SceneObject> m_marketSectionsParent;
  int32_t m_marketSectionTID = 0;
  Ref<ScrollView> m_shopItemsScrollRect;
  Ref<Picture> m_shopBGPanel;
  std::vector<Ref<Picture>> m_tabsActive;
  std::vector<Ref<Picture>> m_tabsInactive;
  std::vector<Ref<SceneObject>> m_tabsPlaceholdersActive;
  std::vector<Ref<SceneObject>> m_tabsPlaceholdersInactive;
  std::vector<Ref<Visual>> m_topColorShopGraphics;
  std::vector<Ref<Visual>> m_botColorShopGraphics;

  std::vector<Ref<ActiveEventEntry>> m_eventItemViews;
  Ref<GuildSafeEventEntry> m_guildSafeEventPanel;  // null if the player has no guild
  Ref<QorvEventInstance> m_shopEvent;              // the event whose shop was opened last
  Ref<QorvEventInstance> m_current3DModelEventInstance;
  Ref<RegionInstance> m_previousRegionInstance;  // the region whose map was open before the event's map
  bool m_areaReloadNeeded = false;               // true while the map of an event is behind the screen
  bool m_initialized = false;
  bool m_wasOpened = false;

  std::vector<Ref<EventMarketSectionView>> m_shopSectionViews;
  std::vector<Ref<EventMarketItemEntry>> m_shopItemViews;  // the items of all markets
  std::vector<float> m_tabPositions;  // scroll position up to which the section's tab is selected; -1: hidden
  std::array<bool, 4> m_showingSection{};
  int32_t m_balancesShown = 0;  // number of times that the currency bar was set to the full balance
  int32_t m_selectedTab = -1;
};

}  // namespace qorv
