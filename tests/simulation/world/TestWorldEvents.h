// Adds world events to the live events. Creates lists in the format of the world event service, and the leaderboards of
// their windows. The player has the same score on all leaderboards.
//
//   TestWorldEvents world;
//   world.Read(world.Event("Race", world.Window(-1, 1, "Board")));   // opened an hour ago, closes in one
#pragma once

#include "simulation/ports/LeaderboardPort.h"
#include "simulation/world/events/WorldEvent.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {

class TestWorldEvents : public TestEvents, public LeaderboardPort {
 public:
  std::optional<EventLeaderboard::Score> score;
  std::vector<std::string> loaded;  // the leaderboards whose scores were requested

  const LeaderboardPort::Installation installed{*this};

  Ref<EventLeaderboard> CreateLeaderboard(const std::string& a_id, const Json&) override {
    return New<Board>(*this, a_id);
  }

  // The times are in hours from now. The grace period lasts one hour.
  std::string Window(double a_opens, double a_closes, const std::string& a_board = "") const {
    const auto in = [this](double a_hours) { return (Now() + TimeSpan::FromHours(a_hours)).ToUnixMilliseconds(); };
    const std::string board = fmt::format(R"(,"leaderboard":{{"name":"{}","ranks":[]}})", a_board);
    return fmt::format(R"({{"startTime":{},"endTime":{},"gracePeriodEndTime":{}{}}})", in(a_opens), in(a_closes),
                       in(a_closes + 1), a_board.empty() ? "" : board);
  }
  static std::string Event(const std::string& a_name, const std::string& a_windows, int32_t a_closesInSeconds = 0,
                           const std::string& a_status = "AVAILABLE") {
    return fmt::format(R"({{"name":"{}","eventStatus":"{}","currentWindowCloses":{},"activeWindows":[{}]}})", a_name,
                       a_status, a_closesInSeconds, a_windows);
  }
  static std::string List(const std::string& a_events) { return R"({"status":0,"events":[)" + a_events + "]}"; }
  static std::vector<Ref<WorldEvent>> Read(const std::string& a_events) {
    return WorldEvent::ParseListEvents(List(a_events));
  }
  Ref<QorvEventUpdateData> Update(const std::string& a_events) const {
    const auto update = New<QorvEventUpdateData>(player, Now());
    update->EventList = New<WorldEventList>(Read(a_events));
    return update;
  }

 private:
  struct Board : EventLeaderboard {
    Board(TestWorldEvents& a_owner, std::string a_id) : owner(a_owner), id(std::move(a_id)) {}
    std::string Id() const override { return id; }
    std::optional<Score> LocalUserScore() const override { return owner.score; }
    void LoadScores(std::function<void(bool)> a_onLoaded) override {
      owner.loaded.push_back(id);
      a_onLoaded(true);
    }
    TestWorldEvents& owner;
    std::string id;
  };
};

}  // namespace qorv
