// Runs the whole game with the real content and a local server, and plays it by touch, starting in the player's town.
#pragma once

#include <gtest/gtest.h>

#include "client/start/QorvSimClient.h"
#include "driver/game/GameStart.h"
#include "driver/game/TestFingers.h"
#include "driver/servers/LocalServer.h"
#include "driver/servers/TestGameServer.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

struct Journey : testing::Test, TestFingers, GameStart {
  const DateTime now = Clock::Utc();  // the server uses the real time
  TestClock clock;
  LocalServer server;

  explicit Journey(const LocalServer::Options& a_server = {});
  // If the test ends in the town, checks that the counters show the player's real balances.
  void TearDown() override;

  static GameInstance& Game() { return *Current::Game(); }
  // Returns the open screen of this type. Its IsOpen() is false if there is none.
  template <class Screen>
  static TestScreen Seen() {
    return TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<Screen>());
  }

  // Runs frames while `a_waits` returns true, then until no loading screen is visible.
  template <class Test>
  static void Wait(Test a_waits) {
    TestGameServer::Frames(a_waits);
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(4);  // until the camera has stopped
  }

  // Starts the fight from the preview of the town. Fight then deploys all units that the energy allows at the given
  // tile, relative to the centre. The default tile is behind most towns.
  static void BeginFight();
  static void Fight(int32_t a_column = 14, int32_t a_row = 3,
                    int32_t a_stars = 4);  // until the fight is over or `a_stars` are won
  // Plays a chosen fight, closes its result by a tap and returns to the town. Returns the number of stars.
  static int32_t Win(Vector2 a_tap = {568, 40});  // the default tap is next to the result
  static int32_t WinFirstFight();                 // at the first point of the map, starting in the town
  static Vector2 OpenFirstPoint();                // returns the pixel of the point

  // Checks that the server stores the same player as the client, after sending all actions.
  static void ExpectSameOn(const LocalServer& a_server);
};

// Contains all open screens, for paths that are unique among them.
inline TestScreen AllScreens() {
  return TestScreen(&MainUICanvas::Instance()->Owner());
}

}  // namespace qorv
