#include "ui/missions/EventNewsEntry.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/missions/NewspaperUI.h"

namespace qorv {

QORV_DESCRIBE(EventNewsEntry) {
  QORV_FIELDS(m_activeTransform, m_rewardsAvailableTransform, m_rewardsAvailableTimeTxt, m_activeEventTransform,
              m_activeEventTimeTxt, m_comingSoonTransform, m_eventTitleTxt, m_eventBannerImg, m_noEventsTransform,
              m_noEventsTxt);
}

// True if the event has expired, or is in its grace period without a reward left to collect.
static bool IsOldNews(const QorvEventInstance& a_event) {
  return a_event.IsExpired(TimeUtility::Server()) ||
         (a_event.IsEventInGracePeriod() && !ActiveEventsUI::EventHasUnclaimedRewards(a_event));
}

EventNewsEntry::EventNewsEntry() = default;
EventNewsEntry::~EventNewsEntry() = default;

void EventNewsEntry::OnCreated() {
  QorvEventData::OnSynced.AddWhileRunning(this, &EventNewsEntry::Init);
}

void EventNewsEntry::OnEnabled() {
  m_timeCR.Stop();
  if (m_displayingEvent) m_timeCR = Start(UpdateTimeCR());
}

bool EventNewsEntry::Init() {
  m_timeCR.Stop();
  m_displayingEvent = nullptr;
  const bool hasEvent =
      SetupCollectReward() || SetupNewEvent() || SetupEndingEvent() || SetupCurrentEvent() || SetupPreviewEvent();
  SetupActiveView(hasEvent);
  if (!hasEvent) ShowNoEvents();
  return true;
}

bool EventNewsEntry::SetupCollectReward() {
  return SetupFirst(NewspaperUI::GetCompletedEvents(), View::Rewards);
}
bool EventNewsEntry::SetupNewEvent() {
  return SetupFirst(NewspaperUI::GetEventsStartingToday(), View::Running);
}
bool EventNewsEntry::SetupEndingEvent() {
  return SetupFirst(NewspaperUI::GetEventsEndingToday(), View::Running);
}
bool EventNewsEntry::SetupCurrentEvent() {
  return SetupFirst(NewspaperUI::GetActiveEvents(), View::Running);
}
bool EventNewsEntry::SetupPreviewEvent() {
  return SetupFirst(NewspaperUI::GetPreviewEvents(), View::ComingSoon);
}

bool EventNewsEntry::SetupFirst(const std::vector<Ref<QorvEventInstance>>& a_events, View a_view) {
  const auto news = std::ranges::find_if_not(a_events, [](const auto& a_event) { return IsOldNews(*a_event); });
  if (news == a_events.end()) return false;
  m_displayingEvent = *news;
  SetupEventPanel(*m_displayingEvent);
  ShowView(a_view);
  SetupActiveView(true);
  OnEnabled();
  return true;
}

void EventNewsEntry::SetupEventPanel(const QorvEventInstance& a_event) {
  const QorvEventTemplate* event = a_event.Template();
  if (!event) return;
  UIUtils::SetText(m_eventTitleTxt, event->TitleText);
  SpriteDisplayData::UpdateImage(m_eventBannerImg, event->m_thumbnailTID);
}
void EventNewsEntry::SetupActiveView(bool a_active) {
  UIUtils::SetActive(m_activeTransform, a_active);
  UIUtils::SetActive(m_noEventsTransform, !a_active);
  SetTappable(a_active);
}
// In small towns, events run that the player cannot take part in yet.
void EventNewsEntry::ShowNoEvents() {
  const PlayerData* player = PlayerData::Current();
  const bool hasAccess = player && player->QorvEventData && player->QorvEventData->m_hasAccess;
  UIUtils::SetText(m_noEventsTxt, New<LocalizationText>("News", hasAccess ? "NoEvents" : "EventsLater"));
  UIUtils::SetMadlibArgs(m_noEventsTxt, "NUM", TownDataManager::Get().EventsUnlockLevel(), true);
}
void EventNewsEntry::ShowView(View a_view) {
  UIUtils::SetActive(m_rewardsAvailableTransform, a_view == View::Rewards);
  UIUtils::SetActive(m_activeEventTransform, a_view == View::Running);
  UIUtils::SetActive(m_comingSoonTransform, a_view == View::ComingSoon);
}

Routine EventNewsEntry::UpdateTimeCR() {
  const auto showTime = [](const Ref<Label>& a_label, const std::optional<QorvTime>& a_end) {
    if (a_end) LocSettings::Current().FormatWithTime(a_label, a_end->AsDateTime() - TimeUtility::Server());
  };
  while (true) {
    const DateTime now = TimeUtility::Server();
    const QorvEventInstance& event = *m_displayingEvent;
    if (IsOldNews(event)) {
      m_timeCR = {};
      Init();  // starts a new routine
      co_return;
    }
    const QorvEventState state = event.GetEventState(now);
    if (state == QorvEventState::GracePeriod) {
      ShowView(View::Rewards);
      showTime(m_rewardsAvailableTimeTxt, event.GMTGracePeriodEndTime);
    } else if (state == QorvEventState::Active) {
      ShowView(View::Running);
      showTime(m_activeEventTimeTxt, event.GMTActiveEndTime);
    }
    co_await RealSeconds(1);
  }
}

void EventNewsEntry::OnClicked() {
  if (!m_displayingEvent) return;
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->OpenEvents(m_displayingEvent->m_templateId);
  if (ClosePanel) ClosePanel("Events");
}

}  // namespace qorv
