/*
 * Turns the JSON reply with the world events into objects and answers which of an event's time
 * windows applies at a given moment. The small readers throw on malformed data, and
 * ParseListEvents catches this, so a bad reply yields a shorter or empty list instead of an error.
 * Each window starts loading its leaderboard scores as soon as it is read. Windows are sorted by
 * start time, and the searches rely on this because they return the first match.
 */
#include "simulation/world/events/WorldEvent.h"

#include <algorithm>

#include <fmt/format.h>

#include "foundation/json/Json.h"
#include "foundation/time/EpochTimeConversion_Extension.h"
#include "foundation/types/Describe.h"
#include "simulation/ports/LeaderboardPort.h"

namespace qorv {

QORV_DESCRIBE_ENUM(WorldEvent::EventStatus) {
  type.In<WorldEvent>();
  QORV_MEMBERS(WorldEvent::EventStatus, AVAILABLE, REDEMPTION_ONLY, ABORTED);
}
// No fields are described, as ReadEvent fills the object member by member.
QORV_DESCRIBE(WorldEvent) {}
QORV_DESCRIBE(WorldEvent::EventWindow) {
  type.In<WorldEvent>();
}
QORV_DESCRIBE(WorldEventList) {}

// --- Reading the list ---

// Returns the default value if the member is missing or null. Throws if it has the wrong type.
template <class T>
static T ReadMember(const Json& a_object, std::string_view a_name, std::optional<T> (Json::*a_read)() const) {
  const Json& member = a_object[a_name];
  // The default is 0, false or an empty text. A reply without "status" therefore counts as status
  // 0, which ParseListEvents accepts.
  if (member.IsNull()) return T{};
  const std::optional<T> value = (member.*a_read)();
  // Arrays and objects are refused even if the conversion produces a value for them.
  if (!value || member.IsArray() || member.IsObject()) throw JsonError("Invalid value of " + std::string(a_name));
  return *value;
}

static void ExpectObject(const Json& a_json) {
  if (!a_json.IsObject()) throw JsonError("Not an object");
}

// Unlike in ReadMember, a missing member is an error here. An empty array is accepted, so an event
// may have no windows.
static const Json& ReadArray(const Json& a_object, std::string_view a_name) {
  const Json& array = a_object[a_name];
  if (!array.IsArray()) throw JsonError("No " + std::string(a_name));
  return array;
}

// The value counts milliseconds since the start of 1970 in UTC, so 1500 is one and a half seconds
// after it. A missing time reads as 0 and becomes the start of 1970.
static DateTime TryExtractDateTime(const Json& a_window, std::string_view a_name) {
  const int64_t milliseconds = ReadMember(a_window, a_name, &Json::AsInt64);
  if (milliseconds < 0) throw JsonError("The time is before 1970");
  return DateTime::FromUnixMilliseconds(milliseconds);
}

static Ref<WorldEvent::EventWindow> ReadWindow(const Json& a_window) {
  ExpectObject(a_window);
  const auto window = New<WorldEvent::EventWindow>();
  window->GMTStartTime = TryExtractDateTime(a_window, "startTime");
  window->GMTEndTime = TryExtractDateTime(a_window, "endTime");
  window->GMTGracePeriodEndTime = TryExtractDateTime(a_window, "gracePeriodEndTime");
  const Json& leaderboard = a_window["leaderboard"];
  if (!leaderboard.IsNull()) {
    ExpectObject(leaderboard);
    window->Leaderboard =
        LeaderboardPort::Get().CreateLeaderboard(ReadMember(leaderboard, "name", &Json::AsText), leaderboard["ranks"]);
  }
  window->LoadLeaderboard();
  return window;
}

// An exception drops the whole event, but windows that were already read may have started to load
// their scores.
static Ref<WorldEvent> ReadEvent(const Json& a_event) {
  const auto event = New<WorldEvent>();
  event->EventName = ReadMember(a_event, "name", &Json::AsText);
  event->EventId = ReadMember(a_event, "eventId", &Json::AsText);
  event->Title = ReadMember(a_event, "title", &Json::AsText);
  event->Description = ReadMember(a_event, "description", &Json::AsText);
  const EnumMember* status =
      TypeOf<WorldEvent::EventStatus>().FindMember(ReadMember(a_event, "eventStatus", &Json::AsText), true);
  if (!status) throw JsonError("Unknown status");
  event->Status = static_cast<WorldEvent::EventStatus>(status->value);
  event->Active = ReadMember(a_event, "active", &Json::AsBool);
  event->CurrentWindowClosesSeconds = ReadMember(a_event, "currentWindowCloses", &Json::AsInt);
  event->NextWindowOpensSeconds = ReadMember(a_event, "nextWindowOpens", &Json::AsInt);
  for (const Json& window : ReadArray(a_event, "activeWindows").Items()) {
    event->ActiveWindows.push_back(ReadWindow(window));
  }
  // GetActiveOrNextEventWindow needs this order to return the earliest suitable window.
  std::ranges::stable_sort(event->ActiveWindows, {}, &WorldEvent::EventWindow::GMTStartTime);
  return event;
}

std::vector<Ref<WorldEvent>> WorldEvent::ParseListEvents(const Json& a_response) {
  std::vector<Ref<WorldEvent>> events;
  try {
    if (a_response.IsNull() || ReadMember(a_response, "status", &Json::AsInt) != 0) return events;
    // Reading stops at the first invalid event: if the third of five is malformed, the list holds
    // two.
    for (const Json& event : ReadArray(a_response, "events").Items()) events.push_back(ReadEvent(event));
  } catch (const std::exception&) {
    // The events before the invalid one are still returned.
  }
  return events;
}

std::vector<Ref<WorldEvent>> WorldEvent::ParseListEvents(const std::string& a_json) {
  try {
    return ParseListEvents(Json::Parse(a_json));
  } catch (const JsonError&) {
    return {};
  }
}

// --- Windows ---

WorldEvent::EventWindow::EventWindow() = default;
WorldEvent::EventWindow::~EventWindow() = default;

void WorldEvent::EventWindow::LoadLeaderboard() {
  if (!Leaderboard) return;
  // The callback holds a Ref to the window, so the window still exists when the result arrives,
  // even if its event has been released.
  Leaderboard->LoadScores([self = Ref<EventWindow>(this)](bool a_success) { self->m_leaderboardLoaded = a_success; });
}

std::string WorldEvent::EventWindow::ToString() const {
  return fmt::format("GMT StartTime:{} GMT EndTime:{} GMT GracePeriodEndTime{}", GMTStartTime.ToText(),
                     GMTEndTime.ToText(), GMTGracePeriodEndTime.ToText());
}

template <class Test>
static WorldEvent::EventWindow* FindWindow(const WorldEvent::Windows& a_windows, const Test& a_test) {
  const auto found = std::ranges::find_if(a_windows, [&](const auto& a_window) { return a_test(*a_window); });
  return found == a_windows.end() ? nullptr : found->Get();
}
// Take windows from 10 to 20 with grace until 25, and from 30 to 40. At 22 the result is the
// first, at 27 the second, and after the second's grace period it is null. The test against the
// start time matters only if the grace period ends before the start, as when its time is missing.
WorldEvent::EventWindow* WorldEvent::GetActiveOrNextEventWindow(const DateTime& a_utcNow) const {
  return FindWindow(ActiveWindows, [&](const EventWindow& a_window) {
    return a_utcNow < a_window.GMTStartTime || a_utcNow <= a_window.GMTGracePeriodEndTime;
  });
}
// The end time must match exactly, so a window whose end has been moved is not found by its old
// time.
WorldEvent::EventWindow* WorldEvent::GetEventWindowWithEndTime(const DateTime& a_gmtEndTime) const {
  return FindWindow(ActiveWindows, [&](const EventWindow& a_window) { return a_window.GMTEndTime == a_gmtEndTime; });
}
// Judges by the windows alone and ignores Active and Status. Both ends are included but the grace
// period is not, so a window can still be returned by GetActiveOrNextEventWindow when this is
// false.
bool WorldEvent::IsActive(const DateTime& a_now) const {
  return FindWindow(ActiveWindows, [&](const EventWindow& a_window) {
    return a_window.GMTStartTime <= a_now && a_now <= a_window.GMTEndTime;
  });
}

std::string WorldEvent::ToString() const {
  return fmt::format("Name:{} Id:{} Status:{} Active:{}", EventName, EventId, Value(Status).ToText(),
                     Value(Active).ToText());
}

WorldEvent* WorldEventList::GetWorldEvent(std::string_view a_name) const {
  // An event that was read without a name has an empty EventName, which an empty a_name would
  // otherwise match.
  if (a_name.empty()) return nullptr;
  const auto found =
      std::ranges::find_if(m_worldEvents, [&](const auto& a_event) { return a_event->EventName == a_name; });
  return found == m_worldEvents.end() ? nullptr : found->Get();
}

}  // namespace qorv
