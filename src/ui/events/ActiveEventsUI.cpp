#include "ui/events/ActiveEventsUI.h"

#include "client/NotBuilt.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "simulation/world/events/QorvEventMarketComponentInstance.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/events/ActiveEventDetailsPanel.h"
#include "ui/events/ActiveEventEntry.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/events/EventMarketSectionView.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/ResourceBarPanel.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventsUI) {
  type.Implements<IQorvUIFocus>();
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_fsui", &Self::m_fsui);
  type.Add("m_3DRenderTextureGO", &Self::m_3DRenderTextureGO);
  type.Add("m_backgroundParentObject", &Self::m_backgroundParentObject);
  type.Add("m_eventsParentObject", &Self::m_eventsParentObject);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Add("m_eventResourceBar", &Self::m_eventResourceBar);
  type.Add("m_activeEventEntryTID", &Self::m_activeEventEntryTID);
  type.Add("m_activeEventEntryParent", &Self::m_activeEventEntryParent);
  type.Add("m_eventItemsScrollRect", &Self::m_eventItemsScrollRect);
  type.Add("m_eventItemsGrid", &Self::m_eventItemsGrid);
  type.Add("m_guildInfoPanelTID", &Self::m_guildInfoPanelTID);
  type.Add("m_topColorGraphics", &Self::m_topColorGraphics);
  type.Add("m_botColorGraphics", &Self::m_botColorGraphics);
  type.Add("m_eventItemDetails", &Self::m_eventItemDetails);
  type.Add("m_shopSectionScrollRect", &Self::m_shopSectionScrollRect);
  type.Add("m_marketSectionsParent", &Self::m_marketSectionsParent);
  type.Add("m_marketSectionTID", &Self::m_marketSectionTID);
  type.Add("m_shopItemsScrollRect", &Self::m_shopItemsScrollRect);
  type.Add("m_shopBGPanel", &Self::m_shopBGPanel);
  type.Add("m_tabsActive", &Self::m_tabsActive);
  type.Add("m_tabsInactive", &Self::m_tabsInactive);
  type.Add("m_tabsPlaceholdersActive", &Self::m_tabsPlaceholdersActive);
  type.Add("m_tabsPlaceholdersInactive", &Self::m_tabsPlaceholdersInactive);
  type.Add("m_topColorShopGraphics", &Self::m_topColorShopGraphics);
  type.Add("m_botColorShopGraphics", &Self::m_botColorShopGraphics);
  type.Method("SelectTab", &Self::SelectTab);
  type.Method("OnScroll", &Self::OnScroll);
  type.Method("Animator_OnExitAnimationComplete", &Self::Animator_OnExitAnimationComplete);
  type.Method("Animator_DetailsHidden", &Self::Animator_DetailsHidden);
  type.Method("Animator_OnFinishRevealEvent", &Self::Animator_OnFinishRevealEvent);
  type.Method("OnEventsButtonClicked", &Self::OnEventsButtonClicked);
  type.Method("OpenArtifactArsenal", &Self::OpenArtifactArsenal);
}

ActiveEventsUI::ActiveEventsUI() = default;
ActiveEventsUI::~ActiveEventsUI() = default;

WORLDMAP_STATE ActiveEventsUI::PreviousMapState = WORLDMAP_STATE::CLOSED;

int32_t ActiveEventsUI::RegionMapID = -1;

int32_t ActiveEventsUI::PreviousOpenEventID = -1;

Event<bool> ActiveEventsUI::OnOpen;

void ActiveEventsUI::OpenToEvent(int32_t /*a_eventID*/) {
  NotBuilt("ActiveEventsUI::OpenToEvent");
}

void ActiveEventsUI::CloseUI(bool /*a_force*/) {
  NotBuilt("ActiveEventsUI::CloseUI");
}

void ActiveEventsUI::OnEventsButtonClicked() {
  NotBuilt("ActiveEventsUI::OnEventsButtonClicked");
}

