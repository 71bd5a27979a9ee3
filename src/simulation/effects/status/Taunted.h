// Makes its target attack whoever taunts it. An instance that attacks several targets at a time has a place for as many
// taunters; each leaves when its own time is over, or when it can no longer be attacked.
#pragma once

#include <vector>

#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class Taunted : public StatusEffect {
  QORV_TYPE(Taunted, StatusEffect)
 public:
  struct TauntSourceEntry {
    Ref<TargetableInstance> Source;  // none: the place is free
    int32_t TimeLeft = 0;            // in ticks
    bool IsExpired() const { return TimeLeft < 0; }
  };

  Taunted();
  Taunted(Ref<TargetableInstance> a_target, int32_t a_duration, bool a_canRetarget = true);
  ~Taunted() override;

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void UpdateTick() override;
  // Lets the arriving taunter in: to its own place, a free one, or that of the farthest if it is nearer.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

  // The places are made on the first tick.
  int32_t GetSourceCount() const { return static_cast<int32_t>(TauntSources.size()); }
  TargetableInstance* GetTargetAtIndex(int32_t a_index) const;
  void ForceClearTargetAtIndex(int32_t a_index);

 private:
  bool CanTaunt(const TargetableInstance* a_source) const;
  int32_t FindPlaceFor(TargetableInstance& a_source) const;

  bool m_canRetarget = true;
  std::vector<TauntSourceEntry> TauntSources;
};

}  // namespace qorv
