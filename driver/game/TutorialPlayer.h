// Simulates a new player who follows the tutorial: he taps where the hand points, follows its drags, closes speeches
// and deploys units. Without a hint, he does what the screen asks for, and goes back if that has no effect.
#pragma once

#include <random>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

class TutorialPlayer {
 public:
  explicit TutorialPlayer(uint32_t a_seed = 1) : m_random(a_seed) {}

  // Performs one action and waits a moment. Returns false if there was nothing to do.
  bool Act();
  // Returns the running tutorial and its steps, such as "1042/Open/Tap", or an empty string.
  static std::string CurrentStep();
  static bool CloseMessage();  // closes the topmost message; returns false if there is none

  std::string name = "Oakham";  // name that he gives to the town
  float delay = 1;              // seconds before each action
  int fightsToLose = 0;         // number of fights without help that he gives up immediately
  bool needsHints = false;      // if true, he upgrades only highlighted units, and closes windows only with the hand
  bool deploysNoUnits = false;  // if true, he deploys no units in the first fight without help

 private:
  bool FollowHand();
  bool RespondToScreen();
  bool Fight();
  bool IsStuck();
  bool CloseTopScreen();
  static bool ReturnToTown();

  std::mt19937 m_random;
  size_t m_deployed = 0;
  std::string m_lastStep;   // tutorial step at the last action
  int m_actionsInStep = 0;  // number of actions in this step
};

}  // namespace qorv
