#include "ui/events/ActiveEventsUI.h"

#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/start/LoadTimer.h"
#include "client/town/TownClientManager.h"
#include "client/world/RegionInstance.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/collections/StableSort.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "simulation/world/events/QorvEventMarketComponentInstance.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/layout/ScrollRectUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/events/ActiveEventDetailsPanel.h"
#include "ui/events/ActiveEventEntry.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/events/EventMarketSectionView.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/MapEventsDetailsPanel.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/guild/GuildSafeEventEntry.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventsUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_animator, m_fsui, m_3DRenderTextureGO, m_backgroundParentObject, m_eventsParentObject, m_closeButton,
              m_eventResourceBar, m_activeEventEntryTID, m_activeEventEntryParent, m_eventItemsScrollRect,
              m_eventItemsGrid, m_noEventsGO, m_guildInfoPanelTID, m_topColorGraphics, m_botColorGraphics,
              m_eventItemDetails, m_shopSectionScrollRect, m_marketSectionsParent, m_marketSectionTID,
              m_shopItemsScrollRect, m_shopBGPanel, m_tabsActive, m_tabsInactive, m_tabsPlaceholdersActive,
              m_tabsPlaceholdersInactive, m_topColorShopGraphics, m_botColorShopGraphics);
  QORV_METHODS(SelectTab, OnScroll);
  type.Method("Animator_OnExitAnimationComplete", &Self::Animator_OnExitAnimationComplete).With(New<AwaitedCall>());
  type.Method("Animator_DetailsHidden", &Self::Animator_DetailsHidden).With(New<AwaitedCall>());
  QORV_METHODS(Animator_OnFinishRevealEvent, OnEventsButtonClicked, OpenArtifactArsenal);
}

ActiveEventsUI::ActiveEventsUI() = default;
ActiveEventsUI::~ActiveEventsUI() = default;

WORLDMAP_STATE ActiveEventsUI::PreviousMapState = WORLDMAP_STATE::CLOSED;
int32_t ActiveEventsUI::RegionMapID = -1;
int32_t ActiveEventsUI::PreviousOpenEventID = -1;
Event<bool> ActiveEventsUI::OnOpen;

static constexpr const char* c_showingShop = "showingShop";
static constexpr const char* c_showingDetails = "showingDetails";
static constexpr const char* c_exit = "exit";

ResourceBarPanel* ActiveEventsUI::EventResourceBar() const {
  return m_eventResourceBar.Get();
}

// --- Opening ---

void ActiveEventsUI::OnCreated() {
  Display::OnChanged.AddWhileRunning(this, &ActiveEventsUI::OnDisplayChanged);
  QorvEventData::OnSynced.AddWhileRunning(this, &ActiveEventsUI::OnEventsSynced);
  QorvShopUI::OnStoreOpen.AddWhileRunning(this, &ActiveEventsUI::OnStoreOpen);
  QorvShopUI::OnStoreClose.AddWhileRunning(this, &ActiveEventsUI::OnStoreClose);
}
void ActiveEventsUI::OnEnabled() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &ActiveEventsUI::RefreshAfterReload);
  }
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map) map->MapClosedEvent.Add(this, &ActiveEventsUI::OnMapClosed);
  if (InputManager* input = InputManager::Instance()) {
    input->DeselectCurrentObject();
    input->GiveFocus(this);
  }
}
// Called when the player was loaded again. He may have spent currency on another device.
void ActiveEventsUI::RefreshAfterReload() {
  const auto shown = std::ranges::find_if(
      m_shopItemViews, [](const Ref<EventMarketItemEntry>& a_item) { return a_item && a_item->Owner().Shown(); });
  if (shown != m_shopItemViews.end()) UpdateShopResourceBar((*shown)->MarketComponentInstance(), true);
}
void ActiveEventsUI::OnDisabled() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Remove(this, &ActiveEventsUI::RefreshAfterReload);
  }
  Cleanup3D();
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map) map->MapClosedEvent.Remove(this, &ActiveEventsUI::OnMapClosed);
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
}
void ActiveEventsUI::OnDestroyed() {
  if (m_wasOpened) OnOpen.Raise(false);
  // Breaks reference cycles: the views refer to this screen.
  m_eventItemViews.clear();
  m_shopSectionViews.clear();
  m_shopItemViews.clear();
}

