/*
 * Keeps the player's live events in step with the server. Changed world events, ended mission
 * events and a finished tutorial ask for a sync; requests that come close together are merged by
 * one waiting routine, and the reply replaces the player's whole QorvEventData. Separate routines
 * wait for event ends and for the daily reset. StartAllQorvEventSyncListeners has to come first,
 * because it sets the player that the rest works on. Cancelling clears the player and raises
 * m_cancelCount, by which late replies are recognised and dropped.
 */
#include "simulation/world/events/QorvEventRequestManager.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/LeaderboardPort.h"
#include "simulation/ports/TutorialPort.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventLifetimeController.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/WorldEvent.h"
#include "storage/LocalData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvEventRequestManager::EventRequestSyncType) {
  type.In<QorvEventRequestManager>();
  QORV_MEMBERS(QorvEventRequestManager::EventRequestSyncType, None, WorldEvents, MissionEvents, WorldAndMission);
}
QORV_DESCRIBE(QorvEventRequestManager) {}

static constexpr int32_t c_dailyRetrySeconds = 30;
// The manager whose listeners are running, if there is one. Does not own it, so the destructor has
// to reset it.
static QorvEventRequestManager* s_atWork = nullptr;

static bool IsSyncedByMissions(const QorvEventInstance& a_event) {
  const QorvEventTemplate* kind = a_event.Template();
  // An event whose template is unknown counts as not synced by missions.
  return kind && kind->ControllerType() == QorvEventTemplate::LifetimeControllerType::MISSIONEVENT;
}
// One second after a_time.
static DateTime Past(const QorvTime& a_time) {
  return a_time.AsDateTime() + TimeSpan::FromSeconds(1);
}
// Uses the server's clock. It keeps running while the device sleeps, and may only be set during the wait.
static Routine WaitUntil(DateTime a_moment) {
  co_await While([&a_moment] { return TimeUtility::Server() < a_moment; });
}

// --- Start and end ---

QorvEventRequestManager::~QorvEventRequestManager() {
  if (s_atWork == this) s_atWork = nullptr;
}

void QorvEventRequestManager::StartAllQorvEventSyncListeners(Ref<PlayerData> a_playerData) {
  // Has to come before the members are set. If this manager is already at work, cancelling clears
  // m_playerData and m_canSendRequest again.
  if (s_atWork) s_atWork->CancelAllQorvEventSyncListeners();
  s_atWork = this;
  m_playerData = std::move(a_playerData);
  m_canSendRequest = true;
  if (WorldEventClient* client = WorldEventClient::Instance()) {
    client->Init([self = Ref<Self>(this)](bool, const auto* a_events, const auto* a_leaderboards) {
      self->HandleWorldEventListUpdated(a_events, a_leaderboards);
    });
  }
  for (const Ref<QorvEventInstance>& event : m_playerData->QorvEventData->m_events) {
    // Other events get no timer, because their changes arrive through the world event list. An
    // event with a customer service override no longer follows that list's times, so it is timed
    // here.
    if (IsSyncedByMissions(*event) || event->IsCSROverrideActive()) StartListeningForEventEnd(*event);
  }
  ScheduleNextDailyResetListener();
  const ChallengeData* challenges = m_playerData->Challenges.Get();
  // Missing challenge data counts as an unfinished tutorial. The listener then waits for the last
  // of the initial tutorials.
  if (!challenges || !challenges->HasCompletedTutorial(TutorialPort::Get().FinalInitialTutorialID())) {
    TutorialPort::OnTutorialMarkedComplete.Add(this, &Self::OnInitialTutorialComplete);
  }
}

void QorvEventRequestManager::CancelAllQorvEventSyncListeners() {
  const Ref<Self> self(this);  // stopping the routines may release the last other reference
  // The world event client is shared, so a manager that is no longer at work must not stop it for
  // its successor.
  if (s_atWork == this) {
    s_atWork = nullptr;
    if (WorldEventClient::HasInstance()) WorldEventClient::Instance()->Stop();
  }
  TutorialPort::OnTutorialMarkedComplete.Remove(this, &Self::OnInitialTutorialComplete);
  // The map is taken out of the member first, so nothing that happens while a routine stops can
  // change the map that this loop walks through.
  for (auto& [name, listener] : std::exchange(m_missionEventEndListeners, {})) listener.Stop();
  std::exchange(m_marketLimitReset, {}).Stop();
  std::exchange(m_delayedSyncRequest, {}).Stop();
  m_requestSyncType = EventRequestSyncType::None;
  m_canSendRequest = false;
  m_sendingRequest = nullptr;
  m_playerData = nullptr;
  // Replies compare this with the count at their start. A request sent at count 3 is ignored once
  // the count is 4, even if a new player has been set by then.
  ++m_cancelCount;
}

