// An area of the home town in which towers may stand. It grows with the town's level, and so does the energy that its
// towers may cost together.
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
  std::vector<LevelData> m_levels;  // of level 1 first

  std::vector<IntVector2> GetTilesAtLevel(int32_t a_level) const { return GetTiles(0, a_level); }
  // By the levels after a_beginLevel, which is 1 at least, up to a_endLevel.
  std::vector<IntVector2> GetAddedTiles(int32_t a_beginLevel, int32_t a_endLevel) const;
  int32_t GetEnergy(int32_t a_level) const;  // c_noLimit: as much as one likes
  int32_t GetMaxEnergy() const { return m_levels.empty() ? 0 : m_levels.back().m_totalEnergy; }

 private:
  std::vector<IntVector2> GetTiles(int32_t a_beginLevel, int32_t a_endLevel) const;
};

// The area of a live town, with the buildings that stand in it.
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
  int32_t GetRemainingEnergy() const;  // c_noLimit without a limit
  bool ContainsTile(IntVector2 a_tile) const;
  // What stands in the area may move within it.
  bool CanPlaceBuilding(const BuildingData& a_data, IntVector2 a_gridPos) const;
  void PlaceBuilding(BuildingData& a_data);
  void RemoveBuilding(BuildingData& a_data);

 private:
  bool Contains(const BuildingData& a_data) const;

  int32_t m_level;
};

}  // namespace qorv
