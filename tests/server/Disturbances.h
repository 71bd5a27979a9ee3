// What can come between a player and what he does (DisturbancesTest).
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/Listener.h"

namespace qorv {

struct Journey;

struct Disturbance {
  std::string name;
  // What becomes of the calls of the situation. Without it they are held until the rest has happened.
  std::optional<Fault> fault = std::nullopt;
  std::function<void(Journey&)> happen = nullptr;
  std::function<void()> follow = nullptr;           // once they are answered
  std::function<void(Journey&)> precede = nullptr;  // before the player's last touch

  static const std::vector<Disturbance>& All();
};

}  // namespace qorv
