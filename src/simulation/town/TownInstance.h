// A town in a running game: the player's own town, or one that is visited or attacked. It contains all buildings and
// units, so that the other parts of the simulation and the screens can find them. Create an instance, assign it to
// GameInstance::CurrentTown, then call PostConstructInit.
//
// The implementation is split into TownInstance.cpp (creation), TownBuildings.cpp, TownCombatants.cpp, TownTowers.cpp
// (slots and tokens), TownLayout.cpp (deployment zones, reports of defences, placement points), TownCitizens.cpp and
// TownPush.cpp.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/player/ITemplateSlotContainer.h"
#include "simulation/units/BuildingAreas.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

class BattleRecordPvP;
class BuildingData;
class BuildingInstance;
class BuildingTemplate;
class BuildingTileOccupant;
class BuildingView;
class CitizenData;
class CitizenInstance;
class CrystalModificationContainer;
class DeploymentGrid;
class DeploymentZone;
class GameInstance;
class LogSubSystem;
class PurchaseInfo;
class RoadTileOccupant;
class TowerDataTemplate;
class TowerDeploymentAreaInstance;
class TownData;
class TownDataTemplate;
class TownSnapshot;
class UnitInstance;
class UnitTemplate;
struct LevelPayment;
enum class PlacementType : int32_t;
namespace ServerShared {
class EventParticipant;
}

class TownInstance : public Object, public ITemplateSlotContainer {
  QORV_TYPE(TownInstance, Object)
 public:
  static LogSubSystem& SubSys;
  static constexpr int32_t c_deploymentPrefillCount = 4;
  using BuildingList = std::vector<Ref<BuildingInstance>>;
  using Units = std::vector<Ref<UnitInstance>>;
  using Targets = std::vector<Ref<TargetableInstance>>;

  TownInstance(Ref<TownData> a_data, GameInstance* a_game);
  ~TownInstance() override;
  void PostConstructInit();
  // Replaces the game's current town. The grid of a_town must have been created.
  static void LoadNewTown(GameInstance& a_game, Ref<TownData> a_town);
  // Ends combat and removes all units. Required before the town is replaced: units and their targets reference each
  // other, which would keep the town alive, and its units would continue to act in the next town.
  void Leave();
  void Resize(int32_t a_width, int32_t a_height);  // in tiles; also resizes the unit grid and the deployment grid
  void SetupTowerDeloymentAreas();
  void UpdateTowerDeploymentAreaLevel(int32_t a_newLevel);
  TowerDeploymentAreaInstance* GetTowerDeployAreasByID(int32_t a_id) const;
  void InitializeMonsterGroups();
  void ResetDefenderCrystalData();

  std::string DisplayName() const;
  int32_t TownLevel() const;

  // --- Buildings ---
  const BuildingList& Buildings() const { return m_buildings; }  // without walls
  const BuildingList& Walls() const { return m_walls; }
  int32_t ConstructPts() const { return m_constructPts; }  // placement points used by the existing buildings
  int32_t TowerPts() const { return m_towerPts; }
  void AddBuilding(Ref<BuildingTileOccupant> a_building, bool a_rebuildPathData);
  void AddBuildingInstance(BuildingInstance* a_instance);
  Ref<BuildingData> RemoveBuilding(BuildingInstance& a_instance, bool a_rebuildPathData, bool a_triggerDustFx);
  Ref<BuildingData> RemoveBuilding(BuildingTileOccupant& a_occupant, bool a_replaceWithEmpty, bool a_rebuildPathData);
  void RemoveBuildingInstance(BuildingInstance* a_instance);
  // Also removes the linked buildings. Returns the record of the main building.
  Ref<BuildingData> RemoveAllLinkedBuildings(BuildingTileOccupant* a_occupant, bool a_replaceWithEmpty,
                                             bool a_rebuildPathData, bool a_triggerDustFx);
  int32_t GetBuildingQuantity(const BuildingTemplate& a_template) const;  // all walls and gates count as the same kind
  void ResetBuildingQuantities() { m_buildingCount.clear(); }
  BuildingInstance* GetBuildingById(int32_t a_buildingId) const;
  BuildingInstance* GetBuildingByIdentifier(std::string_view a_identifier) const;
  BuildingList GetBuildingListByIdentifier(std::string_view a_identifier) const;
  BuildingView* GetBuildingClientDataByIdentifier(std::string_view a_identifier) const;

