// The authored description of one kind of building, including walls, gates and the town hall. Defence towers use the
// subclass TowerDataTemplate. BuildingData and BuildingInstance refer to the template, which does not change after
// loading. BuildingManager provides the templates.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "foundation/types/Enums.h"
#include "simulation/combat/deployment/DeploymentType.h"
#include "simulation/units/EMovementType.h"

namespace qorv {

class BuildingData;
class BuildingInstance;
class GameInstance;
class LocalizationText;
class LogSubSystem;
class NodeBlock;
class SceneObject;
class TownData;
class TownDataTemplate;

enum class WallType : int32_t { NotAWall, Straight, Corner, Cross, Tee, Gate };
QORV_ENUM(WallType)
enum class PlacementType : int32_t { None, Construction, Tower };
QORV_ENUM(PlacementType)
enum class BuildingClass : int32_t { Building, Wall, Gate };
QORV_ENUM(BuildingClass)

class BuildingTemplate : public Object {
  QORV_TYPE(BuildingTemplate, Object)
 public:
  // A point at a building: where units enter, where shots hit or where summoned units appear.
  struct Node {
    QORV_STRUCT(Node)
    std::string m_name = "Node";
    FixedVector3 m_pos;  // relative to the centre of the footprint
    FixedVector3 m_fwd{1, 0, 0};
    FixedVector3 m_eulerAngles;

    Node() = default;
    explicit Node(const SceneObject& a_transform);

    // These apply the rotation of the building.
    FixedVector3 GetLocalPosition(const BuildingInstance& a_building) const;
    FixedVector3 GetPosition(const BuildingInstance& a_building) const;
    FixedVector3 GetForwardVector(const BuildingInstance& a_building) const;
  };

  static constexpr int32_t DEFENSE_TOWER_SLOT_ID = 999;
  static constexpr int32_t GENERIC_SMALL_BUILDING_ID = 1;
  static constexpr int32_t GENERIC_MEDIUM_BUILDING_ID = 2;
  static constexpr int32_t GENERIC_LARGE_BUILDING_ID = 3;
  static constexpr std::string_view BUILDING_TABLE = "Buildings";
  static constexpr std::string_view STRING_KEY_FORMAT = "00000";
  static constexpr std::string_view DESCRIPTION_TABLE = "BuildingDescriptions";
  static constexpr std::string_view SUMMARY_TABLE = "BuildingSummaries";
  static constexpr std::string_view ICON_LOCATION = "Sprites/UI/Buildings/";

