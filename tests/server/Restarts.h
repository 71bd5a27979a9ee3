// Starts the game several times on one device. The server and the device's files remain, while each run has its own
// process.
#pragma once

#include "tests/server/Journey.h"

namespace qorv {

struct Restarts : testing::Test {
  const DateTime now = Clock::Utc();  // the server uses the real time
  LocalServer server;

  explicit Restarts(const LocalServer::Options& a_server = {});
  // Runs the game once, starting in the player's town.
  void Play(const std::function<void()>& a_run) const;
};

}  // namespace qorv
