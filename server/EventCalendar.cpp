#include "server/EventCalendar.h"

#include <algorithm>
#include <optional>
#include <span>

#include "foundation/files/Files.h"
#include "server/GameServer.h"
#include "simulation/world/events/WorldEvent.h"

namespace qorv {

constexpr char c_board[] = "Event";
constexpr char c_finalRanks[] = "ranks";

// The client identifies a leaderboard by the end of its event.
std::string EventCalendar::Window::Board() const {
  return c_board + event + std::to_string(end.ToUnixMilliseconds());
}

EventCalendar::EventCalendar(GameServer& a_server)
    : m_server(a_server),
      m_now(a_server.Now()),
      m_content(Json::Parse(Files::Read(a_server.Settings().content + "/server/Events.json"))) {
  for (const Json& entry : m_content["calendar"].Items()) Add(entry);
}

void EventCalendar::Add(const Json& a_entry) {
  Window window;
  window.event = a_entry["event"].AsText().value_or("");
  window.isRanked = a_entry["isRanked"].AsBool().value_or(false);
  const auto started = m_server.State().Query("select * from events where name = ? and grace_end >= ?", window.event,
                                              m_now.ToUnixMilliseconds());
  if (!started.empty()) {
    window.start = DateTime::FromUnixMilliseconds(started[0].Integer("start"));
    window.end = DateTime::FromUnixMilliseconds(started[0].Integer("end"));
    window.graceEnd = DateTime::FromUnixMilliseconds(started[0].Integer("grace_end"));
    m_windows.push_back(window);
    return;
  }
  const auto hours = [&](const char* a_name) { return TimeSpan::FromHours(a_entry[a_name].AsNumber().value_or(0)); };
  DateTime first;
  if (!DateTime::TryParse(a_entry["firstStart"].AsText().value_or(""), first)) return;
  first = first.WithKind(DateTimeKind::Utc);
  const TimeSpan every = hours("everyHours");
  const int64_t turn = every > TimeSpan() && first < m_now ? (m_now - first).Ticks() / every.Ticks() : 0;
  for (const int64_t i : {turn, turn + 1}) {
    window.start = first + TimeSpan(every.Ticks() * i);
    window.end = window.start + hours("hours");
    window.graceEnd = window.end + hours("graceHours");
    if (m_now <= window.graceEnd) m_windows.push_back(window);
    if (every <= TimeSpan()) return;
  }
}

void EventCalendar::Start(const std::string& a_event, TimeSpan a_length, TimeSpan a_grace) {
  const auto start = m_now.ToUnixMilliseconds();
  const auto end = start + static_cast<int64_t>(a_length.TotalMilliseconds());
  m_server.State().Execute("insert or replace into events values (?, ?, ?, ?)", a_event, start, end,
                           end + static_cast<int64_t>(a_grace.TotalMilliseconds()));
}

// --- Lists of events ---

Ref<WorldEventList> EventCalendar::ForModel() const {
  auto list = New<WorldEventList>();
  for (const Window& window : m_windows) {
    Ref<WorldEvent> event(list->GetWorldEvent(window.event));
    if (!event) {
      event = New<WorldEvent>();
      event->EventName = window.event;
      list->m_worldEvents.push_back(event);
    }
    const auto part = New<WorldEvent::EventWindow>();
    part->GMTStartTime = window.start;
    part->GMTEndTime = window.end;
    part->GMTGracePeriodEndTime = window.graceEnd;
    event->ActiveWindows.push_back(part);
  }
  return list;
}

static int32_t SecondsTo(const DateTime& a_now, const DateTime& a_moment) {
  return static_cast<int32_t>((a_moment - a_now).TotalSeconds()) + 1;
}

Json EventCalendar::ForClient() const {
  Json events = Json::Array();
  for (const Window& window : m_windows) {
    const std::span<Json> listed = Player::Items(events);
    const auto known =
        std::ranges::find_if(listed, [&](const Json& a_event) { return a_event["name"].AsText() == window.event; });
    Json& event = known != listed.end()
                      ? *known
                      : events.Add(Json::Object({{"name", window.event},
                                                 {"eventId", window.event},
                                                 {"title", window.event},
                                                 {"description", ""},
                                                 {"eventStatus", "AVAILABLE"},
                                                 {"active", window.start <= m_now && m_now <= window.end},
                                                 {"currentWindowCloses", 0},
                                                 {"nextWindowOpens", 0},
                                                 {"activeWindows", Json::Array()}}));
    const bool hasBegun = window.start <= m_now;
    if (hasBegun) {
      event.Set("currentWindowCloses", SecondsTo(m_now, m_now <= window.end ? window.end : window.graceEnd));
    } else {
      event.Set("nextWindowOpens", SecondsTo(m_now, window.start));
    }
    Json part = Json::Object({{"startTime", window.start.ToUnixMilliseconds()},
                              {"endTime", window.end.ToUnixMilliseconds()},
                              {"gracePeriodEndTime", window.graceEnd.ToUnixMilliseconds()}});
    if (window.isRanked && hasBegun) {
      part.Set("leaderboard", Json::Object({{"name", window.Board()}, {"ranks", Ranks(window.Board())}}));
    }
    Player::Member(event, "activeWindows").Add(std::move(part));
  }
  return events;
}

// --- Leaderboards ---

bool EventCalendar::IsBoard(const std::string& a_name) {
  return a_name.starts_with(c_board);
}

std::vector<Player> EventCalendar::SimulatedParticipants() const {
  std::vector<Player> participants;
  for (const Json& name : m_content["raiders"].Items()) {
    participants.push_back(
        m_server.SimulatedPlayer(name.AsText().value_or(""), "raider-" + std::to_string(participants.size() + 1)));
  }
  return participants;
}

// Returns the player's points, or nothing if he does not take part in the event.
static std::optional<int32_t> PointsOf(const Player& a_player, const EventCalendar::Window& a_window) {
  const auto isOfWindow = [&](const Json& a_end) {
    return static_cast<int64_t>(a_end.AsNumber().value_or(0)) == a_window.end.ToUnixMilliseconds();
  };
  const Json& events = a_player.record["QorvEventData"];
  for (const Json& event : events["m_events"].Items()) {
    if (event["m_sourceWorldEvent"].AsText() != a_window.event || !isOfWindow(event["GMTActiveEndTime"])) continue;
    const Json& parts = events["m_activeLeaderboardContainer"]["m_componentInstances"];
    for (const Json& part : parts.Items()) {
      const Json& owner = part["m_instanceIdentifier"];
      if (owner["TemplateId"].AsInt() == event["m_templateId"].AsInt() && isOfWindow(owner["GMTActiveEndTime"])) {
        return part["m_progressBarInstance"]["PRG"].AsInt().value_or(0);
      }
    }
  }
  return std::nullopt;
}

Json EventCalendar::Ranks(const std::string& a_board) const {
  const auto window = std::ranges::find_if(m_windows, [&](const Window& a) { return a.Board() == a_board; });
  return window == m_windows.end() ? Json::Array() : Ranks(*window);
}

int32_t EventCalendar::FinalRank(const Window& a_window, const std::string& a_handle) const {
  Json ranks = m_server.LoadValue(c_finalRanks, a_window.Board());
  if (ranks.IsNull()) {
    ranks = Json::Object();
    const Json board = Ranks(a_window);
    for (const Json& score : board.Items()) ranks.Set(score["playerId"].AsText().value_or(""), score["rank"]);
    m_server.StoreValue(c_finalRanks, a_window.Board(), ranks);
  }
  return ranks[a_handle].AsInt().value_or(0);
}

void EventCalendar::ResetFinalRanks() const {
  for (const Window& window : m_windows) {
    if (window.end < m_now) continue;
    m_server.State().Execute("delete from notes where kind = ? and id = ?", c_finalRanks, window.Board());
  }
}

Json EventCalendar::Ranks(const Window& a_window) const {
  struct Score {
    Json who;
    int32_t points;
  };
  std::vector<Score> scores;
  // The simulated participants earn their points evenly over time. Another one leads each week.
  const std::vector<Player> participants = SimulatedParticipants();
  const double passed = (m_now - a_window.start).TotalSeconds() / (a_window.end - a_window.start).TotalSeconds();
  const auto first = static_cast<size_t>(a_window.end.ToUnixMilliseconds() / 604'800'000);
  constexpr int32_t c_maxPoints = 240;
  for (size_t i = 0; i < participants.size(); ++i) {
    const auto share = static_cast<double>(participants.size() - 1 - i) / static_cast<double>(participants.size());
    scores.push_back({m_server.Identity(participants[(first + i) % participants.size()]),
                      static_cast<int32_t>(c_maxPoints * share * share * std::clamp(passed, 0.0, 1.0))});
  }
  // The last entry must be below all participants, even those without points, because clients never show it.
  if (!scores.empty()) scores.back().points = -1;
  for (const Player* player : m_server.Players()) {
    const std::optional<int32_t> points = PointsOf(*player, a_window);
    if (points) scores.push_back({m_server.Identity(*player), *points});
  }
  std::ranges::stable_sort(scores, std::greater(), &Score::points);
  Json ranks = Json::Array();
  for (const Score& score : scores) {
    Json entry = score.who;
    entry.Set("score", std::max(0, score.points));
    entry.Set("rank", static_cast<int32_t>(ranks.Items().size()) + 1);
    entry.Set("total", static_cast<int32_t>(scores.size()));
    entry.Set("timestamp", std::to_string(m_now.ToUnixMilliseconds()));
    ranks.Add(std::move(entry));
  }
  return ranks;
}

}  // namespace qorv