  // Possible values of Identifier.
  static constexpr std::string_view TOWN_HALL_IDENTIFIER = "TownHall";
  static constexpr std::string_view WORKSHOP_IDENTIFIER = "ConstructionYard";
  static constexpr std::string_view HOSPITAL_IDENTIFIER = "Hospital";
  static constexpr std::string_view CAFE_IDENTIFIER = "Cafe";
  static constexpr std::string_view DINER_IDENTIFIER = "Diner";
  static constexpr std::string_view PIZZERIA_IDENTIFIER = "Pizzeria";
  static constexpr std::string_view GUN_TOWER_IDENTIFIER = "GunTower";
  static constexpr std::string_view ROCKET_TOWER_IDENTIFIER = "RocketTower";
  static constexpr std::string_view FLAME_TOWER_IDENTIFIER = "FlameTower";
  static constexpr std::string_view CANNON_TOWER_IDENTIFIER = "CannonTower";
  static constexpr std::string_view MORTAR_TOWER_IDENTIFIER = "MortarTower";
  static constexpr std::string_view SR_GUN_TOWER_IDENTIFIER = "SR_GunTower";
  static constexpr std::string_view SR_ROCKET_TOWER_IDENTIFIER = "SR_RocketTower";
  static constexpr std::string_view SR_FLAME_TOWER_IDENTIFIER = "SR_FlameTower";
  static constexpr std::string_view SR_CANNON_TOWER_IDENTIFIER = "SR_CannonTower";
  static constexpr std::string_view SR_MORTAR_TOWER_IDENTIFIER = "SR_MortarTower";
  static constexpr std::string_view THEATER_IDENTIFIER = "MovieTheater";
  static constexpr std::string_view PETSHELTER_IDENTIFIER = "PetShelter";
  static constexpr std::string_view TAVERN_IDENTIFIER = "Tavern";
  static constexpr std::string_view FARM_IDENTIFIER = "Farm";
  static constexpr std::string_view FOOD_STORE_IDENTIFIER = "FoodStore";
  static constexpr std::string_view METAL_GENERATOR_IDENTIFIER = "Salvage";
  static constexpr std::string_view METAL_STORE_IDENTIFIER = "SalvageStore";
  static constexpr std::string_view GOO_GENERATOR_IDENTIFIER = "GooProduction";
  static constexpr std::string_view GOO_STORE_IDENTIFIER = "GooStorage";
  static constexpr std::string_view COINS_GENERATOR_IDENTIFIER = "CoinProduction";
  static constexpr std::string_view COINS_STORE_IDENTIFIER = "CoinStore";
  static constexpr std::string_view BANK_IDENTIFIER = "Bank";
  static constexpr std::string_view SATELITE_IDENTIFIER = "SatelliteStation";
  static constexpr std::string_view RESEARCH_IDENTIFIER = "ResearchLab";
  static constexpr std::string_view ARMORY_IDENTIFIER = "Armory";
  static constexpr std::string_view HOUSE_IDENTIFIER = "House";
  static constexpr std::string_view GRAVEYARD_IDENTIFIER = "Graveyard";
  static constexpr std::string_view VAULT = "Vault";
  static constexpr std::string_view DEFENSE_POST_IDENTIFIER = "DefensePost";
  static constexpr std::string_view RADIO_TOWER_IDENTIFIER = "RadioTower";
  static constexpr std::string_view BARRACK_IDENTIFIER = "MonsterBarracks";
  static constexpr std::string_view RAIDCAR_IDENTIFIER = "Raid";
  static constexpr std::string_view SUMMONER_IDENTIFIER = "SummoningGraveyard";
  static constexpr std::string_view SR_SUMMONER_IDENTIFIER = "SR_SummoningGraveyard";
  static constexpr std::string_view LOCKSMITH_IDENTIFIER = "Locksmith";
  static constexpr std::string_view LIGHTNING_TOWER_IDENTIFIER = "LightningTower";
  static constexpr std::string_view TUTORIAL_TOWN_HALL_IDENTIFIER = "4x4_TUTORIAL_POI_GooRefinery_00";
  static constexpr std::string_view TUTORIAL_ENEMY_TOWN_HALL_IDENTIFIER = "4x4_TUTORIAL_POI_GooRefineryEnemy_00";
  static constexpr std::string_view TUTORIAL_LOCKSMITH_IDENTIFIER = "3x3_TUTORIAL_Support_GooPump_00";
  static constexpr std::string_view TUTORIAL_RAID_IDENTIFIER = "3x3_TUTORIAL_Support_GooPump_01";

  static LogSubSystem& SubSys;

  BuildingTemplate();
  ~BuildingTemplate() override;

  // --- Identity ---
  std::string Function;  // determines the class of its records
  int32_t TemplateID = 0;
  std::string m_buildingIdentifier;
  std::string DebugName;
  std::vector<std::string> Themes;

  // --- Appearance and texts ---
  int32_t PrefabID = 0;      // not used; see BuildingAppearanceTemplate::m_prefabID
  int32_t AltPrefabID = -1;  // town hall of an enemy; less than 1: none
  int32_t DefaultAppearanceID = 0;
  int32_t InspectionSpriteTID = 0;
  Ref<LocalizationText> DisplayName;
  Ref<LocalizationText> Description;
  Ref<LocalizationText> TextSummary;  // not used

  // --- Grid ---
  IntVector2 Dimension;  // in tiles, along x and z of the world
  bool m_canBeMoved = true;
  bool m_hasSkirt = false;  // units can walk on the outer edge of the footprint
  qorv::WallType m_WallType = qorv::WallType::NotAWall;
  PlacementType m_placementType = PlacementType::None;
  int32_t m_placementCost = 0;
  int32_t m_maxCopies = 0;
  int32_t m_nodeBlockIndex = 0;
  Ref<NodeBlock> m_nodes;

