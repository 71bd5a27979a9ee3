// The combat powers of a battle by template id. These are the powers of the units in the attacker's army.
#pragma once

#include <utility>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "simulation/combat/GameLogicProcessManager.h"

namespace qorv {

class CombatManager;
class CombatPower;
class UnitInstance;

class CombatPowerContainer : public Object, public GameLogicProcessManager::IProcess {
  QORV_TYPE(CombatPowerContainer, Object)
 public:
  explicit CombatPowerContainer(CombatManager& a_combat);
  ~CombatPowerContainer() override;

  CombatPower* GetPower(int32_t a_templateID) const;  // may be null
  // Ignored if the power is already registered.
  void RegisterActivePower(int32_t a_templateID, int32_t a_powerLevel);
  void UnRegisterActivePower(int32_t a_templateID);
  void RegisterCitizenWithPower(UnitInstance& a_unit);  // adds the unit to the carriers of its power

  // Call this when the player uses a power. The use is recorded, and takes effect at the start of the next tick.
  void ActivatePower(int32_t a_templateID, FixedVector3 a_position);
  void ReplayActivatePower(int32_t a_templateID, FixedVector3 a_position);
  void ResetCooldowns();  // ends all time-based cooldowns

  void LogicUpdate() override;
  void ClearPowers();

 private:
  CombatManager& m_combat;
  std::vector<std::pair<int32_t, Ref<CombatPower>>> m_powers;  // in the order of registration
};

}  // namespace qorv
