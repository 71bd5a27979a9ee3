// What can come between a player and what he does (DisturbancesTest).
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/Listener.h"

namespace qorv {

struct Journey;

// What he has begun in another situation before, and one of its calls, whose answer is late.
struct Unanswered {
  std::string situation;
  std::string call;
};

struct Disturbance {
  std::string name;
  // What becomes of the calls of the situation. Without it they are held until the rest has happened.
  std::optional<Fault> fault = std::nullopt;
  std::function<void(Journey&)> happen = nullptr;
  std::function<void()> follow = nullptr;           // once they are answered
  std::function<void(Journey&)> precede = nullptr;  // before the player's last touch
  std::vector<Unanswered> unanswered = {};          // since before he came here
  Fault held = {.what = Fault::Hold};

  static const std::vector<Disturbance>& All();
};

}  // namespace qorv
