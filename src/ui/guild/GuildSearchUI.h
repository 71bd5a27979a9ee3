// Where a player without a guild finds one.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class GuildSearchUI final : public Component {
  QORV_TYPE(GuildSearchUI, Component)
 public:
  void PlayRevealAnim(bool a_plays);
  bool LoadingComplete() const { return false; }  // the first guilds are shown
};

}  // namespace qorv