  // --- Targets ---
  const Targets& AllTargets() const { return m_targetList; }
  void PopulateBuildingTargets(Targets& a_outTargets, TargetableInstance::TargetingFlags a_targetingType,
                               bool a_bIncludeWalls) const;  // appends to a_outTargets
  int32_t GetBuildingTargetCount(bool a_bIncludeWalls) const;
  BuildingList GetBuildingTargets(bool a_bIncludeWalls) const;
  // GetTargets and GetAllTargetsOnTile replace the contents of the list.
  void GetTargets(TargetListType a_targetListType, bool a_targetsWalls, Targets& a_outTargetList) const;
  const BuildingAreas& AreasOfBuildings() { return CurrentAreas(m_buildingAreas, m_buildings); }
  const BuildingAreas& AreasOfWalls() { return CurrentAreas(m_wallAreas, m_walls); }
  void ClearAreas();  // call after destroyed buildings have been restored
  void GetAllTargetsOnTile(IntVector2 a_tilePos, std::vector<TargetableInstance*>& a_outTargets) const;

  // --- Units ---
  const Units& Attackers() const { return m_attackers; }
  const Units& Defenders() const { return m_defenders; }
  static Ref<UnitInstance> CreateCombatant(GameInstance& a_game, int32_t a_templateID,
                                           TargetableInstance::BattleSide a_side, int32_t a_level, bool a_cinematicMode,
                                           bool a_ressable, bool a_wandering);
  static Ref<CitizenInstance> CreateCombatant(Ref<CitizenData> a_data, GameInstance& a_game, int32_t a_instanceID,
                                              bool a_cinematicMode);
  void AddCombatant(Ref<UnitInstance> a_instance, bool a_protectOnSpawn, TargetableInstance* a_source);
  void Remove(UnitInstance& a_unit);
  void RemoveBattleUnits();
  void RemoveAllUnits();  // also the citizens; call before the unit pool is cleared
  void RemoveDefenders() { RemoveUnits(m_defenders); }
  void StopAllUnits();
  UnitInstance* GetAttackerByID(int32_t a_unitID) const;
  UnitInstance* GetDefenderByID(int32_t a_unitID) const;
  Units ActiveCombatUnits() const;  // attackers first, then defenders
  bool UnitHasCrystal(int32_t a_unitID, int32_t a_minLevel) const;
  void InitializeAttackerCrystalData(const std::vector<Ref<CitizenData>>& a_armyList);
  void ResetAttackerCrystalData();
  // Null if the unit is not a citizen of the attacking army.
  CrystalModificationContainer* GetAttackerCrystalData(int32_t a_citizenID) const;
  void CleanUpAttackerSetListeners();
  void CalculatePush();  // pushes overlapping units apart

  // --- Tower slots ---
  int32_t GetSlotCount() const override;  // the maximum for any town
  int32_t FindOccupant(int32_t a_id) const override { return GetTowerSlot(a_id); }
  int32_t GetOccupant(int32_t a_slot) const override { return GetDefenseTowerBySlotIndex(a_slot); }
  bool ReplaceOccupant(int32_t a_slotIndex, int32_t a_id) override { return SetTowerInSlot(a_slotIndex, a_id); }
  bool SwapSlottedOccupant(int32_t, int32_t) override { return true; }
  bool IsSlotLocked(int32_t) const override { return false; }
  int32_t GetTowerSlotCount() const;
  int32_t GetTowerSlot(int32_t a_towerDataTemplateID) const;
  int32_t GetDefenseTowerBySlotIndex(int32_t a_slotIndex) const;
  void ExpandTowerSlots(int32_t a_additionalSlots);
  bool HasEmptyTowerSlots() const;
  bool IsTowerDeployed(int32_t a_id) const { return GetTowerSlot(a_id) != -1; }
  bool SetTowerInSlot(int32_t a_slot, int32_t a_towerDataTemplateID);

