// Works out how many copies of each scene object a fight can need at the same time, and has the pools filled with them
// before it begins, so that nothing is loaded or made while it runs. It counts over the templates alone: units, towers,
// powers and effects walk what they do and report here. One lives as long as the client.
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
    int32_t m_maxSpawnable = 0;  // over the fight
    int32_t m_preloadCount = 0;
  };
  struct UnitCount {
    Owners m_owners;                // that can bring it
    int32_t m_maxSpawnable = 0;     // by one owner
    int32_t m_preloadCount = 0;     // 0: not known yet; below 0: so many guard the town
    int32_t m_lifeTimeSpawns = -1;  // over the fight; -1: not known
  };
  struct FXCount {
    Owners m_owners;
    std::map<int32_t, int32_t> m_useCount;  // by the owner's template: how many one of them shows at once
    int32_t m_preloadCount = 0;
  };
  struct SpawnedBuildingData {
    int32_t m_templateID = 0;
    int32_t m_appearanceID = 0;
    int32_t m_spawnFXID = 0;
    int32_t m_count = 0;
  };

  static CombatPreloader& Instance();

  // For an attack on the current town. Loading and filling go on after it returns.
  void PreloadCombatObjects(TownArmyList& a_army, InputManager* a_inputManager, CombatHUDUI* a_attackerHUD,
                            int32_t a_totalCombatTime, int32_t a_totalGoo);
  // The counting alone.
  void GatherPreloadStats(const TownArmyList& a_army, const TownInstance& a_town, int32_t a_totalCombatTime,
                          int32_t a_totalGoo);
  void Reset();
  void ClearPools();

  const std::map<int32_t, CitizenCount>& CitizenCounts() const { return m_citizenCounts; }
  const std::map<int32_t, UnitCount>& UnitCounts() const { return m_unitCounts; }
  const std::map<int32_t, FXCount>& FXCounts() const { return m_fxCounts; }
  int32_t ActivateCount(int32_t a_power) const;  // 0 for one that the army does not have
  int32_t TotalTowers() const;

  // --- What templates report and ask ---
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
  bool TryComputeUnitPreloadCount(UnitCount& a_entry, bool a_isSecondTime) const;  // false: to be done once more
  void ComputeFXCounts();
  int32_t CopiesOf(const IPreloadedAssetOwner* a_owner) const;

  int32_t MaxSpawnableOf(const IPreloadedAssetOwner* a_owner) const;
  int32_t GetTotalLifetimeSpawns(const IPreloadedAssetOwner* a_owner, int32_t a_count) const;
  int32_t GetMaxSpawnCount(const UnitCount& a_entry) const;

  void PreloadObjectsIntoPool(const TownInstance& a_town) const;
  static void PreloadInputManager(InputManager* a_inputManager);
  void PreloadAttackerHUD() const;

  std::map<int32_t, CitizenCount> m_citizenCounts;  // of the army that attacks
  std::map<int32_t, int32_t> m_towerCounts;
  std::map<int32_t, UnitCount> m_unitCounts;  // all others that the fight can bring
  std::map<int32_t, FXCount> m_fxCounts;
  std::vector<SpawnedBuildingData> m_spawnedBuildings;
  std::map<int32_t, int32_t> m_powerActivateCounts;
  int32_t m_starBuildingCounts = 0;
  int32_t m_totalCombatTime = 0;
  int32_t m_totalGoo = 0;
  bool m_stunPossible = false;
  std::vector<Ref<UnitTemplate>> m_pendingTrackedUnits;  // whose own effects are still to be walked
};

}  // namespace qorv
