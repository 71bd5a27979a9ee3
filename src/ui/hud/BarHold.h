// Keeps bars at the top at what they show, from the moment a gain is booked until the player sees it arrive. Whoever is
// to show the gain keeps this. Once he lets it go, or goes himself, each bar that nobody else holds counts to what the
// player has. Showers hold their bar themselves (ResourceShower).
#pragma once

#include <memory>
#include <vector>

#include "foundation/types/Enums.h"

namespace qorv {

class BarHold {
 public:
  BarHold() = default;                         // none
  explicit BarHold(Enums::RTYPE a_type);       // NONE: all of them
  static BarHold Except(Enums::RTYPE a_type);  // all others

 private:
  std::vector<std::shared_ptr<void>> m_bars;  // a copy is one more holder
};

}  // namespace qorv