  // --- Battle ---
  std::vector<int32_t> HealthProgression;  // starting with level 1
  bool m_aoeAttack = true;
  int32_t m_defenseLevel = 0;
  bool m_blocksView = true;
  EMovementType m_movementType = EMovementType::Ground;  // attackers must be able to hit this type
  Enums::DAMAGEMODCAT m_modifiedDamageCategory = Enums::DAMAGEMODCAT::NONE;
  Enums::TARGETINGCATEGORY m_targetingCategory = Enums::TARGETINGCATEGORY::BUILDING;
  // The deployment zone around the building while it stands. DeploymentDimesnion is the margin in tiles on each side of
  // the footprint; less than 1: no zone.
  IntVector2 DeploymentDimesnion;
  qorv::DeploymentType DeploymentType = qorv::DeploymentType::Invalid;
  int32_t DeploymentPriority = 0;

  Ref<BuildingTemplate> UpgradeToTemplate;  // not used: buildings have no upgrades

  virtual PlacementType LinkedBuildingPlacementType() const { return PlacementType::None; }
  virtual int32_t LinkedBuildingPlacementCost() const { return 0; }
  virtual bool WantsDefenseTowerCounts() const { return TemplateID == DEFENSE_TOWER_SLOT_ID; }
  virtual int32_t GetHealthForLevel(int32_t a_level) const;

  std::string DisplayNameKey() const;
  FixedVector2 DimensionFixedVector() const { return {Dimension.X, Dimension.Y}; }
  FixedVector2 TileOffset() const;
  int32_t SizeClass() const { return Dimension.X; }
  int32_t PlacementCost() const { return m_placementCost > 0 ? m_placementCost : 0; }
  bool RequiresTowerDeploymentArea() const { return m_placementType == PlacementType::Tower; }
  qorv::BuildingClass BuildingClass() const;
  const std::string& Identifier() const { return m_buildingIdentifier; }
  bool CanUpgrade() const { return static_cast<bool>(UpgradeToTemplate); }
  BuildingTemplate* NextUpgrade() const { return UpgradeToTemplate.Get(); }
  std::array<int32_t, 4> PurchasePrices() const { return {}; }
  std::array<int32_t, 4> UpgradePrices() const { return {}; }
  bool IsFodderBuilding() const { return Function == "Fodder"; }
  bool IsTowerSupport() const { return Function == "TowerSupport"; }
  bool IsDefenseBuilding() const;
  bool IsEntertainment() const { return m_buildingIdentifier == THEATER_IDENTIFIER; }
  bool IsFood() const;
  bool IsResourceTarget() const { return false; }
  bool IsStarBuilding() const;  // if true, the records always have the StarBuilding flag
  int32_t GetInspectionIcon() const { return InspectionSpriteTID; }
  int32_t GetBuildingMaxIncrease(const TownDataTemplate& a_levelData) const;
  bool HasCommonPlacementCost(const BuildingTemplate& a_other) const;

  // Returns the class of its records. Throws if Function is unknown.
  const TypeInfo& DataType() const;
  static const TypeInfo& GetTypeFromFunction(const std::string& a_function);
  Ref<BuildingData> CreateData(TownData* a_townData);
  Ref<BuildingInstance> CreateInstance(GameInstance* a_game);
  Ref<BuildingInstance> CreateInstance(TownData* a_townData);
  Ref<BuildingInstance> CreateInstance(GameInstance* a_game, int32_t a_level);  // without a building id
  Ref<BuildingInstance> CreateInstance(Ref<BuildingData> a_record, GameInstance* a_game);

  static Node CreateNode(FixedValue a_x, FixedValue a_z);  // faces the centre
  // Returns the centre of the footprint if a_x and a_y are its lowest tile.
  FixedVector3 GetBuildingPositionForTilePosition(int32_t a_x, int32_t a_y) const;
  FixedVector3 GetBuildingPositionForTilePosition(IntVector2 a_tile) const {
    return GetBuildingPositionForTilePosition(a_tile.X, a_tile.Y);
  }

 private:
  mutable const TypeInfo* m_dataType = nullptr;
};

// The nodes of one model. Several templates can share them.
class NodeBlock : public Object {
  QORV_TYPE(NodeBlock, Object)
 public:
  std::vector<BuildingTemplate::Node> m_entryNodes;
  std::vector<BuildingTemplate::Node> m_impactNodes;
  std::vector<BuildingTemplate::Node> m_spawnNodes;
};

}  // namespace qorv
