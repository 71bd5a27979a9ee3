// A condition on one unit or building, or on the battle itself: a stun, a shield, a slow, a boost, damage over time, a
// summon. The instance's StatusEffectSet holds at most one of each exact class and steps it once per tick. Content
// authors effects as prototypes; what is applied is a clone.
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

  // A new one of the same class with the same settings, switched off.
  virtual Ref<StatusEffect> Clone() const = 0;
  // Reads what grows with the power's sources or is modified by whoever launched the effect.
  virtual void UpdateValuesWithContext(CombatEffectParticipant& a_part);
  virtual bool Stunable() const { return false; }  // switched off while its owner is stunned
  // Which immunity keeps it off; None for what cannot be avoided.
  virtual AvoidanceFlags GetAvoidanceFlags() const = 0;
  virtual void UpdateTick();
  // Joins this stored effect with an arriving one of its class; gives the one to keep.
  virtual Ref<StatusEffect> Plus(StatusEffect& a_oper);
  virtual void OnActive() = 0;
  virtual void OnInactive() = 0;
  virtual void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const = 0;

  bool Active() const { return m_active; }
  void SetActive(bool a_active);  // throws without a target
  TargetableInstance* Target() const;
  void SetTarget(Ref<TargetableInstance> a_target);
  TargetableInstance* Source() const;
  void SetSource(Ref<TargetableInstance> a_source);
  StatusEffectSet* ParentSet() const { return m_parentSet; }  // the one it was added to last
  void SetParentSet(StatusEffectSet* a_set) { m_parentSet = a_set; }
  CombatEffectParticipant* Participant() const;
  void SetCurveData(Ref<CombatEffectTintCurveData> a_curveData);

  // In ticks. A duration of 0 never runs out; one of 30 is stepped 30 times and removed in the next step.
  int32_t Duration() const { return m_duration; }
  int32_t Elapsed() const { return m_elapsed; }
  bool IsTimed() const { return m_duration != 0; }
  int32_t TimeLeft() const { return m_duration - m_elapsed; }
  bool Expired() const { return m_duration != 0 && m_elapsed > m_duration; }

 protected:
  StatusEffect();
  StatusEffect(Ref<TargetableInstance> a_target, int32_t a_duration);

  // For Plus: this one is switched off and the other one switched on in its place.
  Ref<StatusEffect> GiveWayTo(Ref<StatusEffect> a_other);
  // For Plus: the target of this one, or that of the other when this has none.
  const Ref<TargetableInstance>& TargetOf(const StatusEffect& a_oper) const;
  // For Clone: switched off, with this one's target and duration.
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

// The arriving effect as the class of the stored one; throws when it is of another class.
template <class T>
T& SameEffect(StatusEffect& a_oper) {
  T* same = As<T>(&a_oper);
  if (!same) throw NotSupported("Only status effects of one class can be joined");
  return *same;
}

// Of two effects the one of larger magnitude stays.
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

// Lives in the battle's own set.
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
