// In the list of live events: the safe that the player's guild fills together.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class GuildSafeEventEntry final : public Component {
  QORV_TYPE(GuildSafeEventEntry, Component)
};

}  // namespace qorv
