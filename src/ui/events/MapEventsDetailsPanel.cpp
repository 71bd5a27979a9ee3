#include "ui/events/MapEventsDetailsPanel.h"

#include "client/world/InWorld_POIName.h"
#include "client/world/MapMarker.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMapInputPassthrough.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/ThermometerEventDetailsPanel.h"

namespace qorv {

QORV_DESCRIBE(MapEventsDetailsPanel) {
  QORV_FIELDS(m_eventThermometerView, m_eventThermometerInfoButtonGO, m_eventThermometerActivitiesGO, m_mapHolder);
  QORV_METHODS(ShowThermoActivities);
}

using ComponentType = QorvEventComponentData::ComponentType;

MapEventsDetailsPanel::MapEventsDetailsPanel() = default;
MapEventsDetailsPanel::~MapEventsDetailsPanel() = default;

void MapEventsDetailsPanel::OnEnabled() {
  ActiveEventEntry::OnEnabled();
  POINode::POIEnteredAction = [self = Ref(this)] {
    if (self) self->POIEntered();
  };
}

void MapEventsDetailsPanel::Init(Ref<QorvEventInstance> a_event, ActiveEventsUI* a_parentUI) {
  m_isLoaded = false;
  ActiveEventEntry::Init(std::move(a_event), a_parentUI);
  const QorvEventComponentData* first = m_eventInstance ? LiveEvents::FirstPart(*m_eventInstance) : nullptr;
  if (!first || first->m_componentType != ComponentType::Map) return;
  LoadThermometer();
  LoadRegion();
  m_isLoaded = true;
}

// Also called when the event is boosted, which may unlock points, and when it ends.
void MapEventsDetailsPanel::RefreshView() {
  ActiveEventEntry::RefreshView();
  if (!m_isLoaded || !m_eventInstance) return;
  LoadRegion();
  if (m_eventThermometerView) m_eventThermometerView->RefreshView();
}

// --- Progress bar ---

void MapEventsDetailsPanel::LoadThermometer() {
  for (const Ref<QorvEventComponentData>& part :
       m_eventInstance->Template()->GetComponentsByType(ComponentType::Thermometer)) {
    if (LoadThermometerView(part.Get())) return;
  }
  const QorvEventMarketComponentInstance* market = MarketComponentInstance();
  const Ref<RewardProgressBarInstance> bar = market ? market->m_progressBarInstance : nullptr;
  ShowThermometer(bool(bar));
  if (bar && m_eventThermometerView) m_eventThermometerView->Init(m_eventInstance, nullptr, bar.Get());
}

bool MapEventsDetailsPanel::LoadThermometerView(QorvEventComponentData* a_component) {
  const bool isThere =
      LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, *m_eventInstance, a_component->m_componentID);
  ShowThermometer(isThere);
  if (isThere && m_eventThermometerView) {
    m_eventThermometerView->Init(m_eventInstance, a_component, m_activeEventsUI.Get());
  }
  return isThere;
}

void MapEventsDetailsPanel::ShowThermometer(bool a_show) {
  UIUtils::SetActive(m_eventThermometerView, a_show);
  UIUtils::SetActive(m_eventThermometerInfoButtonGO, a_show);
}
void MapEventsDetailsPanel::ShowThermoActivities(bool a_show) {
  UIUtils::SetActive(m_eventThermometerActivitiesGO, a_show);
}

// --- Map ---

void MapEventsDetailsPanel::LoadRegion() {
  const QorvEventComponentData* first = LiveEvents::FirstPart(*m_eventInstance);
  const Ref<QorvEventMapComponentInstance> map =
      first ? LiveEvents::Find(&QorvEventData::m_activeMapContainer, *m_eventInstance, first->m_componentID) : nullptr;
  if (map && m_activeEventsUI) m_activeEventsUI->LoadRegion(this, map);
}

static const std::optional<QorvTime>& OpensAt(const InWorld_POIName& a_label) {
  return a_label.Data()->POIData()->UnlockTime();
}

