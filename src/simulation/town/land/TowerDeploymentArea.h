// An area of the home town in which defence towers can be placed. Its tiles and the energy available for its towers
// depend on the level of the town.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class BuildingData;

class TowerDeploymentArea final : public Object {
  QORV_TYPE(TowerDeploymentArea, Object)
 public:
  static constexpr int32_t c_noLimit = -1;

  struct LevelData {
    QORV_STRUCT(LevelData)
    std::vector<IntVector2> m_addedTiles;
    int32_t m_totalEnergy = 0;
  };

  TowerDeploymentArea() : TowerDeploymentArea(1) {}
  explicit TowerDeploymentArea(int32_t a_maxLevel) : m_levels(static_cast<size_t>(a_maxLevel)) {}

  int32_t TemplateID = 0;
  bool m_allowTowerCopies = false;
  std::string m_debugName;
  std::vector<LevelData> m_levels;  // starting with level 1

  std::vector<IntVector2> GetTilesAtLevel(int32_t a_level) const { return GetTiles(0, a_level); }
  // Returns the tiles that are added after a_beginLevel, up to and including a_endLevel. a_beginLevel is at least 1.
  std::vector<IntVector2> GetAddedTiles(int32_t a_beginLevel, int32_t a_endLevel) const;
  int32_t GetEnergy(int32_t a_level) const;  // c_noLimit: unlimited
  int32_t GetMaxEnergy() const { return m_levels.empty() ? 0 : m_levels.back().m_totalEnergy; }

 private:
  std::vector<IntVector2> GetTiles(int32_t a_beginLevel, int32_t a_endLevel) const;
};

// A deployment area in a running game, with the buildings that it contains.
class TowerDeploymentAreaInstance final : public Object {
  QORV_TYPE(TowerDeploymentAreaInstance, Object)
 public:
  TowerDeploymentAreaInstance(Ref<TowerDeploymentArea> a_template, int32_t a_level);
  ~TowerDeploymentAreaInstance() override;

  const Ref<TowerDeploymentArea> Template;
  std::vector<IntVector2> m_tiles;
  std::vector<Ref<BuildingData>> m_containedBuildings;
  int32_t m_containedEnergy = 0;
  Event<> EnergyChanged;

  void LevelDeployArea(int32_t a_newLevel);
  bool HasEnergyLimit() const { return Template->GetEnergy(m_level) != TowerDeploymentArea::c_noLimit; }
  int32_t GetRemainingEnergy() const;  // c_noLimit: unlimited
  bool ContainsTile(IntVector2 a_tile) const;
  // Buildings that are already in the area can always be moved within it.
  bool CanPlaceBuilding(const BuildingData& a_data, IntVector2 a_gridPos) const;
  void PlaceBuilding(BuildingData& a_data);
  void RemoveBuilding(BuildingData& a_data);

 private:
  bool Contains(const BuildingData& a_data) const;

  int32_t m_level;
};

}  // namespace qorv
