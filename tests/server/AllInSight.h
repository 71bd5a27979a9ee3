// Whether all that a place of the game has can be seen, on displays of five shapes, and all its texts are filled in.
// With QORV_PICTURES=FOLDER each one with a fault leaves a picture there, with frames around the faults.
#pragma once

#include <string>

namespace qorv {

struct AllInSight {
  AllInSight();  // before the game
  static void Expect(const std::string& a_place);
};

}  // namespace qorv
