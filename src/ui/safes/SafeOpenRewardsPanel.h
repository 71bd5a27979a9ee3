// The reward that the reveal of safes shows at the moment.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class SafeOpenRewardsPanel final : public Component {
  QORV_TYPE(SafeOpenRewardsPanel, Component)
 public:
};

}  // namespace qorv