void MapEventsDetailsPanel::OnMapLoadComplete() {
  m_poiNames.clear();
  m_poiLowestUnlockTimeUI = nullptr;
  m_countDown.Stop();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas || !m_eventInstance) return;
  const bool hasEnded = m_eventInstance->HasEventEnded();
  for (InWorld_POIName* label : canvas->Owner().GetAllInChildren<InWorld_POIName>(true)) {
    m_poiNames.push_back(label);
    SceneObject* map = m_mapHolder ? m_mapHolder->MapTransform() : nullptr;
    if (map) label->Owner().SetParent(map, Keep::Local);
    label->SetOrderOver();
    if (hasEnded) {
      // The points can no longer be attacked.
      label->SetNotif(-1, -1);
      if (label->Data() && label->Data()->Marker()) label->Data()->Marker()->DestroyBlip();
      continue;
    }
    label->SetLockedPopupText(GameSettings::Screens().EventLockedMapPopupText());
    const MapPOIData* point = label->Data() ? label->Data()->POIData() : nullptr;
    if (!point || point->IsUnlocked() || !point->UnlockTime()) continue;
    if (!m_poiLowestUnlockTimeUI || *point->UnlockTime() < *OpensAt(*m_poiLowestUnlockTimeUI)) {
      m_poiLowestUnlockTimeUI = label;
    }
  }
  if (m_poiLowestUnlockTimeUI && TimeUtility::Server() < OpensAt(*m_poiLowestUnlockTimeUI)->AsDateTime()) {
    m_countDown = Start(CountDownToUnlockCR());
  }
}

Routine MapEventsDetailsPanel::CountDownToUnlockCR() {
  const DateTime opensAt = OpensAt(*m_poiLowestUnlockTimeUI)->AsDateTime();
  while (true) {
    const TimeSpan left = opensAt - TimeUtility::Server();
    if (left <= TimeSpan() || !m_poiLowestUnlockTimeUI) break;
    m_poiLowestUnlockTimeUI->SetLockedTimeText(left);
    // Above one minute, the text changes only once per minute.
    co_await RealSeconds(left.TotalSeconds() <= 60 ? 1 : static_cast<float>(left.Seconds() + 1));
  }
  LoadRegion();
}

// --- Leaving ---

static bool IsOfEvent(const RegionInstance* a_region) {
  const RegionTemplate* content = a_region ? a_region->Data()->Template() : nullptr;
  return content && content->m_type == RegionTemplate::RegionType::Event;
}

void MapEventsDetailsPanel::POIEntered() {
  if (m_eventInstance) ActiveEventsUI::PreviousOpenEventID = m_eventInstance->m_templateId;
  Start(LeaveForFightCR());
}
Routine MapEventsDetailsPanel::LeaveForFightCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (m_activeEventsUI) m_activeEventsUI->OnCloseButtonClicked(true, true);
}

void MapEventsDetailsPanel::OnShopButtonClicked() {
  m_skipMapClear = true;
  ActiveEventEntry::OnShopButtonClicked();
}

void MapEventsDetailsPanel::OnFrame() {
  ActiveEventEntry::OnFrame();
  if (m_mapHolder) m_mapHolder->InGracePeriod = m_isInGracePeriod;
}

void MapEventsDetailsPanel::OnDestroyed() {
  if (std::exchange(m_skipMapClear, false)) return;
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  // The previous region may have been restored already.
  if (map && IsOfEvent(map->CurrentRegion()) && !LoadingScreen::IsShown()) map->ClearCurrentRegion();
  const MainUICanvas* canvas = MainUICanvas::Instance();
  for (const Ref<InWorld_POIName>& label : m_poiNames) {
    if (!label || !canvas) continue;
    label->Owner().SetParent(&canvas->Owner(), Keep::Local);
    label->Owner().MoveFirst();
    label->SetOrderNormal();
  }
}

}  // namespace qorv
