// Makes its target attack the taunter. An instance that attacks several targets at the same time has one slot for a
// taunter per target. A taunter is removed when its own time is over, or when it can no longer be attacked.
#pragma once

#include <vector>

#include "simulation/effects/status/StatusEffect.h"

namespace qorv {

class Taunted : public StatusEffect {
  QORV_TYPE(Taunted, StatusEffect)
 public:
  struct TauntSourceEntry {
    Ref<TargetableInstance> Source;  // null: the slot is free
    int32_t TimeLeft = 0;            // ticks
    bool IsExpired() const { return TimeLeft < 0; }
  };

  Taunted();
  Taunted(Ref<TargetableInstance> a_target, int32_t a_duration, bool a_canRetarget = true);
  ~Taunted() override;

  Ref<StatusEffect> Clone() const override;
  AvoidanceFlags GetAvoidanceFlags() const override;
  void UpdateTick() override;
  // Adds the new taunter to its own slot, to a free slot, or in place of the farthest taunter if the new one is closer.
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  void OnActive() override;
  void OnInactive() override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;

  // The slots are created in the first tick.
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
