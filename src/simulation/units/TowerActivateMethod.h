// Determines when a defence tower becomes active in a battle: immediately, after a delay, or when an attacker comes
// close. Each gun evaluates it once per tick and has its own counter for the delay.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/FixedVectors.h"
#include "simulation/units/EMovementType.h"

namespace qorv {

class BuildingInstance;
class UnitInstance;

// A defence building that can be paused.
class IDefenseBuilding {
 public:
  virtual ~IDefenseBuilding() = default;
  virtual bool Paused() const = 0;
  virtual void SetPaused(bool a_paused) = 0;
};

enum class TowerActivateType : int32_t { Immediate, TimeDelay, ProximityDelay };
QORV_ENUM(TowerActivateType)

class TowerActivateMethod : public Object {
  QORV_TYPE(TowerActivateMethod, Object)
 public:
  using Attackers = std::vector<Ref<UnitInstance>>;

  TowerActivateType m_activateType = TowerActivateType::Immediate;
  int32_t m_frameDelay = 0;  // ticks
  FixedValue m_activationRadius;
  EMovementType m_targetTypes = EMovementType::None;

  // a_delay is the caller's counter of elapsed ticks. It must be 0 at the start of the battle.
  bool EvaluateActivation(const IDefenseBuilding& a_tower, const BuildingInstance& a_towerInstance,
                          const Attackers& a_attackers, int32_t& a_delay) const;

 private:
  bool EvalProximityActivation(const Attackers& a_attackers, FixedVector3 a_towerPosition) const;
  bool IsValidTarget(const UnitInstance& a_target) const;
};

}  // namespace qorv
