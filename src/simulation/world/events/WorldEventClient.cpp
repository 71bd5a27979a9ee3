/*
 * Keeps the list of world events and the leaderboards of their windows up to date with the
 * service. RequestWorldEventsCR does each read: it replaces the list, rebuilds the leaderboard map
 * if the service answered, sets the timer for the next read and calls the callback last. Reported
 * scores wait in a queue until a single uploader routine has sent them, and that routine then
 * starts a read of its own, so that the callback gets the uploaded scores together with a fresh
 * list.
 */
#include "simulation/world/events/WorldEventClient.h"

#include <algorithm>

#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/ports/LoginIDsPort.h"
#include "simulation/ports/LeaderboardPort.h"
#include "simulation/world/events/QorvEventLeaderboardComponentInstance.h"
#include "simulation/world/events/WorldEvent.h"

namespace qorv {

QORV_DESCRIBE(WorldEventClient) {}

Event<> WorldEventClient::OnLeaderboardsUpdated;

static Ref<QVWWW::Request> SendWorldEventRequest(const std::string& a_method, WebForm a_form) {
  const std::string url = ClientConfig::Get().GetVeskarURL(WorldEventClient::c_serviceName) + a_method;
  return QVWWW::RequestContentsWithTransaction(url, LoginIDsPort::Get().CID(), std::move(a_form));
}
static WebForm FormOfAccount() {
  WebForm form;
  form.Add("cid", LoginIDsPort::Get().CID());
  return form;
}

void WorldEventClient::Init(ReceivedWorldEventCallback a_callback) {
  m_isPaused = m_isStopped = false;
  m_worldListUpdatedCallback = std::move(a_callback);
  Start(RequestWorldEventsCR(false));
  // Scores that were reported while the client was stopped have only been queued, so their upload
  // has to be started here.
  if (!m_pendingWorldTaskProgress.empty()) TryUploadWorldEventTasks();
}
void WorldEventClient::Stop() {
  StopAll();
  m_worldEventList.clear();
  m_leaderboardMap.clear();  // they contain the rank of the previous player
  m_isRefreshing = false;
  m_isStopped = true;
  m_updateScheduler = m_worldTaskProgressUploader = {};
  m_worldListUpdatedCallback = nullptr;
}

// --- The list ---

Routine WorldEventClient::RequestWorldEventsCR(bool a_leaderboardsUpdated) {
  m_isRefreshing = true;
  const Ref<QVWWW::Request> request = SendWorldEventRequest("listEvents", FormOfAccount());
  co_await request;
  const bool isSuccess = request && request->Status() == QVWWW::Status::Success;
  // A failed read leaves an empty list, so the next read is due after the maximum delay. The
  // leaderboards of the last successful read stay in the map.
  m_worldEventList = isSuccess ? WorldEvent::ParseListEvents(request->json()) : Events();
  if (isSuccess) UpdateLeaderboards(m_worldEventList);
  // Only a read that follows an upload takes these scores. A scheduled read leaves them in place
  // for the read that the uploader starts.
  const Scores updated = a_leaderboardsUpdated ? std::exchange(m_leaderboardsUpdated, {}) : Scores();
  ScheduleNextUpdate();
  m_isRefreshing = false;
  // This comes last and uses copies, because the callback may stop the client.
  const ReceivedWorldEventCallback callback = m_worldListUpdatedCallback;
  const Events events = m_worldEventList;
  if (callback) callback(isSuccess, isSuccess ? &events : nullptr, a_leaderboardsUpdated ? &updated : nullptr);
}

// Waits for the nearest opening or closing of a window. With 120 seconds to a closing and 300 to
// an opening, the read comes after 121 seconds: the extra second lets the window change first.
// Values of 0 or less are ignored, and without any other value the delay is 601 seconds.
void WorldEventClient::ScheduleNextUpdate() {
  // Reads that the timer did not start also end up here. Without this, the old timer would run on
  // beside the new one.
  m_updateScheduler.Stop();
  int32_t delay = m_maxRefreshTimeInSeconds;
  for (const Ref<WorldEvent>& event : m_worldEventList) {
    for (const int32_t seconds : {event->CurrentWindowClosesSeconds, event->NextWindowOpensSeconds}) {
      if (seconds > 0) delay = std::min(delay, seconds);
    }
  }
  m_updateScheduler = Start(UpdateWorldEventListCR(delay + 1));
}

Routine WorldEventClient::UpdateWorldEventListCR(int32_t a_seconds) {
  // Also checks the server's clock, which keeps running while the device sleeps.
  const DateTime due = TimeUtility::Server() + TimeSpan::FromSeconds(a_seconds);
  const double start = Clock::Real();
  co_await While([&] { return Clock::Real() - start < a_seconds && TimeUtility::Server() < due; });
  // The time may run out during another read or a pause. The scheduled read is then held back, not
  // dropped, and starts once neither applies.
  co_await While([this] { return m_isRefreshing || m_isPaused; });
  // Cleared before the read starts, because that read calls ScheduleNextUpdate, which stops
  // whatever this handle refers to.
  m_updateScheduler = {};
  Start(RequestWorldEventsCR(false));
}

// --- Leaderboards ---

void WorldEventClient::UpdateLeaderboards(const Events& a_events) {
  m_leaderboardMap.clear();
  for (const Ref<WorldEvent>& event : a_events) {
    for (const auto& window : event->ActiveWindows) {
      if (!window->Leaderboard) continue;
      // If two windows share the event name and the end time, the first one keeps its place.
      m_leaderboardMap.try_emplace({event->EventName, window->GMTEndTime}, window->Leaderboard);
    }
  }
  // Set before the event is raised, so that listeners already see the new time.
  m_leaderboardsTime = TimeUtility::Server();
  OnLeaderboardsUpdated.Raise();
}
Ref<EventLeaderboard> WorldEventClient::GetLeaderboard(const std::string& a_eventName,
                                                       const DateTime& a_activeEndTime) const {
  const auto found = m_leaderboardMap.find({a_eventName, a_activeEndTime});
  return found == m_leaderboardMap.end() ? nullptr : found->second;
}

// --- Scores ---

static void AddOnce(WorldEventClient::Scores& a_scores, const Ref<LeaderboardInstanceData>& a_score) {
  const bool isKnown = std::ranges::any_of(a_scores, [&](const auto& a_other) { return a_other->IsSame(*a_score); });
  if (!isKnown) a_scores.push_back(a_score);
}

void WorldEventClient::ReportNewTaskProgress(Ref<LeaderboardInstanceData> a_score) {
  AddOnce(m_pendingWorldTaskProgress, a_score);
  TryUploadWorldEventTasks();
}
// At most one uploader runs. It needs no restart for a new score, because its loop goes on until
// the queue is empty.
void WorldEventClient::TryUploadWorldEventTasks() {
  if (m_isStopped || m_worldTaskProgressUploader.Running()) return;
  m_worldTaskProgressUploader = Start(UploadWorldEventTasksCR());
}

// Scores that are reported in one frame are uploaded together. After the last upload the list is read again.
Routine WorldEventClient::UploadWorldEventTasksCR() {
  co_await NextFrame();
  while (!m_pendingWorldTaskProgress.empty()) {
    // Empties the queue before sending. Scores that are reported during the upload therefore go
    // into the next message.
    const auto message = New<QorvEventWorldEventTaskUploadMessage>(std::exchange(m_pendingWorldTaskProgress, {}));
    for (const auto& score : message->LeaderboardInstanceDatas) AddOnce(m_leaderboardsUpdated, score);
    const auto request = ServerActionManager::SendVTSRequest("QorvEventsAPI/RequestUploadWorldEventTaskProgress",
                                                             {{"a_uploadMessage", Value(message)}}, nullptr,
                                                             {.callNormalCallbackOnFailure = true, .autoRetry = false});
    co_await While([&request] { return !request->IsDone(); });
    co_await NextFrame();
  }
  m_worldTaskProgressUploader = {};
  Start(RequestWorldEventsCR(true));
}

// Takes the name by value, because the routine can outlive the caller's string.
static Routine UpdateProgressCR(std::string a_eventName, int32_t a_count) {
  WebForm form = FormOfAccount();
  form.Add("eventString", a_eventName);
  form.Add("count", a_count);
  const Ref<QVWWW::Request> request = SendWorldEventRequest("updateProgress", std::move(form));
  co_await request;
}
void WorldEventClient::CSRUpdateEventProgress(const std::string& a_eventName, int32_t a_count) {
  Start(UpdateProgressCR(a_eventName, a_count));
}

}  // namespace qorv
