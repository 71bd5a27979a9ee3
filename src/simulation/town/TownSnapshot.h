// A copy of a town's layout and tower slots, taken when the player starts to edit the town. Restores them if the player
// discards the changes. Owned by TownInstance.
#pragma once

#include <cstddef>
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

  size_t BuildingCount() const;
  bool HasTower() const;
  // Returns the templates of all buildings, to add up their placement points. Towers with several copies are included
  // once.
  std::vector<const BuildingTemplate*> PaidBuildings() const;
  // Restores the buildings in a_town and the tower slots in a_playerTown. Can only be called once.
  void Restore(TownInstance& a_town, TownInstance& a_playerTown);

 private:
  struct Kind;

  Ref<GridData> m_grid;
  std::vector<Kind> m_kinds;  // templates of the buildings, because moving a wall changes its record
  std::vector<int32_t> m_towerSlots;
};

}  // namespace qorv