void ActiveEventsUI::OnStarted() {
  m_wasOpened = true;
  OnOpen.Raise(true);
  if (!LiveEvents::AreEnabled()) return OnCloseButtonClicked(false, false);
  if (!m_fsui) m_fsui = Get<FullScreenUI>();
  UIUtils::SetActive(m_3DRenderTextureGO, false);
  InitEvents();
  InitGuildBanner();
  InitShop();
  PreviousOpenEventID = -1;
  Start(WaitForLoading());
}

Routine ActiveEventsUI::WaitForLoading() {
  co_await While(&Screens::IsLoadingTownOrMap);
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  PreviousMapState = map ? map->WorldMapState() : WORLDMAP_STATE::CLOSED;
  if (PreviousMapState == WORLDMAP_STATE::OPEN_REGION) {
    const RegionInstance* region = map->CurrentRegion();
    const RegionData* data = region ? region->Data() : nullptr;
    RegionMapID = data ? data->m_templateID : -1;
  }
  m_initialized = true;
}

void ActiveEventsUI::InitEvents() {
  for (const Ref<ActiveEventEntry>& view : m_eventItemViews) {
    if (view) Destroy(&view->Owner());
  }
  m_eventItemViews.clear();
  QorvEventData* record = LiveEvents::Record();
  if (!record) return UIUtils::SetActive(m_noEventsGO, true);
  // Copied because the comparison searches for events in the record.
  std::vector<Ref<QorvEventInstance>> events = record->m_events;
  StableSort(events, [](const Ref<QorvEventInstance>& a_left, const Ref<QorvEventInstance>& a_right) {
    return EventSorter(*a_left, *a_right);
  });
  record->m_events = events;
  for (const Ref<QorvEventInstance>& event : events) {
    auto* view = AssetCacher::Get().InstantiateComponent<ActiveEventEntry>(m_activeEventEntryTID,
                                                                           m_activeEventEntryParent.Get());
    if (!view) return;
    if (event->Template()) view->Owner().SetName(event->Template()->DebugName);
    m_eventItemViews.push_back(view);  // must precede Init, which removes the row if its event is over
    view->del_OnDetailsShown.Add(this, &ActiveEventsUI::OnEventItemDetailsShown);
    view->Init(event, this);
  }
  UIUtils::SetActive(m_noEventsGO, m_eventItemViews.empty());
  Start(ScrollToTopCR());
}
Routine ActiveEventsUI::ScrollToTopCR() {
  if (!m_eventItemsScrollRect || !m_eventItemsGrid) co_return;
  co_await NextFrame();
  if (m_eventItemViews.empty() || !m_eventItemViews.front()) co_return;
  ScrollRectUtils::ScrollRectToTopCenterItem(m_eventItemsScrollRect, m_eventItemViews.front()->Owner().Rect(), 50, 0);
}

void ActiveEventsUI::InitGuildBanner() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const bool hasGuild = guilds && guilds->GuildServiceEnabled() && guilds->LocalGuildInfo();
  if (!hasGuild && m_guildSafeEventPanel) Destroy(&m_guildSafeEventPanel->Owner());
  if (!hasGuild || m_guildSafeEventPanel) return;
  m_guildSafeEventPanel =
      AssetCacher::Get().InstantiateComponent<GuildSafeEventEntry>(m_guildInfoPanelTID, m_activeEventEntryParent.Get());
}

static int32_t CompareEnds(const QorvEventInstance& a_left, const QorvEventInstance& a_right) {
  const auto end = [](const QorvEventInstance& a_event) {
    return a_event.GMTActiveEndTime ? a_event.GMTActiveEndTime->AsDateTime() : DateTime();
  };
  const DateTime left = end(a_left), right = end(a_right);
  return left < right ? -1 : right < left ? 1 : 0;
}

void ActiveEventsUI::OpenToEvent(int32_t a_eventID) {
  Start(OpenToEventCR(a_eventID));
}
Routine ActiveEventsUI::OpenToEventCR(int32_t a_eventID) {
  co_await While([this] { return !m_initialized; });
  co_await While([this] { return m_fsui && !m_fsui->HidingComplete(); });
  const auto isAsked = [a_eventID](const Ref<ActiveEventEntry>& a_view) {
    return a_view->EventInstance() && a_view->EventInstance()->m_templateId == a_eventID;
  };
  const auto found = std::ranges::find_if(m_eventItemViews, isAsked);
  if (found != m_eventItemViews.end()) (*found)->RevealDetails();
}

// --- Order of the list ---

