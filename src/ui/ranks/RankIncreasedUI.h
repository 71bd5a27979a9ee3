// Tells the player that he has risen to a higher rank.
#pragma once

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class RankIncreasedUI final : public QorvBaseUI {
  QORV_TYPE(RankIncreasedUI, QorvBaseUI)
 public:
  static void OpenRankIncrease();
};

}  // namespace qorv
