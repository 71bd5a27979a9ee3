// The whole game on the real content, with a game server, as a player meets it: from his town on, by fingers.
#pragma once

#include <gtest/gtest.h>

#include "client/start/QorvSimClient.h"
#include "server/LocalServer.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "support/TestFingers.h"
#include "support/TestGameServer.h"
#include "support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

struct Journey : testing::Test, TestFingers {
  const DateTime now = Clock::Utc();  // as the server has it
  TestClock clock;
  LocalServer server;

  explicit Journey(const LocalServer::Options& a_server = {});
  // Whoever ends at home reads there what he has: no counter is left behind.
  void TearDown() override;
  // As far as the player's town, with whatever server there is.
  static void StartClient();
  static void LoadGame(const char* a_scene = "MainMenu");  // its two halves
  static void WaitForTown();

  static GameInstance& Game() { return *Current::Game(); }
  // The one of that type that is open.
  template <class Screen>
  static TestScreen Seen() {
    return TestScreen(MainUICanvas::Instance()->Owner().GetInChildren<Screen>());
  }

  // Until nothing covers the game any more.
  template <class Test>
  static void Wait(Test a_waits) {
    TestGameServer::Frames(a_waits);
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(4);  // the camera arrives
  }

  // For the server: the content with other players. Each edit puts a text of a player's record in place of another.
  struct Edit {
    std::string player;
    std::string from;
    std::string to;
  };
  static std::string ContentWith(const std::vector<Edit>& a_edits);
  // Fighters of a new player who win his first fights.
  static Edit StrongArmy() { return {"Trained", "\"LVL\": 1,", "\"LVL\": 8,"}; }

  // From the look at the town before a fight to the end of it: sends whoever there is energy for to that tile, counted
  // from the middle. It lies behind most towns.
  static void BeginFight();
  static void Fight(int32_t a_column = 14, int32_t a_row = 3, int32_t a_stars = 4);  // until it is over, or has these
  // A fight that was chosen, with the way back to the town by a tap. Gives the stars.
  static int32_t Win(Vector2 a_tap = {568, 40});  // beside the result
  static int32_t WinFirstFight();                 // at the first point of the map, from the town
  static Vector2 OpenFirstPoint();                // whose pixel it gives

  // Of all that is stored of the player, once the server was told of everything.
  static void ExpectSameOn(const LocalServer& a_server);
};

}  // namespace qorv
