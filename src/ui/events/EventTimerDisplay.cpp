#include "ui/events/EventTimerDisplay.h"

#include <optional>

#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/TimeUtility.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/events/LiveEvents.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

QORV_DESCRIBE(EventTimerDisplay) {
  QORV_FIELDS(m_container, m_timeText, m_nameText);
}
QORV_DESCRIBE(EventButtonTimer) {}
QORV_DESCRIBE(PVPButtonEventTimer) {
  QORV_FIELDS(m_leaderboardCapacityTxt);
}

Event<> EventTimerDisplay::OnFoundEvent;

EventTimerDisplay::EventTimerDisplay() = default;
EventTimerDisplay::~EventTimerDisplay() = default;

QorvEventInstance* EventTimerDisplay::ActiveEvent() const {
  return m_eventForTimer.Get();
}
bool EventTimerDisplay::IsTimerActive() const {
  return m_container && m_container->Active();
}
void EventTimerDisplay::ShowTimer(bool a_show) {
  UIUtils::SetActive(m_container, a_show);
}
void EventTimerDisplay::EventEnteredGracePeriod() {
  if (TownHUDUI* town = Screens::TownHUD()) town->CheckForLeaderboardEventEnd();
}

bool EventTimerDisplay::IsUnderWay(const QorvEventInstance& a_event) {
  const QorvEventTemplate* kind = a_event.Template();
  return kind && !a_event.HasEventEnded() && !a_event.IsEventInGracePeriod() &&
         kind->m_timerDisplayMode != QorvEventTemplate::TimerDisplayMode::ComingSoon;
}

// --- Finding the event that ends first ---

void EventTimerDisplay::OnStarted() {
  ShowTimer(false);
  Start(InitializeCR());
}
Routine EventTimerDisplay::InitializeCR() {
  co_await While([] { return !Current::Player(); });
  m_initialized = true;
  SearchForEvents();
}
void EventTimerDisplay::OnEnabled() {
  OnFoundEvent.Add(this, &EventTimerDisplay::OnTimerFoundEvent);
  QorvEventData::OnSynced.Add(this, &EventTimerDisplay::OnEventsSynced);
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &EventTimerDisplay::SearchForEvents);
  }
  if (m_initialized) SearchForEvents();
}
void EventTimerDisplay::OnDisabled() {
  OnFoundEvent.Remove(this, &EventTimerDisplay::OnTimerFoundEvent);
  QorvEventData::OnSynced.Remove(this, &EventTimerDisplay::OnEventsSynced);
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Remove(this, &EventTimerDisplay::SearchForEvents);
  }
  m_timerCR.Stop();
}

int EventTimerDisplay::Compare(const Ref<QorvEventInstance>& a_x, const Ref<QorvEventInstance>& a_y) {
  const DateTime x = a_x->GMTActiveEndTime->AsDateTime(), y = a_y->GMTActiveEndTime->AsDateTime();
  return x < y ? -1 : y < x ? 1 : 0;
}

Ref<QorvEventInstance> EventTimerDisplay::FindFirst() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->QorvEventData || !LiveEvents::AreEnabled()) return nullptr;
  Ref<QorvEventInstance> first;
  for (const Ref<QorvEventInstance>& event : player->QorvEventData->m_events) {
    const bool isWanted = event && event->GMTActiveEndTime && EventMeetsRequirements(*event);
    if (isWanted && (!first || Compare(event, first) < 0)) first = event;
  }
  return first;
}
void EventTimerDisplay::SearchForEvents() {
  m_timerCR.Stop();
  m_eventForTimer = FindFirst();
  ShowTimer(m_eventForTimer != nullptr);
  if (!m_eventForTimer) return;
  if (m_eventForTimer->Template()) UIUtils::SetText(m_nameText, m_eventForTimer->Template()->TitleText);
  m_timerCR = Start(UpdateTimerCR(m_eventForTimer));
  OnFoundActiveEvent();
  OnFoundEvent.Raise();
}
void EventTimerDisplay::OnTimerFoundEvent() {
  if (m_initialized && !m_eventForTimer) SearchForEvents();
}

// A new event may end before the current one. If the current event has already ended, UpdateTimerCR searches for the
// next one.
void EventTimerDisplay::OnEventsSynced() {
  if (!m_initialized || (m_eventForTimer && m_eventForTimer->HasEventEnded())) return;
  const Ref<QorvEventInstance> first = FindFirst();
  const bool isFollowed = first && m_eventForTimer ? first->Identifier()->Matches(*m_eventForTimer->Identifier())
                                                   : first == m_eventForTimer;
  if (!isFollowed) SearchForEvents();
}

// Updates the text only when it changes: once per minute, and every second in the last minute.
Routine EventTimerDisplay::UpdateTimerCR(Ref<QorvEventInstance> a_event) {
  const DateTime end = a_event->GMTActiveEndTime->AsDateTime();
  std::optional<TimeSpan> shown;
  while ((end - TimeUtility::Server()).TotalSeconds() > 0) {
    const TimeSpan left = end - TimeUtility::Server();
    if (!shown || left.Hours() != shown->Hours() || left.Minutes() != shown->Minutes() || left.TotalMinutes() < 1) {
      LocSettings::Current().FormatWithTime(m_timeText, left);
      shown = left;
    }
    co_await Seconds(1);
  }
  m_eventForTimer = nullptr;
  EventEnteredGracePeriod();
  SearchForEvents();  // also stops this routine: no co_await may follow
}

// --- PVPButtonEventTimer ---

PVPButtonEventTimer::PVPButtonEventTimer() = default;
PVPButtonEventTimer::~PVPButtonEventTimer() = default;

bool PVPButtonEventTimer::EventMeetsRequirements(const QorvEventInstance& a_event) const {
  return IsUnderWay(a_event) && a_event.IsLeaderboardEvent();
}
void PVPButtonEventTimer::OnFoundActiveEvent() {
  UIUtils::SetEnabled(m_leaderboardCapacityTxt, false);
}

}  // namespace qorv
