// Somebody who has never played, and does what he is shown: he taps what a hand points at, follows it where it goes,
// reads on, and lets his fighters loose. Where nothing is shown he does what the screen asks for, and goes back when
// that leads nowhere.
#pragma once

#include <random>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

class SceneObject;

class Newcomer {
 public:
  explicit Newcomer(uint32_t a_seed = 1) : m_random(a_seed) {}

  // One thing, and a moment to look at what came of it. False: there was nothing to do.
  bool Act();
  // Where he is: the running tutorial and its steps, "1042/Open/Tap"; empty without one.
  static std::string Where();
  static bool ReadMessage();  // over everything else; false: there is none

  std::string name = "Oakham";  // of his town
  float thinks = 1;             // seconds before each thing
  int losses = 0;               // so many of the fights without help he breaks off at once
  bool sendsNobody = false;     // in the first fight without help

 private:
  bool FollowHand();
  bool Answer();
  bool Fight();
  bool IsLost();
  bool LeaveOpened();
  static bool Return();

  std::mt19937 m_random;
  size_t m_sent = 0;
  std::string m_place;  // where he was when he did the last thing
  int m_tries = 0;      // things done there
};

}  // namespace qorv