  // --- Towers and their tokens ---
  bool IsTowerOwned(int32_t a_id) const;
  bool PlayerHasTower(int32_t a_templateID) const { return IsTowerOwned(a_templateID); }
  int32_t GetTowerLevel(int32_t a_id) const;
  int32_t GetTowerUpgradeCurrencyCost(int32_t a_id) const;
  int32_t GetTowerUpgradeTokensCost(int32_t a_id) const;
  int32_t GetTowerUpgradeTokensCostForLevel(int32_t a_towerTemplateId, int32_t a_currentTowerLevel) const;
  int32_t GetExperienceGrantedOnUpgrade(int32_t a_id) const;
  // Return true if the player did not own the tower before.
  bool ModifyDefenseTowerRewardTokens(int32_t a_towerDataTemplateID, int32_t a_amount, PurchaseInfo* a_purchaseInfo);
  bool ModifyDefenseTowerRewardTokens(int32_t a_towerDataTemplateID, int32_t a_amount,
                                      const ServerShared::EventParticipant& a_participant);
  // Raises the tower to its next level, see LevelUpCitizen.
  bool LevelUpTower(int32_t a_towerDataTemplateID, const LevelPayment& a_payment);
  int32_t GetRandomDefenseTower() const;
  void CSR_RemoveDefense(int32_t a_towerID);

  // --- Deployment zones (DeploymentGrid) ---
  void ResetDeploymentZones();
  void AddActiveDeploymentZone(Ref<DeploymentZone> a_zone);
  void RemoveActiveDeploymentZone(Ref<DeploymentZone> a_zone);

  // --- Reports of defences ---
  void SetPendingResults(const std::vector<Ref<BattleRecordPvP>>& a_records);
  bool HasPendingResults() const { return !PendingResults.empty(); }
  bool HasUnviewedBattleRecord() const;

  // --- Editing the layout (TownSnapshot) ---
  void TakeTownSnapshot();  // copies the current town and recalculates the placement points
  // True while the player edits the town, also while he tests its defence.
  bool HasTownSnapshot() const { return m_snapshot != nullptr; }
  bool HasRemovedAll = false;  // true if the player has picked up all buildings or towers since the snapshot
  // True if the town has lost its last tower, or if the player has picked up everything and not placed as many
  // buildings again yet. Such a layout must not be sent to the server, because the town would have no defence. Does not
  // count the buildings with the ids a_held, which the player has not placed yet.
  bool IsIncomplete(const std::unordered_set<int32_t>& a_held = {}) const;
  void ResetTown();
  void ClearTownSnapShot();
  bool CanAffordBuildingPlacementCost(const BuildingTemplate& a_template) const;
  bool CanAffordBuildingPlacementCost(const BuildingTemplate& a_template, const TownDataTemplate& a_townData) const;
  bool CanAffordPlacementCost(PlacementType a_type, int32_t a_cost, const TownDataTemplate& a_townData) const;

  // --- Functions for the screens ---
  void PlayScoutingEffects();
  void CleanupRubbleMeshes();
  void PlayMusic();
  void HideTownNotifications();
  void RefreshTownNotifications();
  void TriggerUpdateEvent();
  bool SafeSlotIsOpen() const;