void QorvEventRequestManager::PauseEventRequests() {
  if (WorldEventClient::HasInstance()) WorldEventClient::Instance()->Pause();
  // A request that is already on its way continues. New ones stay noted in m_requestSyncType while
  // DelayedSyncRequest waits for this flag.
  m_canSendRequest = false;
}
void QorvEventRequestManager::ResumeEventRequests() {
  if (WorldEventClient::HasInstance()) WorldEventClient::Instance()->Resume();
  m_canSendRequest = true;
  if (RequiresAnyEventSync()) RequestSyncEventData();
}

// Syncs the player at once, and again after the reply.
void QorvEventRequestManager::OnInitialTutorialComplete(int32_t a_tutorialID) {
  // Earlier tutorials also raise this event, so the listener stays registered until the final one.
  if (a_tutorialID != TutorialPort::Get().FinalInitialTutorialID()) return;
  TutorialPort::OnTutorialMarkedComplete.Remove(this, &Self::OnInitialTutorialComplete);
  RegisterWorldEventSyncRequest();
  // Goes out directly, without the waiting routine. It therefore leaves m_requestSyncType as it
  // is, and the sync noted there still follows.
  SendSyncEventDataRequest();
}

// --- The sync ---

void QorvEventRequestManager::RequestSync(EventRequestSyncType a_type) {
  if (!m_playerData) return;
  // Types are combined as bits. If world events and mission events are asked for in the same
  // frame, both are noted and one request serves them.
  m_requestSyncType = EventRequestSyncType(int32_t(m_requestSyncType) | int32_t(a_type));
  RequestSyncEventData();
}
void QorvEventRequestManager::RequestSyncEventData() {
  // The handle doubles as a flag: while a routine is waiting, further calls start no second one.
  if (!m_delayedSyncRequest) m_delayedSyncRequest = Runnable::Run(DelayedSyncRequest(this), c_delayedSyncRequest);
}
Routine QorvEventRequestManager::DelayedSyncRequest(Ref<QorvEventRequestManager> a_self) {
  // Waiting for the end of the frame lets other callers add their types before the request is
  // sent.
  co_await EndOfFrame();
  co_await While([&a_self] { return !a_self->m_canSendRequest || a_self->IsSending(); });
  // The types may only be cleared after this call, because it reads them to decide whether the
  // server should update world events.
  a_self->SendSyncEventDataRequest();
  a_self->m_requestSyncType = EventRequestSyncType::None;
  // From here on RequestSyncEventData can start a new routine.
  a_self->m_delayedSyncRequest = {};
}

void QorvEventRequestManager::SendSyncEventDataRequest() {
  m_sendingRequest = ServerActionManager::SendVTSRequest(
      "QorvEventsAPI/SyncEventData", {{"a_updateWorldEvents", Value(RequiresWorldEventUpdate())}},
      [self = Ref<Self>(this), start = m_cancelCount](const ServerActionManager::Response* a_response) {
        const auto reply = a_response->Get<Ref<EventSyncResponse>>();
        // The count also protects the player: cancelling sets m_playerData to null and raises the
        // count, so a reply that passes this check finds a player.
        if (!reply || !reply->EventData || start != self->m_cancelCount) return;
        self->SyncExistingEventData(reply->EventData);
        if (!reply->WorldEventJson.empty() && WorldEventClient::Instance()) {
          WorldEventClient::Instance()->UpdateLeaderboards(WorldEvent::ParseListEvents(reply->WorldEventJson));
        }
        // Comes last, so that it works on the new event data.
        self->UpdateLeaderboardStatus();
      },
      {.onFail = [] {}});  // on failure, the current data is kept
}

