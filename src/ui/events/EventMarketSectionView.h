// One of the four sections in the market of an event. It holds the tiles of its tier.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class EventMarketSectionView final : public Component {
  QORV_TYPE(EventMarketSectionView, Component)
};

}  // namespace qorv