// Ended events with uncollected rewards come first, then active, other ended and announced ones.
static int GroupOf(const QorvEventInstance& a_event) {
  const QorvEventTemplate* content = a_event.Template();
  if (content && content->m_timerDisplayMode == QorvEventTemplate::TimerDisplayMode::ComingSoon) return 3;
  const QorvEventState state = a_event.GetEventState(TimeUtility::Server());
  if (state == QorvEventState::GracePeriod && ActiveEventsUI::EventHasUnclaimedRewards(a_event)) return 0;
  return state == QorvEventState::Active ? 1 : 2;
}
int32_t ActiveEventsUI::EventSorter(const QorvEventInstance& a_left, const QorvEventInstance& a_right) {
  const int left = GroupOf(a_left), right = GroupOf(a_right);
  return left != right ? left - right : CompareEnds(a_left, a_right);
}

bool ActiveEventsUI::EventHasUnclaimedRewards(const QorvEventInstance& a_event) {
  const QorvEventTemplate* content = a_event.Template();
  if (!content) return false;
  for (size_t index = 0; index < std::min<size_t>(2, content->m_components.size()); ++index) {
    const QorvEventComponentData& part = *content->m_components[index];
    if (part.m_componentType == QorvEventComponentData::ComponentType::Thermometer) {
      const auto* bar = LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, a_event, part.m_componentID);
      return bar && LiveEvents::HasReward(*bar);
    }
    if (part.m_componentType == QorvEventComponentData::ComponentType::Leaderboard) {
      const auto* board = LiveEvents::Find(&QorvEventData::m_activeLeaderboardContainer, a_event, part.m_componentID);
      return board && LiveEvents::HasReward(*board);
    }
  }
  return false;
}

// --- Closing ---

void ActiveEventsUI::CloseUI(bool a_force) {
  OnCloseButtonClicked(a_force, false);
}
void ActiveEventsUI::OnEventsButtonClicked() {
  OnCloseButtonClicked(false, false);
}

// Closes one layer per call: the shop, the details, and finally the screen. With a_force, closes the screen at once.
void ActiveEventsUI::OnCloseButtonClicked(bool a_force, bool a_enteringPOI) {
  if (a_force) {
    ReadyToClose(true);
    if (a_enteringPOI) return;
  } else if (m_shopItemsScrollRect && m_shopItemsScrollRect->Owner().Shown()) {
    return UIUtils::SetBool(m_animator, c_showingShop, false);
  } else if (IsShowingDetails()) {
    return CloseFromDetailsScreen();
  }
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!a_force && map && map->LoadingMap) return;  // the map would open above the previous view
  Leave(a_force);
}

// Restores the view that was replaced by the event's map, and closes the screen.
void ActiveEventsUI::Leave(bool a_force) {
  const CombatHUDUI* combat = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  if (m_areaReloadNeeded && !(combat && combat->Owner().Shown())) {
    if (PreviousMapState == WORLDMAP_STATE::OPEN_REGION) {
      if (m_previousRegionInstance) return void(Start(ReloadRegionMapCR(m_previousRegionInstance->Data())));
    } else {
      WorldRegionTownNameHUDUI* bar = Screens::TopBar();
      if (bar) bar->ShowRegionMapNameplate(false, true);
      if (PreviousMapState == WORLDMAP_STATE::OPEN_WORLD) {
        if (bar) bar->EnterMap();
        a_force = false;
      } else if (TownClientManager* town = TownClientManager::Instance()) {
        town->ReturnHome();
        // A notification may have opened the world map, which hides the attack button.
        if (TownHUDUI* hud = Screens::TownHUD()) hud->ExitMapToHUD();
      }
    }
  }
  ReadyToClose(a_force);
}

Routine ActiveEventsUI::ReloadRegionMapCR(Ref<RegionData> a_region) {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) {
    co_await Done(map->SetupRegionMap(std::move(a_region), nullptr));
  }
  ReadyToClose(true);
}

void ActiveEventsUI::ReadyToClose(bool a_closeImmediate) {
  UIUtils::SetActive(m_eventResourceBar, false);
  if (m_fsui) m_fsui->ShutDown();
  if (a_closeImmediate || !m_animator) return Animator_OnExitAnimationComplete();
  m_animator->Trigger(c_exit);
}
void ActiveEventsUI::Animator_OnExitAnimationComplete() {
  Destroy(&Owner());
}

void ActiveEventsUI::OpenArtifactArsenal() {
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->OpenCrystalLibrary(nullptr);
  Leave(true);
}

