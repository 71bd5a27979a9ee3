// Calculates how many copies of each scene object a battle can need at the same time, and fills the object pools before
// the battle starts. This way, nothing has to be loaded during the battle. The calculation only uses templates: the
// templates of units, towers, powers and effects report what they can create. There is one instance, which is never
// destroyed.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "simulation/effects/presentation/ICombatPreloader.h"

namespace qorv {

class CombatHUDUI;
class InputManager;
class TownArmyList;
class TownInstance;
class UnitTemplate;

class CombatPreloader final : public ICombatPreloader {
 public:
  using OwnerType = IPreloadedAssetOwner::Kind;
  using Owners = std::vector<IPreloadedAssetOwner*>;

  static constexpr int32_t MAX_PRELOAD_COUNT = 40;
  static constexpr int32_t MIN_FX_PRELOAD_COUNT = 20;

  struct CitizenCount {
    int32_t m_maxSpawnable = 0;  // in the whole battle
    int32_t m_preloadCount = 0;
  };
  struct UnitCount {
    Owners m_owners;                // can create the unit
    int32_t m_maxSpawnable = 0;     // by a single owner
    int32_t m_preloadCount = 0;     // 0: not calculated yet; -n: n units of this type guard the town
    int32_t m_lifeTimeSpawns = -1;  // in the whole battle; -1: unknown
  };
  struct FXCount {
    Owners m_owners;
    // By template id of the owner: copies that are visible at the same time for each owner.
    std::map<int32_t, int32_t> m_useCount;
    int32_t m_preloadCount = 0;
  };
  struct SpawnedBuildingData {
    int32_t m_templateID = 0;
    int32_t m_appearanceID = 0;
    int32_t m_spawnFXID = 0;
    int32_t m_count = 0;
  };

  static CombatPreloader& Instance();

  // Prepares an attack on the current town. Returns immediately; loading continues in the background.
  void PreloadCombatObjects(TownArmyList& a_army, InputManager* a_inputManager, CombatHUDUI* a_attackerHUD,
                            int32_t a_totalCombatTime, int32_t a_totalGoo);
  // Calculates the numbers without filling the pools.
  void GatherPreloadStats(const TownArmyList& a_army, const TownInstance& a_town, int32_t a_totalCombatTime,
                          int32_t a_totalGoo);
  void Reset();
  void ClearPools();

  const std::map<int32_t, CitizenCount>& CitizenCounts() const { return m_citizenCounts; }
  const std::map<int32_t, UnitCount>& UnitCounts() const { return m_unitCounts; }
  const std::map<int32_t, FXCount>& FXCounts() const { return m_fxCounts; }
  int32_t ActivateCount(int32_t a_power) const;  // 0 if the army does not have the power
  int32_t TotalTowers() const;

  // --- ICombatPreloader ---
  void TrackUnit(int32_t a_unitTemplateID, int32_t a_maxSpawnable, IPreloadedAssetOwner* a_owner, bool a_dependsOnOwner,
                 int32_t a_lifeTimeSpawns) override;
  void TrackFX(int32_t a_templateID, IPreloadedAssetOwner* a_owner, int32_t a_useCount) override;
  void TrackSpawnedBuilding(ResSpawnBuilding& a_result, int32_t a_count) override;
  void RegisterStunEffect() override { m_stunPossible = true; }
  int32_t TotalGoo() const override { return m_totalGoo; }
  int32_t TotalCombatTime() const override { return m_totalCombatTime; }
  int32_t GetHighestSpawnCount() const override;
  int32_t GetHighestSpawnCountFromList(const std::vector<int32_t>& a_unitTemplateIDs) const override;

 private:
  void CountArmy(const TownArmyList& a_army, const TownInstance& a_town);
  void CountMonsters(const TownInstance& a_town);
  void CountBuildings(const TownInstance& a_town);
  void CountPowers();
  void WalkPendingUnits();
  void CountSpawnedBuildings();
  void ComputeUnitCounts();
  // Returns false if it must be called a second time.
  bool TryComputeUnitPreloadCount(UnitCount& a_entry, bool a_isSecondTime) const;
  void ComputeFXCounts();
  int32_t CopiesOf(const IPreloadedAssetOwner* a_owner) const;

  int32_t MaxSpawnableOf(const IPreloadedAssetOwner* a_owner) const;
  int32_t GetTotalLifetimeSpawns(const IPreloadedAssetOwner* a_owner, int32_t a_count) const;
  int32_t GetMaxSpawnCount(const UnitCount& a_entry) const;

  void PreloadObjectsIntoPool(const TownInstance& a_town) const;
  static void PreloadInputManager(InputManager* a_inputManager);
  void PreloadAttackerHUD() const;

  std::map<int32_t, CitizenCount> m_citizenCounts;  // units of the attacker's army
  std::map<int32_t, int32_t> m_towerCounts;
  std::map<int32_t, UnitCount> m_unitCounts;  // all other units that can appear
  std::map<int32_t, FXCount> m_fxCounts;
  std::vector<SpawnedBuildingData> m_spawnedBuildings;
  std::map<int32_t, int32_t> m_powerActivateCounts;
  int32_t m_starBuildingCounts = 0;
  int32_t m_totalCombatTime = 0;
  int32_t m_totalGoo = 0;
  bool m_stunPossible = false;
  std::vector<Ref<UnitTemplate>> m_pendingTrackedUnits;  // units whose GatherPreloadStats still has to be called
};

}  // namespace qorv
