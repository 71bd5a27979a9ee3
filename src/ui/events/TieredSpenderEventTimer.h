// Counts down an event in which the player is rewarded step by step for what he buys. Shown on the shop's button.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class TieredSpenderEventTimer final : public Component {
  QORV_TYPE(TieredSpenderEventTimer, Component)
};

}  // namespace qorv