// --- Details of an event ---

static bool IsSame(const QorvEventInstance& a_event, const QorvEventInstance& a_other) {
  return a_event.Identifier()->Matches(*a_other.Identifier());
}

bool ActiveEventsUI::IsShowingDetails() const {
  return UIUtils::GetBool(m_animator, c_showingDetails);
}
void ActiveEventsUI::ShowDetails(Ref<QorvEventInstance> a_event) {
  UIUtils::SetBool(m_animator, c_showingDetails, true);
  if (!m_eventItemDetails) return;
  m_eventItemDetails->Init(std::move(a_event), this);
  SetBGColorForMarket(m_eventItemDetails->MarketComponentInstance());
}
void ActiveEventsUI::OnEventItemDetailsShown(ActiveEventEntry* a_eventItem) {
  ShowDetails(a_eventItem->EventInstance());
}
void ActiveEventsUI::HideDetails() {
  UIUtils::SetBool(m_animator, c_showingDetails, false);
}
void ActiveEventsUI::Animator_DetailsHidden() {
  if (m_eventItemDetails && !IsShowingDetails()) m_eventItemDetails->Clear();
}
void ActiveEventsUI::Animator_OnFinishRevealEvent() {}

static QorvEventMarketComponentInstance* FirstMarket() {
  const QorvEventData* record = LiveEvents::Record();
  if (!record) return nullptr;
  for (const Ref<QorvEventMarketComponentInstance>& market : record->m_activeMarketContainer.m_componentInstances) {
    const QorvEventInstance* event = record->FindEventInstance(*market);
    if (event && event->IsEventStillValid()) return market.Get();
  }
  return nullptr;
}

void ActiveEventsUI::ShowFirstBalance() {
  QorvEventMarketComponentInstance* market = FirstMarket();
  market ? UpdateShopResourceBar(market, true) : UIUtils::SetActive(m_eventResourceBar, false);
}

void ActiveEventsUI::CloseFromDetailsScreen() {
  ShowFirstBalance();
  HideDetails();
}

// Also closes the popup that asks for confirmation of a purchase.
void ActiveEventsUI::CloseMarket() {
  if (m_shopItemsScrollRect && m_shopItemsScrollRect->Owner().Shown())
    UIManager::Get().CloseUI(GameSettings::Screens().SafeDetailsShopPopupTID(), false);
  UIUtils::SetBool(m_animator, c_showingShop, false);
}

void ActiveEventsUI::RemoveEvent(ActiveEventEntry* a_eventView) {
  const ActiveEventEntry* shown = m_eventItemDetails ? m_eventItemDetails->CurrentView() : nullptr;
  const QorvEventInstance* gone = a_eventView->EventInstance();
  if (m_shopEvent && gone && IsSame(*m_shopEvent, *gone)) CloseMarket();
  if (shown && shown->EventInstance() && gone && shown->EventInstance()->m_templateId == gone->m_templateId)
    HideDetails();
  const bool showsOtherMarket =
      IsShowingDetails() && m_eventItemDetails && m_eventItemDetails->MarketComponentInstance();
  if (!showsOtherMarket && !UIUtils::GetBool(m_animator, c_showingShop)) ShowFirstBalance();
  std::erase_if(m_eventItemViews, [&](const Ref<ActiveEventEntry>& a_other) { return a_other == a_eventView; });
  UIUtils::SetActive(m_noEventsGO, m_eventItemViews.empty());
  Destroy(&a_eventView->Owner());
}

// Removes the rows of events that the server has removed before their end, or has moved to another time.
void ActiveEventsUI::OnEventsSynced() {
  const QorvEventData* record = LiveEvents::Record();
  if (!record) return;
  for (const Ref<ActiveEventEntry>& view : std::vector(m_eventItemViews)) {
    const QorvEventInstance* event = view ? view->EventInstance() : nullptr;
    if (event && !record->FindEventInstance(*event->Identifier())) RemoveEvent(view.Get());
  }
  Start(ListNewEventsCR());
}
Routine ActiveEventsUI::ListNewEventsCR() {
  co_await While([this] { return IsShowingDetails() || UIUtils::GetBool(m_animator, c_showingShop); });
  const QorvEventData* record = LiveEvents::Record();
  const auto isMissing = [this](const Ref<QorvEventInstance>& a_event) {
    return a_event->Template() && a_event->IsEventStillValid() &&
           std::ranges::none_of(m_eventItemViews, [&](const auto& a_view) {
             return a_view && a_view->EventInstance() && IsSame(*a_view->EventInstance(), *a_event);
           });
  };
  if (!record || std::ranges::none_of(record->m_events, isMissing)) co_return;
  InitEvents();
  if (m_guildSafeEventPanel) m_guildSafeEventPanel->Owner().MoveLast();  // below the new rows
  InitShop();
}

