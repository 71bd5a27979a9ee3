// Applies its results when it starts, and again when it ends for any reason. For example, the first run opens a
// deployment area, and the second one closes it.
#pragma once

#include <vector>

#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatEffectTargetData;

class CombatToggleResultEffect : public CombatResultEffect {
 public:
  CombatToggleResultEffect(Ref<CombatToggleEffectInfo> a_info, CombatEffectParticipant& a_participant,
                           Ref<CombatEffectLevelResults> a_results);
  ~CombatToggleResultEffect() override;

  static bool ValidateContext(CombatEffectParticipant& a_participant);

  bool MustFinish() const override { return true; }
  void OnStart() override;
  bool IsComplete() override { return IsCompleteOrSourceDied(); }
  void OnComplete() override { RunResults(); }

 private:
  void RunResults();

  Ref<CombatEffectTargetData> m_impactTargetData;
  std::shared_ptr<std::vector<Ref<TargetableInstance>>> m_presentationImpactList;  // targets that were hit
};

}  // namespace qorv
