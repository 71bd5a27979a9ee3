// The leaderboards of world events. The client of the scoring service creates and loads them.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "foundation/Port.h"
#include "foundation/Ref.h"

namespace qorv {

class Json;

class EventLeaderboard : public Object {
  QORV_TYPE(EventLeaderboard, Object)
 public:
  struct Score {
    int64_t value = 0;
    int32_t rank = 0;
  };

  virtual std::string Id() const = 0;
  virtual std::optional<Score> LocalUserScore() const = 0;  // nullopt if the player has no score
  virtual void LoadScores(std::function<void(bool)> a_onLoaded) = 0;
};

class LeaderboardPort : public PortOf<LeaderboardPort> {
 public:
  virtual ~LeaderboardPort() = default;

  // a_ranks: the scores in the format of the scoring service.
  virtual Ref<EventLeaderboard> CreateLeaderboard(const std::string& /*a_id*/, const Json& /*a_ranks*/) {
    return nullptr;
  }
};

}  // namespace qorv