void ActiveEventsUI::RemoveRewardsAvailableBanner(ActiveEventEntry* a_eventItem) {
  const QorvEventInstance* event = a_eventItem->EventInstance();
  if (!event) return;
  for (const Ref<ActiveEventEntry>& view : m_eventItemViews) {
    const QorvEventInstance* other = view ? view->EventInstance() : nullptr;
    if (other && IsSame(*other, *event)) return view->RemoveRewardsAvailableBanner();
  }
}

// --- Hiding this screen while QorvShopUI is open ---

void ActiveEventsUI::ShowUI(bool a_show) {
  UIUtils::SetActive(m_backgroundParentObject, a_show);
  UIUtils::SetActive(m_eventsParentObject, a_show);
  UIUtils::SetActive(m_closeButton, a_show);
  UIUtils::SetActive(m_eventResourceBar, a_show && FirstMarket());
}
void ActiveEventsUI::OnStoreOpen() {
  ShowUI(false);
  if (IsShowingDetails()) CloseFromDetailsScreen();
  UIUtils::SetActive(m_3DRenderTextureGO, false);  // until QorvShopUI no longer uses the model camera
}
void ActiveEventsUI::OnStoreClose() {
  ShowUI(true);
}

// --- Event maps ---

void ActiveEventsUI::LoadRegion(MapEventsDetailsPanel* a_eventItem,
                                Ref<QorvEventMapComponentInstance> a_selectedRegion) {
  const RegionData* data = a_selectedRegion ? a_selectedRegion->RegionData() : nullptr;
  if (!data || !data->Template() || data->Template()->m_regionPrefabTID < 1) return;
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (!m_previousRegionInstance && map) m_previousRegionInstance = map->CurrentRegion();
  m_areaReloadNeeded = true;  // must also be set if the player leaves before the map is loaded
  LoadTimer::BeginTimingLoadEvent(LoadEvent::RegionMap);
  Start(RegionMapSetupCR(a_eventItem, std::move(a_selectedRegion)));
}

static Routine OnTransitionTriggeredCR(Ref<ActiveEventsUI> a_screen) {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (a_screen) a_screen->OnTransitionTriggered();
}
Routine ActiveEventsUI::RegionMapSetupCR(Ref<MapEventsDetailsPanel> a_eventItem,
                                         Ref<QorvEventMapComponentInstance> a_selected) {
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) {
    co_await Done(map->SetupRegionMap(a_selected->RegionData(), a_selected));
  }
  LoadTimer::EndTimingLoadingEvent(LoadEvent::RegionMap);
  if (a_eventItem) a_eventItem->OnMapLoadComplete();
  if (LoadingScreen::IsShown()) Runnable::Run(OnTransitionTriggeredCR(this), "OnTransitionTriggeredCR");
  m_areaReloadNeeded = true;
}
void ActiveEventsUI::OnTransitionTriggered() {
  m_areaReloadNeeded = false;
}
// Called whenever the world map closes, for example because the player data is reloaded. The event's map is then gone.
void ActiveEventsUI::OnMapClosed() {
  if (std::exchange(m_areaReloadNeeded, false)) HideDetails();
}

// --- 3D model of an event's unit or tower ---

