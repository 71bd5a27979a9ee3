// A condition of a unit or building, or of the battle itself: a stun, a shield, a slow, a boost, damage over time, or a
// summon. The StatusEffectSet of an instance contains at most one effect of each exact class, and updates it once per
// tick. Content defines effects as prototypes, which are cloned when they are applied.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class CombatDisplayDataContainer;
class CombatEffectParticipant;
class CombatEffectTintCurveData;
class CombatManager;
class StatusEffectSet;
class TargetableInstance;
enum class AvoidanceFlags : int32_t;

class StatusEffect : public Object {
  QORV_TYPE(StatusEffect, Object)
 public:
  ~StatusEffect() override;

  // Returns a new, inactive effect of the same class with the same settings.
  virtual Ref<StatusEffect> Clone() const = 0;
  // Updates values that depend on the number of power sources or on the modifiers of the effect's source.
  virtual void UpdateValuesWithContext(CombatEffectParticipant& a_part);
  virtual bool Stunable() const { return false; }  // inactive while its owner is stunned
  // Returns the immunity that prevents this effect, or None if it cannot be avoided.
  virtual AvoidanceFlags GetAvoidanceFlags() const = 0;
  virtual void UpdateTick();
  // Combines this effect with a new one of the same class. Returns the effect to keep.
  virtual Ref<StatusEffect> Plus(StatusEffect& a_oper);
  virtual void OnActive() = 0;
  virtual void OnInactive() = 0;
  virtual void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const = 0;

  bool Active() const { return m_active; }
  void SetActive(bool a_active);  // throws if there is no target
  TargetableInstance* Target() const;
  void SetTarget(Ref<TargetableInstance> a_target);
  TargetableInstance* Source() const;
  void SetSource(Ref<TargetableInstance> a_source);
  StatusEffectSet* ParentSet() const { return m_parentSet; }  // the set to which it was added last
  void SetParentSet(StatusEffectSet* a_set) { m_parentSet = a_set; }
  CombatEffectParticipant* Participant() const;
  void SetCurveData(Ref<CombatEffectTintCurveData> a_curveData);

  // In ticks. With a duration of 0, the effect never expires. With a duration of 30, it is updated 30 times and removed
  // in the next update.
  int32_t Duration() const { return m_duration; }
  int32_t Elapsed() const { return m_elapsed; }
  bool IsTimed() const { return m_duration != 0; }
  int32_t TimeLeft() const { return m_duration - m_elapsed; }
  bool Expired() const { return m_duration != 0 && m_elapsed > m_duration; }

 protected:
  StatusEffect();
  StatusEffect(Ref<TargetableInstance> a_target, int32_t a_duration);

  // For Plus: deactivates this effect and activates a_other in its place.
  Ref<StatusEffect> ReplaceWith(Ref<StatusEffect> a_other);
  // For Plus: returns the target of this effect, or that of a_oper if this one has none.
  const Ref<TargetableInstance>& TargetOf(const StatusEffect& a_oper) const;
  // For Clone: returns an inactive effect with the same target and duration.
  template <class T>
  Ref<T> NewOfThisClass() const {
    return Ref<T>(static_cast<T*>(MakeOfThisClass().Peek()));
  }
  Ref<StatusEffect> MakeOfThisClass() const;
  void RemoveFromTarget();
  void StartTintCurve();
  void StopTintCurve();
  static bool IsStunned(const TargetableInstance* a_instance);

  bool m_active = false;
  int32_t m_duration = 0;
  int32_t m_elapsed = 0;
  StatusEffectSet* m_parentSet = nullptr;
  Ref<TargetableInstance> m_target;
  Ref<TargetableInstance> m_source;
  Ref<CombatEffectParticipant> m_participant;
  Ref<CombatEffectTintCurveData> m_curveData;
};

// Casts a new effect to the class of the existing one. Throws if it has another class.
template <class T>
T& SameEffect(StatusEffect& a_oper) {
  T* same = As<T>(&a_oper);
  if (!same) throw NotSupported("Only status effects of one class can be joined");
  return *same;
}

// When two effects are combined, the one with the larger magnitude stays.
class ScalableStatusEffect : public StatusEffect {
  QORV_TYPE(ScalableStatusEffect, StatusEffect)
 public:
  Ref<StatusEffect> Plus(StatusEffect& a_oper) override;
  virtual Ref<ScalableStatusEffect> CreateNewEffect(const Ref<TargetableInstance>& a_target, int32_t a_index,
                                                    float a_magnitude) const = 0;
  float Magnitude() const { return m_magnitude; }

 protected:
  float m_magnitude = 0;
};

// Belongs to the status effects of the battle itself.
class CombatManagerStatusEffect : public StatusEffect {
  QORV_TYPE(CombatManagerStatusEffect, StatusEffect)
 public:
  void UpdateTick() override;

 protected:
  CombatManagerStatusEffect();
  CombatManagerStatusEffect(Ref<TargetableInstance> a_target, int32_t a_duration, CombatManager* a_combat);

  CombatManager* m_combat = nullptr;
};

}  // namespace qorv
