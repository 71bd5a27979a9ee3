// Summons units around the target position. Their type and number may depend on the number of power sources.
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
  int32_t EvaluateValue(const CombatEffectParticipant& a_participant) const;  // returns the template id to summon
  int32_t GetScalableAmount() const override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  std::vector<int32_t> m_creatureIDs;  // one per stage
  int32_t m_scaleValue = 0;            // power sources per stage
  int32_t m_creatureLevel = 0;
  Ref<ValueProvider> m_numToSpawn;
  FixedValue m_randomRange;  // maximum offset along the x and z axes
  bool m_sourceIsParent = false;
  bool m_wanderIfNotCombat = false;
};

// Selects an id by the number of sources of the power. Up to a_scaleValue sources select the first id, each further
// a_scaleValue sources the next one, up to the last. Returns -1 if a_ids is empty.
int32_t SelectByPowerSources(const std::vector<int32_t>& a_ids, int32_t a_scaleValue,
                             const CombatEffectParticipant& a_participant);

}  // namespace qorv
