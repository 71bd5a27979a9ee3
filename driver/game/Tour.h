// Visits everything that a player can reach from his town without changing anything: the town, its screens with their
// tabs, the world map and the maps of unlocked regions.
#pragma once

#include <functional>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

class Tour {
 public:
  // `a_pass` must run the game for the given number of seconds.
  explicit Tour(std::function<void(float)> a_pass) : m_pass(std::move(a_pass)) {}

  // Returns a description of each place, one line per visible object. Starts and ends in the town.
  std::string DescribeAll();
  void GoHome();  // mostly by the back key

 private:
  void WaitUntilIdle();  // until all animations and loads have ended
  void Describe(const std::string& a_place);
  bool Open(const std::string& a_button);  // returns false if the button is not visible
  void VisitTabs(const std::string& a_place);
  void OpenWorldMap();
  void VisitMaps();
  void Tap(Vector2 a_at) const;

  std::function<void(float)> m_pass;
  std::string m_text;
};

}  // namespace qorv
