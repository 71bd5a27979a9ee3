// Runs the whole game with its server, and saves everything in the application's folder. A new start with the same
// folder continues with the same player at the same time.
#pragma once

#include <string>

#include "driver/TestClock.h"
#include "driver/servers/LocalServer.h"

namespace qorv {

class GameSession {
 public:
  // Plays a player of content/players, either on an own server with the given content, or on the server of another
  // session in the folder `a_host`.
  GameSession(const std::string& a_player, const std::string& a_content, const std::string& a_host);
  ~GameSession();
  GameSession(const GameSession&) = delete;
  GameSession& operator=(const GameSession&) = delete;

  void Start();

  static void Pass(float a_seconds, float a_frame = 0.1f);
  // Advances the clock at once: Forward with the game open, Suspend with the game in the background.
  void Forward(int32_t a_seconds);
  void Suspend(int32_t a_seconds);
  // Synchronizes the clocks of the game and the server to the later one, and saves the time.
  void SyncClocks();
  void RestartServer();  // which then loads its content again, like a new release
  // Copies the data of server and device to another folder, where a second session can continue from this state.
  static void CopyTo(const std::string& a_folder);

  const LocalServer& Server() const { return m_server; }

 private:
  TestClock m_clock;
  LocalServer m_server;
};

}  // namespace qorv
