// Checks whether the player's town is shown with no screen open, and which buttons lead there.
#pragma once

#include <functional>
#include <span>
#include <string>

namespace qorv {

struct HomeState {
  static std::string Blocker();      // returns what covers or replaces the town, or an empty string
  static std::string PendingWork();  // describes pending requests and loads
  static bool IsIdle();              // returns true if all actions are sent and answered
  // Sends all actions and runs the game with `a_pass` until IsIdle; returns false after a timeout.
  static bool SendActions(const std::function<void(float)>& a_pass);
  // Returns the ends of the names of buttons that usually close a screen, the best first.
  static std::span<const char* const> CloseButtons();
};

}  // namespace qorv
