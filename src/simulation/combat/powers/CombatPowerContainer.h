// The combat powers of one battle, by template id: those of the units in the attacker's army.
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

  CombatPower* GetPower(int32_t a_templateID) const;  // may be none
  // The first registration of a power counts.
  void RegisterActivePower(int32_t a_templateID, int32_t a_powerLevel);
  void UnRegisterActivePower(int32_t a_templateID);
  void RegisterCitizenWithPower(UnitInstance& a_unit);  // as a carrier of its power

  // The player's wish: recorded, and carried out at the start of the next tick.
  void ActivatePower(int32_t a_templateID, FixedVector3 a_position);
  void ReplayActivatePower(int32_t a_templateID, FixedVector3 a_position);
  void ResetCooldowns();  // none has to wait any longer

  void LogicUpdate() override;
  void ClearPowers();

 private:
  CombatManager& m_combat;
  std::vector<std::pair<int32_t, Ref<CombatPower>>> m_powers;  // as they were registered
};

}  // namespace qorv
