// Asks the player, at two points of his way over the map, what could be better. It asks nothing yet.
#pragma once

namespace qorv {

struct ImprovementSurvey {
  static void CheckDisplaySurvey() {}  // on each return to a region
};

}  // namespace qorv
