// Summons units around the aimed point. Which ones, and how many, may depend on the sources of a power.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/results/CombatResultInterfaces.h"

namespace qorv {

class ValueProvider;

class CombatResultSummonCreature : public Object, public IScalablePower, public IResultDisplayDataProvider {
  QORV_TYPE(CombatResultSummonCreature, Object)
 public:
  CombatResultSummonCreature();
  CombatResultSummonCreature(std::vector<int32_t> a_creatureIDs, int32_t a_scaleValue, int32_t a_creatureLevel,
                             Ref<ValueProvider> a_numToSpawn, FixedValue a_randomRange, bool a_sourceIsParent,
                             bool a_wanderIfNotCombat);
  ~CombatResultSummonCreature() override;

  bool IsDataValid() const { return !m_creatureIDs.empty(); }
  void SummonCreature(CombatEffectParticipant& a_participant);

  const std::vector<int32_t>& CreatureIDs() const { return m_creatureIDs; }
  int32_t CreatureCount() const { return static_cast<int32_t>(m_creatureIDs.size()); }
  int32_t MaxSpawnable() const;
  int32_t EvaluateValue(const CombatEffectParticipant& a_participant) const;  // the template id to summon
  int32_t GetScalableAmount() const override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  std::vector<int32_t> m_creatureIDs;  // one for each stage
  int32_t m_scaleValue = 0;            // sources for each stage
  int32_t m_creatureLevel = 0;
  Ref<ValueProvider> m_numToSpawn;
  FixedValue m_randomRange;  // to either side, on both axes of the ground
  bool m_sourceIsParent = false;
  bool m_wanderIfNotCombat = false;
};

// The entry of a list of ids for that many sources of a power: the first a_scaleValue sources and fewer give the first
// entry, each further a_scaleValue the next one, up to the last. -1 for an empty list.
int32_t SelectByPowerSources(const std::vector<int32_t>& a_ids, int32_t a_scaleValue,
                             const CombatEffectParticipant& a_participant);

}  // namespace qorv
