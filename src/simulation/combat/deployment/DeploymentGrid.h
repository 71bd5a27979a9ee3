// Determines for each tile of a town whether an attacker may place units there. Each tile stores the zones that cover
// it. The zone with the highest priority counts, or the first of several with the same priority.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/combat/deployment/DeploymentType.h"

namespace qorv {

class BuildingInstance;
class CombatEffectParticipant;
class CombatManager;
class DeploymentZone;
class LogSubSystem;
class TownData;

class DeploymentGrid : public Object {
  QORV_TYPE(DeploymentGrid, Object)
 public:
  static LogSubSystem& SubSys;

  DeploymentGrid(const TownData& a_townData, int32_t a_capacity);  // reserves memory for a_capacity zones per tile
  ~DeploymentGrid() override;

  IntVector2 GridMin() const { return m_gridMin; }
  IntVector2 GridMax() const { return m_gridMax; }
  // Resets the grid to the zones with which a battle in that town starts: the town's own zones or else the default
  // ones, and the zones of its buildings.
  void Reset(const TownData& a_town);
  void AddDeploymentZone(DeploymentZone* a_zone);
  void RemoveDeploymentZone(DeploymentZone* a_zone);
  // Sets the zone of a building: the one that its template defines, or a_zone. Replaces the building's previous zone.
  void AddDeploymentZoneForBuilding(const BuildingInstance& a_building);
  void AddDeploymentZoneForBuilding(const BuildingInstance& a_building, Ref<DeploymentZone> a_zone);
  void RemoveDeploymentZoneForBuilding(const BuildingInstance& a_building);

  DeploymentType GetDeploymentType(int32_t a_x, int32_t a_y) const;
  IntVector2 ClampToGridBounds(IntVector2 a_vec) const;
  static IntVector2 WorldToTileCoordinates(FixedVector2 a_world);
  void RegisterCombatListeners(CombatManager& a_combat);
  void UnregisterCombatListeners(CombatManager& a_combat);
  std::string ToTextRepresentation(IntVector2 a_pos) const;  // draws the grid for the log and marks a_pos

 private:
  using Tile = std::vector<Ref<DeploymentZone>>;

  const DeploymentZone* FindZone(int32_t a_x, int32_t a_y) const;
  template <class Change>
  void ForEachTile(const DeploymentZone& a_zone, const Change& a_change);
  size_t Index(int32_t a_x, int32_t a_y) const;
  void OnBuildingDestroyed(CombatEffectParticipant& a_participant);

  IntVector2 m_gridMin;
  IntVector2 m_gridMax;
  IntVector2 m_gridOffset;
  int32_t m_columns;
  int32_t m_rows;
  std::vector<Tile> m_grid;  // stored column by column
  std::map<int32_t, Ref<DeploymentZone>> m_buildingZoneMap;
};

}  // namespace qorv