// Takes over the server's data as a whole. What only this device knows has to be carried over
// before the old data is replaced.
void QorvEventRequestManager::SyncExistingEventData(Ref<QorvEventData> a_newData) {
  for (const Ref<QorvEventInstance>& event : a_newData->m_events) {
    const QorvEventInstance* known = m_playerData->QorvEventData->FindEventInstance(*event->Identifier());
    // The player may have seen the end of the event after the server sent this data.
    if (known && known->m_seenCompletion) event->m_seenCompletion = true;
    // Known events already have their timer. Only an event that the old data lacks needs one here.
    if (!known && IsSyncedByMissions(*event)) StartListeningForEventEnd(*event);
  }
  m_playerData->QorvEventData = a_newData;
  m_playerData->CostTableData = a_newData->MakePrices();  // otherwise prices would only change at the next start
  // Does nothing if the routine for the reset is already running.
  ScheduleNextDailyResetListener();                       // the first sync brings the first reset time
  LocalData* local = ClientPort::Get().LocalDataContainer();
  if (local) local->OnSyncEventData(a_newData->m_events);
  // Raised at the end, so that listeners see the new events, prices and notification states
  // together.
  QorvEventData::OnSynced.Raise();
}

// --- World events ---

static void Report(const QorvEventTemplate& a_event, const EventLeaderboard& a_leaderboard, int32_t a_state) {
  // The caller must make sure that there is a score. FindScored does this.
  const EventLeaderboard::Score score = *a_leaderboard.LocalUserScore();
  AnalyticsPort::Get().EventLeaderboardStatus(a_event.DebugName, a_leaderboard.Id(), a_state, score.value, score.rank);
}
// Returns null if the player has no score on the leaderboard.
static Ref<EventLeaderboard> FindScored(const QorvEventLeaderboardComponentInstance& a_part) {
  const Ref<EventLeaderboard> leaderboard = a_part.GetLeaderboard();
  return leaderboard && leaderboard->LocalUserScore() ? leaderboard : nullptr;
}

void QorvEventRequestManager::HandleWorldEventListUpdated(const WorldEventClient::Events* a_eventsList,
                                                          const WorldEventClient::Scores* a_leaderboardsUpdated) {
  // Without a list there is nothing to compare, and after a cancel there is no player.
  if (!a_eventsList || !m_playerData) return;
  const auto update = New<QorvEventUpdateData>(m_playerData, TimeUtility::Server());
  update->EventList = New<WorldEventList>(*a_eventsList);
  // Either way the leaderboards get their update: after a sync it happens when the reply arrives,
  // otherwise at once.
  if (m_playerData->QorvEventData->RequiresWorldEventUpdate(*update)) {
    RegisterWorldEventSyncRequest();
  } else {
    UpdateLeaderboardStatus();
  }
  if (!a_leaderboardsUpdated) return;
  for (const Ref<LeaderboardInstanceData>& uploaded : *a_leaderboardsUpdated) {
    const auto* part = m_playerData->QorvEventData->m_activeLeaderboardContainer.Find(*uploaded, uploaded->ComponentID);
    const QorvEventTemplate* event = QorvEventManager::FindEvent(uploaded->TemplateId);
    // Uploaded scores are reported for running leaderboards only. One that has just been joined
    // may have become active through the update above.
    if (!part || !event || part->GetActiveStatus() != QorvEventLeaderboardComponentInstance::ActiveStatus::Active) {
      continue;
    }
    if (const Ref<EventLeaderboard> leaderboard = FindScored(*part)) Report(*event, *leaderboard, 1);
  }
}

// If the last update was long ago, a leaderboard can pass through two states at once.
void QorvEventRequestManager::UpdateLeaderboardStatus() {
  using enum QorvEventLeaderboardComponentInstance::ActiveStatus;
  const QorvEventData& record = *m_playerData->QorvEventData;
  for (const auto& part : record.m_activeLeaderboardContainer.m_componentInstances) {
    const QorvEventTemplate* kind = QorvEventManager::FindEvent(part->EventTemplateID());
    const Ref<EventLeaderboard> leaderboard = kind ? FindScored(*part) : nullptr;
    // Without a score the status does not advance, so the report is made by a later update, once
    // there is one.
    if (!leaderboard) continue;
    // Reporting and advancing belong together, otherwise the same state would be reported at each
    // update. If the event of a joined leaderboard is already over, this block reports 0 and the
    // one below reports 2 in the same pass.
    if (part->GetActiveStatus() == Joined) {
      Report(*kind, *leaderboard, 0);
      part->IncrementActiveStatus();
    }
    const QorvEventInstance* event = record.FindEventInstance(*part);
    // The event may be missing from the player's data. The leaderboard then stays active.
    if (part->GetActiveStatus() == Active && event && event->HasEventEnded()) {
      Report(*kind, *leaderboard, 2);
      part->IncrementActiveStatus();
    }
  }
}

// --- Ends of instances ---

