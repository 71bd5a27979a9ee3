// Keeps resource bars (ResourceHUD) from showing a gain between the moment when it is booked and the moment when the
// player sees it arrive. Payments are still shown. When the last holder of a bar is released or destroyed, the bar
// counts to the player's balance. ResourceShower holds its bar itself.
//
//   BarHold hold(Enums::RTYPE::GOLD);  // before the gain is booked
//   hold = {};                         // the gain is displayed now
#pragma once

#include <memory>
#include <vector>

#include "foundation/types/Enums.h"

namespace qorv {

class BarHold {
 public:
  BarHold() = default;                         // holds no bar
  explicit BarHold(Enums::RTYPE a_type);       // NONE: holds all bars
  static BarHold Except(Enums::RTYPE a_type);  // holds all other bars

 private:
  std::vector<std::shared_ptr<void>> m_bars;  // a copy is another holder
};

}  // namespace qorv
