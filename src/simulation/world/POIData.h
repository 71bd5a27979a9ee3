// Describes a battle at a point of interest: the layout, rules, level, environment, music, cinematics, and the citizens
// lent to the attacker. MakeTownData creates the town that is attacked.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/types/Enums.h"
#include "simulation/world/CinematicActorEntry.h"
#include "simulation/world/POIGrid.h"

namespace qorv {

class CombatRulesTemplate;
class DeploymentZone;
class DeploymentZoneContainer;
class GameInstance;
class GridData;
class LocalizationText;
class LogSubSystem;
class RoadTileOccupant;
class TileOccupant;
class TownData;
class TownInstance;

// Holds the map of a battle and the zones around it as one unit. Call PreSave before the described
// fields are written and PostLoad after they are read, since the grid's cells are not a field
// themselves but are rebuilt from its encoded ones.
class POILayoutData : public Object {
  QORV_TYPE(POILayoutData, Object)
 public:
  POILayoutData();
  ~POILayoutData() override;

  void PreSave();
  void PostLoad();
  // Also adds a deployment zone on each side if there are none.
  POIGrid& CreateGrid(int32_t a_sizeX, int32_t a_sizeY);
  void Rotate(POIGrid::RotateDirection a_direction);
  // Needs no grid size, because it turns the rectangle around the corner between cells -1 and 0.
  static void RotateZone(DeploymentZone& a_zone, POIGrid::RotateDirection a_direction);

  // CreateGrid and Rotate replace this object, so fetch it again after either call instead of
  // keeping a pointer to it.
  Ref<POIGrid> Grid;
  // Must not be null for CreateGrid and Rotate, which use it unchecked.
  Ref<DeploymentZoneContainer> Deployment;
};

class POILockedCitizenData : public Object {
  QORV_TYPE(POILockedCitizenData, Object)
 public:
  POILockedCitizenData() = default;
  POILockedCitizenData(int32_t a_templateID, int32_t a_level, bool a_forceLevel)
      : TemplateID(a_templateID), Level(a_level), ForceLevel(a_forceLevel) {}
  // The town must already have its Data, which is used without a check.
  void GrantLockedCitizen(TownInstance& a_town) const;

  // LockedCitizenIDs leaves out an entry whose id is 0 or less.
  int32_t TemplateID = 0;
  int32_t Level = 0;
  bool ForceLevel = false;
};

// A strip along one edge of a layout.
class POIDeploymentZone : public Object {
  QORV_TYPE(POIDeploymentZone, Object)
 public:
  // The values index the name table in NewZone (POIData.cpp), so a new direction or another order
  // must be matched there.
  enum class Directions : int32_t { North, East, South, West };

  POIDeploymentZone() = default;
  POIDeploymentZone(int32_t a_width, int32_t a_offset) : Width(a_width), Offset(a_offset) {}
  bool Enabled() const { return Width > 0; }

  // Number of cells along the edge. ParseDeploymentZones skips a strip of width 0, the default.
  int32_t Width = 0;
  int32_t Offset = 0;  // measured clockwise from the start of the edge
};
QORV_ENUM(POIDeploymentZone::Directions)

class POIData : public Object {
  QORV_TYPE(POIData, Object)
 public:
  static constexpr const char* POIDirName = "POIs";
  static constexpr const char* POIPath = "POIs/";
  static constexpr const char* POIDataPath = "ServerJSONFiles/POIs/";
  static constexpr const char* POIExtension = ".json";
  static constexpr const char* DEFAULT_TOWN_NAME = "DefaultTown";
  static constexpr const char* DEFAULT_TOWN_SAVE_LOC = "/Bundles/DefaultTowns/";
  static constexpr int32_t DEFAULT_CINEMATIC_STAGE_TID = 616928224;
  static LogSubSystem& SubSys;

  POIData();
  explicit POIData(std::string a_fileName);
  ~POIData() override;
  void Clear();

  const std::string& FileName() const { return m_fileName; }
  // Leaves DebugName as it is; only the constructor that takes a file name derives one from it.
  void SetFileName(std::string a_fileName) { m_fileName = std::move(a_fileName); }
  static std::string DebugNameFromFileName(std::string_view a_fileName);

  int32_t CombatRuleID() const { return m_combatRuleID; }
  void SetCombatRuleID(int32_t a_id);  // ignores an id without rules
  CombatRulesTemplate* Rules() const;  // the generic rules if its own are missing
  int32_t MinStarsForVictory() const;
  int32_t InitialCombatTime() const;
  // Returns 0 if there are no rules at all, so check the value before dividing by it.
  float EnergyRechargeTime() const;
  int32_t InitialEnergy() const;
  std::optional<std::vector<int32_t>> LockedCitizenIDs() const;  // nullopt instead of an empty list
  bool HasAnyCinematics() const;
  static std::string POIDamageLeaderboardName(std::string_view a_poiName);
  static std::string POITimeLeaderboardName(std::string_view a_poiName);

  using Edges = std::vector<std::pair<POIDeploymentZone::Directions, POIDeploymentZone>>;
  // The zones come back in the order of a_zones. A direction may occur more than once, which puts
  // several strips on one edge.
  static std::vector<Ref<DeploymentZone>> ParseDeploymentZones(const Edges& a_zones, const POIGrid& a_grid);

  // --- The town that is attacked ---
  static Ref<TownData> MakeTownData(POIData* a_poiData, GameInstance* a_game, bool a_bAddToNodeGraph);
  static void ReshapeWalls(const std::vector<Ref<TileOccupant>>& a_walls, TownData& a_townData,
                           std::vector<Ref<RoadTileOccupant>>& a_roadOccupants, int32_t a_level, GameInstance* a_game,
                           bool a_bAddToNodeGraph);
  static void ReshapeRoads(const std::vector<Ref<RoadTileOccupant>>& a_occupants, const GridData& a_gridData);
  static bool IsNonEmptyRoad(const TileOccupant* a_occupant);
  static int SortWalls(const TileOccupant& a_lhs, const TileOccupant& a_rhs);

  std::string DebugName;
  std::string SeedPlayerName;
  // Clear, which both constructors run, creates this object and LayoutData anew, so pointers taken
  // earlier no longer belong to this battle.
  Ref<LocalizationText> Name;
  Enums::ENVITYPE EnvironmentType = Enums::ENVITYPE::FOREST;
  int32_t RegionID = -1;
  std::string MusicPlayList;
  std::vector<std::string> AltMusicPlayLists;
  int32_t Level = 0;
  Ref<POILayoutData> LayoutData;
  // Assigning this directly does not refresh m_rules: once rules are cached, Rules goes on
  // returning the old ones. SetCombatRuleID updates both.
  int32_t m_combatRuleID = 1;
  float m_initialCameraDistance = -1;  // used only if greater than 0
  FixedVector3 m_cameraInitialFocalPoint;
  std::vector<Ref<POILockedCitizenData>> m_lockedUnits;
  // HasAnyCinematics tests this id and the two outro ids below; a further kind of cinematic must
  // be added there too.
  int32_t m_introCinematic = -1;
  int32_t m_outroVictoryCinematic = -1;
  int32_t m_outroDefeatCinematic = -1;
  int32_t m_cinematicStageID = DEFAULT_CINEMATIC_STAGE_TID;
  std::vector<CinematicActorEntry> m_cinematicActors;

 private:
  std::string m_fileName;
  // Mutable because Rules is const and fills it on demand. It can hold the generic rules while
  // m_combatRuleID still names a set that was not found.
  mutable Ref<CombatRulesTemplate> m_rules;
};

}  // namespace qorv