void QorvEventRequestManager::StartListeningForEventEnd(const QorvEventInstance& a_event) {
  // An event without a template has no listener name, and one without a grace period end has no
  // moment to wait for.
  if (!m_playerData || !a_event.Template() || !a_event.GMTGracePeriodEndTime) return;
  const std::string name = a_event.Template()->GetListenerName();
  const auto known = m_missionEventEndListeners.find(name);
  // There is one timer for each name, so calling this again moves the timer. The old one is
  // stopped before the time is checked; an event that is already over ends up without a timer.
  if (known != m_missionEventEndListeners.end()) {
    known->second.Stop();
    m_missionEventEndListeners.erase(known);
  }
  if (TimeUtility::Server() > a_event.GMTGracePeriodEndTime->AsDateTime()) return;
  const DateTime end = Past(*a_event.GMTGracePeriodEndTime);
  // The routine gets copies of the time and the name. It does not depend on the event object,
  // which a sync may replace.
  m_missionEventEndListeners[name] = Runnable::Run(WaitForEventEndTime(this, end, name), name);
}
Routine QorvEventRequestManager::WaitForEventEndTime(Ref<QorvEventRequestManager> a_self, DateTime a_end,
                                                     std::string a_name) {
  // An end at 12:00:00 is waited for until 12:00:01, so the grace period is over when the sync is
  // requested.
  co_await Through(WaitUntil(a_end));
  // Removes the routine's own entry, so that the map lists only timers that are still waiting.
  a_self->m_missionEventEndListeners.erase(a_name);
  a_self->RegisterMissionEventSyncRequest();
}

// --- The daily reset ---

void QorvEventRequestManager::ScheduleNextDailyResetListener() {
  const std::optional<QorvTime>& reset = m_playerData->QorvEventData->m_dailyResetTime;
  // The first sync may not have happened yet, so the time can be missing. A running routine learns
  // the next reset by itself and is not started twice.
  if (m_marketLimitReset || !reset) return;
  m_marketLimitReset = Runnable::Run(WaitForDailyReset(this, *reset), c_marketEventLimitResetListener);
}

// Runs for as long as the listeners do: waits for the reset, asks the server for the next one,
// applies it and starts again. It needs m_playerData, which is why cancelling stops it.
Routine QorvEventRequestManager::WaitForDailyReset(Ref<QorvEventRequestManager> a_self, QorvTime a_reset) {
  while (true) {
    co_await Through(WaitUntil(Past(a_reset)));
    // Shared with the reply's callback, which may still write here after this routine has been
    // stopped.
    const auto next = std::make_shared<std::optional<QorvTime>>();
    const auto request = ServerActionManager::SendVTSRequest(
        "QorvEventsAPI/RequestDailySync", {},
        [next](const ServerActionManager::Response* a_response) { *next = a_response->Get<std::optional<QorvTime>>(); },
        {.onFail = [] {}});
    // The request also ends this wait when it fails. The result is then still empty, the old reset
    // time stays, and the request is repeated after the pause below.
    co_await While([&request] { return !request->IsDone(); });
    if (*next) {
      // The daily missions are renewed, too. Requested first, because their views then wait for the response.
      if (PlayerMissionData* missions = PlayerMissionData::Current()) missions->RequestSyncDailyMissions();
      a_self->m_playerData->QorvEventData->HandleDailyReset(**next);
      // The next round waits for this time. If the reset at midnight brings the following
      // midnight, the routine sleeps for about a day.
      a_reset = **next;
    }
    // Waiting for a reset that is already over would send a request in every frame. The pause does not depend on the
    // server's time, which may still be corrected by years.
    if (a_reset.AsDateTime() <= TimeUtility::Server()) co_await RealSeconds(c_dailyRetrySeconds);
  }
}

// --- Customer service ---

void QorvEventRequestManager::RequestInstance(const std::string& a_call, QVServiceClient::Form a_form,
                                              std::function<void(Ref<QorvEventInstance>)> a_onDone) {
  // Holds a Ref to the manager until the reply, so the callbacks below may use a plain this. They
  // may also use m_playerData unchecked, because a_onDone runs only with an event, a player and an
  // unchanged cancel count.
  const auto onReply = [self = Ref<Self>(this), start = m_cancelCount,
                        a_onDone = std::move(a_onDone)](const ServerActionManager::Response* a_response) {
    const auto event = a_response->Get<Ref<QorvEventInstance>>();
    if (event && self->m_playerData && start == self->m_cancelCount) a_onDone(event);
  };
  ServerActionManager::SendVTSRequest("QorvEventsAPI/" + a_call, std::move(a_form), onReply, {.onFail = [] {}});
}
// Several runs of one template may be listed; the first is taken. The pointer is borrowed from the
// player's current data, so look it up again after each reply.
static QorvEventInstance* FindFirst(const PlayerData& a_player, int32_t a_templateID) {
  const auto& events = a_player.QorvEventData->m_events;
  const auto found = std::ranges::find(events, a_templateID, &QorvEventInstance::m_templateId);
  return found == events.end() ? nullptr : found->Get();
}

