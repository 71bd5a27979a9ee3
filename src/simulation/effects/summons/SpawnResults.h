// The results that add buildings and creatures to a battle.
#pragma once

#include <vector>

#include "foundation/math/IntVector2.h"
#include "simulation/effects/results/CombatResult.h"

namespace qorv {

class BuildingTemplate;
class BuildingTileOccupant;
class PresentationEffectInfo;
class TownData;

// Places a building or tower on the target tile. The town stores the data of such towers by the result object, so that
// all towers of one result share it.
class ResSpawnBuilding : public CombatResult {
  QORV_TYPE(ResSpawnBuilding, CombatResult)
 public:
  ResSpawnBuilding();
  ResSpawnBuilding(int32_t a_buildingID, int32_t a_appearanceID, int32_t a_buildingLevel, int32_t a_spawnFxId);
  ~ResSpawnBuilding() override;

  int32_t BuildingID = 0;
  int32_t AppearanceID = 0;
  int32_t BuildingLevel = 0;  // only for towers
  int32_t SpawnFxId = 0;      // 0: none

  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

  void LoadSpawnFXs();
  const std::vector<Ref<PresentationEffectInfo>>& SpawnFXs();

 private:
  std::vector<Ref<PresentationEffectInfo>> m_spawnFXs;
  bool m_spawnFXsCached = false;
};

// Replaces the target unit by creatures. Their number is the unit's deployment cost.
class ResSpawnCreatureByGoo : public CombatResult, public IScalablePower {
  QORV_TYPE(ResSpawnCreatureByGoo, CombatResult)
 public:
  ResSpawnCreatureByGoo() = default;
  ResSpawnCreatureByGoo(std::vector<int32_t> a_creatureIDs, int32_t a_scaleValue, int32_t a_creatureLevel)
      : m_creatureIDs(std::move(a_creatureIDs)), m_scaleValue(a_scaleValue), m_creatureLevel(a_creatureLevel) {}

  const std::vector<int32_t>& CreatureIDs() const { return m_creatureIDs; }
  bool ValidateTargetData(const CombatResultTargetData* a_targetData) const override;
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;
  int32_t EvaluateValue(const CombatEffectParticipant& a_participant) const;  // returns a template id, or -1
  int32_t GetScalableAmount() const override { return static_cast<int32_t>(m_creatureIDs.size()); }

 private:
  std::vector<int32_t> m_creatureIDs;  // one per stage
  int32_t m_scaleValue = 0;            // power sources per stage
  int32_t m_creatureLevel = 0;         // only displayed
};

// Adds damaged buildings next to the star buildings that are still standing.
class ResAddBuildings : public CombatResult {
  QORV_TYPE(ResAddBuildings, CombatResult)
 public:
  ResAddBuildings() = default;
  ResAddBuildings(int32_t a_buildingID, int32_t a_appearanceID, int32_t a_numBuildings, int32_t a_buildingLevel,
                  int32_t a_percentage)
      : BuildingID(a_buildingID),
        AppearanceID(a_appearanceID),
        m_numBuildings(a_numBuildings),
        m_percentage(a_percentage),
        m_buildingLevel(a_buildingLevel) {}

  int32_t BuildingID = 0;
  int32_t AppearanceID = 0;

  bool ValidateTargetData(const CombatResultTargetData*) const override { return true; }
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  void GetTilesNearBuilding(TownData& a_town, const BuildingTileOccupant& a_occupant, BuildingTemplate& a_template,
                            int32_t a_required);

  int32_t m_numBuildings = 0;
  int32_t m_percentage = 0;              // percentage of their maximum HP
  int32_t m_buildingLevel = 0;           // only displayed
  std::vector<IntVector2> m_validTiles;  // buffer that is only used during a run
};

}  // namespace qorv