static bool SetupModel(const QorvEventTemplate* a_content) {
  UIRenderTextureCamera* camera = UIRenderTextureCamera::Instance();
  if (!camera || !a_content || a_content->m_previewModelID < 1) return false;
  switch (a_content->m_previewModelType) {
    case QorvEventTemplate::Preview3DModelType::Unit:
      return camera->SetupUnitView(UnitManager::Get().FindUnit(a_content->m_previewModelID).Get(), true, false, false);
    case QorvEventTemplate::Preview3DModelType::Building:
      return camera->SetupUnitView(BuildingManager::Get().FindTowerData(a_content->m_previewModelID).Get(), false,
                                   false);
    default:
      return false;
  }
}
void ActiveEventsUI::Load3DModel(Ref<QorvEventInstance> a_eventInstance) {
  const QorvEventInstance* shown = m_current3DModelEventInstance.Get();
  if (shown == a_eventInstance.Get() || (shown && a_eventInstance && IsSame(*shown, *a_eventInstance))) return;
  m_current3DModelEventInstance = std::move(a_eventInstance);
  UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance();
  if (!stage) return UIUtils::SetActive(m_3DRenderTextureGO, false);
  stage->SetPersistentView([self = Ref(this)] {
    const QorvEventInstance* event = self ? self->m_current3DModelEventInstance.Get() : nullptr;
    if (self) UIUtils::SetActive(self->m_3DRenderTextureGO, event && SetupModel(event->Template()));
  });
}
void ActiveEventsUI::Cleanup3D() {
  m_current3DModelEventInstance = nullptr;
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->SetPersistentView(nullptr);
  UIUtils::SetActive(m_3DRenderTextureGO, false);
}

// --- Colours and images of factions ---

Enums::FACTION ActiveEventsUI::GetFactionFromMarketComponent(
    const QorvEventMarketComponentInstance* a_marketComponentInstance) {
  const QorvEventMarketComponentTemplate* market =
      a_marketComponentInstance ? a_marketComponentInstance->Template() : nullptr;
  const std::string currency = market ? market->CurrencyDebugName : "";
  if (currency.ends_with("_tech")) return Enums::FACTION::TECH;
  if (currency.ends_with("_scr")) return Enums::FACTION::SCRAPPER;
  if (currency.ends_with("alien")) return Enums::FACTION::ALIEN;
  if (currency.ends_with("mutant")) return Enums::FACTION::MUTANT;
  return Enums::FACTION::MILITARY;
}

static const TokenSettings::FactionDisplayData* Looks(Enums::FACTION a_faction) {
  return GameSettings::Tokens().GetFactionData(a_faction);
}
int32_t ActiveEventsUI::GetPanelImage(Enums::FACTION a_faction, bool a_darker) {
  const TokenSettings::FactionDisplayData* looks = Looks(a_faction);
  return !looks ? 0 : a_darker ? looks->m_eventPanelDarkIconTID : looks->m_eventPanelIconTID;
}
int32_t ActiveEventsUI::GetCurrencyImage(Enums::FACTION a_faction, bool a_small) {
  const TokenSettings::FactionDisplayData* looks = Looks(a_faction);
  return !looks ? 0 : a_small ? looks->m_eventCurrencySmallIconTID : looks->m_eventCurrencyLargeIconTID;
}
Color ActiveEventsUI::GetOutlineColor(Enums::FACTION a_faction, bool a_accent) {
  const TokenSettings::FactionDisplayData* looks = Looks(a_faction);
  if (!looks) return a_accent ? Color(1, 1, 1, 1) : Color(0, 0, 0, 1);
  return a_accent ? looks->m_eventOutlineAccentColor : looks->m_eventOutlineColor;
}

void ActiveEventsUI::SetBGColorForMarket(const QorvEventMarketComponentInstance* a_marketComp) {
  SetBGColorForFaction(a_marketComp ? GetFactionFromMarketComponent(a_marketComp) : Enums::FACTION::GENERIC);
}

static void Colour(const std::vector<Ref<Visual>>& a_visuals, Color a_color) {
  for (const Ref<Visual>& visual : a_visuals) {
    if (visual) visual->SetColor(a_color);
  }
}
void ActiveEventsUI::SetBGColorForFaction(Enums::FACTION a_faction) {
  const TokenSettings::FactionDisplayData* looks = Looks(a_faction);
  if (!looks) looks = Looks(Enums::FACTION::GENERIC);
  if (!looks) return;
  Colour(m_topColorGraphics, looks->m_eventTopBackgroundColor);
  Colour(m_botColorGraphics, looks->m_eventBottomBackgroundColor);
  Colour(m_topColorShopGraphics, looks->m_eventShopTopBackgroundColor);
  Colour(m_botColorShopGraphics, looks->m_eventShopBottomBackgroundColor);
  SpriteDisplayData::UpdateImage(m_shopBGPanel, GetPanelImage(a_faction, true));
  for (const Ref<Picture>& tab : m_tabsActive) SpriteDisplayData::UpdateImage(tab, looks->m_eventPanelIconTID);
  for (const Ref<Picture>& tab : m_tabsInactive) SpriteDisplayData::UpdateImage(tab, looks->m_eventPanelDarkIconTID);
}

}  // namespace qorv