void QorvEventRequestManager::CSRRequestForceEventActive(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                                         int32_t a_graceTimeInMin) {
  RequestInstance("CSRRequestForceEventActive",
                  {{"a_eventTemplateID", Value(a_eventTemplateID)},
                   {"a_activeTimeInMin", Value(a_activeTimeInMin)},
                   {"a_graceTimeInMin", Value(a_graceTimeInMin)}},
                  [this](Ref<QorvEventInstance> a_event) {
                    const auto update = New<QorvEventUpdateData>(m_playerData, TimeUtility::Server());
                    m_playerData->QorvEventData->CSRForceAddNewEvent(a_event, *update);
                    // Comes after the event has been added. Timed by its grace period, it leads to
                    // a sync once it is over.
                    StartListeningForEventEnd(*a_event);
                  });
}

void QorvEventRequestManager::CSRRequestModifyEventActiveTime(int32_t a_eventTemplateID, int32_t a_activeTimeInMin,
                                                              int32_t a_graceTimeInMin) {
  RequestInstance("CSRRequestModifyEventActiveTime",
                  {{"a_eventTemplateID", Value(a_eventTemplateID)},
                   {"a_activeTimeInMin", Value(a_activeTimeInMin)},
                   {"a_graceTimeInMin", Value(a_graceTimeInMin)}},
                  [this, a_eventTemplateID](Ref<QorvEventInstance> a_changed) {
                    QorvEventInstance* event = FindFirst(*m_playerData, a_eventTemplateID);
                    if (!event || !a_changed->GMTActiveEndTime) return;
                    // Has to be taken before the times change, since the end time is part of the
                    // identifier. The components are still filed under the old one.
                    const Ref<QorvEventInstanceIdentifier> oldKey = event->Identifier();
                    // Makes StartAllQorvEventSyncListeners time this event later, even if it is
                    // not a mission event.
                    event->EnableCSROverride();
                    event->GMTActiveEndTime = a_changed->GMTActiveEndTime;
                    event->GMTGracePeriodEndTime = a_changed->GMTGracePeriodEndTime;
                    // Reads the grace period end set above, so it must follow it. It replaces the
                    // timer for the old end.
                    StartListeningForEventEnd(*event);
                    const PlayerData& player = *m_playerData;
                    player.QorvEventData->CSRForceChangeComponentTimes(*oldKey, *event->GMTActiveEndTime);
                    // The price data is stored apart from the events and may be missing, so it is
                    // changed separately.
                    if (!player.CostTableData) return;
                    player.CostTableData->CSRForceChangeComponentTimes(*oldKey, *event->GMTActiveEndTime);
                  });
}

void QorvEventRequestManager::CSRForceDecreaseStartTime(int32_t a_eventTemplateID, int32_t a_days) {
  RequestInstance("CSRForceDecreaseStartTime",
                  {{"a_eventTemplateID", Value(a_eventTemplateID)}, {"a_days", Value(a_days)}},
                  [this, a_eventTemplateID](Ref<QorvEventInstance> a_changed) {
                    QorvEventInstance* event = FindFirst(*m_playerData, a_eventTemplateID);
                    // A reply without a start time changes nothing, neither the event nor its
                    // maps.
                    if (!event || !a_changed->GMTActiveStartTime) return;
                    event->GMTActiveStartTime = a_changed->GMTActiveStartTime;
                    // The points of interest carry creation times of their own, which have to move
                    // along with the start. A map without a region returns an empty list and is
                    // passed over.
                    for (const auto& map : m_playerData->QorvEventData->m_activeMapContainer.FindAll(*event)) {
                      for (const Ref<MapPOIData>& point : map->POIs()) {
                        point->CSRSetNewCreateTime(event->GMTActiveStartTime->AsDateTime());
                      }
                    }
                  });
}

}  // namespace qorv
