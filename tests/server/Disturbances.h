// Faults and events that can interrupt the player, for DisturbancesTest.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "server/Listener.h"

namespace qorv {

struct Journey;

// A situation that the player was in before, and a call from it whose response is late.
struct PendingCall {
  std::string situation;
  std::string call;
};

struct Disturbance {
  std::string name;
  // The fault for the calls of the situation. If empty, their responses are held back until `happen` has run.
  std::optional<Fault> fault = std::nullopt;
  std::function<void(Journey&)> interrupt = nullptr;
  std::function<void()> after = nullptr;           // called once the calls are answered
  std::function<void(Journey&)> before = nullptr;  // called before the player's last touch
  std::vector<PendingCall> pendingCalls = {};      // calls that are pending from before
  Fault held = {.what = Fault::Hold};

  static const std::vector<Disturbance>& All();
};

}  // namespace qorv
