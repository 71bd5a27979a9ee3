// The authored rule by which a combat power becomes ready again, one for each level of the power. It makes the handler
// that follows the rule in a battle.
#pragma once

#include <cstdint>
#include <vector>

#include "simulation/combat/powers/ICooldownHandler.h"

namespace qorv {

class CombatDisplayDataContainer;
class ICombatPreloader;

enum class CooldownType : int32_t { Time, SpawnCount, InstanceCount };
// What a time does while nobody carries the power.
enum class NoSourceOption : int32_t { Reset, CountDown, Pause };

QORV_ENUM(CooldownType)
QORV_ENUM(NoSourceOption)

class CooldownInfo : public Object {
  QORV_TYPE(CooldownInfo, Object)
 public:
  CooldownType m_cooldownType = CooldownType::Time;
  float m_cooldownValue = 0;  // seconds, or units
  NoSourceOption m_noSourceOption = NoSourceOption::Reset;
  std::vector<int32_t> m_intList;  // InstanceCount: the unit templates that count

  int32_t GetRequiredTicks() const;
  Ref<ICooldownHandler> CreateCooldownHandler();
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const;
  int32_t ComputeActivateCount(const ICombatPreloader& a_preloader) const;  // in one battle, at most
};

}  // namespace qorv
