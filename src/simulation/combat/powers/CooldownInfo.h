// The authored cooldown of a combat power, one for each level of the power. Creates the handler that implements the
// cooldown in a battle.
#pragma once

#include <cstdint>
#include <vector>

#include "simulation/combat/powers/ICooldownHandler.h"

namespace qorv {

class CombatDisplayDataContainer;
class ICombatPreloader;

enum class CooldownType : int32_t { Time, SpawnCount, InstanceCount };
// How a time-based cooldown behaves while the power has no carrier.
enum class NoSourceOption : int32_t { Reset, CountDown, Pause };

QORV_ENUM(CooldownType)
QORV_ENUM(NoSourceOption)

class CooldownInfo : public Object {
  QORV_TYPE(CooldownInfo, Object)
 public:
  CooldownType m_cooldownType = CooldownType::Time;
  float m_cooldownValue = 0;  // seconds, or number of units
  NoSourceOption m_noSourceOption = NoSourceOption::Reset;
  std::vector<int32_t> m_intList;  // InstanceCount: template ids of the units that are counted

  int32_t GetRequiredTicks() const;
  Ref<ICooldownHandler> CreateCooldownHandler();
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const;
  // Estimates how many times the power can be used in a battle.
  int32_t ComputeActivateCount(const ICombatPreloader& a_preloader) const;
};

}  // namespace qorv
