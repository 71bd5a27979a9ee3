// A copy of a town's layout and tower slots: taken when the player begins to edit the town, put back when he wants none
// of the changes. TownInstance owns it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class BuildingTemplate;
class GridData;
class TownInstance;

class TownSnapshot {
 public:
  explicit TownSnapshot(const TownInstance& a_town);
  ~TownSnapshot();

  // What costs points: everything that stands there, but towers of several copies once.
  std::vector<const BuildingTemplate*> PaidBuildings() const;
  // The buildings go back into the town that is shown, the tower slots to the player's own. The copy is used up.
  void PutBack(TownInstance& a_town, TownInstance& a_playerTown);

 private:
  struct Kind;

  Ref<GridData> m_grid;
  std::vector<Kind> m_kinds;  // of its buildings: a wall that is moved changes its record
  std::vector<int32_t> m_towerSlots;
};

}  // namespace qorv
