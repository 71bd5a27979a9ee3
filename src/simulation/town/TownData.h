// The record of a town: the player's town as sent by the server, a point of interest or the town of another player. It
// owns the grid with all buildings. TownInstance works directly on this record.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class DeploymentZoneContainer;
class Experience;
class GridData;
class POIMonsterGroup;
class PlayerTownBuildingData;
class QSJsonReader;
class ResSpawnBuilding;

class TownData : public Object {
  QORV_TYPE(TownData, Object)
 public:
  static constexpr int32_t c_maxTownTileWidth = 32;
  static constexpr int32_t c_maxTownTileHeight = 32;

  TownData() : TownData(c_maxTownTileHeight, c_maxTownTileWidth, false) {}
  TownData(int32_t a_rows, int32_t a_columns, bool a_isPOI);
  explicit TownData(QSJsonReader& a_reader);
  ~TownData() override;

  // Records of other players' towns are not trusted: larger sizes are cut to this one.
  static constexpr int32_t c_largestSide = 256;
  int32_t Rows() const { return std::clamp(m_rows, 0, c_largestSide); }
  int32_t Columns() const { return std::clamp(m_columns, 0, c_largestSide); }
  void Resize(int32_t a_width, int32_t a_height);
  bool IsPOI() const { return m_isPOI; }
  void PrepareForRetry();

  // --- Citizens; lookups prefer temporary ones, which are borrowed for a battle ---
  Ref<CitizenData> CreateCitizen(int32_t a_citizenTemplateId);
  CitizenData* GetCitizenDataByID(int32_t a_citizenTemplateId) const;
  void AddTemporaryCitizen(int32_t a_citizenID, int32_t a_citizenLevel, bool a_forceLevel);
  void RemoveTemporaryCitizens() { m_tempCitizens.clear(); }

  // --- Buildings and towers ---
  PlayerTownBuildingData* GetPlayerTownBuildingData(int32_t a_buildingTemplateID) const;
  PlayerTownBuildingData& GetOrCreatePlayerTownBuildingData(int32_t a_buildingTemplateID);
  DefenseTowerUnitData* GetTowerDataByID(int32_t a_towerId) const;
  // The record of a tower that a combat result has spawned. Each result has one record.
  DefenseTowerUnitData& GetSpawnedTowerDataForResult(ResSpawnBuilding& a_result);
  void ClearSpawnedTowerData() { m_spawedBuildings.clear(); }
  // Returns one record for each tower on the grid. Creates missing records.
  std::vector<Ref<DefenseTowerUnitData>> GetActiveTowers();
  static DeploymentZoneContainer* GetPlayerDeploymentZones();

  Ref<GridData> Grid;
  int32_t Version = 0;
  std::vector<Ref<CitizenData>> AllCitizens;
  std::vector<Ref<DefenseTowerUnitData>> AllDefenseTowers;
  std::vector<Ref<PlayerTownBuildingData>> BuildingLibrary;
  std::optional<std::vector<int32_t>> m_towerSlots;  // template ids; less than 1: empty
  std::string TownName;
  Enums::ENVITYPE Environment = Enums::ENVITYPE::FOREST;
  int32_t DefenseSlotCount = 0;
  int32_t GuardSlotCount = 0;
  int32_t MaxTownGates = 0;
  int32_t MaxTownWalls = 0;
  std::string DamageLeaderboard;
  std::string TimeLeaderboard;
  Ref<Experience> XP;  // its level is the level of the town
  Ref<DeploymentZoneContainer> DeploymentZones;
  int32_t MaxActiveCitizens = 0;
  std::string BackgroundMusic;
  bool Dirty = false;  // true after a battle has started in this town
  bool InitComplete = false;
  float CamStartingDist = -1;
  FixedVector3 CamStartingFocalPoint;
  std::vector<Ref<POIMonsterGroup>> Monsters;

 private:
  int32_t m_rows;
  int32_t m_columns;
  bool m_isPOI;
  std::vector<std::pair<Ref<ResSpawnBuilding>, Ref<DefenseTowerUnitData>>> m_spawedBuildings;
  std::vector<Ref<CitizenData>> m_tempCitizens;
};

}  // namespace qorv
