// A game that is started several times on one device: the server and what lies on the device stay, and each run is a
// process of its own.
#pragma once

#include "server/Journey.h"

namespace qorv {

struct Restarts : testing::Test {
  const DateTime now = Clock::Utc();  // as the server has it
  LocalServer server;

  explicit Restarts(const LocalServer::Options& a_server = {});
  // One run, from the player's town on.
  void Play(const std::function<void()>& a_run) const;
};

}  // namespace qorv
