// A look at everything that a player can reach from his town without changing anything: the town itself, its screens
// with their tabs, the world map, the maps of its open regions.
#pragma once

#include <functional>
#include <string>

#include "foundation/math/Vectors.h"

namespace qorv {

class Tour {
 public:
  // The game runs for so many seconds.
  explicit Tour(std::function<void(float)> a_pass) : m_pass(std::move(a_pass)) {}

  // What he sees at each place, a line for each thing. He begins and ends at home.
  std::string Take();
  void GoHome();  // by the back key

 private:
  void Rest();  // until nothing moves or loads
  void Look(const std::string& a_place);
  bool Open(const std::string& a_button);  // false: it is not there
  void SeeTabs(const std::string& a_place);
  void OpenWorld();
  void SeeWorld();
  void Tap(Vector2 a_at) const;

  std::function<void(float)> m_pass;
  std::string m_seen;
};

}  // namespace qorv
