// The short fixed steps of a result block (CombatResultData.h).
#pragma once

#include "foundation/math/FixedValue.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CombatEffectParticipant;

// Moves the target position along the direction of the effect. The effect then no longer follows its target.
class CombatResultSetPosition : public Object {
  QORV_TYPE(CombatResultSetPosition, Object)
 public:
  CombatResultSetPosition() = default;
  CombatResultSetPosition(bool a_setPosition, FixedValue a_distance)
      : m_setPosition(a_setPosition), m_distance(a_distance) {}

  bool IsDataValid() const { return m_setPosition; }
  void SetPosition(CombatEffectParticipant& a_participant);

 private:
  bool m_setPosition = false;
  FixedValue m_distance;  // from the origin; negative: the width of the town
};

// Shortens the remaining cooldown of the target unit's power.
class CombatResultReducePowerCooldown : public Object {
  QORV_TYPE(CombatResultReducePowerCooldown, Object)
 public:
  CombatResultReducePowerCooldown() = default;
  CombatResultReducePowerCooldown(bool a_reducePowerCooldown, FixedValue a_reducePowerReductionTime)
      : m_reducePowerCooldown(a_reducePowerCooldown), m_reducePowerReductionTime(a_reducePowerReductionTime) {}

  bool IsDataValid() const { return m_reducePowerCooldown; }
  void ReducePowerCooldown(CombatEffectParticipant& a_participant);

 private:
  bool m_reducePowerCooldown = false;
  FixedValue m_reducePowerReductionTime;  // seconds per unit of deployment cost
};

// Runs the activation effects of a unit or tower again.
class CombatResultReactivate : public Object {
  QORV_TYPE(CombatResultReactivate, Object)
 public:
  CombatResultReactivate() = default;
  explicit CombatResultReactivate(Enums::CombatEffectTarget a_targetToReactivate)
      : m_targetToReactivate(a_targetToReactivate) {}

  bool IsDataValid() const { return m_targetToReactivate != Enums::CombatEffectTarget::None; }
  void Reactivate(CombatEffectParticipant& a_participant);

 private:
  Enums::CombatEffectTarget m_targetToReactivate = Enums::CombatEffectTarget::None;
};

class CombatResultDestroyUnit : public Object {
  QORV_TYPE(CombatResultDestroyUnit, Object)
 public:
  CombatResultDestroyUnit() = default;
  CombatResultDestroyUnit(Enums::CombatEffectTarget a_targetToDestroy, bool a_destroyImmediate)
      : m_targetToDestroy(a_targetToDestroy), m_destroyImmediate(a_destroyImmediate) {}

  bool IsDataValid() const { return m_targetToDestroy != Enums::CombatEffectTarget::None; }
  void DestroyUnit(CombatEffectParticipant& a_participant);

 private:
  Enums::CombatEffectTarget m_targetToDestroy = Enums::CombatEffectTarget::None;
  bool m_destroyImmediate = false;
};

}  // namespace qorv
