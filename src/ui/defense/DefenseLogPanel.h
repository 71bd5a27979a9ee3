// The list of attacks on the player's town, with their replays.
#pragma once

#include "client/world/WorldMapClientManager.h"
#include "engine/scene/Component.h"

namespace qorv {

class DefenseLogPanel final : public Component {
  QORV_TYPE(DefenseLogPanel, Component)
 public:
  // Where the player was when a replay began, to bring him back there.
  static inline WORLDMAP_STATE ReplayStartLocation = WORLDMAP_STATE::CLOSED;
};

}  // namespace qorv