void ActiveEventsUI::OnCloseButtonClicked(bool /*a_force*/, bool /*a_enteringPOI*/) {
  NotBuilt("ActiveEventsUI::OnCloseButtonClicked");
}

void ActiveEventsUI::ReadyToClose(bool /*a_closeImmediate*/) {
  NotBuilt("ActiveEventsUI::ReadyToClose");
}

void ActiveEventsUI::CloseFromDetailsScreen() {
  NotBuilt("ActiveEventsUI::CloseFromDetailsScreen");
}

void ActiveEventsUI::OpenArtifactArsenal() {
  NotBuilt("ActiveEventsUI::OpenArtifactArsenal");
}

ResourceBarPanel* ActiveEventsUI::EventResourceBar() const {
  return m_eventResourceBar.Get();
}

void ActiveEventsUI::ShowUI(bool /*a_show*/) {
  NotBuilt("ActiveEventsUI::ShowUI");
}

void ActiveEventsUI::ShowDetails(Ref<QorvEventInstance> /*a_event*/) {
  NotBuilt("ActiveEventsUI::ShowDetails");
}

void ActiveEventsUI::HideDetails() {
  NotBuilt("ActiveEventsUI::HideDetails");
}

void ActiveEventsUI::OnEventItemDetailsShown(ActiveEventEntry* /*a_eventItem*/) {
  NotBuilt("ActiveEventsUI::OnEventItemDetailsShown");
}

void ActiveEventsUI::RemoveEvent(ActiveEventEntry* /*a_eventView*/) {
  NotBuilt("ActiveEventsUI::RemoveEvent");
}

void ActiveEventsUI::RemoveRewardsAvailableBanner(ActiveEventEntry* /*a_eventItem*/) {
  NotBuilt("ActiveEventsUI::RemoveRewardsAvailableBanner");
}

int32_t ActiveEventsUI::EventSorter(const QorvEventInstance& /*a_left*/, const QorvEventInstance& /*a_right*/) {
  NotBuilt("ActiveEventsUI::EventSorter");
}

bool ActiveEventsUI::EventHasUnclaimedRewards(const QorvEventInstance& /*a_event*/) {
  NotBuilt("ActiveEventsUI::EventHasUnclaimedRewards");
}

void ActiveEventsUI::LoadRegion(MapEventsDetailsPanel* /*a_eventItem*/,
                                Ref<QorvEventMapComponentInstance> /*a_selectedRegion*/) {
  NotBuilt("ActiveEventsUI::LoadRegion");
}

void ActiveEventsUI::OnTransitionTriggered() {
  NotBuilt("ActiveEventsUI::OnTransitionTriggered");
}

void ActiveEventsUI::Load3DModel(Ref<QorvEventInstance> /*a_eventInstance*/) {
  NotBuilt("ActiveEventsUI::Load3DModel");
}

void ActiveEventsUI::Cleanup3D() {
  NotBuilt("ActiveEventsUI::Cleanup3D");
}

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
  return QorvSimClient::Instance()->TokenSettings()->GetFactionData(a_faction);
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

void ActiveEventsUI::SetBGColorForMarket(const QorvEventMarketComponentInstance* /*a_marketComp*/) {
  NotBuilt("ActiveEventsUI::SetBGColorForMarket");
}

void ActiveEventsUI::SetBGColorForFaction(Enums::FACTION /*a_faction*/) {
  NotBuilt("ActiveEventsUI::SetBGColorForFaction");
}

void ActiveEventsUI::Animator_OnExitAnimationComplete() {
  NotBuilt("ActiveEventsUI::Animator_OnExitAnimationComplete");
}

void ActiveEventsUI::Animator_DetailsHidden() {
  NotBuilt("ActiveEventsUI::Animator_DetailsHidden");
}

void ActiveEventsUI::Animator_OnFinishRevealEvent() {}

}  // namespace qorv
