// The whole game with its server, in the folder of the application: whoever starts it there again goes on with the same
// player, at the time at which he stopped.
#pragma once

#include <string>

#include "server/LocalServer.h"
#include "support/TestClock.h"

namespace qorv {

class Life {
 public:
  // A player of content/players, on a server of his own with that content, or on that of the life in the folder "host".
  Life(const std::string& a_player, const std::string& a_content, const std::string& a_host);
  ~Life();
  Life(const Life&) = delete;
  Life& operator=(const Life&) = delete;

  void Start();

  static void Pass(float a_seconds, float a_frame = 0.1f);
  // Hours at once: with the game open, or away from it.
  void Forward(int32_t a_seconds);
  void Sleep(int32_t a_seconds);
  // Clock and server go by whichever is ahead. Written down.
  void Keep();
  // Puts what the server and the device know by now into another folder, where a second life can go on from here.
  static void CopyTo(const std::string& a_folder);

  const LocalServer& Server() const { return m_server; }

 private:
  TestClock m_clock;
  LocalServer m_server;
};

}  // namespace qorv
