// One rank in the list of what ranks bring: its icon, and the units that it unlocks. The summary of a battle shows the
// units of a new rank with it.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class RankRewardsRankEntry final : public Component {
  QORV_TYPE(RankRewardsRankEntry, Component)
 public:
  RankRewardsRankEntry() = default;

  // a_parent: the list that it is a part of; may be none.
  void RefreshView(int32_t a_bandID, Component* a_parent, bool a_showsUnits);
};

}  // namespace qorv