  // --- Active citizens, who walk in the town ---
  const std::vector<Ref<CitizenInstance>>& ActiveCitizens() const { return m_activeCitizens; }
  CitizenInstance* GetActiveCitizenByID(int32_t a_templateID) const;
  bool IsCitizenInArmy(int32_t a_citizenID) const;
  bool PlayerHasCitizen(int32_t a_templateID) const;
  // Return a negative value if a comes before b. SortActiveCitizens determines who walks in the town,
  // SortCitizensWithQuests who shows a quest.
  int SortActiveCitizens(const CitizenData* a, const CitizenData* b) const;
  int SortCitizensWithQuests(const CitizenData* a, const CitizenData* b) const;
  void RefreshActiveCitizens(bool a_skipAlreadyActive);
  void InsertNewActiveCitizen(CitizenData& a_citizen);
  void RefreshQuestIcons(bool a_fullRefresh);
  // Returns the road tiles, or the empty tiles if the town has no roads.
  const std::vector<RoadTileOccupant*>& GetLatestSpawnTileList();
  void SpawnCitizen(CitizenInstance& a_citizen, const std::vector<RoadTileOccupant*>& a_tiles);
  void RemoveActiveCitizens();
  void DespawnActiveCitizens() { RemoveActiveCitizens(); }
  void ActivateCitizenQuests();
  void OnCitizenGrantedQuest(CitizenData& a_citizen);
  // Return true if the player did not own the citizen before.
  bool ModifyCitizenRewardTokens(int32_t a_templateID, int32_t a_amount, PurchaseInfo* a_info,
                                 bool a_addCitizenToWorld);
  bool ModifyCitizenRewardTokens(int32_t a_templateID, int32_t a_amount,
                                 const ServerShared::EventParticipant& a_participant, bool a_addCitizenToWorld);
  // Raises the citizen to the next level: takes the tokens and the price, adds experience to the town and notifies the
  // missions. Returns false and changes nothing if the citizen is not owned, has not enough tokens or has reached the
  // highest level.
  bool LevelUpCitizen(int32_t a_templateID, const LevelPayment& a_payment);
  int32_t GetRandomCitizenByRarity(Enums::RARITY a_rarity) const;  // 0 if there is none
  void CSR_RemoveCitizen(int32_t a_citizenID);

  Ref<TownData> Data;
  GameInstance* Game;
  Ref<qorv::DeploymentGrid> DeploymentGrid;
  std::vector<Ref<BattleRecordPvP>> PendingResults;
  std::vector<Ref<TowerDeploymentAreaInstance>> m_towerDeployAreas;
  bool DeploymentZonesSuppressed = false;  // if true, units cannot be deployed on suppressible tiles
  BuildingList PlayerStarBuildings;        // the camera focuses on them
  Event<UnitTemplate&> OnGainedNewCitizen;
  Event<TowerDataTemplate&> OnGainedNewTower;
  static Event<> OnDeploymentZonesUpdated;

 private:
  void RemoveUnits(Units& a_units);  // a_units must be a list of this town
  const BuildingAreas& CurrentAreas(BuildingAreas& a_areas, const BuildingList& a_buildings) const;
  void AddPointsForBuilding(const BuildingTemplate& a_template, int32_t a_sign);
  int32_t MaxActiveCitizens() const;
  void RemoveExcessCitizen(const CitizenInstance& a_added);
  static std::string CountKey(const BuildingTemplate& a_template);
  // Reports an epic or legendary unit that the player got during the first tutorials, as soon as the player gets more
  // tokens of it.
  static void ReportAwaitedUnit(int32_t a_templateID, Enums::RARITY a_rarity);

  std::unique_ptr<TownSnapshot> m_snapshot;  // null unless the player edits the town
  std::vector<Ref<CitizenInstance>> m_activeCitizens;
  Units m_attackers;
  Units m_defenders;
  Targets m_targetList;
  BuildingList m_buildings;
  BuildingList m_walls;
  BuildingAreas m_buildingAreas;
  BuildingAreas m_wallAreas;
  std::map<std::string, int32_t, std::less<>> m_buildingCount;
  // By template id of the citizen.
  std::map<int32_t, Ref<CrystalModificationContainer>> m_attackerCrystalModificationMap;
  int32_t m_constructPts = 0;
  int32_t m_towerPts = 0;
  std::vector<RoadTileOccupant*> m_spawnRoadTilesWork;
  std::vector<RoadTileOccupant*> m_spawnEmptyTilesWork;
};

}  // namespace qorv
