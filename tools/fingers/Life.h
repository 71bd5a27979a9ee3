// The whole game with its server, in the folder of the application: whoever starts it there again goes on with the same
// player, at the time at which he stopped.
#pragma once

#include <string>

#include "monkey/Server.h"
#include "support/TestClock.h"

namespace qorv {

class Life {
 public:
  Life(const std::string& a_player, const std::string& a_content);  // of content/players; of the server
  ~Life();
  Life(const Life&) = delete;
  Life& operator=(const Life&) = delete;

  void Start();

  static void Pass(float a_seconds, float a_frame = 0.1f);
  // Hours at once: with the game open, or away from it.
  void Forward(int32_t a_seconds);
  void Sleep(int32_t a_seconds);
  // The server's time follows, and is written down.
  void Keep();

  const LocalServer& Server() const { return m_server.Local(); }

 private:
  TestClock m_clock;
  class Server m_server;
};

}  // namespace qorv
