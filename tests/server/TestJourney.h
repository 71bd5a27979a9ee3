// The whole client before the town of a new player, with the local server behind it, for what a player does there with
// his fingers. The clock stands while the server is asked.
#pragma once

#include "server/LocalServer.h"
#include "support/TestClock.h"
#include "support/TestScreens.h"

namespace qorv {

class TestJourney {
 public:
  TestJourney();

  // Frames until the test no longer holds, and for so long.
  static void Wait(const std::function<bool()>& a_waits);
  static void Pass(float a_seconds);
  // Display pixels; the finger goes there in steps.
  static void Tap(Vector2 a_at);
  static void Drag(Vector2 a_from, Vector2 a_to);
  static Vector2 PixelOf(Vector3 a_inWorld);

  const DateTime now = Clock::Utc();  // as the server has it
  TestClock clock;
  LocalServer server;
};

}  // namespace qorv
