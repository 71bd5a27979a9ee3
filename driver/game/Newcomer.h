// Simulates a new player who follows the tutorial: he taps where the hand points, follows its drags, closes speeches
// and deploys units. Without a hint, he does what the screen asks for, and goes back if that has no effect.
#pragma once

#include <random>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

class Newcomer {
 public:
  explicit Newcomer(uint32_t a_seed = 1) : m_random(a_seed) {}

  // Performs one action and waits a moment. Returns false if there was nothing to do.
  bool Act();
  // Returns the running tutorial and its steps, such as "1042/Open/Tap", or an empty string.
  static std::string Where();
  static bool ReadMessage();  // closes the topmost message; returns false if there is none

  std::string name = "Oakham";  // name that he gives to the town
  float thinks = 1;             // seconds before each action
  int losses = 0;               // number of fights without help that he gives up at once
  bool sendsNobody = false;     // if true, he deploys no units in the first fight without help

 private:
  bool FollowHand();
  bool Answer();
  bool Fight();
  bool IsLost();
  bool LeaveOpened();
  static bool Return();

  std::mt19937 m_random;
  size_t m_sent = 0;
  std::string m_place;  // tutorial step at the last action
  int m_tries = 0;      // number of actions in this step
};

}  // namespace qorv
